/*
 * Sorts the entries of the menu onto the cards of four tabs, and tells whether an entry fits a
 * search. The tabs and cards are constant tables; `moreCategoryOf` turns an entry's address into
 * the id of a card within the tab of its group. Two lookup tables, built once when the module
 * loads, serve it: one by page, and one by the `tab` in the address of a history entry.
 */
import {
  FileCheck,
  Gift,
  HandCoins,
  HeartPulse,
  History,
  IdCard,
  Info,
  Landmark,
  LayoutGrid,
  LifeBuoy,
  type LucideIcon,
  ReceiptText,
  ShoppingBag,
  Smartphone,
  UserRound,
  Users,
  Wallet,
} from 'lucide-react';
import { HISTORIES, type MenuEntry } from '../../menu.ts';

/**
 * Taken from the menu, so a new group there stops the `Record` tables below from compiling until
 * they cover it. `MORE_TABS` is a plain list and gets no such check.
 */
export type Tab = MenuEntry['group'];

export const MORE_TABS: readonly { id: Tab; title: string; icon: LucideIcon; color: string }[] = [
  { id: 'services', title: 'Services', icon: LayoutGrid, color: '#0f766e' },
  { id: 'history', title: 'History', icon: History, color: '#4338ca' },
  { id: 'money', title: 'Money', icon: Wallet, color: '#6d28d9' },
  { id: 'account', title: 'Account', icon: UserRound, color: '#be185d' },
];

/**
 * An `id` is unique only within its tab: "pan" and "bank" stand under both services and history,
 * "team" under both history and account. Whoever keys by card needs the tab as well.
 */
export interface Category {
  id: string;
  title: string;
  note: string;
  icon: LucideIcon;
  color: string;
}

const category = (id: string, title: string, note: string, icon: LucideIcon, color: string): Category => ({
  id,
  title,
  note,
  icon,
  color,
});

/**
 * These ids must agree with what `moreCategoryOf` can return: the keys and the `other` values of
 * `PAGE_CATEGORY`, the keys of `HISTORIES`, and "team" and "money" for history. An entry whose id
 * has no card here would be lost from its tab.
 */
export const MORE_CATEGORIES: Record<Tab, readonly Category[]> = {
  services: [
    category('recharge', 'Recharge', 'Mobile, DTH and Google Play', Smartphone, '#0f766e'),
    category('bills', 'Bill payments', 'Electricity, gas, FASTag, loan and more', ReceiptText, '#be185d'),
    category('pan', 'PAN & ID services', 'New PAN, e-PAN, find PAN and UTI', IdCard, '#4338ca'),
    category('bank', 'Bank & cash', 'Bank account, UPI ATM and shop QR', Landmark, '#0369a1'),
    category('gift', 'Gifts & shopping', 'Gift cards and shop cashback', Gift, '#a21caf'),
    category('insurance', 'Insurance', 'Sell policies and earn', HeartPulse, '#be123c'),
  ],
  history: [
    category('rb', 'Recharge & bills', 'Mobile, DTH, Google Play, bills', Smartphone, '#0f766e'),
    category('pan', 'PAN & ID services', 'PAN cards, tokens, PAN search', IdCard, '#4338ca'),
    category('bank', 'Bank & cash', 'Bank accounts and UPI ATM', Landmark, '#0369a1'),
    category('shop', 'Gifts, shopping & insurance', 'Gift cards, shop and policies', ShoppingBag, '#a21caf'),
    category('money', 'Wallet & earnings', 'Wallet, add-money, bonus, commission', Wallet, '#6d28d9'),
    category('team', 'My team', 'What your team did', Users, '#0e7490'),
  ],
  money: [
    category('wallet', 'Wallet', 'Balance, add money and reports', Wallet, '#6d28d9'),
    category('earn', 'Earn & rates', 'Your rates, referrals and QR', HandCoins, '#157347'),
  ],
  account: [
    category('profile', 'Profile & KYC', 'You, your company and documents', FileCheck, '#0f766e'),
    category('team', 'My team', 'Create and manage users', Users, '#4338ca'),
    category('help', 'Help & tools', 'Support, alerts and downloads', LifeBuoy, '#be185d'),
    category('about', 'About & policies', 'Who we are and the rules', Info, '#1d4ed8'),
  ],
};

/** A page's category, by the words that stand for it. */
const lookup = (rows: Record<string, string>) =>
  new Map(Object.entries(rows).flatMap(([id, words]) => words.split(' ').map((word) => [word, id] as const)));

/**
 * Turns `HISTORIES` round, from category to tabs into tab to category. A tab listed under two
 * categories would end up with the later one.
 */
const HISTORY_TAB_CATEGORY = new Map<string, string>(
  Object.entries(HISTORIES).flatMap(([id, tabs]) => tabs.map((tab) => [tab, id] as const)),
);

/**
 * The tables are kept apart by tab because one page may stand on different cards: `/user/upi-qr`
 * is "bank" among the services and "earn" under money. Pages that are not listed fall to `other`.
 */
const PAGE_CATEGORY: Record<Exclude<Tab, 'history'>, { pages: Map<string, string>; other: string }> = {
  services: {
    pages: lookup({
      recharge: '/user/recharge',
      bills: '/user/bills /user/mk-bills',
      bank: '/user/upi-atm /user/bank-account /user/upi-qr',
      gift: '/user/giftcards /user/shop',
      insurance: '/user/insurance',
    }),
    other: 'pan',
  },
  money: { pages: lookup({ earn: '/user/plan /user/refer /user/upi-qr' }), other: 'wallet' },
  account: {
    pages: lookup({
      profile: '/user/profile /user/kyc /user/company /user/certificate',
      team: '/user/team',
      about: '/about /contact /terms /privacy /refund',
    }),
    other: 'help',
  },
};

/** The card that an entry stands on, within its group's tab. */
export function moreCategoryOf({ to, group }: Pick<MenuEntry, 'to' | 'group'>): string {
  // "/user/recharge?t=MOBILE" becomes the path "/user/recharge" and the query "t=MOBILE". Without
  // a question mark `query` is undefined, which `URLSearchParams` reads as no parameters.
  const [path = '', query] = to.split('?');
  if (group !== 'history') {
    const { pages, other } = PAGE_CATEGORY[group];
    return pages.get(path) ?? other;
  }
  // Comes before the query is read, so the team page lands on "team" whichever `tab` its address
  // names.
  if (path === '/user/team') return 'team';
  // A missing or unknown `tab` goes to "money".
  return HISTORY_TAB_CATEGORY.get(new URLSearchParams(query).get('tab') ?? '') ?? 'money';
}

/** Looks in the label and in the words that people type for it; also within words. */
export const matches = ({ n, k = '' }: MenuEntry, query: string) => `${n} ${k}`.toLowerCase().includes(query);
