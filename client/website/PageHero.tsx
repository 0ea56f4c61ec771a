/*
 * Draws the tinted header with icon, title and subtitle that opens the inner public pages. The
 * optional crumb does two jobs: it names the page through usePageName and it brings up the
 * breadcrumb with the link to Home. Leaving it out removes that link, which a page shown inside a
 * form relies on.
 */
import { ChevronRight, type LucideIcon } from 'lucide-react';
import type { ReactNode } from 'react';
import { Link } from 'react-router';
import { usePageName } from '../frame/brand.ts';

interface Props {
  eyebrow: string;
  /**
   * A node and not a string, so that a page can colour part of its title.
   */
  title: ReactNode;
  sub: string;
  /**
   * The component itself, not an element; it is renamed to Icon below because JSX takes a
   * lowercase tag for an HTML element.
   */
  icon: LucideIcon;
  /** The page's name behind "Home"; none where no link may lead away. */
  crumb?: string;
}

/** The top of an inner page. */
export function PageHero({ eyebrow, title, sub, icon: Icon, crumb }: Props) {
  // Called without a condition, even when crumb is undefined, because hooks must run in the same
  // order on every render.
  usePageName(crumb);
  return (
    <header className="relative overflow-hidden rounded-sheet bg-brand-tint px-5 py-7 wide:px-10 wide:py-12">
      <span aria-hidden className="absolute -top-20 -right-16 size-64 rounded-full bg-brand/10" />
      <span
        aria-hidden
        className="absolute right-24 -bottom-24 size-44 rounded-full border-24 border-brand/8"
      />
      <div className="relative max-w-160">
        {crumb && (
          <nav aria-label="Breadcrumb" className="mb-5 flex items-center gap-1 text-dense text-soft">
            <Link to="/" className="reach hover:text-ink hover:underline">
              Home
            </Link>
            <ChevronRight aria-hidden className="size-4" />
            <span aria-current="page">{crumb}</span>
          </nav>
        )}
        <div className="flex items-center gap-3">
          <span className="grid size-11 shrink-0 place-items-center rounded-field bg-brand text-on-brand">
            <Icon aria-hidden className="size-6" />
          </span>
          <p className="font-semibold text-brand">{eyebrow}</p>
        </div>
        <h1 className="mt-3 text-balance font-semibold text-3xl wide:text-4xl">{title}</h1>
        <p className="mt-2 text-pretty text-lg text-soft">{sub}</p>
      </div>
    </header>
  );
}
