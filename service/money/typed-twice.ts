// Money that the office moves by hand has no order that could hold it to once. What looks like the same again is asked.

import { fetch_one } from '../database/sql.ts';
import { long_time, moment } from '../frame/clock.ts';
import { ask_first } from '../frame/doubt.ts';
import type { Movement, Owner } from './ledger.ts';

type Earlier = { user: string; amount: string; date_time: string; remark: string };

const earlier = (
  where: string,
  values: Array<string | number>,
  status = 'success',
): Promise<Earlier | undefined> =>
  fetch_one<Earlier>(
    `SELECT user, amount, date_time, remark FROM paymentreq WHERE ${where} AND status = '${status}' ORDER BY id DESC LIMIT 1`,
    values,
  );

const told = ({ user, amount, date_time, remark }: Earlier): string =>
  `Rs.${amount}, @${user}, ${long_time(moment(date_time))}: "${remark}"`;

/**
 * The numbers by which banks know a transfer, 12 digits by UPI and IMPS and up to 22 signs by NEFT and RTGS, and those
 * of our orders.
 */
const numbers_in = (text: string): string[] =>
  (text.match(/[a-z0-9]{12,40}/gi) ?? []).filter((word) => word.replace(/\D/g, '').length >= 8);

/** Typed by hand before, paid through a gateway, or of an order that has had its money back by itself. */
async function earlier_with(number: string, { username }: Owner, type: string) {
  const holds = `remark LIKE '%${number}%'`;
  const paid = `mode = 'ONLINE' AND date_time > NOW() - INTERVAL 90 DAY AND ${holds}`;
  const refunded = `reference IN ('${number}', 'TXN${number}') AND type = 'credit' AND mode <> 'COMMISSION'`;
  return (
    (await earlier(`reference LIKE 'ADJ%' AND type = ? AND ${holds}`, [type])) ??
    (await earlier(`user = ? AND type = ? AND ${paid}`, [username, type])) ??
    (await earlier(`user = ? AND type = ? AND ${refunded}`, [username, type]))
  );
}

/** Under the account's lock, so that of two clerks at once the second one is asked. */
export async function ask_about_repeat(
  account: Owner,
  { type, amount, remark }: Pick<Movement, 'type' | 'amount' | 'remark'>,
): Promise<void> {
  for (const number of numbers_in(remark)) {
    const before = await earlier_with(number, account, type);
    if (before) return ask_first(`${number} stands at an earlier ${type} already.\n${told(before)}`);
  }
  const same = await earlier(
    "user = ? AND date_time > NOW() - INTERVAL 1 DAY AND reference LIKE 'ADJ%' AND type = ? AND amount = ?",
    [account.username, type, amount / 100],
  );
  if (same) return ask_first(`The same ${type} was made by hand already.\n${told(same)}`);
  if (type === 'debit') return;
  const open = await earlier(
    "user = ? AND mode = 'ONLINE' AND type = 'credit' AND amount = ?",
    [account.username, amount / 100],
    'process',
  );
  if (open)
    ask_first(
      `The gateway may still credit the same amount. If it was paid there, end the order under "Add money waiting" in place of this.\n${told(open)}`,
    );
}

/** One bank transfer rarely pays two payouts. */
export async function ask_about_utr(utr: string, payout: number): Promise<void> {
  const before = await earlier("reference = ? AND mode = 'PAYOUT' AND type = 'debit' AND id <> ?", [
    utr,
    payout,
  ]);
  if (before) ask_first(`This UTR stands at another payout already.\n${told(before)}`);
}
