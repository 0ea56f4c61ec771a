/*
 * Reads one page of a member's bill orders within the requested days and gives each the form in
 * which orders are told, with its balances attached.
 */
import { fetch_all } from '../database/sql.ts';
import { listed } from '../frame/answer.ts';
import { report_days, report_page } from '../frame/input.ts';
import { attach_balances } from '../money/balances.ts';
import type { Owner } from '../money/ledger.ts';
import type { Order } from '../routing/orders.ts';
import { told_order } from '../routing/told.ts';

/** The member's orders of these types by day, newest first. `columns` are what his module adds. */
export async function bill_history(user: Owner, types: string[], columns: string) {
  const { from, to } = report_days();
  const { limit, offset } = report_page();
  // `columns` goes into the SQL text as it is, so it must come from the code and not from a
  // request. The types are bound, one question mark each, and there must be at least one, because
  // IN () is not valid SQL. Sorting by id within a day keeps the pages from overlapping.
  const orders = await fetch_all<Order>(
    `SELECT id, order_id, date_time, operator, operator_type, number, customername, amount, debit_amt, ${columns}, balance,
       ref_id, remark, status, is_dispute, time
     FROM recharges WHERE user_id = ? AND date BETWEEN ? AND ? AND operator_type IN (${types.map(() => '?').join()})
     ORDER BY date DESC, id DESC LIMIT ? OFFSET ?`,
    [user.id, from, to, ...types, limit, offset],
  );
  const rows = await attach_balances(orders.map(told_order), user.username, 'order_id', {
    closing: 'balance',
    debit: 'debit_amt',
  });
  return listed(rows);
}
