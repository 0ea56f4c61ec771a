// The last days in figures. Each thing counts on the day when it happened: a sale when it was made, its commission
// when the store confirmed it, a payout when it was credited. So the payouts of a period are those of the ledger.

import { minus, paise, plus, rupees } from '../../../contract/money.ts';
import type { ShopFigures } from '../../../contract/shop-desk.ts';
import { fetch_all, fetch_one } from '../../database/sql.ts';
import { count_if, sum_if } from '../../database/sums.ts';
import { out } from '../../frame/answer.ts';
import { today } from '../../frame/clock.ts';
import { param_int } from '../../frame/input.ts';
import { PAYABLE } from '../payouts.ts';
import { cl_settings } from '../rules.ts';
import { CONFIRMED, UNMATCHED, WAITING } from '../sales.ts';

/**
 * Both day expressions need cl_txn under the alias t. A sale without a date of its own counts on
 * the day in seen_at.
 */
const SOLD_ON = 'COALESCE(t.txn_date, DATE(t.seen_at))';
const CONFIRMED_ON = 'DATE(COALESCE(t.ready_at, t.seen_at))';

/**
 * Builds the SQL conditions that the queries below share. Today counts as one of the days, so 7
 * gives INTERVAL 6 DAY. The number goes into the SQL as it is, so callers must pass a whole number
 * of their own choosing. A row passes "any" if one of its three events lies in the period, and
 * "takings" then tests each event again: a sale made earlier but credited now adds to paid and not
 * to sales.
 */
function period(days: number) {
  const since = `>= CURDATE() - INTERVAL ${days - 1} DAY`;
  const sold = `${SOLD_ON} ${since}`;
  const confirmed = `${CONFIRMED} AND ${CONFIRMED_ON} ${since}`;
  const paid = `t.credited = 1 AND t.credited_at ${since}`;
  return {
    since,
    sold,
    confirmed,
    paid,
    any: `(${sold} OR ${confirmed} OR ${paid})`,
    takings: `${count_if(sold)} AS sales, ${sum_if(sold, 't.sale_amount')} AS sale_amt,
      ${sum_if(confirmed, 't.commission')} AS commission, ${sum_if(paid, 't.share')} AS paid`,
  };
}

type Period = ReturnType<typeof period>;
/**
 * The row type of a list in ShopFigures, so that each query below is typed by the contract.
 */
type Rows<Name extends keyof ShopFigures> = ShopFigures[Name] extends Array<infer Row> ? Row : never;

/**
 * Each of the three subqueries is an aggregate without GROUP BY and gives exactly one row, so
 * joining them without a condition gives one row too, even when the tables are empty.
 */
async function funnel({ since, sold, confirmed, paid, takings }: Period): Promise<ShopFigures['funnel']> {
  // Sales made in the period that still wait; older waiting ones are left out here.
  const pending = `${sold} AND ${WAITING}`;
  const all = (await fetch_one<ShopFigures['funnel']>(
    `SELECT * FROM (
       SELECT COUNT(*) AS clicks, COUNT(DISTINCT user_id) AS clickers FROM cl_clicks WHERE created_at ${since}
     ) visits, (
       SELECT ${takings}, ${count_if(confirmed)} AS confirmed_n, ${count_if(paid)} AS paid_n,
         ${count_if(pending)} AS pending_n, ${sum_if(pending, 't.commission')} AS pending_comm
       FROM cl_txn t
     ) sold, (SELECT ${sum_if(`credited_at ${since}`, 'amount')} AS up_paid FROM cl_up) team`,
  ))!;
  // Commission of 100.00 with 60.00 paid to members and 15.00 to teams leaves 25.00. The payouts
  // may belong to sales confirmed before the period, so this is not the profit on one set of
  // sales.
  return { ...all, profit: rupees(minus(paise(all.commission), plus(paise(all.paid), paise(all.up_paid)))) };
}

/**
 * Open work does not depend on the chosen period. With auto_pay on, payable sales need nobody, so
 * their count is a plain 0.
 */
