/*
 * Holds the whole admin menu as one list of groups, and derives from it who sees what, which page
 * may be opened, how a page is headed and what number stands on a badge. adminNavFor filters the
 * groups by permission, and mayOpen asks that filtered list, so the menu and the access to pages
 * cannot drift apart. Titles are looked up in the flat list of all items, regardless of the
 * viewer. Addresses are compared by their beginning, which makes the order of the entries matter.
 */
import {
  Activity,
  ArrowDownLeft,
  ArrowUpRight,
  Cable,
  ChartColumn,
  CircleQuestionMark,
  Clock,
  Code,
  Download,
  FileClock,
  FilePen,
  Fingerprint,
  Gauge,
  Gift,
  Globe,
  HandCoins,
  HeartPulse,
  IdCard,
  Image,
  Inbox,
  Landmark,
  type LucideIcon,
  Mail,
  Megaphone,
  MessageSquare,
  MessagesSquare,
  Network,
  Nfc,
  Percent,
  ReceiptText,
  ScanFace,
  ScrollText,
  Search,
  Send,
  Settings,
  ShieldCheck,
  ShoppingBag,
  SlidersHorizontal,
  Smartphone,
  Sparkles,
  Store,
  Tag,
  Tickets,
  ToggleRight,
  UserCheck,
  UserCog,
  Users,
  Wallet,
  Webhook,
} from 'lucide-react';
import type { SessionUser } from '../../contract/account.ts';
import type { WaitingCounts, WaitingKey } from '../../contract/console.ts';

export type AdminNavItem = {
  /**
   * The full path with '/admin' in front, as item() builds it; matching compares it with the path
   * alone, without a query.
   */
  to: string;
  label: string;
  icon: LucideIcon;
  /** The item stands for its own route only, not for those below it. */
  end?: true;
  /**
   * Keys whose counts are added up for this entry's badge. Without it the entry adds nothing to a
   * sum.
   */
  wait?: WaitingKey[];
  /** The staff permission that shows it to staff, who never see an item without one. */
  p?: string;
};

/**
 * The id is also the key into adminGroupLooks. That record accepts any string, so the type checker
 * does not notice a group whose look is missing.
 */
export type AdminNavGroup = { id: string; title: string; items: AdminNavItem[] };

/**
 * Leaves out the address, label and icon, so that the spread at the end of item() is not meant to
 * replace them.
 */
type Rest = Pick<AdminNavItem, 'end' | 'wait' | 'p'>;
/**
 * An empty address gives '/admin' itself, and '/kyc' gives '/admin/kyc'.
 */
const item = (to: string, label: string, icon: LucideIcon, rest: Rest = {}): AdminNavItem => ({
  to: `/admin${to}`,
  label,
  icon,
  ...rest,
});

/**
 * The order here is the order in the menu, and it also decides titles: if one address begins with
 * another, the longer one must come later, because adminTitle takes the last match. An item
 * without p is hidden from staff and its page is closed to them, so leaving p out is a decision
 * about access, not only about looks.
 */
