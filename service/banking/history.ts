import { all_of, any_of, type Condition } from '../database/conditions.ts';
import { fetch_all } from '../database/sql.ts';
import type { Account } from '../frame/account.ts';
import { date_range, like, page_limit, param, search_param } from '../frame/input.ts';

/** A table of orders: the column with their time, and those that a search looks through. */
export type Listing = { time: string; status: string; searched: readonly string[] };

/** The days, the status and the text that the request asks for. */
export function asked_rows({ time, status, searched }: Listing): Condition[] {
  const { from, to } = date_range();
  const conditions: Condition[] = [[`${time} BETWEEN ? AND ?`, `${from} 00:00:00`, `${to} 23:59:59`]];
  if (/^(pending|success|failed)$/i.test(param('status')))
    conditions.push([`${status} = ?`, param('status')]);
  const text = search_param('search_input');
  if (text) conditions.push(any_of(searched.map((column) => [`${column} LIKE ?`, like(text)])));
  return conditions;
}

/** One page of a member's own orders, newest first. */
export function own_rows<Order>(member: Account, rows: string, time: string, searched: readonly string[]) {
  const asked = asked_rows({ time, status: 'status', searched });
  const [where, ...values] = all_of([['user_id = ?', member.id], ...asked]);
  const { limit, offset } = page_limit();
  return fetch_all<Order>(`SELECT ${rows} WHERE ${where} ORDER BY ${time} DESC, id DESC LIMIT ? OFFSET ?`, [
    ...values,
    limit,
    offset,
  ]);
}
