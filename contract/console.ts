// What the service counts and finds for the office, and the console has a place for.

/** What waits for somebody's work. */
// biome-ignore format: a list of words
export const WAITING = [
  'addmoney', 'recharges', 'kyc', 'users', 'complaints', 'nsdl', 'utipan', 'findpan', 'coupons', 'psa', 'bank',
  'panapi', 'disputes', 'payouts',
] as const;

export type WaitingKey = (typeof WAITING)[number];
export type WaitingCounts = Partial<Record<WaitingKey, number>>;

/** Where the search over everything looks. */
export type SearchedKey =
  | 'users'
  | 'recharges'
  | 'wallet'
  | 'pan2'
  | 'nsdl'
  | 'paper_pan'
  | 'findpan'
  | 'tokens'
  | 'bank'
  | 'upiatm'
  | 'gifts';
