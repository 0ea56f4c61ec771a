/*
 * Holds the catalogue of the user area's destinations and filters it for a viewer. An entry
 * carries its route, look, group and the conditions under which it shows; some conditions read the
 * module's learnt state, which the setters fill while the app runs. visibleMenuEntries combines
 * them with the service switches and gateway flags at the moment of the call. The setters only
 * assign, so a list obtained earlier does not change and callers have to ask again. Order in the
 * catalogue counts: it is the order of display and decides which service entry stands for a page.
 */
import {
  Award,
  BadgeCheck,
  BadgePercent,
  Banknote,
  Bell,
  Building2,
  CalendarClock,
  Car,
  ChartColumn,
  CirclePlus,
  CodeXml,
  Coins,
  CreditCard,
  Download,
  FilePen,
  FileText,
  Fingerprint,
  Flame,
  Gamepad2,
  Gift,
  HandCoins,
  HeartPulse,
  IdCard,
  Info,
  Landmark,
  LayoutList,
  LifeBuoy,
  Lock,
  type LucideIcon,
  Nfc,
  Phone,
  PhoneCall,
  QrCode,
  ReceiptText,
  RotateCcw,
  Scale,
  Search,
  Send,
  Share2,
  ShieldCheck,
  ShieldUser,
  ShoppingBag,
  Smartphone,
  TicketPercent,
  Tickets,
  TrendingUp,
  Trophy,
  Tv,
  UserPlus,
  UserRound,
  Users,
  Wallet,
  Wifi,
  Zap,
} from 'lucide-react';
import type { SessionUser } from '../contract/account.ts';
import type { ServiceKey } from '../contract/services.ts';
import { currentServiceSwitches, serviceKeyOfRoute } from './frame/switches.ts';

/**
 * Two of these steer code: 'history' entries can outlive a service that is switched off, and
 * 'services' marks the ones that findServiceEntry looks through.
 */
type Group = 'services' | 'history' | 'money' | 'account';
/**
 * The usertype may be missing, and the rules must still answer: undefined is not 'retailer', so
 * such a viewer gets the entries of those who lead others, but neither API Access nor Admin Panel.
 */
type Viewer = Partial<Pick<SessionUser, 'usertype'>>;

/** Flags of the home screen's answer: a service that its gateway settings have closed. */
export type DashboardFlags = { recharge_active?: unknown; nsdl_active?: unknown; uti_active?: unknown };

export type MenuEntry = {
  /**
   * The route with its query. findServiceEntry compares it as a whole, and it also decides which
   * service switch governs the entry, so a change here can affect both.
   */
  to: string;
  /** The label. */
  n: string;
  /** The icon. */
  i: LucideIcon;
  /** The accent: dark enough for text on a light card. */
  c: string;
  group: Group;
  /** Shown on the More page, not in the side menu. */
  moreOnly?: true;
  /**
   * Hides the entry only when the named flag is exactly false. A missing flag, or a value such as
   * 0, leaves it visible.
   */
  flag?: keyof DashboardFlags;
  /**
   * Asked anew on each call of visibleMenuEntries, so it may read state that changes. Without it
   * the user type plays no part, and only flag and switch can hide the entry.
   */
  only?: (user: Viewer) => boolean;
  /** Words that the More page's search finds besides the label. */
  k?: string;
};

// What the menu learns while the app runs; a person who never used a service is not shown its history.
const learnt = {
  shopOn: false,
  shopUsed: false,
  billCatalogueOn: false,
  pastServices: [] as readonly ServiceKey[],
};
export const setShopOn = (on: boolean) => {
  learnt.shopOn = on;
};
/**
 * Keeps the two shop histories visible after the shop has closed. It does not bring back the
 * shop's service entry, which depends on shopOn alone.
 */
export const setShopUsed = (used: boolean) => {
  learnt.shopUsed = used;
};
/** Those that are switched off and were used. */
export const setPastServices = (keys: readonly ServiceKey[]) => {
  // The array is held by reference, not copied, so a caller that changes it later also changes
  // what the menu shows.
  learnt.pastServices = keys;
};
/**
 * The state starts as false, so All Bills stays out of the menu until this is called with true.
 */
export const setBillCatalogueOn = (on: boolean) => {
  learnt.billCatalogueOn = on;
};

export const leadsOthers = (user: Viewer) => user.usertype !== 'retailer';
/**
 * An apipartner has a team and its reports but not Create User; the second test takes just that
 * entry away.
 */
export const createsUsers = (user: Viewer) => leadsOthers(user) && user.usertype !== 'apipartner';
/**
 * A function and not a constant: a value worked out at load time would stay false after the
 * setters had run.
 */
