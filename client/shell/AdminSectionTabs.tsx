/*
 * Shows the admin navigation as two scrolling strips: a row of section buttons, and below it the
 * links of the section picked. The section comes from the path at first, may be changed by a tap
 * without leaving the page, and follows the path again once that enters another section. After
 * each such change an effect scrolls the marked entries into view.
 */
import { type CSSProperties, useEffect, useRef, useState } from 'react';
import { Link } from 'react-router';
import type { SessionUser } from '../../contract/account.ts';
import { cx } from '../kit/cx.ts';
import { adminGroupLooks, adminNavFor, itemMatches } from './adminNav.ts';

const strip = 'scroll-strip -mx-4 flex gap-1.5 px-4 py-1';

/** The menu of narrow screens: the sections as tabs, and the pages of the chosen one. */
export function AdminSectionTabs({ user, path }: { user: SessionUser; path: string }) {
  const groups = adminNavFor(user);
  // The first section with an item matching the path, else the first of all; undefined only if the
  // user has no section.
  const here = (groups.find((group) => group.items.some((item) => itemMatches(item, path))) ?? groups[0])?.id;
  // `from` records the section the path was in when the choice was made. On a page of A, a tap on
  // B stores {id: B, from: A}, which holds as long as the path stays in A. Opening a page of B
  // makes `here` B, so the state becomes {B, B}. Setting state while rendering is allowed only
  // behind such a condition, which is false on the next pass; without it the render would loop.
  const [chosen, setChosen] = useState({ id: here, from: here });
  // Another section's page was opened: the tabs go there too.
  if (chosen.from !== here) setChosen({ id: here, from: here });
  const group = groups.find(({ id }) => id === chosen.id);

  const tabs = useRef<HTMLElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: it follows the choice and the path
  useEffect(() => {
    // Finds both the pressed tab and the current page's link. `inline: 'center'` moves the strip
    // sideways, while `block: 'nearest'` leaves the page's own scroll alone if the entry is
    // already visible in height.
    for (const marked of tabs.current?.querySelectorAll('[aria-pressed=true], [aria-current=page]') ?? []) {
      marked.scrollIntoView({ block: 'nearest', inline: 'center' });
    }
  }, [group?.id, path]);

  return (
    <nav ref={tabs} aria-label="Admin sections" className="mb-1 grid side:hidden print:hidden">
      <div className={strip}>
        {groups.map(({ id, title }) => (
          <button
            key={id}
            type="button"
            aria-pressed={id === group?.id}
            onClick={() => setChosen({ id, from: here })}
            className={cx(
              'reach min-h-9 shrink-0 rounded-full px-3.5 font-semibold text-dense',
              id === group?.id ? 'bg-ink text-card' : 'bg-card text-soft shadow-card',
            )}
          >
            {title}
          </button>
        ))}
      </div>
      {group && (
        <div className={strip} style={{ '--accent': adminGroupLooks[group.id]?.color } as CSSProperties}>
          {group.items.map((item) => {
            const current = itemMatches(item, path);
            return (
              <Link
                key={item.to}
                to={item.to}
                aria-current={current ? 'page' : undefined}
                className={cx(
                  'reach flex min-h-9 shrink-0 items-center gap-2 rounded-field px-3 font-medium text-dense',
                  current ? 'bg-accent-tint text-accent' : 'text-soft',
                )}
              >
                <item.icon aria-hidden className="size-4.5" />
                {item.label}
              </Link>
            );
          })}
        </div>
      )}
    </nav>
  );
}