export const adminNavGroups: readonly AdminNavGroup[] = [
  {
    id: 'overview',
    title: 'Overview',
    items: [
      item('', 'Dashboard', Gauge, { end: true }),
      item('/search', 'Search everything', Search, { p: 'view_users' }),
      item('/live', 'Live recharge', Activity),
      item('/reports', 'Reports', ChartColumn),
    ],
  },
  {
    id: 'users',
    title: 'Users & team',
    items: [
      item('/users', 'Users', Users, { wait: ['users'], p: 'view_users' }),
      item('/kyc', 'KYC', ScanFace, { wait: ['kyc'], p: 'kyc_view' }),
      item('/staff', 'Employees', UserCog),
      item('/partners', 'API partners', Code),
      item('/whitelabel', 'White label', Globe),
      item('/plans', 'Plans & rates', Percent),
      item('/charges', 'Activation charges', HandCoins),
    ],
  },
  {
    id: 'recharge',
    title: 'Mobile, DTH & Google Play',
    items: [
      item('/recharges', 'Recharges', Smartphone, { wait: ['recharges'], p: 'view_orders' }),
      item('/disputes', 'Recharge disputes', CircleQuestionMark, { wait: ['disputes'], p: 'dispute_decide' }),
      item('/operators', 'Operators', SlidersHorizontal),
      item('/apis', 'Providers (APIs)', Network),
    ],
  },
  {
    id: 'bills',
    title: 'Bill payments',
    items: [item('/billers', 'Billers & switches', ReceiptText), item('/mobikwik', 'MobiKwik BBPS', Cable)],
  },
  {
    id: 'gift',
    title: 'Gift cards',
    items: [
      item('/gift-orders', 'Gift card orders', Gift, { p: 'view_orders' }),
      item('/gift-brands', 'Gift card brands', Store),
      item('/gift-rates', 'Gift card commission', Percent),
      item('/gift-settings', 'Gift card settings', Settings),
      item('/hubble', 'Hubble connection', Cable),
    ],
  },
  {
    id: 'pan',
    title: 'PAN & UTI',
    items: [
      item('/pending', 'Waiting orders (all)', Clock, {
        wait: ['nsdl', 'utipan', 'findpan', 'coupons', 'psa'],
        p: 'view_orders',
      }),
      item('/orders/nsdl', 'NSDL PAN history', Fingerprint, { p: 'view_orders' }),
      item('/orders/uti', 'UTI PAN history', IdCard, { p: 'view_orders' }),
      item('/orders/find', 'Find PAN history', Search, { p: 'view_orders' }),
      item('/orders/token', 'UTI tokens history', Tickets, { p: 'view_orders' }),
      item('/uti-wallet', 'UTI E-Wallet history', Wallet),
      item('/psa', 'PSA agents & codes', UserCheck),
    ],
  },
  {
    id: 'paam',
    title: 'NSDL Offline PAN',
    items: [
      item('/pan-apps', 'History & queue', FilePen, { wait: ['panapi'], p: 'nsdl_desk' }),
      item('/paam-log', 'Provider log', ScrollText),
    ],
  },
  {
    id: 'bank',
    title: 'Bank account & UPI ATM',
    items: [
      item('/upi-atm', 'UPI ATM', Nfc, { p: 'view_orders' }),
      item('/bank', 'Bank accounts', Landmark, { wait: ['bank'], p: 'view_orders' }),
    ],
  },
  {
    id: 'insurance',
    title: 'Insurance',
    items: [item('/insurance', 'Insurance', ShieldCheck), item('/webhook-log', 'Webhook log', Webhook)],
  },
  { id: 'shop', title: 'Shop or Sell & Earn', items: [item('/shop', 'Shop or Sell & Earn', ShoppingBag)] },
  {
    id: 'money',
    title: 'Wallet & Add Money',
    items: [
      item('/ledger', 'Wallet ledger', ScrollText),
      item('/wallet-pending', 'Add money waiting', ArrowDownLeft, { wait: ['addmoney'] }),
      item('/payouts', 'Payouts', ArrowUpRight, { wait: ['payouts'] }),
    ],
  },
  {
    id: 'offers',
    title: 'Offers for users',
    items: [item('/promo', 'Promo codes', Tag, { p: 'promo_view' })],
  },
  {
    id: 'talk',
    title: 'Messages & content',
    items: [
      item('/notifications', 'Notifications', Send),
      item('/complaints', 'Queries', Inbox, { wait: ['complaints'], p: 'support' }),
      item('/notice', 'Home notice strip', Megaphone),
      item('/banners', 'Banners', Image),
      item('/mail', 'Bulk mail', Mail),
      item('/messages', 'Messages', MessageSquare),
      item('/downloads', 'Downloads', Download),
    ],
  },
  {
    id: 'system',
    title: 'System',
    items: [
      item('/services', 'Services on/off', ToggleRight),
      item('/settings', 'Settings', Settings),
      item('/audit', 'Audit log', FileClock),
    ],
  },
];

