/*
 * Draws the side menu of the administration, with folding groups, counts of waiting work and the
 * current page marked. Groups come from the user's rights, the current item from the path, the
 * counts from useWaitingCounts and the folds from useFolds; AdminSidebar joins them and hands each
 * Group its share. A separate hook scrolls the menu itself, not the page, to the current item.
 * Signing out is left to the function passed in by the layout.
 */
import { ChevronDown, LogOut, MonitorSmartphone } from 'lucide-react';
import { type CSSProperties, useEffect, useRef } from 'react';
import { Link, useLocation } from 'react-router';
import type { SessionUser } from '../../contract/account.ts';
import type { WaitingCounts } from '../../contract/console.ts';
import { CLASS } from '../frame/classes.ts';
import { scrollBehavior } from '../frame/motion.ts';
import { CountBadge } from '../inbox/CountBadge.tsx';
import { cx } from '../kit/cx.ts';
import { personName } from '../kit/people.ts';
import {
  type AdminNavGroup,
  type AdminNavItem,
  adminGroupLooks,
  adminNavFor,
  itemMatches,
  waitingFor,
} from './adminNav.ts';
import { HomeLogoLink } from './BrandPlate.tsx';
import { useFolds } from './foldState.ts';
import { useWaitingCounts } from './useWaitingCounts.ts';

/**
 * The look of every row that is not the current one. It is kept apart from `row`, so that a
 * current item can swap the colours and keep the shape.
 */
const calm = 'text-soft hover:bg-sunk hover:text-ink';
const row =
  'flex min-h-9 w-full items-center gap-2.5 rounded-field px-2.5 text-left font-medium text-dense transition-colors';

/** The item of the current page, of those that match it the last: the one that heads the page. */
const currentItem = (groups: readonly AdminNavGroup[], path: string) =>
  groups.flatMap((group) => group.items).findLast((item) => itemMatches(item, path));

/** Brings the current item into the middle of the menu once the page has settled. */
function useCurrentInView(path: string) {
  const menu = useRef<HTMLElement>(null);
  // biome-ignore lint/correctness/useExhaustiveDependencies: it follows the path
  useEffect(() => {
    // Waits 120 ms before measuring, so positions are read after the new page has been drawn. A
    // further change of path within that time cancels this run, and only the last one scrolls.
    const timer = setTimeout(() => {
      // Nothing is found when no item matches or when the group of the current one is folded, as
      // its links are then not rendered; the menu stays where it is.
      const item = menu.current?.querySelector<HTMLElement>('[aria-current=page]');
      if (!menu.current || !item) return;
      // Both tops are measured from the window, so their difference is where the item now stands
      // in the visible part of the menu, whatever has been scrolled already.
      const offset = item.getBoundingClientRect().top - menu.current.getBoundingClientRect().top;
      // Scrolls by the distance between the item's place and the middle. With the item 700px below
      // the menu's top, a menu 600px high and an item of 36px, that is 700 - (600 - 36) / 2 =
      // 418px down; a negative result scrolls up.
      menu.current.scrollBy({
        top: offset - (menu.current.clientHeight - item.clientHeight) / 2,
        behavior: scrollBehavior(),
      });
    }, 120);
    return () => clearTimeout(timer);
  }, [path]);
  // Must be attached to the element that scrolls, as both the measuring and the scrolling use it.
  return menu;
}

