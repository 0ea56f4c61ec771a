/*
 * Gathers a member's referral link, the friends who registered with it and what they earned him.
 * Three queries feed the answer: the newest friends, the counts over all friends, and the rewards
 * in the ledger summed per friend. The rewards are joined to the friends in memory by user name,
 * and the total is added up from the rewards themselves, so friends beyond the newest still count
 * in it.
 */
import { money, paise, plus, rupees } from '../../../contract/money.ts';
import { masked_mobile } from '../../../contract/numbers.ts';
import type { Referral, Referrals } from '../../../contract/team.ts';
import { begin_report } from '../../database/reports.ts';
import { fetch_all, fetch_one } from '../../database/sql.ts';
import { count_if } from '../../database/sums.ts';
import type { Account } from '../../frame/account.ts';
import { app_url, site } from '../../frame/site.ts';

const NEWEST = 200;

type Friend = Pick<Account, 'username' | 'owner_name' | 'mobile_no' | 'date_time' | 'status'>;

/**
 * An account without a number gives an empty text.
 */
const masked = (mobile: string | null) => (mobile ? masked_mobile(mobile) : '');

/**
 * A member's link, and who has registered with it, the newest by name: the figures count all. He learns neither their
 * user names nor their numbers.
 */
export async function referrals(member: Account): Promise<Referrals> {
  begin_report();
  const friends = await fetch_all<Friend>(
    `SELECT username, owner_name, mobile_no, date_time, status FROM loginusers
     WHERE refer_id = ? ORDER BY id DESC LIMIT ${NEWEST}`,
    [member.id],
  );
  // An aggregate without GROUP BY gives one row even when nobody has registered, which is why
  // `counts` can be taken as present below.
  const counts = await fetch_one<Pick<Referrals, 'total' | 'active'>>(
    `SELECT COUNT(*) AS total, ${count_if("status = 'approved'")} AS active FROM loginusers WHERE refer_id = ?`,
    [member.id],
  );
  const rewards = await fetch_all<{ bank: string; earned: string }>(
    `SELECT bank, SUM(amount) AS earned FROM paymentreq
     WHERE user = ? AND mode = 'REFER' AND type = 'credit' AND status = 'success' GROUP BY bank`,
    [member.username],
  );
  const earned_for = new Map(rewards.map(({ bank, earned }) => [bank, earned]));
  // The user name is taken out here to look up the reward and does not go into the row. A friend
  // without a reward shows 0.00.
  const referred = friends.map(
    ({ username, mobile_no, ...friend }): Referral => ({
      ...friend,
      mobile_no: masked(mobile_no),
      earned: money(earned_for.get(username)),
    }),
  );
  return {
    link: `${app_url()}/#/register?refer_id=${member.id}`,
    name: member.owner_name,
    code: String(member.id),
    refer_rate: (await site()).refer_rate ?? 0,
    referred,
    ...counts!,
    earned: rupees(plus(...rewards.map(({ earned }) => paise(earned)))),
  };
}
