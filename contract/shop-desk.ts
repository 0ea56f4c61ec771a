// Shop and earn, as the office sees it.

import type { Credited } from './shop.ts';
import type { SplitRules } from './shop-split.ts';

/**
 * Holds the split rules themselves, so the whole settings object can be passed to buyer_share and
 * cl_upline_shares as it is. `pct` goes to buyer_share as an argument of its own, because a
 * store's own share may take its place.
 */
export type ShopRules = SplitRules & {
  on: boolean;
  roles: string[];
  /** The buyer's share where a store has none of its own. */
  pct: number;
  day_clicks: number;
  note: string;
  auto_pay: boolean;
  hold_days: number;
  share_on: boolean;
};

export type ShopState = {
  settings: ShopRules;
  counts: Record<'active' | 'usable' | 'sales' | 'waiting' | 'unmatched', number> &
    Record<'paid' | 'earned', string>;
  errors: { cl: string; vc: string };
  campaigns_at: string;
  txn_at: string;
  key_set: boolean;
  hook_url: string;
  hook_secret: string;
  /**
   * `key_set`, `campaigns_at` and `txn_at` stand here and one level up as separate values, as does
   * `sales` here and in `counts`; reading the outer one tells nothing about this one.
   */
  vc: { key_set: boolean } & Record<'shops' | 'on' | 'deals' | 'sales', number> &
    Record<'campaigns_at' | 'deals_at' | 'txn_at' | 'sample', string>;
};

/**
 * Amounts are texts beside numeric counts: `+` on '10.00' and '5.00' gives '10.005.00', so turn
 * them into numbers before adding.
 */
type Takings = { sales: number; commission: string; paid: string };
export type Customer = { username: string; owner_name: string };

export type ShopFigures = {
  funnel: Record<'clicks' | 'clickers' | 'sales' | 'confirmed_n' | 'paid_n' | 'pending_n', number> &
    Record<'sale_amt' | 'commission' | 'paid' | 'up_paid' | 'profit' | 'pending_comm', string>;
  todo: { unmatched: number; manual: number; stuck: number };
  by_day: Array<{ d: string; clicks: number; sales: number; commission: string }>;
  brands: Array<
    Takings & { campaign_id: number; name: string; image: string; category: string; clicks: number }
  >;
  cats: Array<Takings & { category: string }>;
  top_clicks: Array<{ campaign_id: number; name: string; clicks: number }>;
  users: Array<Customer & { sales: number; sale_amt: string; paid: string }>;
};

export const STORES_A_PAGE = 50;

export type DeskCategory = { category: string; total: number; on_n: number; usable: number };

/**
 * The flags are 0 or 1, not booleans, so a comparison with `true` never holds.
 */
export type DeskStore = Record<
  'name' | 'domain' | 'category' | 'image' | 'payout' | 'payout_type' | 'cb_text' | 'access_status',
  string
> &
  Record<'id' | 'sort' | 'clicks' | 'sales', number> &
  Record<
    'deeplink_ok' | 'active' | 'vc' | 'dup' | 'beaten' | 'share_ok' | 'cashback_ok' | 'in_api',
    0 | 1
  > & {
    /**
     * Null when the store has no share of its own, and then `pct` of ShopRules holds. A share of
     * zero is a real value, so test for null and not for falsiness.
     */
    user_pct: string | null;
  };

export const MOST_SALES_LISTED = 500;

export type DeskSale = Customer & {
  id: number;
  txn_date: string | null;
  campaign_name: string;
  status: string;
  sale_amount: string | null;
  commission: string | null;
  order_ref: string;
  sub_id: string;
  user_pct: string | null;
  share: string | null;
  /**
   * Compare with 1 to learn whether the buyer was paid: 2 is truthy as well, but means settled
   * without a payment.
   */
  credited: Credited;
  team: Array<{ username: string; amount: string }>;
};

export type DealStore = Pick<DeskStore, 'id' | 'name' | 'domain' | 'image'> & {
  n: number;
  state: 'shown' | 'twin' | 'off' | 'unusable';
};

export type DeskDeals = {
  total: number;
  shown: number;
  master_on: boolean;
  stores: DealStore[];
  deals: Array<{ id: string; name: string }>;
};

export type DeskClick = Customer & {
  id: number;
  campaign_name: string;
  category: string;
  created_at: string;
};

/**
 * `blocked` is a number on a sender, while in Senders the same name is a list of accounts.
 */
export type Sender = Customer &
  Record<'user_id' | 'links' | 'clicks' | 'sales' | 'blocked', number> & { usertype: string; earned: string };

export type Senders = {
  totals: { senders: number; clicks: number };
  top: Sender[];
  blocked: Array<Customer & { user_id: number }>;
};
