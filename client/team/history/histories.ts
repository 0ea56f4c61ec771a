// Which histories there are, how they look and who has them.

import { Gift, IdCard, Landmark, type LucideIcon, ReceiptText, Smartphone, Wallet } from 'lucide-react';
import type { UserType } from '../../../contract/account.ts';
import type { ServiceKey, ServiceSwitches } from '../../../contract/services.ts';
import { serviceKeyOfRoute } from '../../frame/switches.ts';
import { HISTORIES, menuCatalogue } from '../../menu.ts';

/**
 * The ids are taken from the menu's lists, so an id that is added there does not compile until it
 * has a look below.
 */
export type HistoryId = (typeof HISTORIES)[keyof typeof HISTORIES][number];

/**
 * The order of the keys matters: offeredHistories gives its ids in this order.
 */
const HISTORY_LOOKS: Record<HistoryId, readonly [name: string, color: string]> = {
  recharge: ['Mobile Recharge', '#f59e0b'],
  googleplay: ['Google Play', '#16a34a'],
  dth: ['DTH Recharge', '#3b82f6'],
  bills: ['Bill Payments', '#6366f1'],
  nsdl: ['NSDL PAN', '#2563eb'],
  utipan: ['PAN 2.0', '#0d9488'],
  utiagent: ['UTI E-Wallet PAN', '#0d9488'],
  upiatm: ['UPI ATM', '#2563eb'],
  giftcards: ['Gift Cards', '#db2777'],
  bankacc: ['Bank Account', '#0f766e'],
  paampan: ['NSDL Offline', '#6d28d9'],
  findpan: ['Find PAN', '#8b5cf6'],
  tokens: ['UTI Tokens', '#ea580c'],
  insurance: ['Insurance', '#e11d48'],
  addmoney: ['Add Money', '#16a34a'],
  wallet: ['Wallet Ledger', '#059669'],
  promo: ['Promo Bonus', '#ec4899'],
  commission: ['Commission', '#d97706'],
  shop: ['Shop or Sell History', '#0d9488'],
  shares: ['Sell Links & Clicks', '#ea580c'],
  offers: ['Offers', '#db2777'],
  income: ['Income', '#0891b2'],
};

/** Its icon is that of its entry in the menu. */
export function historyLook(id: HistoryId) {
  const [name, color] = HISTORY_LOOKS[id];
  // Has to equal the `to` of the menu entry letter by letter, or the icon falls back to the
  // receipt.
  const to = `/user/reports?tab=${id}`;
  return { to, name, color, icon: menuCatalogue.find((entry) => entry.to === to)?.i ?? ReceiptText };
}

interface Group {
  id: string;
  title: string;
  note: string;
  chip: string;
  icon: LucideIcon;
  tabs: readonly HistoryId[];
}

/**
 * The ids come from the lists that HistoryId is made of, so a history joins a group in the menu's
 * file. The words and icons here are the group's own.
 */
export const HISTORY_GROUPS: readonly Group[] = [
  {
    id: 'rb',
    title: 'Recharge & bills',
    note: 'Mobile, DTH, Google Play and bill payments',
    chip: 'Recharge',
    icon: Smartphone,
    tabs: HISTORIES.rb,
  },
  {
    id: 'pan',
    title: 'PAN & ID services',
    note: 'PAN cards, UTI tokens and PAN search',
    chip: 'PAN',
    icon: IdCard,
    tabs: HISTORIES.pan,
  },
  {
    id: 'bank',
    title: 'Bank & cash',
    note: 'Bank accounts and UPI ATM withdrawals',
    chip: 'Bank',
    icon: Landmark,
    tabs: HISTORIES.bank,
  },
  {
    id: 'shop',
    title: 'Gifts, shopping & insurance',
    note: 'Gift cards, shop cashback and policies',
    chip: 'Gifts',
    icon: Gift,
    tabs: HISTORIES.shop,
  },
  {
    id: 'money',
    title: 'Wallet & earnings',
    note: 'Wallet, add-money, bonus, commission and income',
    chip: 'Wallet',
    icon: Wallet,
    tabs: HISTORIES.money,
  },
];

interface Viewer {
  usertype: UserType | undefined;
  /**
   * A switch may be absent, which is not the same as false: offeredHistories tells the two apart.
   */
  switches: Partial<ServiceSwitches>;
  shopOn: boolean;
  shopUsed: boolean;
  /** Services that are off and were used. */
  past: readonly ServiceKey[];
}

export function offeredHistories({ usertype, switches, shopOn, shopUsed, past }: Viewer): HistoryId[] {
  const notOff = (id: HistoryId) => {
    // A route without a service key is kept. With a key, only an explicit false hides the history,
    // and not even that if the service was used before, so that old records can still be reached.
    const key = serviceKeyOfRoute(`/user/reports?tab=${id}`);
    return !key || switches[key] !== false || past.includes(key);
  };
  // An id with an answer here is not put to notOff, since `??` passes on only what is undefined
  // and lets false stand. Gift cards turn the rule around: their switch has to be true. With no
  // switches at all, gift cards are gone while UPI ATM stays. The shop remains for those who used
  // it, but its shares go as soon as it is off.
  const exists: Partial<Record<HistoryId, boolean>> = {
    commission: usertype !== 'retailer',
    shop: shopOn || shopUsed,
    shares: shopOn,
    giftcards: switches.giftcards === true || past.includes('giftcards'),
  };
  return (Object.keys(HISTORY_LOOKS) as HistoryId[]).filter((id) => exists[id] ?? notOff(id));
}
