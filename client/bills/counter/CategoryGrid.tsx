/*
 * Draws bill categories as a grid of links with their number of billers, or a notice when there
 * are none. `catalogueTile` makes such tiles from the catalogue's rows, and other callers may
 * build their own.
 */
import { Link } from 'react-router';
import type { CatalogueCategory } from '../../../contract/bills.ts';
import { EmptyState } from '../../kit/EmptyState.tsx';
import { counted } from '../../kit/format.ts';
import { IconTile } from '../../kit/Icon.tsx';
import { ANY_BILL, type Tile } from '../categories.ts';

/**
 * `to` is both the link and the React key, so no two tiles of a grid may share it.
 */
type Category = Tile & { to: string; billers: number };

/**
 * The label is for the eye; the address carries the name, which the counter uses as its category.
 * Encoding keeps a name whole in the query: "Gas & Water" becomes "Gas%20%26%20Water".
 */
export const catalogueTile = ({ name, label, billers }: CatalogueCategory): Category => ({
  ...ANY_BILL,
  name: label || name,
  to: `/user/mk-bills?c=${encodeURIComponent(name)}`,
  billers,
});

export function CategoryGrid({
  tiles,
  empty = 'No bills can be paid yet.',
}: {
  tiles: Category[];
  /**
   * Only undefined brings the default text.
   */
  empty?: string;
}) {
  if (tiles.length === 0) return <EmptyState icon={ANY_BILL.icon} title={empty} />;
  return (
    <ul
      aria-label="Bill types"
      className="grid grid-cols-pair gap-2.5 wide:grid-cols-[repeat(auto-fill,minmax(210px,1fr))]"
    >
      {tiles.map(({ to, name, icon, color, billers }) => (
        <li key={to}>
          <Link
            to={to}
            className="flex h-full items-center gap-2.5 rounded-card bg-card p-3 shadow-card transition hover:ring-1 hover:ring-edge"
          >
            <IconTile icon={icon} color={color} size={40} />
            <span className="min-w-0">
              <span className="wrap-anywhere block font-semibold text-dense leading-tight">{name}</span>
              <span className="text-sm text-soft">{counted(billers, 'biller')}</span>
            </span>
          </Link>
        </li>
      ))}
    </ul>
  );
}
