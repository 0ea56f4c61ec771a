/*
 * Draws the banner that names the given user beside four shortcuts. The picture, name, username
 * and user type form one link to the profile, and `MoreHero` reads them from its `user` prop. The
 * shortcuts come from the constant `QUICK`, and `Rings` paints the decoration behind both. Nothing
 * here keeps state or loads data.
 */
import { CirclePlus, History, LifeBuoy, type LucideIcon, Smartphone } from 'lucide-react';
import { Link } from 'react-router';
import type { SessionUser } from '../../../contract/account.ts';
import { personName } from '../../kit/people.ts';
import { inWords } from '../../kit/words.ts';
import { Avatar } from '../../shell/Avatar.tsx';

/**
 * The address doubles as the React key of its shortcut, so two rows must not share one; the same
 * page with another query is fine.
 */
const QUICK: readonly (readonly [to: string, label: string, Icon: LucideIcon])[] = [
  ['/user/wallet?tab=add', 'Add money', CirclePlus],
  ['/user/recharge?t=MOBILE', 'Recharge', Smartphone],
  ['/user/reports', 'History', History],
  ['/user/support', 'Help', LifeBuoy],
];

/**
 * The rings are positioned absolutely, so the link and the nav carry `relative` and come later in
 * order to be painted above them. `overflow-hidden` cuts the rings off at the card's rounded edge.
 */
export const MoreHero = ({ user }: { user: SessionUser }) => (
  <section className="more-hero relative overflow-hidden rounded-card p-4 text-white shadow-card @2xl:flex @2xl:items-center @2xl:gap-8 @2xl:p-5">
    <Rings />
    <Link
      to="/user/profile"
      className="relative flex min-w-0 flex-1 items-center gap-3 rounded-field outline-offset-4 outline-white"
    >
      <Avatar user={user} className="size-14 ring-2 ring-white/40" />
      <span className="min-w-0">
        <b className="block truncate font-semibold text-xl">{personName(user.owner_name)}</b>
        <span className="mt-0.5 flex flex-wrap items-center gap-x-2 gap-y-1 text-dense">
          @{user.username}
          <span className="rounded-full bg-white/20 px-2.5 py-0.5 font-semibold text-xs">
            {inWords(user.usertype)}
          </span>
        </span>
      </span>
    </Link>
    <nav
      aria-label="Quick links"
      className="relative -mx-1.5 mt-4 flex flex-wrap gap-1.5 *:flex-1 @2xl:mx-0 @2xl:mt-0 @2xl:w-96 @2xl:gap-2"
    >
      {QUICK.map(([to, label, Icon]) => (
        <Link
          key={to}
          to={to}
          className="grid min-h-16 content-center justify-items-center gap-1 rounded-field bg-black/20 text-center font-medium text-xs outline-white transition hover:bg-black/30"
        >
          <Icon aria-hidden className="size-5" />
          {label}
        </Link>
      ))}
    </nav>
  </section>
);

/**
 * The widest circle reaches 96 plus half its stroke, 96.75 of the 100 units from the centre, so
 * the drawing's own box cuts none of the four.
 */
const Rings = () => (
  <svg
    aria-hidden
    viewBox="0 0 200 200"
    fill="none"
    stroke="currentColor"
    className="absolute -top-20 -right-16 size-60 text-white/15 @2xl:right-100"
  >
    {[30, 52, 74, 96].map((radius) => (
      <circle key={radius} cx="100" cy="100" r={radius} strokeWidth="1.5" />
    ))}
  </svg>
);
