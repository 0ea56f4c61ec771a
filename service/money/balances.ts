import { maybe_paise, minus, money, NOTHING, paise, plus, rupees } from '../../contract/money.ts';
import { fetch_all, type Row } from '../database/sql.ts';

type Pair = { opening_balance: string | null; closing_balance: string | null };

type Known = { [Side in keyof Pair]: string };

const UNKNOWN: Pair = { opening_balance: null, closing_balance: null };

const present = (value: unknown) => value !== null && value !== undefined && value !== '';

/** What a wallet held before and after a movement. */
export function balance_pair(type: string, amount: unknown, closing: unknown): [string, string] {
  const moved = maybe_paise(amount) ?? NOTHING;
  const after = maybe_paise(closing) ?? NOTHING;
  const before = type.toLowerCase() === 'debit' ? plus(after, moved) : minus(after, moved);
  return [rupees(before), rupees(after)];
}

/** Adds opening and closing balance to rows of the ledger; a movement that still waits has none. */
export const ledger_balances = <T extends Row>(rows: T[]): Array<T & Pair> =>
  rows.map((row) => {
    const settled = ['success', 'refund'].includes(String(row.status ?? 'success').toLowerCase());
    if (!settled || !present(row.balance)) return { ...row, ...UNKNOWN };
    const [opening_balance, closing_balance] = balance_pair(String(row.type), row.amount, row.balance);
    return { ...row, opening_balance, closing_balance };
  });

/** Columns of an order's own row that stand in where the ledger knows nothing of it. */
type Fallback = { opening?: string; closing: string; debit?: string };

const RETURNED = new Set(['failed', 'failure', 'rejected', 'refund', 'refunded']);

function from_order(row: Row, { opening, closing, debit }: Fallback): Pair {
  // An older portal may have written none, and 0 stands there.
  if (!Number(row[closing])) return UNKNOWN;
  const after = money(row[closing]);
  const returned = RETURNED.has(String(row.status ?? '').toLowerCase());
  if (opening && present(row[opening]))
    return { opening_balance: money(row[opening]), closing_balance: after };
  if (debit && present(row[debit])) {
    const [before] = balance_pair('debit', row[debit], after);
    return { opening_balance: before, closing_balance: returned ? before : after };
  }
  return returned
    ? { opening_balance: after, closing_balance: after }
    : { ...UNKNOWN, closing_balance: after };
}

const IDS_AT_ONCE = 200;

/**
 * Adds opening and closing balance to a member's orders: before their first movement, and with all that they moved.
 * Other orders may stand between a debit and its refund, and an order has not cost what they did.
 */
export async function attach_balances<T extends Row>(
  rows: T[],
  username: string,
  key = 'order_id',
  fallback?: Fallback,
): Promise<Array<T & Pair>> {
  const ids = [...new Set(rows.map((row) => String(row[key] ?? '')).filter(Boolean))];
  const known = new Map<string, Known>();
  for (let start = 0; start < ids.length; start += IDS_AT_ONCE)
    await read_pairs(ids.slice(start, start + IDS_AT_ONCE), username, known);
  return rows.map((row) => ({
    ...row,
    ...(known.get(String(row[key])) ?? (fallback ? from_order(row, fallback) : UNKNOWN)),
  }));
}

async function read_pairs(ids: string[], username: string, known: Map<string, Known>): Promise<void> {
  const marks = ids.map(() => '?').join();
  const wanted = new Set(ids);
  // Two conditions joined by OR would read the member's whole ledger; each half has an index of its own.
  const columns = 'id, type, amount, balance, reference, orderid';
  const which = `user = ? AND status <> 'process' AND mode <> 'COMMISSION'`;
  const movements = await fetch_all(
    `SELECT ${columns} FROM paymentreq WHERE orderid IN (${marks}) AND ${which}
     UNION SELECT ${columns} FROM paymentreq WHERE reference IN (${marks}, ${marks}) AND ${which} ORDER BY id`,
    [...ids, username, ...ids.map((id) => `TXN${id}`), ...ids, username],
  );
  for (const { type, amount, balance, reference, orderid } of movements) {
    const id = wanted.has(String(orderid)) ? String(orderid) : String(reference).replace(/^TXN/, '');
    if (!wanted.has(id) || !present(balance)) continue;
    const [before, after] = balance_pair(String(type), amount, balance);
    const { opening_balance, closing_balance } = known.get(id) ?? {
      opening_balance: before,
      closing_balance: before,
    };
    const moved = minus(paise(after), paise(before));
    known.set(id, { opening_balance, closing_balance: rupees(plus(paise(closing_balance), moved)) });
  }
}
