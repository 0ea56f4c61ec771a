/*
 * Builds a row's look and content once, then wraps them in the element that fits: a router link, a
 * button, or a plain div when the row leads nowhere.
 */
import { ChevronRight } from 'lucide-react';
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { cx } from './cx.ts';

interface Props {
  title: ReactNode;
  note?: ReactNode;
  icon?: ReactNode;
  end?: ReactNode;
  /** Where it leads; or `onClick`. */
  to?: string;
  /**
   * Has no effect when `to` is given too, since the link is returned first.
   */
  onClick?: () => void;
}

/** One line of a list that leads somewhere. Several of them stand in a `Card`. */
export function ListRow({ title, note, icon, end, to, onClick }: Props) {
  const look = cx(
    'flex min-h-14 w-full items-center gap-3 border-line border-b py-2.5 text-left last:border-0',
    (to || onClick) && 'hover:text-brand',
  );
  // Made of spans with block classes, not of divs or paragraphs, because the same content goes
  // inside a button, where HTML allows phrasing content only.
  const content = (
    <>
      {icon}
      <span className="min-w-0 flex-1">
        <span className="block font-medium">{title}</span>
        {note && <span className="block text-faint text-sm">{note}</span>}
      </span>
      {end && <span className="shrink-0 text-dense text-soft tabular-nums">{end}</span>}
      {(to || onClick) && <ChevronRight aria-hidden className="size-5 shrink-0 text-faint" />}
    </>
  );
  // An empty string counts as no destination, as in the checks for the hover colour and the
  // chevron.
  if (to) {
    return (
      <Link to={to} className={look}>
        {content}
      </Link>
    );
  }
  return onClick ? (
    <button type="button" onClick={onClick} className={look}>
      {content}
    </button>
  ) : (
    <div className={look}>{content}</div>
  );
}
