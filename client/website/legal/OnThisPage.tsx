/*
 * Draws a list of headings and scrolls to the one that is clicked. Each heading becomes an id
 * through sectionSlug, and that one id serves the link, the highlight and the scroll target. The
 * active id comes from the parent, so nothing here keeps state.
 */
import type { ReactNode } from 'react';
import { scrollBehavior } from '../../frame/motion.ts';
import { cx } from '../../kit/cx.ts';
import { sectionSlug } from './policy.ts';

const show = (id: string) => document.getElementById(id)?.scrollIntoView({ behavior: scrollBehavior() });

interface Props {
  headings: string[];
  /**
   * Compared with slugs, not with headings: for "How we use it" it has to be `how-we-use-it`.
   */
  active: string;
  /** Stands below the list. */
  children?: ReactNode;
}

export const OnThisPage = ({ headings, active, children }: Props) => (
  <aside className="lp-rv split:sticky split:top-20 split:self-start">
    <nav aria-labelledby="on-this-page" className="rounded-card bg-card p-4 shadow-card">
      <h2 id="on-this-page" className="mb-1 font-semibold">
        On this page
      </h2>
      <ol className="columns-2 gap-3 split:columns-1">
        {headings.map((heading) => {
          const id = sectionSlug(heading);
          return (
            <li key={id} className="break-inside-avoid">
              <a
                href={`#${id}`}
                aria-current={id === active || undefined}
                onClick={(event) => {
                  // Stops the browser's own jump, so that only `show` scrolls and the address
                  // keeps its hash.
                  event.preventDefault();
                  show(id);
                }}
                className={cx(
                  'flex min-h-10 items-center py-1 text-dense transition-colors split:border-l-2 split:pl-3',
                  id === active
                    ? 'border-brand font-semibold text-brand'
                    : 'border-line text-soft hover:text-ink',
                )}
              >
                {heading}
              </a>
            </li>
          );
        })}
      </ol>
    </nav>
    {children}
  </aside>
);
