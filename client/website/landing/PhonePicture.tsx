/*
 * Supplies the pieces of a drawn phone: the frame with a fixed wallet card, a grid of icon tiles
 * to put inside it, and notes that float beside it. FloatingChip turns `late` into a negative
 * delay: 2 becomes -2s, so the animation starts at once, two seconds into its course, instead of
 * standing still first.
 */
import { Plus } from 'lucide-react';
import type { CSSProperties, ReactNode } from 'react';
import { IconTile } from '../../kit/Icon.tsx';
import type { Item } from '../page-content.ts';

/** The app as a shopkeeper sees it, drawn with its own pieces. */
export const PhonePicture = ({ children }: { children: ReactNode }) => (
  <div className="lp-phone relative mx-auto w-66 rounded-[40px] p-2.5">
    <div className="relative overflow-hidden rounded-[31px] bg-page px-3.5 pt-9 pb-9 text-ink">
      <span className="absolute inset-x-0 top-2.5 mx-auto h-5 w-20 rounded-full bg-black" />
      <div className="lp-deep rounded-card p-4 text-white">
        <span className="text-xs">Wallet balance</span>
        <span className="flex items-center justify-between">
          <b className="figures font-semibold text-2xl tracking-tight">₹ 12,450.00</b>
          <span className="grid size-8 place-items-center rounded-full bg-white text-[#0b5d57]">
            <Plus className="size-4.5" />
          </span>
        </span>
      </div>
      {children}
    </div>
  </div>
);

/**
 * The title is optional: a tile without one shows just its icon.
 */
type Tile = Pick<Item, 'icon' | 'color'> & { title?: string };

/**
 * The index serves as key because a title may be missing; that suits a list whose order doesn't
 * change.
 */
export const PhoneTiles = ({ tiles }: { tiles: readonly Tile[] }) => (
  <div className="mt-3 grid grid-cols-3 gap-y-3 rounded-card bg-card py-3.5 shadow-card">
    {tiles.map(({ title, icon, color }, at) => (
      <span key={at} className="grid justify-items-center gap-1 font-medium text-xs">
        <IconTile icon={icon} color={color} size={42} />
        {title}
      </span>
    ))}
  </div>
);

/** A note that floats beside the phone. */
export const FloatingChip = ({
  className,
  late = 0,
  children,
}: {
  /**
   * Carries the position, as the chip itself is only `absolute`. The caller needs a positioned
   * ancestor for it.
   */
  className: string;
  /** Seconds behind the others, so that they don't move as one. */
  late?: number;
  children: ReactNode;
}) => (
  <span
    style={{ animationDelay: `${-late}s` } as CSSProperties}
    className={`lp-float absolute flex items-center gap-2.5 whitespace-nowrap rounded-field bg-card px-3.5 py-2.5 text-ink text-sm shadow-lift ${className}`}
  >
    {children}
  </span>
);