const shopKnown = () => learnt.shopOn || learnt.shopUsed;

// A service and its history look alike.
const look = (i: LucideIcon, c: string) => ({ i, c });
/**
 * These are spread into the entries as i and c, so changing one changes each entry built on it.
 */
const mobile = look(Smartphone, '#0f766e');
const dth = look(Tv, '#4338ca');
const googlePlay = look(Gamepad2, '#157347');
const bills = look(ReceiptText, '#be185d');
const shop = look(ShoppingBag, '#a21caf');
const pan2 = look(IdCard, '#4338ca');
const nsdlOffline = look(FilePen, '#1d4ed8');
const nsdl = look(Fingerprint, '#1d4ed8');
const findPan = look(Search, '#0e7490');
const tokens = look(Tickets, '#a64b06');
const insurance = look(HeartPulse, '#be123c');
const giftCards = look(Gift, '#a21caf');
const utiAgent = look(BadgeCheck, '#0f766e');
const upiAtm = look(Nfc, '#6d28d9');
const bankAccount = look(Landmark, '#0369a1');
/**
 * Shared beyond services: this one serves Add Money and its history, the next one Wallet and
 * Wallet Ledger.
 */
const addMoney = look(CirclePlus, '#157347');
const wallet = look(Wallet, '#6d28d9');

/** Each group of histories, as the history page and the More page show them. Every one has an entry in the menu too. */
export const HISTORIES = {
  rb: ['recharge', 'dth', 'googleplay', 'bills'],
  pan: ['utipan', 'nsdl', 'paampan', 'utiagent', 'findpan', 'tokens'],
  bank: ['bankacc', 'upiatm'],
  shop: ['giftcards', 'shop', 'shares', 'insurance'],
  money: ['wallet', 'addmoney', 'promo', 'offers', 'commission', 'income'],
} as const;

// Words that people type for a service besides its name.
const searchWords: Record<string, string> = {
  Postpaid: 'postpaid mobile bill',
  Broadband: 'internet wifi landline',
  'Credit Card': 'card bill payment',
  'Insurance Premium': 'lic premium policy renewal',
  'Shop or Sell & Earn': 'cashback shopping amazon flipkart offers earn',
  'All Bills': 'bbps loan credit card education fastag municipal water broadband insurance bill payment',
  'PAN 2.0': 'uti pan 49a epan e-pan new pan card',
  'NSDL Offline': 'nsdl offline new pan correction csf aadhaar',
  'Gift Cards': 'gift voucher amazon flipkart swiggy zomato myntra',
  'UTI E-Wallet PAN': 'uti pan agent psa portal',
  'UPI ATM': 'cash withdrawal atm upi qr aeps',
  'Bank Account': 'open account savings nsdl payments bank agent',
  'Google Play History': 'gift code redeem',
  'Promo Bonus': 'promo code cashback bonus',
  Income: 'earning profit summary',
  'Wallet to Bank': 'payout withdraw transfer bank settlement',
  'Plan & Rates': 'commission charge margin rate rates flat percent price plan earning',
  'My Company': 'shop business gst',
  Terms: 'conditions',
};

/**
 * Stamps the group on each entry and looks up its search words by the exact label. If a label is
 * renamed without its key in searchWords, the words are lost silently, since a label without a key
 * simply gets undefined. A group may be passed in several runs: history and account come twice, so
 * that Team Reports can stand right after Create User.
 */
const inGroup = (group: Group, entries: Array<Omit<MenuEntry, 'group' | 'k'>>): MenuEntry[] =>
  entries.map((entry) => ({ ...entry, group, k: searchWords[entry.n] }));

