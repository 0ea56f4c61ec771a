import { maybe_paise, money, paise, rupees, short_rupees } from '../../../contract/money.ts';
import { each_rate, MEMBER_RATES, type MemberRates } from '../../../contract/team.ts';
import { fetch_one, fetch_value } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { ApiException } from '../../frame/answer.ts';
import { param } from '../../frame/input.ts';

export const own_rates = (account: Account): MemberRates => each_rate((key) => money(account[key]));

const bad_rate = (words: string) => new ApiException(words, 'BAD_RATE');

/** The rates that a leader gives a user. He must earn on both coupons and, when `strict`, on everything. */
export function team_rates(leader: Account, { strict }: { strict: boolean }): MemberRates {
  const rates = own_rates(leader);
  for (const { key, most } of MEMBER_RATES) {
    const [mine, given] = [paise(rates[key]), maybe_paise(param(key))];
    if (given === null || given < 0 || given > paise(most))
      throw bad_rate(`Invalid rate for ${key} (maximum ${most}).`);
    const above = strict || key.endsWith('_coupon');
    if (above ? given <= mine : given < mine)
      throw bad_rate(
        `Rate for ${key} must be ${above ? 'above' : 'at least'} your own rate (${short_rupees(mine)}).`,
      );
    rates[key] = rupees(given);
  }
  return rates;
}

/** The same inside the transaction that stores them: the leader's own may be raised in this very moment. */
export async function held_team_rates(leader: Account, terms: { strict: boolean }): Promise<MemberRates> {
  const columns = MEMBER_RATES.map(({ key }) => key).join();
  const now = await fetch_one(`SELECT ${columns} FROM loginusers WHERE id = ? FOR UPDATE`, [leader.id]);
  return team_rates({ ...leader, ...now }, terms);
}

/**
 * An NSDL margin is counted from the price of the account just below. Raised above what his shops pay, a member
 * would bring his leader more than their sales hold, and the company would pay the rest. The other four rates
 * price no sale.
 */
export async function refuse_price_above_users(member: Account, { p_nsdl }: MemberRates): Promise<void> {
  const price = (sql: string, value: string | number) =>
    fetch_value(sql, [value]).then((stored) => paise(stored ?? 0));
  const before = await price('SELECT p_nsdl FROM loginusers WHERE id = ?', member.id);
  const lowest = await price(
    'SELECT MIN(p_nsdl) FROM loginusers WHERE createby = ? AND p_nsdl > 0',
    member.username,
  );
  if (lowest > 0 && paise(p_nsdl) > Math.max(before, lowest))
    throw bad_rate(
      `Rate for p_nsdl must not be above what this user's own users pay (${short_rupees(lowest)}).`,
    );
}
