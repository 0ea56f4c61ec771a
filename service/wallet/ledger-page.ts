import { all_of, type Condition } from '../database/conditions.ts';
import { fetch_all } from '../database/sql.ts';
import type { Account } from '../frame/account.ts';
import { like, param } from '../frame/input.ts';
import { ledger_balances } from '../money/balances.ts';
import { own_ledger } from '../money/own-ledger.ts';
import { days_asked } from './ledger-report/filter.ts';

/** A member's rows, from the first second of the first day asked for to the last of the last. */
export const own_days = ({ username }: Account): Condition[] => [['user = ?', username], days_asked()];

/** The request's search, if it has one, in the text of these columns. */
export function text_search(...columns: string[]): Condition[] {
  const search = param('search_input');
  const text = `CONCAT_WS(' ', ${columns.map((column) => `NULLIF(${column}, '')`)})`;
  // Apart, so that only those rows are read that the key has let through.
  const holds = `EXISTS(SELECT 1 FROM paymentreq WHERE id = p.id AND ${text} LIKE ?)`;
  return search ? [[holds, like(search)]] : [];
}

const NEWEST_FIRST = 'ORDER BY date_time DESC, id DESC';

/** Rows of one account's ledger, newest first, with the balance before and after each. The ids come from the key. */
export async function ledger_page(
  conditions: Condition[],
  { limit, offset }: { limit: number; offset: number },
) {
  const [where, ...values] = all_of(conditions);
  const rows = await fetch_all(
    `SELECT id, date_time, mode, type, amount, balance, reference, orderid, bank, remark, status
     FROM (SELECT id FROM ${await own_ledger()} WHERE ${where} ${NEWEST_FIRST} LIMIT ? OFFSET ?) page
     JOIN paymentreq USING (id) ${NEWEST_FIRST}`,
    [...values, limit, offset],
  );
  return ledger_balances(rows);
}
