import { maybe_paise, money, paise, rupees, short_rupees } from '../../../contract/money.ts';
import { each_rate, MEMBER_RATES, type MemberRates } from '../../../contract/team.ts';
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
