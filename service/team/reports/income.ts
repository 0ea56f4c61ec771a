/*
 * Works out what a member earned in a period, from his own orders and gift cards, the commissions
 * of his team, and bonus credits. The sources are brought into one list of parts, each holding a
 * service, a day and an amount in paise. The full report groups that same list by service, by day
 * and by kind, which is why its totals agree with one another. The summary takes a shorter way and
 * reads two lists by day straight from SQL.
 */
import { NOTHING, type Paise, paise, plus, rupees } from '../../../contract/money.ts';
import {
  BONUSES,
  INCOME_SERVICES,
  type Income,
  type IncomeKind,
  type IncomeServiceKey,
} from '../../../contract/reports.ts';
import { fetch_all, type Row } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { SIGNED_AMOUNT } from '../../money/ledger.ts';
import { own_ledger } from '../../money/own-ledger.ts';
import { commissions_of } from './busy-days.ts';
import { best_accounts, by_day, commission_rows, type Days, ranked, total, within } from './commissions.ts';

/** What one service brought on one day. `charges` is what the member paid above the face value. */
type Part = { service: IncomeServiceKey; day: string; orders: number; amount: Paise } & Partial<
  Record<'volume' | 'charges', Paise>
>;

/**
 * The service is cast and not checked, so a query must yield keys of `INCOME_SERVICES`, or the
 * lookup of its kind fails later. The bonus query selects no volume or charges, and these become
 * 0.
 */
const part_of = (row: Row): Part => ({
  service: row.service as IncomeServiceKey,
  day: String(row.day),
  orders: Number(row.orders),
  amount: paise(row.earned),
  volume: paise(row.volume ?? 0),
  charges: paise(row.charges ?? 0),
});

/**
 * Gains and losses are parted order by order, before the sum, so they never cancel out: margins of
 * 3.00 and -2.50 give 3.00 earned and 2.50 charges, not 0.50. Both arguments are SQL expressions
 * and go into the text as they are.
 */
const order_sums = (face: string, margin: string) =>
  `COUNT(*) AS orders, SUM(${face}) AS volume, SUM(GREATEST(${margin}, 0)) AS earned,
   SUM(GREATEST(-(${margin}), 0)) AS charges`;

/**
 * It starts at the table name and expects three values in this order: the member's id, the first
 * day and the last day.
 */
const SOLD = "recharges WHERE user_id = ? AND date BETWEEN ? AND ? AND status = 'success'";

/**
 * An order without an operator type counts as mobile, and any type not named here falls to bills.
 * MIN(id) puts the groups in the order of their first sale.
 */
const own_orders = ({ id }: Account, { from, to }: Days) =>
  fetch_all(
    `SELECT CASE WHEN COALESCE(operator_type, '') IN ('', 'MOBILE', 'GOOGLEPLAY') THEN 'own_mobile'
       WHEN operator_type = 'DTH' THEN 'own_dth' ELSE 'own_bills' END AS service,
       date AS day, ${order_sums('amount', 'amount - debit_amt')}
     FROM ${SOLD} GROUP BY service, day ORDER BY MIN(id)`,
    [id, from, to],
  );

/**
 * The id is bound before the two ends, because `user_id` stands first in the text. `earn` is
 * already the margin, so nothing is subtracted.
 */
function own_gifts({ id }: Account, days: Days) {
  const [in_time, ...ends] = within('created_at', days);
  return fetch_all(
    `SELECT 'own_gift' AS service, DATE(created_at) AS day, ${order_sums('face', 'earn')}
     FROM gift_orders WHERE user_id = ? AND ${in_time} AND status = 'success' GROUP BY day`,
    [id, ...ends],
  );
}

/**
 * This limits the list of single credits, never the sums beside it.
 */
const OFFERS_LISTED = 500;
/**
 * The filter and the CASE below are both made from `BONUSES`, so a mode that is let in also has a
 * service. Its keys are quoted as they are and must not contain a quote mark.
 */
const BONUS_MODES = Object.keys(BONUSES)
  .map((mode) => `'${mode}'`)
  .join();
/** In SQL. */
const BONUS_SERVICE = `CASE ${Object.entries(BONUSES)
  .map(([mode, service]) => `WHEN mode = '${mode}' THEN '${service}'`)
  .join(' ')} END`;

