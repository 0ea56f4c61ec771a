/*
 * Sums up sales by service, operator, account and state. The reports by service, by seller and by
 * state all start from the union of sources in sales.ts, so a source added there reaches each of
 * them; operators are read from `recharges` and wallet loads from `paymentreq`. A `Condition` is
 * SQL text followed by its values, and the text is wrapped in further queries while the values are
 * passed on unchanged. A wrapper that adds a placeholder must therefore put its value in the
 * matching place.
 */
import { state_name } from '../../../contract/indian-states.ts';
import { paise, rupees } from '../../../contract/money.ts';
import { operator_words } from '../../../contract/recharge.ts';
import type { Condition } from '../../database/conditions.ts';
import { key_from } from '../../database/forced-key.ts';
import { fetch_all, type Row } from '../../database/sql.ts';
import { count_if } from '../../database/sums.ts';
import { SAVED } from '../../money/own-ledger.ts';
import { type Days, ranked, within } from '../../team/reports/commissions.ts';
import { IS_MEMBER } from '../accounts.ts';
import { of_every_source, sold_by_accounts } from './sales.ts';

/** Orders and amounts are those that succeeded; the note tells of the others. */
export async function by_service(days: Days) {
  const [sums, ...values] = await of_every_source(
    days,
    ({ table, service, amount, sold, pending, alike }, rows) => {
      // `every` counts failed orders too, but `total` adds the amounts of sold ones only.
      const figures = `COUNT(*) AS every, SUM(${sold}) AS sold, SUM(${pending}) AS pending,
      SUM(IF(${sold}, ${amount}, 0)) AS total FROM ${rows}`;
      if (!alike) return `SELECT ${service} AS service, ${figures} GROUP BY service`;
      // Summed in the key; one order of each heap tells its service.
      return `SELECT ${service} AS service, SUM(every) AS every, SUM(sold) AS sold, SUM(sums.pending) AS pending, SUM(total) AS total
      FROM (SELECT MAX(id) AS id, ${figures} GROUP BY ${alike}) sums JOIN ${table} USING (id) GROUP BY service`;
    },
  );
  // Placed after the last SELECT of the union, this sorts the whole of it.
  const rows = await fetch_all(`${sums} ORDER BY total DESC, service`, values);
  return rows.map(({ service, every, sold, pending, total }) => {
    // Failed is what remains: of 10 orders with 7 sold and 2 pending, 1 failed, and `extra` reads
    // "2 pending, 1 failed". Counts of zero are left out.
    const others = { pending: Number(pending), failed: Number(every) - Number(sold) - Number(pending) };
    const extra = Object.entries(others).flatMap(([state, count]) => (count ? [`${count} ${state}`] : []));
    return { service, orders: Number(sold), amount: total, extra: extra.join(', ') };
  });
}

/** Summed in the key, which holds an operator's number; its newest order tells its name. */
export async function by_operator({ from, to }: Days) {
  // Orders of 199 that succeeded, 50 that failed and 60 still pending count as 3 orders with an
  // amount of 199. The margin likewise takes in successes only.
  const rows = await fetch_all(
    `SELECT o.operator, o.operator_type, orders, success, failed, pending, sums.amount, margin FROM (
       SELECT MAX(id) AS id, COUNT(*) AS orders, ${count_if("status = 'success'")} AS success,
         ${count_if("status = 'failed'")} AS failed, ${count_if("status = 'pending'")} AS pending,
         SUM(IF(status = 'success', amount, 0)) AS amount, SUM(IF(status = 'success', ${SAVED}, 0)) AS margin
       FROM recharges ${await key_from('recharges', 'date')} WHERE date BETWEEN ? AND ? GROUP BY operator_id) sums
     JOIN recharges o USING (id) ORDER BY sums.amount DESC, o.operator`,
    [from, to],
  );
  return rows.map((row) => ({ ...row, operator: operator_words(String(row.operator)) }));
}

const TOP = 50;

/**
 * `joined_by` names the column that `seller` holds, id or username. A seller comes once for each
 * service and is summed here first. The limit applies before the join, so few accounts are looked
 * up, and the order is repeated outside because a join need not keep it.
 */
const best_of = ([sums, ...values]: Condition, joined_by: string) =>
  fetch_all(
    `SELECT u.username, u.owner_name, u.usertype, n, amt FROM (
       SELECT seller, CAST(SUM(n) AS UNSIGNED) AS n, SUM(amt) AS amt FROM (${sums}) sums WHERE seller IS NOT NULL
       GROUP BY seller ORDER BY amt DESC, seller LIMIT ${TOP}) best
     JOIN loginusers u ON u.${joined_by} = seller ORDER BY amt DESC, seller`,
    values,
  );

export const top_sellers = async (days: Days) => best_of(await sold_by_accounts(days), 'id');

/** By the money that came into their wallets, from a gateway or from above, as their home screens count it. */
export function top_wallets(days: Days) {
  const [in_time, ...ends] = within('date_time', days);
  // Gives the same three columns as `sold_by_accounts`, so that `best_of` can take either.
  const loads = `SELECT user AS seller, COUNT(*) AS n, SUM(amount) AS amt FROM paymentreq
    WHERE mode IN ('ONLINE', 'PORTAL') AND status = 'success' AND type = 'credit' AND ${in_time} GROUP BY user`;
  return best_of([loads, ...ends], 'username');
}

/** An order counts in the state of the account that sold it. */
export async function by_state(days: Days) {
  const [sums, ...values] = await sold_by_accounts(days);
  const accounts = await fetch_all(
    `SELECT state, COUNT(*) AS users FROM loginusers WHERE ${IS_MEMBER} GROUP BY state`,
  );
  // Sales are summed for each seller before the join, so an account is looked up once and not once
  // for each service.
  const sales = await fetch_all(
    `SELECT u.state, SUM(n) AS orders, SUM(amt) AS amt FROM (
       SELECT seller, SUM(n) AS n, SUM(amt) AS amt FROM (${sums}) sums GROUP BY seller) sellers
     STRAIGHT_JOIN loginusers u ON u.id = seller GROUP BY u.state`,
    values,
  );
  // The two kinds of rows have different columns, and what one lacks counts as 0. A row with 4
  // users and one with 9 orders of the same state become one line with both. Grouping goes by
  // `state_name`, so spellings that it maps to one name fall together.
  const parts = [...accounts, ...sales].map((row) => ({ row, amount: paise(row.amt ?? 0) }));
  const count = (group: { row: Row }[], what: string) =>
    group.reduce((sum, { row }) => sum + Number(row[what] ?? 0), 0);
  return ranked(parts, ({ row }) => state_name(String(row.state)) || 'Not given').map(
    ({ key, group, amount }) => ({
      state: key,
      users: count(group, 'users'),
      orders: count(group, 'orders'),
      amount: rupees(amount),
    }),
  );
}
