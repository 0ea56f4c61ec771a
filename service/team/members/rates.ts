import { maybe_paise, money, paise, rupees, short_rupees } from '../../../contract/money.ts';
import { LOWEST_PRICES } from '../../../contract/sites.ts';
import { each_rate, HIGHEST_NSDL_RATE, type MemberRates } from '../../../contract/team.ts';
import { lowest_rate_below } from '../../accounts/levels.ts';
import { fetch_value } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { ApiException } from '../../frame/answer.ts';
import { param } from '../../frame/input.ts';
import { lock_user } from '../../money/ledger.ts';
import { upline_chain } from '../../money/upline.ts';

export const own_rates = (account: Account): MemberRates => each_rate((key) => money(account[key]));

const bad_rate = (words: string) => new ApiException(words, 'BAD_RATE');

/**
 * What a leader lets a user pay for an NSDL PAN. When `strict`, he must earn on it. Where the office has ended his own sale
 * he has no rate, and the next one above him holds: below that the company would pay for his team's applications. Beside an
 * older portal nobody may have one.
 */
export async function nsdl_rate(
  leader: Account,
  { strict }: { strict: boolean },
): Promise<Pick<MemberRates, 'p_nsdl'>> {
  const given = maybe_paise(param('p_nsdl'));
  if (given === null || given < 0 || given > paise(HIGHEST_NSDL_RATE))
    throw bad_rate(`Invalid rate for NSDL PAN (maximum ${HIGHEST_NSDL_RATE}).`);
  const rates = (await upline_chain(leader)).map(({ p_nsdl }) => paise(p_nsdl ?? 0));
  const paid = rates.find((rate) => rate > 0);
  const least = paid ?? paise(LOWEST_PRICES.p_nsdl);
  const payers = rates[0] === paid ? 'your own rate' : 'the rate above you';
  const whose = paid ? payers : 'the lowest price';
  const must_earn = strict && paid !== undefined;
  // Neither of them sells any.
  const has_none = !strict && given === 0 && rates[0] === 0;
  if (!has_none && (must_earn ? given <= least : given < least))
    throw bad_rate(
      `Rate for NSDL PAN must be ${must_earn ? 'above' : 'at least'} ${whose} (${short_rupees(least)}).`,
    );
  return { p_nsdl: rupees(given) };
}

/** The same inside the transaction that stores it: the leader's own may be raised in this very moment. */
export async function held_nsdl_rate(leader: Account, terms: { strict: boolean }) {
  await lock_user(leader);
  return nsdl_rate(leader, terms);
}

/**
 * An NSDL margin is counted from the price of the account just below. Raised above what his shops pay, a member
 * would bring his leader more than their sales hold, and the company would pay the rest.
 */
export async function refuse_price_above_users(
  member: Account,
  { p_nsdl }: Pick<MemberRates, 'p_nsdl'>,
): Promise<void> {
  const before = paise((await fetch_value('SELECT p_nsdl FROM loginusers WHERE id = ?', [member.id])) ?? 0);
  const lowest = await lowest_rate_below(member);
  if (lowest > 0 && paise(p_nsdl) > Math.max(before, lowest))
    throw bad_rate(
      `Rate for NSDL PAN must not be above what this user's own users pay (${short_rupees(lowest)}).`,
    );
}