async function bonuses({ username }: Account, days: Days) {
  const [in_time, ...ends] = within('date_time', days);
  // An activation fee that somebody got back himself is no income.
  const rows = `${await own_ledger()} WHERE user = ? AND ${in_time} AND mode IN (${BONUS_MODES})
    AND type = 'credit' AND status = 'success' AND (mode <> 'IDACTIVE' OR bank <> user)`;
  // `rows` is shared by both queries, so they bind the same values: the username, then the ends of
  // the period.
  const sums = await fetch_all(
    `SELECT ${BONUS_SERVICE} AS service, DATE(date_time) AS day, COUNT(*) AS orders, SUM(amount) AS earned
     FROM ${rows} GROUP BY service, day ORDER BY MAX(id) DESC`,
    [username, ...ends],
  );
  // Without a sum there is no credit to list, which saves the second query.
  if (sums.length === 0) return { sums, newest: [] };
  // The inner query picks the newest ids, and the join then reads their rows. The order is
  // repeated outside because the join does not promise to keep it.
  const newest = await fetch_all<Income['offers'][number]>(
    `SELECT date_time, UPPER(mode) AS mode, amount, remark
     FROM (SELECT id FROM ${rows} ORDER BY date_time DESC, id DESC LIMIT ${OFFERS_LISTED}) page
     JOIN paymentreq USING (id) ORDER BY date_time DESC, id DESC`,
    [username, ...ends],
  );
  return { sums, newest };
}

const of_kind = (parts: Part[], kind: IncomeKind) =>
  rupees(total(parts.filter(({ service }) => INCOME_SERVICES[service][1] === kind)));

/**
 * A commission part need not have a volume or charges, and then adds nothing.
 */
const sum_of = (parts: Part[], what: 'volume' | 'charges') =>
  rupees(parts.reduce((sum, part) => plus(sum, part[what] ?? NOTHING), NOTHING));

/** Everything that a member earned in these days, by service and by day. */
export async function income_report(member: Account, days: Days): Promise<Income> {
  const own = [...(await own_orders(member, days)), ...(await own_gifts(member, days))];
  const commissions = await commissions_of(member.username, days);
  const offers = await bonuses(member, days);
  // Commissions come with a count of credits, which stands in for the number of orders.
  const parts: Part[] = [
    ...own.map(part_of),
    ...commissions.map((earned) => ({ ...earned, orders: earned.credits })),
    ...offers.sums.map(part_of),
  ];
  // Charges are shown beside the total and not taken off it: an order that cost 2.50 above face
  // value adds 0.00 income and 2.50 `extra_charges`.
  return {
    ...days,
    total: rupees(total(parts)),
    own_total: of_kind(parts, 'own'),
    team_total: of_kind(parts, 'team'),
    other_total: of_kind(parts, 'other'),
    extra_charges: sum_of(parts, 'charges'),
    services: ranked(parts, ({ service }) => service).map(({ key, group, amount }) => ({
      key,
      label: INCOME_SERVICES[key][0],
      kind: INCOME_SERVICES[key][1],
      orders: group.reduce((count, { orders }) => count + orders, 0),
      volume: sum_of(group, 'volume'),
      income: rupees(amount),
    })),
    days: by_day(parts).map(({ key, group, amount }) => ({
      date: key,
      own: of_kind(group, 'own'),
      team: of_kind(group, 'team'),
      other: of_kind(group, 'other'),
      total: rupees(amount),
    })),
    offers: offers.newest,
    top_users: best_accounts(commissions, member.username, 10).map(({ key, amount }) => ({
      username: key,
      amount: rupees(amount),
    })),
  };
}

/** The margins of his own recharges and his commissions, each day by day. */
export async function income_summary({ id, username }: Account, days: Days) {
  const [where, ...values] = commission_rows(username, days);
  // Here a loss does reduce the margin of its day: 3.00 and -2.50 give 0.50, while the full report
  // shows 3.00 earned and 2.50 charged.
  return {
    recharge_margin: await fetch_all(
      `SELECT date, COUNT(*) AS txns, SUM(amount) AS volume, SUM(amount - debit_amt) AS margin
       FROM ${SOLD} GROUP BY date ORDER BY date DESC`,
      [id, days.from, days.to],
    ),
    commission: await fetch_all(
      `SELECT DATE(date_time) AS date, SUM(${SIGNED_AMOUNT}) AS commission
       FROM ${await own_ledger()} WHERE ${where} GROUP BY date ORDER BY date DESC`,
      values,
    ),
  };
}
