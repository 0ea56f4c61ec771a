// What the console reads about promotion codes.

import type { PromoCode } from './promo.ts';

/**
 * The sums given are texts while the counts are numbers; `+` on two of those texts would join
 * them, not add them.
 */
export type ListedPromo = PromoCode & {
  uses: number;
  uses_today: number;
  given: string;
  given_today: string;
  customers: number;
  applied: number;
  last_use: string;
};

type Named = { id: string; name: string };

export type PromoOptions = {
  services: Named[];
  methods: Named[];
  operators: Array<Named & { type: string }>;
  usertypes: readonly string[];
};

export const PROMO_GROUPS = {
  day: 'Day',
  week: 'Week',
  month: 'Month',
  code: 'Code',
  service: 'Service',
  gateway: 'Gateway',
  operator: 'Operator',
  user: 'User',
  usertype: 'Account type',
  hour: 'Hour',
  weekday: 'Weekday',
} as const;

/**
 * Follows the table's keys, so a new group there is allowed here too.
 */
export type PromoGroup = keyof typeof PROMO_GROUPS;

export const USES_A_PAGE = 100;

/**
 * Only `id` is a number. Convert `amount` and `bonus` before comparing: as texts, "100.00" sorts
 * before "99.00".
 */
export type PromoUse = { id: number } & Record<
  'created_at' | 'code' | 'username' | 'usertype' | 'service' | 'method' | 'operator' | 'order_id',
  string
> & { amount: string; bonus: string };

type PromoSums = { n: number; users: number; volume: string; given: string };

/**
 * Weekdays are numbered differently from a code's own `days`: there Sunday is 0, in `rows` Monday
 * is. Convert before matching one with the other.
 */
export type PromoReportAnswer = {
  summary: PromoSums & { avg_bonus: string; max_bonus: string };
  series: Array<{ d: string; given: string; n: number }>;
  /** Among the weekdays Monday is 0; a week is named by its Monday. */
  rows: Array<PromoSums & { k: string | number }>;
  funnel: Record<'applied' | 'used' | 'dropped' | 'expired', number>;
  top_users: Array<{ username: string; n: number; given: string }>;
  last: PromoUse[];
};

export type PromoTrial = { ok: boolean; user: string; bonus: string; why: string; note: string };