const todo = () =>
  fetch_one<ShopFigures['todo']>(
    `SELECT ${count_if(UNMATCHED)} AS unmatched, ${cl_settings().auto_pay ? 0 : count_if(PAYABLE)} AS manual,
       ${count_if(`${WAITING} AND ${SOLD_ON} < CURDATE() - INTERVAL 60 DAY`)} AS stuck
     FROM cl_txn t WHERE t.credited = 0`,
  );

async function by_day(days: number, { since, sold, confirmed }: Period): Promise<ShopFigures['by_day']> {
  // The query must name its day d and its figure n and end with its WHERE, because the grouping is
  // appended here. Days on which nothing happened are missing from the map.
  const daily = async (sql: string) =>
    new Map((await fetch_all<{ d: string; n: string }>(`${sql} GROUP BY d`)).map(({ d, n }) => [d, n]));
  const clicks = await daily(
    `SELECT DATE(created_at) AS d, COUNT(*) AS n FROM cl_clicks WHERE created_at ${since}`,
  );
  const sales = await daily(`SELECT ${SOLD_ON} AS d, COUNT(*) AS n FROM cl_txn t WHERE ${sold}`);
  const earned = await daily(
    `SELECT ${CONFIRMED_ON} AS d, SUM(commission) AS n FROM cl_txn t WHERE ${confirmed}`,
  );
  // Runs from the oldest day to today: with 7 days, the first entry lies six days back and the
  // last none. Missing days are filled with zeros, so the list has the full length. Commission
  // stays the string that the database gave.
  return Array.from({ length: days }, (_, at) => today(Date.now() - (days - 1 - at) * 86_400_000)).map(
    (d) => ({
      d,
      clicks: Number(clicks.get(d) ?? 0),
      sales: Number(sales.get(d) ?? 0),
      commission: earned.get(d) ?? '0.00',
    }),
  );
}

export async function shop_dashboard() {
  // A missing or different number falls back to 30 days.
  const days = [7, 90].includes(param_int('days')) ? param_int('days') : 30;
  const last = period(days);
  const { since, any, takings } = last;
  // The LEFT JOIN keeps sales whose store is not in cl_campaigns; they show the name stored with
  // the sale.
  const with_stores = `cl_txn t LEFT JOIN cl_campaigns c ON c.id = t.campaign_id WHERE ${any}`;
  // Brands are cut to ten before their clicks are counted, and sorted again outside because a
  // derived table's order is not kept. Categories group by the first output column, so sales
  // without a store join those with an empty category.
  return out(true, 'Successfully', {
    funnel: await funnel(last),
    todo: (await todo())!,
    by_day: await by_day(days, last),
    brands: await fetch_all<Rows<'brands'>>(
      `SELECT best.*, (SELECT COUNT(*) FROM cl_clicks WHERE campaign_id = best.campaign_id AND created_at ${since}) AS clicks
       FROM (
         SELECT t.campaign_id, COALESCE(c.name, MAX(t.campaign_name)) AS name, COALESCE(c.image, '') AS image,
           COALESCE(c.category, '') AS category, ${takings}
         FROM ${with_stores} GROUP BY t.campaign_id ORDER BY commission DESC, sales DESC LIMIT 10
       ) best ORDER BY commission DESC, sales DESC`,
    ),
    cats: await fetch_all<Rows<'cats'>>(
      `SELECT COALESCE(c.category, '') AS category, ${takings}
       FROM ${with_stores} GROUP BY 1 ORDER BY commission DESC, sales DESC LIMIT 10`,
    ),
    top_clicks: await fetch_all<Rows<'top_clicks'>>(
      `SELECT k.campaign_id, c.name, k.clicks FROM (
         SELECT campaign_id, COUNT(*) AS clicks FROM cl_clicks WHERE created_at ${since} GROUP BY campaign_id
       ) k JOIN cl_campaigns c ON c.id = k.campaign_id ORDER BY k.clicks DESC, c.name LIMIT 10`,
    ),
    users: await fetch_all<Rows<'users'>>(
      `SELECT u.username, u.owner_name, ${takings} FROM cl_txn t JOIN loginusers u ON u.id = t.user_id
       WHERE ${any} GROUP BY u.id ORDER BY paid DESC, sales DESC LIMIT 10`,
    ),
  } satisfies ShopFigures);
}
