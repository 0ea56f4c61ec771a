/*
 * Draws the member area's menu: logo, profile card, four fixed links, the folding service groups,
 * and the way out. The fixed links are judged here from path and query, the grouped ones by
 * isCurrent, and both are drawn by Item. The groups are computed at each render from the user,
 * while the folds come from useFolds and the unread count from the frame. The menu itself asks
 * nothing before signing out; it calls the function it was given.
 */
import {
  Bell,
  ChevronDown,
  CirclePlus,
  House,
  LogOut,
  type LucideIcon,
  ShieldUser,
  Wallet,
} from 'lucide-react';
import type { CSSProperties, ReactNode } from 'react';
import { Link, useLocation } from 'react-router';
import type { SessionUser } from '../../contract/account.ts';
import { CLASS } from '../frame/classes.ts';
import { useServiceSwitches } from '../frame/switches.ts';
import { CountBadge } from '../inbox/CountBadge.tsx';
import { cx } from '../kit/cx.ts';
import { personName } from '../kit/people.ts';
import { Avatar } from './Avatar.tsx';
import { HomeLogoLink } from './BrandPlate.tsx';
import { useFolds } from './foldState.ts';
import { usePastServices } from './past-services.ts';
import { useShopServices, useShopUsed } from './shop.ts';
import { isCurrent, sideMenuGroups } from './sideMenu.ts';

/**
 * Shared by the links and the Logout button, which is no link and therefore cannot be an Item.
 */
const row = 'flex min-h-10 items-center gap-3 rounded-field px-3 font-medium text-dense transition-colors';

interface ItemProps {
  to: string;
  icon: LucideIcon;
  /**
   * Becomes `--accent` for this one link. Without it the property is not set here, and the link
   * takes the accent it inherits.
   */
  color?: string;
  /**
   * Decided by the caller, as the path alone cannot tell Wallet from Add Money.
   */
  current: boolean;
  children: ReactNode;
}

const Item = ({ to, icon: Icon, color, current, children }: ItemProps) => (
  <Link
    to={to}
    aria-current={current ? 'page' : undefined}
    style={{ '--accent': color } as CSSProperties}
    className={cx(
      CLASS.sideItem,
      row,
      'relative text-accent',
      current ? 'bg-accent-tint font-semibold' : 'hover:bg-sunk',
    )}
  >
    <Icon aria-hidden className="size-4.5 shrink-0" />
    {children}
  </Link>
);

interface Props {
  user: SessionUser;
  signOut: () => void;
  /**
   * Shown by the badge up to 9; the frame passes the same number to the home header.
   */
  unread: number;
}

/** The whole menu, beside the page on wide screens. */
export function SideMenu({ user, signOut, unread }: Props) {
  // The whole location is kept, not just the path: the query takes part in marking the current
  // entry, here and in isCurrent.
  const place = useLocation();
  // Holds the folds by group id, under a key of this menu's own.
  const { folds, fold } = useFolds('kv_side_shut');
  // The results of these four hooks are dropped. They are called so that this menu draws again
  // when what they watch changes, and sideMenuGroups, which is handed nothing but the user, is
  // then asked anew. As hooks they must stay unconditional and in the same order.
  useServiceSwitches();
  useShopServices();
  useShopUsed();
  usePastServices();

  // Wallet and Add Money share one path and differ by this parameter: "/user/wallet?tab=add" marks
  // Add Money, and "/user/wallet" with any other tab or none marks Wallet. On other paths the
  // parameter has no effect, as both links also require inWallet.
  const adding = new URLSearchParams(place.search).get('tab') === 'add';
  const inWallet = place.pathname === '/user/wallet';
  // Groups are open unless their fold is exactly true, so a group never touched shows its items. A
  // first click finds undefined, stores true and folds; the next finds true, stores false and
  // opens. This differs from the admin menu, where only the current page's group starts open. The
  // Admin panel link is drawn for a main admin alone and is never marked, since its page lies
  // outside the member area.
  return (
    <aside
      className={cx(
        CLASS.sideMenu,
        'sticky top-0 hidden h-dvh w-[250px] shrink-0 flex-col gap-4 overflow-y-auto border-line border-r bg-card px-3 py-5 side:flex print:hidden',
      )}
    >
      <div className="px-3">
        <HomeLogoLink />
      </div>
      <Link
        to="/user/profile"
        className="flex items-center gap-3 rounded-card bg-sunk p-3 transition-colors hover:bg-line"
      >
        <Avatar user={user} className="size-10" />
        <span className="min-w-0">
          <b className="block truncate font-semibold text-dense">{personName(user.owner_name)}</b>
          <span className="dotted text-soft text-xs">
            <span>@{user.username}</span>
            {user.plan_name && <span>{user.plan_name}</span>}
          </span>
        </span>
      </Link>
      <nav aria-label="Menu" className="grid grid-cols-1 gap-0.5">
        <Item to="/user" icon={House} current={place.pathname === '/user'}>
          Home
        </Item>
        <Item to="/user/wallet" icon={Wallet} current={inWallet && !adding}>
          Wallet
        </Item>
        <Item to="/user/wallet?tab=add" icon={CirclePlus} current={inWallet && adding}>
          Add Money
        </Item>
        <Item to="/user/notifications" icon={Bell} current={place.pathname === '/user/notifications'}>
          Notifications
          <CountBadge count={unread} upTo={9} className="ml-auto bg-bad text-card" />
        </Item>
        {sideMenuGroups(user).map(({ id, title, items }) => (
          <div key={id} className="mt-2">
            <button
              type="button"
              aria-expanded={folds[id] !== true}
              onClick={() => fold(id, folds[id] !== true)}
              className="flex min-h-9 w-full items-center justify-between rounded-small px-3 font-semibold text-soft text-xs hover:text-ink"
            >
              {title}
              <ChevronDown
                aria-hidden
                className={cx('size-4 transition-transform', folds[id] === true && '-rotate-90')}
              />
            </button>
            {folds[id] !== true && (
              <div className="grid grid-cols-1 gap-0.5">
                {items.map((entry) => (
                  <Item
                    key={entry.to}
                    to={entry.to}
                    icon={entry.i}
                    color={entry.c}
                    current={isCurrent(entry, place)}
                  >
                    {entry.n}
                  </Item>
                ))}
              </div>
            )}
          </div>
        ))}
        <div className="mt-3 border-line border-t pt-3">
          {user.usertype === 'mainadmin' && (
            <Item to="/admin" icon={ShieldUser} current={false}>
              Admin panel
            </Item>
          )}
          <button
            type="button"
            onClick={signOut}
            className={cx(row, 'w-full text-soft hover:bg-sunk hover:text-ink')}
          >
            <LogOut aria-hidden className="size-4.5 shrink-0" />
            Logout
          </button>
        </div>
      </nav>
    </aside>
  );
}
