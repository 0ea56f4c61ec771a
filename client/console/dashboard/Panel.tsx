/*
 * The building blocks of the dashboard: a titled card, a grid, and a linked tile to put in it.
 * `Tiles` is a list and `Tile` a list item, so tiles belong directly inside it.
 */
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { Card } from '../../kit/Card.tsx';

interface Props {
  /**
   * A string and not a node, since it also becomes the `aria-label`.
   */
  title: string;
  note?: ReactNode;
  action?: ReactNode;
  children: ReactNode;
  className?: string;
}

/** A section of the page, found by its heading. */
export const Panel = ({ title, ...rest }: Props) => <Card aria-label={title} title={title} {...rest} />;

/**
 * On wide screens `broad` gives three columns; otherwise as many columns of at least 165 pixels as
 * fit.
 */
export const Tiles = ({ broad, children }: { broad?: boolean; children: ReactNode }) => (
  <ul
    className={`grid grid-cols-2 gap-2 ${broad ? 'wide:grid-cols-3' : 'wide:grid-cols-[repeat(auto-fill,minmax(165px,1fr))]'}`}
  >
    {children}
  </ul>
);

/**
 * Optional parts are left out when falsy, so a caller may pass `condition && text`. The condition
 * should be a boolean, as React prints a bare 0.
 */
interface TileProps {
  to: string;
  /** The figure or name that one looks for. */
  head: ReactNode;
  /** At the right of it. */
  end?: ReactNode;
  label?: ReactNode;
  note?: ReactNode;
  icon?: ReactNode;
}

/** A figure that leads to what it counts. */
export const Tile = ({ to, head, end, label, note, icon }: TileProps) => (
  <li className="grid grid-cols-1">
    <Link to={to} className="flex gap-3 rounded-field border border-line px-3 py-2.5 hover:border-edge">
      {icon && <span className="hidden wide:block">{icon}</span>}
      <span className="min-w-0 flex-1 tabular-nums">
        <span className="flex flex-wrap items-baseline justify-between gap-x-2">
          <b className="font-semibold text-lg">{head}</b>
          {end && <span className="figures font-medium text-dense">{end}</span>}
        </span>
        {label && <span className="block text-dense">{label}</span>}
        {note && <span className="block text-faint text-sm">{note}</span>}
      </span>
    </Link>
  </li>
);
