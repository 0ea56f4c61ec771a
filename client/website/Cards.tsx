/*
 * Supplies the card grid, the single card and the ticked list that public pages build their
 * sections from. A caller wraps ItemCards in a CardGrid and gives each its place, which travels as
 * the CSS variable --i to set its turn in the reveal.
 */
import { Check } from 'lucide-react';
import type { CSSProperties, ReactNode } from 'react';
import { cx } from '../kit/cx.ts';
import { IconTile } from '../kit/Icon.tsx';
import type { Item } from './page-content.ts';

/**
 * The keys are not always the number of columns: 6 gives two columns at wide and three at side.
 * The class names are written out whole because Tailwind finds them by scanning the source, and a
 * name put together at run time would get no styles.
 */
const COLUMNS = {
  3: 'wide:grid-cols-3',
  4: 'wide:grid-cols-2 side:grid-cols-4',
  6: 'wide:grid-cols-2 side:grid-cols-3',
};

/** Cards side by side on wide screens, revealed one after the other. */
export const CardGrid = ({ columns, children }: { columns: keyof typeof COLUMNS; children: ReactNode }) => (
  <div className={cx('grid grid-cols-1 gap-3 wide:gap-4', COLUMNS[columns])}>{children}</div>
);

interface Props {
  item: Item;
  /**
   * Turn in the reveal, counted from 0. A caller may start again in each row.
   */
  place: number;
  /**
   * Drawn above the title, inside the text column.
   */
  children?: ReactNode;
}

/** On phones the icon stands beside the words, so that a section is not four screens long. */
export const ItemCard = ({ item: { title, text, icon, color }, place, children }: Props) => (
  <article
    style={{ '--i': place } as CSSProperties}
    className="lp-rv relative flex gap-4 rounded-card bg-card p-4 shadow-card wide:grid wide:content-start wide:p-5"
  >
    <IconTile icon={icon} color={color} size={48} />
    <div className="min-w-0">
      {children}
      <h3 className="font-semibold text-lg">{title}</h3>
      <p className="mt-0.5 text-pretty text-soft">{text}</p>
    </div>
  </article>
);

/**
 * Each point serves as its own key, so the list must not repeat one.
 */
export const Ticks = ({ points }: { points: readonly string[] }) => (
  <ul className="grid gap-3">
    {points.map((point, place) => (
      <li key={point} style={{ '--i': place } as CSSProperties} className="lp-rv flex gap-3 text-lg">
        <span className="mt-0.5 grid size-5.5 shrink-0 place-items-center rounded-full bg-brand-tint text-brand">
          <Check aria-hidden strokeWidth={3} className="size-3.5" />
        </span>
        {point}
      </li>
    ))}
  </ul>
);
