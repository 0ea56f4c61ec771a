/*
 * Draws the head of the member's home page: photo, greeting and name, the bell with its unread
 * count, and a line with KYC state, user name, plan and logo. It keeps no state; everything
 * personal comes from the `user` and `unread` it is given, so it changes only when its parent
 * passes something new.
 */
import { Bell, ShieldAlert, ShieldCheck } from 'lucide-react';
import { Link } from 'react-router';
import type { SessionUser } from '../../contract/account.ts';
import { CountBadge } from '../inbox/CountBadge.tsx';
import { personName } from '../kit/people.ts';
import { Avatar } from './Avatar.tsx';
import { BrandPlate } from './BrandPlate.tsx';
import { greeting } from './greeting.ts';

/** Who is at work here, and what came in for him. */
export function HomeHeader({ user, unread }: { user: SessionUser; unread: number }) {
  // Only the exact value "Completed" counts as verified; every other state is shown as pending.
  const verified = user.kyc_status === 'Completed';
  // Needs a capital letter, as JSX takes a lower-case tag for an HTML element.
  const Shield = verified ? ShieldCheck : ShieldAlert;
  // The bell's label speaks the full count, because the badge is hidden from screen readers. The
  // badge lies over the link's corner as its sibling and lets pointer events through, so a tap on
  // it still opens the notifications. An empty name leaves "there" after the greeting.
  return (
    <header className="grid grid-cols-1 gap-1 pt-2.5 pb-1.5 wide:gap-2.5 wide:py-4 side:pt-8 print:hidden">
      <div className="flex items-center gap-3">
        <Link to="/user/profile" aria-label="Open my profile" className="rounded-full">
          <Avatar user={user} className="size-12" />
        </Link>
        <h1 className="min-w-0 flex-1">
          <span className="block text-dense text-soft">{greeting()} 👋</span>
          <b translate="no" className="block truncate font-semibold text-xl">
            {personName(user.owner_name) || 'there'}
          </b>
        </h1>
        <span className="relative shrink-0">
          <Link
            to="/user/notifications"
            aria-label={unread > 0 ? `Notifications, ${unread} new` : 'Notifications'}
            className="grid size-12 place-items-center rounded-full bg-card shadow-card"
          >
            <Bell aria-hidden className="size-5" />
          </Link>
          <span aria-hidden className="pointer-events-none absolute -top-1 -right-1">
            <CountBadge count={unread} upTo={9} className="bg-bad text-card" />
          </span>
        </span>
      </div>
      <div className="flex items-center gap-2 wide:gap-3">
        <p className="flex min-w-0 flex-1 gap-1.5 text-soft text-xs side:text-dense">
          <Shield
            aria-hidden
            className={`size-4 shrink-0 side:mt-0.5 ${verified ? 'text-ok' : 'text-wait'}`}
          />
          {/* What the logo leaves no room for gives way: a second line would break the head. */}
          <span className="dotted h-[1rem] min-w-0 side:h-[1.25rem]">
            <span className="font-medium text-ink">{verified ? 'KYC verified' : 'KYC pending'}</span>
            <span>@{user.username}</span>
            {user.plan_name && <span>{user.plan_name}</span>}
          </span>
        </p>
        <Link to="/user/company" aria-label="Company information" className="reach shrink-0 rounded-small">
          <BrandPlate height={22} />
        </Link>
      </div>
    </header>
  );
}
