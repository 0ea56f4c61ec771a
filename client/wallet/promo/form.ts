// A code's rule as it is typed.

import {
  members_of,
  PROMO_AMOUNTS,
  PROMO_COUNTS,
  PROMO_FLAGS,
  PROMO_LISTS,
  type PromoCode,
  type PromoStep,
  stored_steps,
  USUAL_CLAIM_MINUTES,
} from '../../../contract/promo.ts';

/**
 * The groups below decide how promoFormFromRow turns a stored column into text, so a key belongs
 * in the group whose reading fits it. A zero in this one becomes an empty field.
 */
const NUMBERS = [...PROMO_AMOUNTS, ...PROMO_COUNTS, 'value', 'sort'] as const;
const WORDS = ['code', 'title', 'info', 'tag', 'note'] as const;
const NAMES = ['users', 'exclude_users'] as const;
const TIMES = ['starts_at', 'ends_at'] as const;
const HOURS = ['hour_from', 'hour_to'] as const;
/**
 * TextKey is derived from this list, so a key added to one of the groups gets its type, its empty
 * default and its reading from the row together.
 */
const TEXTS = [...NUMBERS, ...WORDS, ...NAMES, ...TIMES, ...HOURS] as const;

export type TextKey = (typeof TEXTS)[number];
export type ListKey = (typeof PROMO_LISTS)[number];
export type FlagKey = (typeof PROMO_FLAGS)[number];

/**
 * Figures are held as text, so an empty or half-typed one can stand in its field; they become
 * numbers only where they are read.
 */
export type PromoForm = Record<TextKey, string> &
  Record<ListKey, string[]> &
  Record<FlagKey, boolean> & { id: number; btype: 'percent' | 'flat'; slabs: PromoStep[] };

/**
 * Object.fromEntries knows its keys only as strings, and the cast brings back the exact ones.
 * `read` runs once per key, so each list gets an array of its own.
 */
const each = <Key extends string, Value>(keys: readonly Key[], read: (key: Key) => Value) =>
  Object.fromEntries(keys.map((key) => [key, read(key)])) as Record<Key, Value>;

/**
 * The blanks come first and the real defaults after them, since the later entry wins. The arrays
 * in here are shared by forms that copy this object shallowly, so change them by replacing, not by
 * pushing.
 */
export const PROMO_DEFAULTS: PromoForm = {
  ...each(TEXTS, () => ''),
  ...each(PROMO_LISTS, () => []),
  ...each(PROMO_FLAGS, () => false),
  id: 0,
  slabs: [],
  services: ['addmoney'],
  btype: 'percent',
  per_user: '1',
  claim_minutes: String(USUAL_CLAIM_MINUTES),
};

/**
 * Amounts lose their trailing zeros, "50.00" becoming "50", and zero or null becomes an empty
 * field. A time such as "2028-03-31 10:00:00" is cut to "2028-03-31T10:00", the form a
 * datetime-local input takes. Hours use `??`, so hour 0 stays "0". `per_user` and `claim_minutes`
 * must follow the spreads to replace the general reading: the first shows its zero as "0", the
 * second falls back to the usual minutes.
 */
export const promoFormFromRow = (row: PromoCode): PromoForm => ({
  ...each(NUMBERS, (key) => String(Number(row[key]) || '')),
  ...each(WORDS, (key) => row[key] ?? ''),
  ...each(NAMES, (key) => members_of(row[key]).join(', ')),
  ...each(TIMES, (key) => (row[key] ?? '').slice(0, 16).replace(' ', 'T')),
  ...each(HOURS, (key) => String(row[key] ?? '')),
  ...each(PROMO_LISTS, (key) => members_of(row[key])),
  ...each(PROMO_FLAGS, (key) => row[key] === 1),
  id: Number(row.id),
  btype: row.btype === 'percent' ? 'percent' : 'flat',
  slabs: stored_steps(row.slabs),
  per_user: String(row.per_user ?? 0),
  claim_minutes: String(row.claim_minutes || USUAL_CLAIM_MINUTES),
});

// biome-ignore format: a table
export const PROMO_TEMPLATES: [name: string, hint: string, fields: Partial<PromoForm>][] = [
  ['Welcome bonus', 'First Add Money, flat ₹, once', { btype: 'flat', value: '50', min_amount: '500', first_only: true, is_public: true, tag: 'NEW', title: 'Welcome gift on your first Add Money' }],
  ['Add Money cashback', '% bonus with a cap', { value: '2', max_bonus: '100', min_amount: '1000', per_user: '0', per_user_day: '1', title: 'Cashback on Add Money' }],
  ['Big spender steps', 'More amount, more %', { value: '1', slabs: [{ min: '1000', value: '1' }, { min: '5000', value: '2' }, { min: '20000', value: '3' }], max_bonus: '500', per_user: '0', per_user_day: '1', title: 'Add more, get more' }],
  ['Weekend special', 'Sat & Sun only', { services: ['mobile', 'dth', 'googleplay'], value: '1', max_bonus: '50', days: ['6', '0'], per_user: '0', per_user_day: '2', is_public: true, tag: 'WEEKEND', title: 'Weekend recharge bonus' }],
  ['Google Play offer', 'Flat bonus on a code', { services: ['googleplay'], btype: 'flat', value: '5', min_amount: '100', per_user: '0', per_user_day: '1', is_public: true, title: 'Bonus on Google Play codes' }],
  ['Win-back', 'Old customers, once a month', { services: ['mobile', 'dth', 'bills'], btype: 'flat', value: '10', min_orders: '3', per_user: '0', per_user_month: '1', title: 'We missed you' }],
];
