// What the console reads about gift cards. No answer holds a card's number, a PIN, a secret or a token.

import type { SavedRule } from './gift-rules.ts';
import type { GiftOrderLine } from './gifts.ts';

export type GiftState = 'sending' | 'processing' | 'success' | 'failed';

/**
 * Both states before an outcome count as open; 'success' and 'failed' do not.
 */
export const is_open = (state: GiftState): boolean => state === 'sending' || state === 'processing';

/** What `to` earns of an order of `from`'s side of the chain, in rupees. */
export type GiftCredit = { from: string; to: string; amount: number };

/**
 * The first six are numbers, the other five texts. Convert those before adding: '10.00' + '5.00'
 * would give '10.005.00'.
 */
export type GiftStats = Record<'total' | 'open_n' | 'ok' | 'bad' | 'stuck' | 'today_n', number> &
  Record<'today_face' | 'face_ok' | 'held' | 'pool_ok' | 'earn_ok', string>;

export const MOST_ORDERS_LISTED = 200;

export type GiftOrderRow = { qty: number; status: GiftState } & Record<
  'order_id' | 'brand_title' | 'username' | 'created_at' | 'face' | 'note',
  string
>;

/**
 * Builds on the listed row, so a field added there is demanded here too. The sums of this sheet
 * are texts, while the amounts within `credits` are numbers.
 */
export type GiftOrderSheet = GiftOrderRow &
  Record<'debit' | 'pool' | 'earn' | 'company' | 'req_id' | 'hubble_id', string> &
  Record<'owner_name' | 'shop_name' | 'mobile' | 'plan', string> & {
    updated_at: string | null;
    checks: number;
    /**
     * A line stands for several cards of one value: two of 500 and one of 100 are two lines, three
     * cards and 1100 rupees.
     */
    lines: GiftOrderLine[];
    /** How many are stored. */
    cards: number;
    credits: GiftCredit[];
  };

/**
 * Used both in the log of a single order and in the logs of HubbleState, so a change of its fields
 * reaches both.
 */
export type HubbleCall = { id: number; http_code: number } & Record<
  'label' | 'method' | 'created_at' | 'url' | 'request' | 'response',
  string
>;

/** `ok` is null for a call that broke off. */
export type HubbleHook = { ok: number | null; created_at: string; message: string };

export type GiftOrderLog = {
  calls: HubbleCall[];
  hooks: Array<HubbleHook & { id: number; ip: string; request: string }>;
  admin: Array<Record<'action' | 'username' | 'created_at' | 'detail', string>>;
};

/**
 * `found` has to be tested first: the compiler then allows `status`, `amount` and `cards` only for
 * true, `http` and `message` only for false. Even a found order may have a null amount.
 */
export type GiftProbe =
  | { found: true; status: string; id: string; amount: number | null; cards: number; reason: string }
  | { found: false; http: number; message: string };

/**
 * `listed` and `enabled` are numbers, not booleans. The percentages are texts or null, the form in
 * which pool_of takes a discount.
 */
export type DeskBrand = Record<
  'id' | 'title' | 'status' | 'denom_type' | 'card_type' | 'redemption',
  string
> &
  Record<'listed' | 'enabled' | 'users', number> &
  Record<'discount_pct' | 'hubble_pct' | 'synced_at', string | null> & {
    categories: string[];
    tags: string[];
    min: number | null;
    max: number | null;
    logo: string;
    pics: Record<'thumb' | 'logo' | 'icon', string>;
  };

/**
 * Both conditions must hold, and the status is compared in exact capitals: ACTIVE with `listed` 0
 * gives false. Whether the brand is `enabled` has no say here.
 */
export const sold_by_hubble = ({ status, listed }: Pick<DeskBrand, 'status' | 'listed'>): boolean =>
  status === 'ACTIVE' && listed === 1;

export type BrandsState = {
  rows: DeskBrand[];
  counts: Record<'total' | 'active' | 'enabled' | 'nologo' | 'small_left', number>;
  last_sync: string;
  users_all: number;
  live_client_id: string;
  has_live_secret: boolean;
};

/**
 * A brand has `cats` here, where DeskBrand has `categories`. Together with `id` that is what
 * places_of needs to list the places whose rules reach it.
 */
export type RatesState = {
  plans: string[];
  categories: Array<{ name: string; brands: number }>;
  brands: Array<Pick<DeskBrand, 'id' | 'title' | 'enabled' | 'discount_pct' | 'logo'> & { cats: string[] }>;
  rules: SavedRule[];
};

/** What was in the wallet at Hubble, in rupees, and when. */
export type WalletReading = { balance: number; t: number; at: string; threshold?: number };

/**
 * `rules` is a number here, while RatesState carries the rules themselves under that name.
 * `balance` and `last_hook` may be null, so a reader has to allow for neither being there.
 */
export type GiftSettings = Record<'order_max' | 'day_max' | 'total_day' | 'min_bal', number> &
  Record<'brands_on' | 'rules' | 'hooks_ok' | 'hooks_bad' | 'open' | 'stuck', number> &
  Record<'block_low' | 'live_keys' | 'has_hook_secret' | 'service_on', boolean> &
  Record<'cron_at' | 'low_at' | 'webhook_url', string> & {
    balance: Pick<WalletReading, 'balance' | 'at'> | null;
    last_hook: HubbleHook | null;
  };

type TestOrder = Record<
  'reference_id' | 'order_id' | 'brand' | 'amount' | 'status' | 'note' | 'created_at',
  string
>;

export type HubbleState = Record<'client_id' | 'base' | 'live_id' | 'live_base', string> & {
  has_secret: boolean;
  has_live: boolean;
  orders: TestOrder[];
  logs: HubbleCall[];
  stats: { n: number; bad: number; last_ok: string; last_bad: string };
};

export type HubbleRechargeState = {
  /** 0 while Hubble is no recharge provider. */
  api_id: number;
  on: boolean;
  keys: boolean;
  google_play_id: string;
  balance: number | null;
  n30: number;
  operators: Array<{ id: number; name: string; main: string; backup: string; on_hubble: boolean }>;
};