/** Every destination of the user area, in the order in which it is shown. */
export const menuCatalogue: readonly MenuEntry[] = [
  ...inGroup('services', [
    { to: '/user/recharge?t=MOBILE', n: 'Mobile', ...mobile, flag: 'recharge_active' },
    { to: '/user/recharge?t=DTH', n: 'DTH', ...dth, flag: 'recharge_active' },
    { to: '/user/recharge?t=GOOGLEPLAY', n: 'Google Play', ...googlePlay, flag: 'recharge_active' },
    { to: '/user/bills?c=FASTAG', n: 'FASTag', i: Car, c: '#0369a1' },
    { to: '/user/bills?c=ELECTRICITY', n: 'Electricity', i: Zap, c: '#b83b0a' },
    { to: '/user/bills', n: 'Bill Pay', ...bills },
    { to: '/user/bills?c=POSTPAID', n: 'Postpaid', i: PhoneCall, c: '#0f766e', moreOnly: true },
    { to: '/user/bills?c=BROADBAND', n: 'Broadband', i: Wifi, c: '#0369a1', moreOnly: true },
    { to: '/user/bills?c=CREDITCARD', n: 'Credit Card', i: CreditCard, c: '#4338ca', moreOnly: true },
    {
      to: '/user/bills?c=INSURANCEPAY',
      n: 'Insurance Premium',
      i: ShieldCheck,
      c: '#be123c',
      moreOnly: true,
    },
    { to: '/user/shop', n: 'Shop or Sell & Earn', ...shop, only: () => learnt.shopOn },
    {
      to: '/user/mk-bills',
      n: 'All Bills',
      i: LayoutList,
      c: '#a21caf',
      only: () => learnt.billCatalogueOn,
    },
    { to: '/user/bills?c=LPGCYLINDER', n: 'Gas', i: Flame, c: '#b83b0a' },
    { to: '/user/bills?c=LOANPAY', n: 'EMI', i: Banknote, c: '#6d28d9' },
    { to: '/user/uti-pan', n: 'PAN 2.0', ...pan2 },
    { to: '/user/pan-apply', n: 'NSDL Offline', ...nsdlOffline },
    { to: '/user/nsdl-pan', n: 'NSDL PAN', ...nsdl, flag: 'nsdl_active' },
    { to: '/user/epan', n: 'e-PAN', i: FileText, c: '#0e7490', flag: 'nsdl_active' },
    { to: '/user/find-pan', n: 'Find PAN', ...findPan },
    { to: '/user/tokens', n: 'UTI Tokens', ...tokens, flag: 'uti_active' },
    { to: '/user/insurance', n: 'Insurance', ...insurance },
    { to: '/user/giftcards', n: 'Gift Cards', ...giftCards },
    { to: '/user/uti-agent', n: 'UTI E-Wallet PAN', ...utiAgent },
    { to: '/user/upi-atm', n: 'UPI ATM', ...upiAtm },
    { to: '/user/bank-account', n: 'Bank Account', ...bankAccount },
  ]),
  ...inGroup('history', [
    { to: '/user/reports?tab=recharge', n: 'Mobile History', ...mobile },
    { to: '/user/reports?tab=dth', n: 'DTH History', ...dth },
    { to: '/user/reports?tab=googleplay', n: 'Google Play History', ...googlePlay },
    { to: '/user/reports?tab=bills', n: 'Bill History', ...bills },
    { to: '/user/reports?tab=utipan', n: 'PAN 2.0 History', ...pan2 },
    { to: '/user/reports?tab=nsdl', n: 'NSDL PAN History', ...nsdl },
    { to: '/user/reports?tab=findpan', n: 'Find PAN History', ...findPan },
    { to: '/user/reports?tab=tokens', n: 'Token History', ...tokens },
    { to: '/user/reports?tab=insurance', n: 'Insurance History', ...insurance },
    { to: '/user/reports?tab=utiagent', n: 'UTI E-Wallet PAN History', ...utiAgent },
    { to: '/user/reports?tab=giftcards', n: 'Gift Card History', ...giftCards },
    { to: '/user/reports?tab=upiatm', n: 'UPI ATM History', ...upiAtm },
    { to: '/user/reports?tab=bankacc', n: 'Bank Account History', ...bankAccount },
    { to: '/user/reports?tab=paampan', n: 'NSDL Offline History', ...nsdlOffline },
    { to: '/user/reports?tab=addmoney', n: 'Add Money History', ...addMoney },
    { to: '/user/reports?tab=wallet', n: 'Wallet Ledger', ...wallet },
    { to: '/user/reports?tab=commission', n: 'Commission', i: HandCoins, c: '#157347', only: leadsOthers },
    { to: '/user/reports?tab=shop', n: 'Shop or Sell History', ...shop, only: shopKnown },
    { to: '/user/reports?tab=shares', n: 'Sell Links & Clicks', i: Share2, c: '#a21caf', only: shopKnown },
    { to: '/user/reports?tab=offers', n: 'Offers', i: BadgePercent, c: '#b83b0a' },
    { to: '/user/reports?tab=promo', n: 'Promo Bonus', i: TicketPercent, c: '#a64b06' },
    { to: '/user/reports?tab=income', n: 'Income', i: TrendingUp, c: '#0f766e' },
  ]),
  ...inGroup('money', [
    { to: '/user/upi-qr', n: 'My shop QR', i: QrCode, c: '#4338ca' },
    { to: '/user/wallet', n: 'Wallet', ...wallet },
    {
      // Not offered to members.
      to: '/user/wallet?tab=payout',
      n: 'Wallet to Bank',
      i: Send,
      c: '#0369a1',
      // Keeps the entry out of what visibleMenuEntries returns, while it stays in menuCatalogue
      // for code that reads that directly.
      only: () => false,
    },
    { to: '/user/wallet?tab=add', n: 'Add Money', ...addMoney },
    { to: '/user/reports', n: 'All Reports', i: ChartColumn, c: '#0e7490' },
    { to: '/user/plan', n: 'Plan & Rates', i: Coins, c: '#a64b06' },
    { to: '/user/refer', n: 'Refer & Earn', i: Trophy, c: '#be185d' },
  ]),
  ...inGroup('account', [
    { to: '/user/profile', n: 'Profile', i: UserRound, c: '#0f766e' },
    { to: '/user/kyc', n: 'KYC', i: BadgeCheck, c: '#157347' },
    { to: '/user/team', n: 'My Team', i: Users, c: '#4338ca', only: leadsOthers },
    { to: '/user/team?tab=create', n: 'Create User', i: UserPlus, c: '#0369a1', only: createsUsers },
  ]),
  ...inGroup('history', [
    { to: '/user/team?tab=reports', n: 'Team Reports', i: CalendarClock, c: '#0e7490', only: leadsOthers },
  ]),
  ...inGroup('account', [
    { to: '/user/notifications', n: 'Notifications', i: Bell, c: '#a64b06', moreOnly: true },
    { to: '/user/company', n: 'My Company', i: Building2, c: '#0369a1', moreOnly: true },
    { to: '/user/support', n: 'Support', i: LifeBuoy, c: '#be185d' },
    { to: '/about', n: 'About Us', i: Info, c: '#1d4ed8', moreOnly: true },
    { to: '/contact', n: 'Contact Us', i: Phone, c: '#157347', moreOnly: true },
    { to: '/terms', n: 'Terms', i: Scale, c: '#475569', moreOnly: true },
    { to: '/privacy', n: 'Privacy Policy', i: Lock, c: '#475569', moreOnly: true },
    { to: '/refund', n: 'Refund Policy', i: RotateCcw, c: '#475569', moreOnly: true },
    { to: '/user/downloads', n: 'Downloads', i: Download, c: '#0e7490' },
    { to: '/user/certificate', n: 'Certificate', i: Award, c: '#a64b06' },
    {
      to: '/user/api-access',
      n: 'API Access',
      i: CodeXml,
      c: '#6d28d9',
      only: (user) => user.usertype === 'apipartner',
    },
    {
      to: '/admin',
      n: 'Admin Panel',
      i: ShieldUser,
      c: '#be123c',
      only: (user) => user.usertype === 'mainadmin',
    },
  ]),
];