export function AdminSidebar({ user, signOut }: { user: SessionUser; signOut: () => void }) {
  const { pathname } = useLocation();
  const counts = useWaitingCounts();
  // The key differs from the one the member menu passes, so the two menus keep their folds apart.
  const { folds, fold } = useFolds('kv_adm_shut2');
  const menu = useCurrentInView(pathname);

  const staff = user.usertype === 'staff';
  const groups = adminNavFor(user);
  // Must be taken from this same `groups` array: further down the item is compared by identity,
  // with `includes` and `===`, and an equal item from another call might not be recognised.
  const current = currentItem(groups, pathname);
  // Counts over every item the user can see, folded or not; the line under the name shows it only
  // above zero.
  const total = waitingFor(
    groups.flatMap((group) => group.items),
    counts,
  );
  return (
    <aside
      ref={menu}
      className={cx(
        CLASS.sideMenu,
        'scroll-thin sticky top-0 hidden h-dvh w-[272px] shrink-0 flex-col gap-4 overflow-y-auto border-line border-r bg-card px-3 py-5 side:flex print:hidden',
      )}
    >
      <div className="px-3">
        <HomeLogoLink />
        <b className="mt-4 block font-semibold">{staff ? 'Staff panel' : 'Admin panel'}</b>
        <span className="block text-soft text-xs">
          {personName(user.owner_name)}
          {total > 0 && ` · ${total} waiting`}
        </span>
      </div>
      <nav aria-label="Menu" className="grid grid-cols-1 gap-1">
        {groups.map((group) => {
          // A stored choice wins, and without one only the group of the current page is open. `??`
          // matters here, because a stored `false` means opened by hand and must not fall back to
          // the default. The click stores the opposite of what is shown, so it works at once on a
          // group that has no stored choice yet.
          const folded = folds[group.id] ?? !(current && group.items.includes(current));
          return (
            <Group
              key={group.id}
              {...{ group, folded, current, counts }}
              onFold={() => fold(group.id, !folded)}
            />
          );
        })}
        <div className="mt-3 border-line border-t pt-3">
          {!staff && (
            <Link to="/user" className={cx(row, calm)}>
              <MonitorSmartphone aria-hidden className="size-4.5 shrink-0" />
              User view
            </Link>
          )}
          <button type="button" onClick={signOut} className={cx(row, calm)}>
            <LogOut aria-hidden className="size-4.5 shrink-0" />
            Logout
          </button>
        </div>
      </nav>
    </aside>
  );
}

interface GroupProps {
  group: AdminNavGroup;
  folded: boolean;
  /**
   * Undefined when no item matches the path; no link is marked then.
   */
  current: AdminNavItem | undefined;
  counts: WaitingCounts;
  /**
   * Flips the fold in the parent; Group keeps no state of its own.
   */
  onFold: () => void;
}

function Group({ group, folded, current, counts, onFold }: GroupProps) {
  // Every group id needs an entry in adminGroupLooks: the `!` only quiets the type checker, and
  // taking fields from undefined would throw here. The colour becomes `--accent` for the whole
  // group. Its header carries the sum of its items' counts, so waiting work can be seen while the
  // group is folded.
  const { icon: Icon, color } = adminGroupLooks[group.id]!;
  return (
    <div style={{ '--accent': color } as CSSProperties}>
      <button type="button" aria-expanded={!folded} onClick={onFold} className={cx(row, calm)}>
        <Icon aria-hidden className="size-4.5 shrink-0 text-accent" />
        <span className="min-w-0 flex-1">{group.title}</span>
        <CountBadge count={waitingFor(group.items, counts)} className="bg-sunk text-ink" />
        <ChevronDown
          aria-hidden
          className={cx('size-4 shrink-0 transition-transform', folded && '-rotate-90')}
        />
      </button>
      {!folded && (
        <div className="mt-0.5 mb-2 ml-4 grid grid-cols-1 gap-0.5 border-line border-l pl-1.5">
          {group.items.map((item) => (
            <Link
              key={item.to}
              to={item.to}
              aria-current={item === current ? 'page' : undefined}
              className={cx(
                CLASS.sideItem,
                row,
                'relative',
                item === current ? 'bg-brand-tint text-brand' : calm,
              )}
            >
              <item.icon aria-hidden className="size-4.5 shrink-0" />
              <span className="min-w-0 flex-1">{item.label}</span>
              <CountBadge
                count={waitingFor([item], counts)}
                upTo={99}
                className={item === current ? 'bg-brand text-on-brand' : 'bg-sunk text-ink'}
              />
            </Link>
          ))}
        </div>
      )}
    </div>
  );
}
