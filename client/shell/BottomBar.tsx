/*
 * Draws the bar of five links fixed to the lower edge on narrow screens. The table of links gives
 * both order and look, and currentLink reduces the path to exactly one of its targets, so one link
 * is marked on every page.
 */
import { History, House, LayoutGrid, type LucideIcon, UserRound, Wallet } from 'lucide-react';
import { Link, useLocation } from 'react-router';
import { CLASS } from '../frame/classes.ts';
import { cx } from '../kit/cx.ts';

/**
 * The order is the order of the columns, and the grid has five. More stands third because its icon
 * is drawn as a raised round button in the middle.
 */
const links: ReadonlyArray<readonly [to: string, label: string, Icon: LucideIcon]> = [
  ['/user', 'Home', House],
  ['/user/wallet', 'Wallet', Wallet],
  ['/user/more', 'More', LayoutGrid],
  ['/user/reports', 'History', History],
  ['/user/profile', 'Profile', UserRound],
];

/** The link that a path belongs to: what is none of the others is found under More. */
function currentLink(path: string) {
  // Compared as a whole, since "/user" is also the beginning of all the other targets.
  if (path === '/user') return '/user';
  // A path below a target counts as that target: "/user/wallet/x" marks Wallet, while
  // "/user/notifications" matches none of the three and marks More.
  return ['/user/wallet', '/user/reports', '/user/profile'].find((to) => path.startsWith(to)) ?? '/user/more';
}

export function BottomBar() {
  const current = currentLink(useLocation().pathname);
  return (
    <nav
      aria-label="Main"
      className={cx(
        CLASS.bottomBar,
        'fixed inset-x-0 bottom-0 z-bar grid grid-cols-5 border-line border-t bg-card pb-[env(safe-area-inset-bottom)] side:hidden print:hidden [.kb-open_&]:hidden',
      )}
    >
      {links.map(([to, label, Icon]) => (
        <Link
          key={to}
          to={to}
          aria-current={to === current ? 'page' : undefined}
          className={cx(
            // Large text stops where five words fill the bar.
            'relative flex h-16 flex-col items-center justify-end gap-1 pb-2 font-medium text-[min(0.75rem,4.2vw)]/4 -outline-offset-2',
            to === current ? 'text-brand' : 'text-soft',
          )}
        >
          {to === '/user/more' ? (
            <span className="absolute -top-4 grid size-13 place-items-center rounded-full bg-brand text-on-brand shadow-lift ring-4 ring-card">
              <Icon aria-hidden className="size-5.5" />
            </span>
          ) : (
            <Icon aria-hidden className="size-5.5" />
          )}
          {/* Above the shadow of the button in the middle. */}
          <span className="relative">{label}</span>
        </Link>
      ))}
    </nav>
  );
}
