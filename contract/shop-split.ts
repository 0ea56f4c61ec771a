// Who gets what of the commission on one sale. The payout and the office's calculator both ask here.

import { minus, NOTHING, type Paise, paise, rate } from './money.ts';

/** The kinds of account that can have a team share. */
export const UP_TYPES = ['distributor', 'supdistributor', 'wluser', 'apipartner'] as const;

export type SplitRules = {
  /** Rupees. */
  min_credit: number;
  /** Rupees; 0 is no cap. */
  max_credit: number;
  /** Percent of the commission, by the receiver's kind of account. */
  up: Partial<Record<string, number>>;
};

/** Rounded down: the shares of one commission must never come to more than it is. */
const part_of = (commission: Paise, percent: number): Paise =>
  Number((BigInt(commission) * BigInt(rate(percent))) / 1_000_000n) as Paise;

export function buyer_share(commission: Paise, pct: number, { min_credit, max_credit }: SplitRules) {
  const whole = part_of(commission, pct);
  const capped = max_credit > 0 && whole > paise(max_credit);
  const share = capped ? paise(max_credit) : whole;
  const too_small = share < paise(min_credit);
  return { amount: too_small ? NOTHING : share, capped, too_small };
}

/** The nearest parent claims first, and all together take no more than the buyer has left. */
export function cl_upline_shares<Member extends { usertype: string }>(
  parents: readonly Member[],
  commission: Paise,
  paid_to_buyer: Paise,
  { up }: SplitRules,
): Array<{ member: Member; pct: number; amount: Paise }> {
  let left = minus(commission, paid_to_buyer);
  return parents.flatMap((member) => {
    const pct = up[member.usertype] ?? 0;
    const amount = Math.min(part_of(commission, pct), left) as Paise;
    left = minus(left, amount);
    return amount > 0 ? [{ member, pct, amount }] : [];
  });
}
