// Promotion codes: a bonus into the wallet for one successful payment.

export const PROMO_SERVICES = {
  addmoney: 'Add Money',
  mobile: 'Mobile recharge',
  dth: 'DTH recharge',
  googleplay: 'Google Play',
  bills: 'Bill payment',
  giftcards: 'Gift cards',
} as const;

export type PromoService = keyof typeof PROMO_SERVICES;

export const SHORTEST_CODE = 3;

/** What is left of a typed text as a code. */
export const as_promo_code = (typed: string): string =>
  typed
    .toUpperCase()
    .replace(/[^A-Z0-9_-]/g, '')
    .slice(0, 30);

/** In rupees. For these and for the counts, 0 sets no limit and no condition. */
// biome-ignore format: a table
export const PROMO_AMOUNTS = [
  'max_bonus', 'min_bonus', 'min_amount', 'max_amount', 'user_bonus_cap', 'budget', 'daily_budget',
] as const;

// biome-ignore format: a table
export const PROMO_COUNTS = [
  'new_days', 'min_orders', 'per_user', 'per_user_day', 'per_user_month', 'min_gap_hours', 'total_limit',
  'claim_minutes',
] as const;

/** Stored with commas between their members; an empty one allows all. In `days` Sunday is 0. */
export const PROMO_LISTS = ['services', 'methods', 'operators', 'usertypes', 'days'] as const;
export const PROMO_FLAGS = ['kyc_only', 'first_only', 'is_public'] as const;

export const USUAL_CLAIM_MINUTES = 30;

/** A row of `promo_codes`. */
export type PromoCode = Record<(typeof PROMO_AMOUNTS)[number] | (typeof PROMO_LISTS)[number], string> &
  Record<(typeof PROMO_COUNTS)[number] | (typeof PROMO_FLAGS)[number], number> &
  Record<'code' | 'title' | 'info' | 'tag' | 'note' | 'users' | 'exclude_users', string> & {
    id: number;
    /** "percent"; anything else means rupees. */
    btype: string;
    /** The bonus below the first step. */
    value: string;
    /** JSON: a list of steps. */
    slabs: string;
    starts_at: string | null;
    ends_at: string | null;
    hour_from: number | null;
    hour_to: number | null;
    sort: number;
    active: number;
  };

/** From an order of `min` rupees the bonus is `value`. */
export type PromoStep = { min: string; value: string };

export const members_of = (list: string | null): string[] =>
  (list ?? '')
    .split(',')
    .map((member) => member.trim())
    .filter(Boolean);

export function stored_steps(slabs: string): PromoStep[] {
  try {
    return (JSON.parse(slabs) as PromoStep[]).map(({ min, value }) => ({
      min: String(min ?? ''),
      value: String(value ?? ''),
    }));
  } catch {
    return [];
  }
}

/** The steps that give something, from the lowest amount upwards. */
export const paying_steps = (steps: readonly PromoStep[]): PromoStep[] =>
  steps.filter(({ value }) => Number(value) > 0).sort((one, other) => Number(one.min) - Number(other.min));

/** "₹1,25,000", "₹12.5" */
export const promo_rupees = (amount: unknown): string =>
  `₹${(Number(amount) || 0).toLocaleString('en-IN', { maximumFractionDigits: 2 })}`;

/** "2%" or "₹50" */
export const rate_words = (btype: string, value: unknown): string =>
  btype === 'percent' ? `${Number(value)}%` : promo_rupees(value);

/** "up to 3% (max ₹500)" */
export function promoBenefitText({ btype, value, slabs, max_bonus }: PromoCode): string {
  const steps = paying_steps(stored_steps(slabs)).map((step) => Number(step.value));
  const gives =
    steps.length > 0 ? `up to ${rate_words(btype, Math.max(...steps))}` : rate_words(btype, value);
  return btype === 'percent' && Number(max_bonus) > 0 ? `${gives} (max ${promo_rupees(max_bonus)})` : gives;
}

export type PromoOffer = { code: string; title: string; benefit: string };
export type PromoApplied = { code: string; bonus: string };
