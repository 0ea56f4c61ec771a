/*
 * How a member of the team is named, coloured and classed, in one place for the dialogs and lists.
 * The looks hang on the usertype, and lookOf is the way to them, so that an unknown type still
 * gets a label, an icon and a colour. The small predicates beside it decide by usertype or status
 * alone and call no service.
 */
import { Building2, Crown, type LucideIcon, Network, Plug, Store, Truck, UserRound } from 'lucide-react';
import type { SessionUser } from '../../../contract/account.ts';
import type { TeamMember } from '../../../contract/team.ts';
import { Logo } from '../../kit/Icon.tsx';
import { personName } from '../../kit/people.ts';

type Look = { label: string; icon: LucideIcon; color: string; about?: string };

// biome-ignore format: one type a line
const TEAM_TYPE_LOOKS: Record<string, Look> = {
  retailer: { label: 'Retailer', icon: Store, color: '#0d9488', about: 'Sells recharge, bills and PAN to customers' },
  distributor: { label: 'Distributor', icon: Truck, color: '#2563eb', about: 'Creates and manages retailers' },
  supdistributor: { label: 'Super Distributor', icon: Network, color: '#7c3aed', about: 'Manages distributors and retailers' },
  apipartner: { label: 'API Partner', icon: Plug, color: '#0ea5e9', about: 'Connects by API to your services' },
  wluser: { label: 'White Label', icon: Building2, color: '#b45309', about: 'White label partner' },
  mainadmin: { label: 'Admin', icon: Crown, color: '#dc2626', about: 'Administrator' },
};

/**
 * A type without an entry shows its raw name: 'tester' gets the label 'tester', a plain person
 * icon and grey.
 */
export const lookOf = (usertype: string): Look =>
  TEAM_TYPE_LOOKS[usertype] ?? { label: usertype, icon: UserRound, color: '#64748b' };

/**
 * The default lets callers pass an undefined usertype, which then owns no site.
 */
export const ownsSite = (usertype = '') => usertype === 'wluser' || usertype === 'mainadmin';

/**
 * Uses || so that an empty name, not just a missing one, falls back to the username.
 */
export const nameOf = ({ owner_name, username }: TeamMember) => personName(owner_name) || username;

/** Between which the owner of a site can move a member. */
export const LEVELS = ['retailer', 'distributor', 'supdistributor'];

/** Whether somebody may say how a member signs in. */
export const holdsKeys = (user: SessionUser | null, { usertype }: TeamMember) =>
  user?.usertype === 'mainadmin' || LEVELS.includes(usertype);

/**
 * Compared in lower case, so 'Blocked' and 'BLOCKED' both count; a rejected member counts as
 * blocked too.
 */
export const isBlocked = ({ status }: TeamMember) => ['blocked', 'rejected'].includes(status.toLowerCase());

export const MemberAvatar = ({ member }: { member: TeamMember }) => (
  <Logo
    name={member.owner_name.charAt(0).toUpperCase() || '?'}
    src={member.photo_url}
    color={lookOf(member.usertype).color}
  />
);

/** A type's icon and label. */
export function TypeName({ usertype }: { usertype: string }) {
  // Renamed with a capital, because JSX takes a lower-case tag for an HTML element.
  const { icon: Icon, label } = lookOf(usertype);
  return (
    <span className="inline-flex items-center gap-1.5">
      <Icon aria-hidden className="size-4 shrink-0" />
      {label}
    </span>
  );
}
