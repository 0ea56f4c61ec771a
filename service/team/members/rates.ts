import { maybe_paise, money, type Paise, paise, rupees, short_rupees } from '../../../contract/money.ts';
import { LOWEST_PRICES } from '../../../contract/sites.ts';
import { each_rate, HIGHEST_RATES, MEMBER_RATES, type MemberRates } from '../../../contract/team.ts';
import { lowest_rate_below } from '../../accounts/levels.ts';
import type { Account } from '../../frame/account.ts';
import { ApiException } from '../../frame/answer.ts';
import { param, was_sent } from '../../frame/input.ts';
import { upline_chain } from '../../money/upline.ts';

export const own_rates = (account: Account): MemberRates => each_rate((key) => money(account[key]));

const bad_rate = (words: string) => new ApiException(words, 'BAD_RATE');

/** What a leader pays for an NSDL PAN, or the next one above who pays for any: for less the company would pay the rest. */
async function nsdl_price(leader: Account): Promise<Paise> {
  const prices = (await upline_chain(leader)).map(({ p_nsdl }) => paise(p_nsdl ?? 0));
  return prices.find((price) => price > 0) ?? paise(LOWEST_PRICES.p_nsdl);
}

/**
 * The rates that a leader gives a user, of which a request may leave out any. He must earn on both coupons and, when
 * `strict`, on everything; but where he pays the highest price himself his users may pay the same.
 */
export async function team_rates(
  leader: Account,
  { strict = false, before }: { strict?: boolean; before?: Account },
): Promise<Partial<MemberRates>> {
  const rates: Partial<MemberRates> = {};
  for (const key of MEMBER_RATES) {
    const [given, most] = [maybe_paise(param(key)), HIGHEST_RATES[key]];
    // The standard NSDL price of a new account may be below its leader's.
    if (!was_sent(key) && !(strict && key === 'p_nsdl')) continue;
    if (before && given === paise(before[key] ?? 0)) continue;
    if (given === null || given < 0 || given > paise(most))
      throw bad_rate(`Invalid rate for ${key} (maximum ${most}).`);
    const own = paise(leader[key] ?? 0);
    const mine = key === 'p_nsdl' ? await nsdl_price(leader) : own;
    const above = (strict || key.endsWith('_coupon')) && mine === own && mine < paise(most);
    if (above ? given <= mine : given < mine)
      throw bad_rate(
        `Rate for ${key} must be ${above ? 'above' : 'at least'} ${own > 0 ? 'your own rate' : 'the lowest price'} (${short_rupees(mine)}).`,
      );
    rates[key] = rupees(given);
  }
  return rates;
}

/**
 * An NSDL margin is counted from the price of the account just below. Above what his shops pay, a member's price would
 * bring his leader more than their sales hold.
 */
export async function refuse_price_above_users(
  member: Account,
  { p_nsdl }: Partial<MemberRates>,
): Promise<void> {
  const lowest = await lowest_rate_below(member);
  if (p_nsdl && lowest > 0 && paise(p_nsdl) > lowest)
    throw bad_rate(
      `Rate for p_nsdl must not be above what this user's own users pay (${short_rupees(lowest)}).`,
    );
}