/** The icon and accent of each group; its items share the accent. */
export const adminGroupLooks: Record<string, { icon: LucideIcon; color: string }> = {
  overview: { icon: Gauge, color: '#0f766e' },
  users: { icon: Users, color: '#4338ca' },
  recharge: { icon: Smartphone, color: '#0e7490' },
  bills: { icon: ReceiptText, color: '#be185d' },
  gift: { icon: Gift, color: '#a21caf' },
  pan: { icon: IdCard, color: '#1d4ed8' },
  paam: { icon: FilePen, color: '#0369a1' },
  bank: { icon: Landmark, color: '#6d28d9' },
  insurance: { icon: HeartPulse, color: '#be123c' },
  shop: { icon: ShoppingBag, color: '#a21caf' },
  money: { icon: Wallet, color: '#157347' },
  offers: { icon: Sparkles, color: '#a64b06' },
  talk: { icon: MessagesSquare, color: '#b83b0a' },
  system: { icon: Settings, color: '#475569' },
};

/**
 * Keeps the order of the groups and of the items in them, on which adminTitle relies.
 */
export const adminNavItems = adminNavGroups.flatMap((group) => group.items);

type Viewer = Pick<SessionUser, 'usertype' | 'perms'>;

/** The groups that this person sees: for staff only what their permissions open. */
export function adminNavFor(user: Viewer): readonly AdminNavGroup[] {
  // Everybody who is not staff gets the shared list itself, not a copy; the readonly type guards
  // the list of groups against changes by callers.
  if (user.usertype !== 'staff') return adminNavGroups;
  // A Set made from undefined is empty, so staff without a perms field see nothing instead of
  // causing an error.
  const held = new Set(user.perms);
  // Each group is copied before its items are narrowed, so the shared menu stays whole for the
  // next viewer. With only 'support', for example, the 'Messages & content' group keeps just
  // 'Queries', and groups left empty fall away.
  return adminNavGroups
    .map((group) => ({ ...group, items: group.items.filter((one) => one.p && held.has(one.p)) }))
    .filter((group) => group.items.length > 0);
}

/**
 * Without end, the entry also covers the routes below it: '/admin/kyc' matches '/admin/kyc/12'.
 * The Dashboard needs end, because its address '/admin' begins every other one and would otherwise
 * match all pages. For staff, mayOpen uses this same comparison, so a permission for an entry
 * reaches as far as its match does.
 */
export const itemMatches = ({ to, end }: AdminNavItem, path: string) =>
  end ? path === to : path.startsWith(to);

/**
 * Takes the last match in menu order, not the longest. A path that no entry covers, such as
 * '/admin/nowhere', is headed 'Admin'.
 */
export const adminTitle = (path: string) =>
  adminNavItems.findLast((one) => itemMatches(one, path))?.label ?? 'Admin';

/** Whether this person may stand on this page; the service refuses its actions too. */
export const mayOpen = (user: Viewer, path: string) =>
  user.usertype !== 'staff' ||
  adminNavFor(user).some((group) => group.items.some((one) => itemMatches(one, path)));

/**
 * Sums over all the entries passed in, so it serves a single entry as well as a whole group. A
 * missing or non-numeric count becomes 0 instead of turning the sum into NaN: { nsdl: 60, psa: 50
 * } gives 110 for the waiting orders, and {} gives 0. A key listed by two of the entries would be
 * counted twice.
 */
export const waitingFor = (items: readonly AdminNavItem[], counts: WaitingCounts) =>
  items.flatMap((one) => one.wait ?? []).reduce((sum, key) => sum + (Number(counts[key]) || 0), 0);
