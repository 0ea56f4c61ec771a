/*
 * Reads a member's own sales and what he earned from his team's, always by his user id. A list for
 * a range of days mixes both kinds in one shape, while the latest sales hold his own alone. The
 * sums are taken over all rows and do not depend on how long the lists are.
 */
import { money } from '../../contract/money.ts';
import type { Earnings, MemberSale, TeamShare } from '../../contract/shop.ts';
import { fetch_all, fetch_one, fetch_value } from '../database/sql.ts';
import { WAITING } from './sales.ts';

/**
 * Ends in its WHERE, so the callers can add further conditions or an order straight after it; the
 * user id stays the first value.
 */
const SALES =
  'SELECT id, campaign_name, txn_date, status, sale_amount, share, credited FROM cl_txn WHERE user_id = ?';
const TEAM = 'FROM cl_up up JOIN cl_txn t ON t.id = up.txn_id WHERE up.user_id = ?';
/**
 * The sale's id settles rows credited at the same moment, so a list cut by LIMIT stays the same
 * from call to call.
 */
const NEWEST = 'ORDER BY up.credited_at DESC, up.txn_id DESC';

export const latest_sales = (user_id: number) =>
  fetch_all<MemberSale>(`${SALES} ORDER BY id DESC LIMIT 100`, [user_id]);

/** His sales of these days, and among them what he got of his team's. */
export async function sales_between(user_id: number, { from, to }: { from: string; to: string }) {
  // Both statements take the same three values in the same order.
  const asked = [user_id, from, to];
  const own = await fetch_all<MemberSale>(
    `${SALES} AND txn_date BETWEEN ? AND ? ORDER BY id DESC LIMIT 500`,
    asked,
  );
  // Gives a team share the shape of a sale. The 't' before the id keeps it apart from an own sale:
  // 12 and t12 can stand in one list. credited_at holds a time, so the range runs up to the start
  // of the day after `to`; a plain BETWEEN would lose most of the last day.
  const team = await fetch_all<MemberSale>(
    `SELECT CONCAT('t', t.id) AS id, CONCAT(t.campaign_name, ' (team: ', up.from_user, ')') AS campaign_name,
       DATE(up.credited_at) AS txn_date, 'paid' AS status, NULL AS sale_amount, up.amount AS share, 1 AS credited
     ${TEAM} AND up.credited_at >= ? AND up.credited_at < ? + INTERVAL 1 DAY ${NEWEST} LIMIT 500`,
    asked,
  );
  // Newest day first. The sort is stable, so within a day own sales stay ahead of the team's. Each
  // query stops at 500, so the list has at most 1000 rows.
  return [...own, ...team].sort((one, other) => other.txn_date!.localeCompare(one.txn_date!));
}

export async function earnings(user_id: number): Promise<Earnings> {
  // Without any sales both sums are null in the one row that comes back, and Number(null) makes
  // `waiting` 0.
  const own = await fetch_one(
    `SELECT SUM(IF(credited = 1, share, 0)) AS earned, SUM(${WAITING}) AS waiting FROM cl_txn t WHERE user_id = ?`,
    [user_id],
  );
  // The team list ends at 100 rows, but team_earned adds up all of them, so it can be more than
  // the list shows.
  return {
    earned: money(own?.earned),
    waiting: Number(own?.waiting),
    team: await fetch_all<TeamShare>(
      `SELECT up.amount, up.credited_at, up.from_user, t.campaign_name ${TEAM} ${NEWEST} LIMIT 100`,
      [user_id],
    ),
    team_earned: money(await fetch_value('SELECT SUM(amount) FROM cl_up WHERE user_id = ?', [user_id])),
  };
}
