import type { LucideIcon } from 'lucide-react';
import type { CSSProperties, ReactNode } from 'react';
import { Badge } from '../../kit/Badge.tsx';
import { cx } from '../../kit/cx.ts';
import { IconTile } from '../../kit/Icon.tsx';
import type { MenuEntry } from '../../menu.ts';
import type { Block } from './blocks.ts';
import { ServiceTile } from './ServiceTile.tsx';
import { MOVING } from './useRestOffScreen.ts';

interface HeadProps {
  title: string;
  note: string;
  icon: LucideIcon;
  color: string;
  badge?: string;
}

export const BlockHead = ({ title, note, icon, color, badge }: HeadProps) => (
  <header className="flex items-center gap-3">
    <IconTile icon={icon} color={color} size={40} />
    <div className="min-w-0">
      <div className="flex flex-wrap items-center gap-x-1.5 gap-y-1">
        <h2 className="font-semibold text-base wide:text-lg">{title}</h2>
        {badge && <Badge tone="brand">{badge}</Badge>}
      </div>
      <p className="text-soft text-sm">{note}</p>
    </div>
  </header>
);

interface CardProps {
  children: ReactNode;
  className?: string;
  label?: string;
  /** Something in it moves by itself. */
  moving?: boolean;
}

export const HomeCard = ({ children, className, label, moving }: CardProps) => (
  <section
    aria-label={label}
    {...(moving && MOVING)}
    className={cx('rounded-card bg-card px-4 py-3 shadow-card wide:py-4', className)}
  >
    {children}
  </section>
);

interface TilesProps {
  tiles: MenuEntry[];
  /** How many there may be: one that comes late must not move the others. */
  most?: number;
}

/**
 * Four to a row on phones, or five where four would leave one behind, and fewer where a phone writes so large that words
 * would break; a wide screen takes as many as there are.
 */
export const TileGrid = ({ tiles, most = tiles.length }: TilesProps) => (
  <div
    className="mt-1 wide:mt-3 grid grid-cols-[repeat(auto-fill,minmax(max(3.66rem,100%/var(--narrow)-1px),1fr))] gap-y-1 @2xl:grid-cols-[repeat(var(--tiles),minmax(0,112px))]"
    style={{ '--narrow': most % 4 === 1 ? 5 : 4, '--tiles': Math.min(tiles.length, 9) } as CSSProperties}
  >
    {tiles.map((entry) => (
      <ServiceTile key={entry.to} m={entry} />
    ))}
  </div>
);

/** Services of one kind. Without any there is no block. */
export function ServiceBlock({ block, tiles }: { block: Block; tiles: MenuEntry[] }) {
  if (!tiles.length) return null;
  return (
    <HomeCard>
      <BlockHead {...block} />
      <TileGrid tiles={tiles} most={block.routes.length} />
    </HomeCard>
  );
}
