/*
 * Lists a member's orders by joining his id, the search and the status into one condition.
 */
import { fetch_all } from '../database/sql.ts';
import type { Account } from '../frame/account.ts';
import { asked_rows, asked_status } from '../frame/asked-rows.ts';
import { report_page } from '../frame/input.ts';

/** One page of a member's own orders, newest first. */
export function own_rows<Order>(member: Account, rows: string, time: string, searched: readonly string[]) {
  const own = ['user_id = ?', member.id] as const;
  const [where, ...values] = asked_rows(time, searched, own, asked_status('status'));
  // Both bind after the values of the condition. The id settles the order of rows with the same
  // time.
  const { limit, offset } = report_page();
  return fetch_all<Order>(`SELECT ${rows} WHERE ${where} ORDER BY ${time} DESC, id DESC LIMIT ? OFFSET ?`, [
    ...values,
    limit,
    offset,
  ]);
}
