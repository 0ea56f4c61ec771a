/*
 * Draws a card with a header and, below it, a grid of links made from the entries. The section
 * sets the card's colour as the CSS variable --accent for the accent classes inside it, and the
 * header's IconTile gets the same colour. Each entry goes through EntryLink, whose tile takes the
 * entry's own colour instead. With an empty list the children stand where the grid would be.
 */
import type { LucideIcon } from 'lucide-react';
import type { CSSProperties, ReactNode } from 'react';
import { Link } from 'react-router';
import { CLASS } from '../frame/classes.ts';
import { cx } from './cx.ts';
import { IconTile } from './Icon.tsx';

/** Where it leads, its name, icon and colour. */
type Entry = { to: string; n: string; i: LucideIcon; c: string };

interface Props {
  title: ReactNode;
  note?: string;
  icon: LucideIcon;
  color?: string;
  /**
   * Zero is still shown, because the check is against undefined. It is not worked out from the
   * entries.
   */
  count?: number;
  /**
   * The `to` of an entry is its React key, so no two entries of one card may lead to the same
   * place.
   */
  entries: Entry[];
  /** In place of the entries when there is none. */
  children?: ReactNode;
}

/** A group of ways to other pages. */
export const LinkCard = ({ title, note, icon: Icon, color, count, entries, children }: Props) => (
  <section
    style={{ '--accent': color } as CSSProperties}
    className="relative overflow-hidden rounded-card bg-card p-4 shadow-card"
  >
    <Icon
      aria-hidden
      strokeWidth={1}
      className="absolute -top-5 -right-4 size-28 -rotate-12 text-accent opacity-8"
    />
    <header className="relative flex items-center gap-3">
      <IconTile icon={Icon} color={color} size={40} />
      <div className="min-w-0 flex-1">
        <h2 className="font-semibold text-base wide:text-lg">{title}</h2>
        {note && <p className="text-soft text-sm">{note}</p>}
      </div>
      {count !== undefined && (
        <span className="grid h-6 min-w-6 place-items-center rounded-full bg-accent-tint px-2 font-semibold text-xs tabular-nums">
          {count}
        </span>
      )}
    </header>
    {entries.length > 0 ? (
      <div className="relative mt-3 grid grid-cols-[repeat(auto-fill,minmax(136px,1fr))] gap-x-2">
        {entries.map((entry) => (
          <EntryLink key={entry.to} m={entry} />
        ))}
      </div>
    ) : (
      children
    )}
  </section>
);

/**
 * A const may stand below LinkCard because it is read when LinkCard renders, after the whole
 * module has run.
 */
const EntryLink = ({ m }: { m: Entry }) => (
  <Link
    to={m.to}
    className={cx(
      CLASS.tile,
      '-mx-1.5 flex min-h-13 items-center gap-2.5 rounded-field px-1.5 font-medium text-dense transition-colors hover:bg-sunk',
    )}
  >
    <IconTile icon={m.i} color={m.c} size={36} />
    <span className="min-w-0 leading-tight">{m.n}</span>
  </Link>
);
