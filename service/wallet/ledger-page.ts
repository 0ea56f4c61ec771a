import { all_of, type Condition } from '../database/conditions.ts';
import { fetch_all } from '../database/sql.ts';
import type { Account } from '../frame/account.ts';
import { contains, param } from '../frame/input.ts';
import { request } from '../frame/request.ts';
import { ledger_balances } from '../money/balances.ts';
import { own_ledger } from '../money/own-ledger.ts';
import { days_asked } from './ledger-report/filter.ts';

/** A member's rows, from the first second of the first day asked for to the last of the last. */
export const own_days = ({ username }: Account): Condition[] => [['user = ?', username], days_asked()];

/** The request's search, if it has one, in the text of these columns. */
export function text_search(...columns: string[]): Condition[] {
  const search = param('search_input');
  const text = `CONCAT_WS(' ', ${columns.map((column) => `NULLIF(${column}, '')`)})`;
  return search ? [contains(text, search)] : [];
}

/** The same, asked apart of those few rows that the other conditions have found in the key. */
export const text_search_in_few = (...columns: string[]): Condition[] =>
  text_search(...columns).map(([holds, ...values]) => [
    `EXISTS(SELECT 1 FROM paymentreq WHERE id = p.id AND ${holds})`,
    ...values,
  ]);

const NEWEST_FIRST = 'ORDER BY date_time DESC, id DESC';
const COLUMNS = 'id, date_time, mode, type, amount, balance, reference, orderid, bank, remark, status';

/** Rows of one account's ledger, newest first, with the balance before and after each. */
export async function ledger_page(
  conditions: Condition[],
  { limit, offset }: { limit: number; offset: number },
) {
  const [where, ...values] = all_of(conditions);
  const page = `FROM ${await own_ledger()} WHERE ${where} ${NEWEST_FIRST} LIMIT ? OFFSET ?`;
  // Where many rows are passed over, their ids come from the key alone. A shop has few, and waits for the second step.
  const rows = await fetch_all(
    request().small
      ? `SELECT ${COLUMNS} ${page}`
      : `SELECT ${COLUMNS} FROM (SELECT id ${page}) page JOIN paymentreq USING (id) ${NEWEST_FIRST}`,
    [...values, limit, offset],
  );
  return ledger_balances(rows);
}
