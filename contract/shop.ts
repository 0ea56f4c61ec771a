// Shop and earn, as a member sees it. Nothing here tells what a store pays us, or which part of it is his.

/** Store ids from here up are vCommission's, those below Cuelinks'. */
export const VC_OFF = 1_000_000;

export const WAITING_STATUSES = ['pending', 'validated'];
export const CONFIRMED_STATUSES = ['payable', 'paid', 'invoice_raised'];

/** 0: not settled. 1: the buyer was paid. 2: settled without paying him, as too small or skipped by the office. */
export type Credited = 0 | 1 | 2;

export const SERVICE_GROUPS = {
  cards: { title: 'Credit Cards', sub: 'Apply online, instant approval' },
  loans: { title: 'Loans', sub: 'Quick personal loans and credit' },
  travel: { title: 'Travel', sub: 'Flights, hotels, buses and trains' },
};

/** The networks name their categories freely. The first pattern that fits says what a store sells. */
const CATEGORY_KINDS = [
  ['fashion', /fashion|cloth|apparel|wear|shoe|jewel|watch/i],
  ['beauty', /beauty|care|cosmetic|makeup|salon/i],
  ['food', /food|restaurant|dining|delivery/i],
  ['electronics', /electronic|mobile|gadget|computer|laptop/i],
  ['travel', /travel|flight|hotel|bus|train|holiday/i],
  ['home', /home|furniture|decor|kitchen|living/i],
  ['grocery', /grocery|supermarket|daily/i],
  ['health', /health|pharma|medic|fitness|wellness/i],
  ['books', /book|educat|course|learn/i],
  ['gifts', /gift|flower|cake/i],
  ['kids', /game|toy|kids|baby/i],
  ['vehicles', /auto|car(?!d)|bike|vehicle/i],
  ['general', /shop|market|general|department/i],
] as const;

export type CategoryKind = (typeof CATEGORY_KINDS)[number][0] | 'other';

export const category_kind = (category: string): CategoryKind =>
  CATEGORY_KINDS.find(([, pattern]) => pattern.test(category))?.[0] ?? 'other';

/** What a store pays for: a part of the order, a fixed amount for a sale, or one for a new customer. */
export function payout_kind(payout_type: string): 'percent' | 'sale' | 'signup' {
  if (payout_type.includes('%')) return 'percent';
  return /sale/i.test(payout_type) ? 'sale' : 'signup';
}

export type Store = {
  id: number;
  name: string;
  domain: string;
  image: string;
  category: string;
  cb_text: string;
  deeplink_ok: number;
  share_ok: number;
  /** 1 for a store that everybody knows. */
  top: number;
};

export type Deal = Store & { deal_id: string; title: string; descr: string };

export type Shelf = { name: string; count: number; items: Store[] };

export type ShopHome = {
  featured: Store[];
  categories: Shelf[];
  total: number;
  note: string;
  share_on: boolean;
};

export type MemberSale = {
  id: number | string;
  campaign_name: string;
  txn_date: string | null;
  status: string;
  sale_amount: string | null;
  share: string | null;
  credited: Credited;
};

export type TeamShare = { amount: string; credited_at: string; from_user: string; campaign_name: string };

export type Earnings = { earned: string; waiting: number; team: TeamShare[]; team_earned: string };

export type SharedLink = Pick<Store, 'name' | 'domain' | 'image' | 'category' | 'cb_text' | 'deeplink_ok'> & {
  id: number;
  code: string;
  url: string;
  campaign_id: number;
  created_at: string;
  last_at: string | null;
  live: number;
  status: 'active' | 'paused';
  clicks: number;
  today: number;
  sales: number;
  waiting: number;
  paid: number;
  rejected: number;
  earned: string;
};

export type LinkTotals = Pick<SharedLink, 'clicks' | 'today' | 'sales' | 'waiting' | 'paid' | 'earned'> & {
  links: number;
};
