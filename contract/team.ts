// A member's team, what his plan gives him, and the friends that he has brought.

import type { UserType } from './account.ts';

/**
 * An account's own prices, each with the highest that a leader may set. Whoever stands above earns the difference to his
 * own for an NSDL PAN; plans price everything else, and an older portal sells at all five.
 */
export const HIGHEST_RATES = { p_coupon: 107, e_coupon: 107, p_nsdl: 107, p_uti: 107, find_pan: 51 } as const;

type RateKey = keyof typeof HIGHEST_RATES;
export const MEMBER_RATES = Object.keys(HIGHEST_RATES) as RateKey[];
export type MemberRates<Value = string> = Record<RateKey, Value>;

/** The five rates, each as `value_of` gives it. */
export const each_rate = <Value>(value_of: (key: RateKey) => Value) =>
  Object.fromEntries(MEMBER_RATES.map((key) => [key, value_of(key)])) as MemberRates<Value>;

export type TeamMember = MemberRates &
  Record<'username' | 'owner_name' | 'shop_name' | 'balance' | 'status' | 'photo_url', string> & {
    id: number;
    usertype: UserType;
    mobile_no: string | null;
    email_id: string | null;
    /** His own direct users. */
    team_size: number;
  };

export type TeamSummary = {
  direct: number;
  by_type: Array<{ usertype: string; users: number; balance: string }>;
  balance: string;
};

export type CreateOptions = {
  usertypes: string[];
  my_rates: MemberRates;
  defaults: Record<string, MemberRates<number>>;
};

/** Rates are explained on an order of this many rupees. */
export const EXAMPLE_AMOUNT = 1000;

export type PlanRateRow = {
  service: string;
  name: string;
  operator_id: string;
  rate: number | null;
  effect: 'commission' | 'charge' | 'none';
  mode: 'flat' | 'percent' | 'none';
  note: string;
  /** An order that the rate holds for, priced like a real one: `rate` itself is rounded. */
  example?: { amount: number; margin: string };
  /** Bills and gift cards. */
  category?: string;
  billers?: number;
  sample?: string;
  logo_url?: string;
};

export type PlanPriceRow = Record<'key' | 'label' | 'price' | 'unit' | 'note', string> & {
  /** Stands in the place of a price. */
  text?: string;
};

export type PlanRates = {
  plan_name: string;
  usertype: string;
  operators: PlanRateRow[];
  prices: PlanPriceRow[];
};

export type Referral = Record<'owner_name' | 'mobile_no' | 'date_time' | 'status' | 'earned', string>;

export type Referrals = Record<'link' | 'name' | 'code' | 'earned', string> & {
  refer_rate: string | number;
  referred: Referral[];
  total: number;
  active: number;
};