/** The entries that this person sees now, in the catalogue's order. */
export function visibleMenuEntries(user: Viewer, flags: DashboardFlags = {}): MenuEntry[] {
  // Widened to string keys so that the service name found for a route can index it. A name without
  // a switch yields undefined, which counts as on.
  const switches: Partial<Record<string, boolean>> = currentServiceSwitches();
  return menuCatalogue.filter((entry) => {
    const service = serviceKeyOfRoute(entry.to);
    // All three conditions must hold, so past use never overrides only or flag. With dth switched
    // off and listed in pastServices, the DTH service entry goes, but an entry of the history
    // group that dth governs stays; if it is not listed, both go. History entries carry no flag,
    // so recharge_active being false hides Mobile, DTH and Google Play and leaves their histories
    // alone.
    return (
      (!entry.only || entry.only(user)) &&
      (!entry.flag || flags[entry.flag] !== false) &&
      (!service ||
        switches[service] !== false ||
        (entry.group === 'history' && learnt.pastServices.includes(service)))
    );
  });
}

/**
 * '/user/bills?c=WATER' gives '/user/bills'; a route without a question mark comes back whole.
 */
const pathOf = (route: string) => route.split('?', 1)[0];

/** The service that a route belongs to: its own entry, else the first one on the same page. */
export function findServiceEntry(route: string): MenuEntry | undefined {
  // Taken from the full catalogue, not from the visible entries, so a service that is switched off
  // or closed is found as well.
  const services = menuCatalogue.filter((entry) => entry.group === 'services');
  const path = pathOf(route);
  // The exact route goes first: '/user/bills' finds Bill Pay, although FASTag comes earlier with
  // the same path. '/user/bills?c=WATER' has no entry of its own and falls back to FASTag, the
  // first on that page, so moving services within the catalogue can change the fallback. A page
  // outside the services group, such as '/user/wallet', gives undefined.
  return (
    services.find((entry) => entry.to === route) ??
    (path === '/user' ? undefined : services.find((entry) => pathOf(entry.to) === path))
  );
}
