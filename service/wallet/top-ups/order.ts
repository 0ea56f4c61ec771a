// A top-up is one row of the ledger that waits in "process" until its gateway has spoken.

import { digits_of } from '../../../contract/digits.ts';
import { type Paise, rupees } from '../../../contract/money.ts';
import type { IntentState } from '../../../contract/recharge.ts';
import { fitting } from '../../database/columns.ts';
import { among, type Condition } from '../../database/conditions.ts';
import { insertion } from '../../database/insertion.ts';
import { changes_row, exists, fetch_all, fetch_one, insert, type Row } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { compact_time, long_time, now, seconds_since } from '../../frame/clock.ts';
import { random_digits } from '../../frame/passwords.ts';
import { server_host } from '../../frame/site.ts';

export type TopUp = {
  id: number;
  date_time: string;
  user: string;
  /** The gateway's label. */
  bank: string;
  /** What was asked for; after the credit, what was credited. */
  amount: string;
  /** Razorpay's id of the order; with other gateways, ours. */
  reference: string;
  orderid: string | null;
  remark: string | null;
  status: string;
  /** Set where a gateway's word has closed the order, and not the office, time or an older portal. */
  failed_at_gateway: number;
};

/** Also for a UNION, which leaves an older portal's capitals. */
export const TOP_UPS = `SELECT id, date_time, user, bank, amount, reference, orderid, remark, LOWER(status) AS status,
    failed_at_gateway
  FROM paymentreq WHERE mode = 'ONLINE' AND type = 'credit'`;

/** The newest top-up that meets the condition. */
export const find_top_up = (...[where, ...values]: Condition): Promise<TopUp | undefined> =>
  fetch_one<TopUp>(`${TOP_UPS} AND ${where} ORDER BY id DESC LIMIT 1`, values);

/** The top-ups that have this id of ours or of the gateway's, newest first. Each half has a key of its own. */
export async function top_ups_named(id: string): Promise<TopUp[]> {
  const rows = await fetch_all<TopUp>(`${TOP_UPS} AND orderid = ? UNION ${TOP_UPS} AND reference = ?`, [
    id,
    id,
  ]);
  return rows.toSorted((one, other) => other.id - one.id);
}

export const is_open = ({ status }: TopUp): boolean => status === 'process';

/** Hours from its making in which a failed order may still be paid. Later the office may have made it good by hand. */
export const SECOND_CHANCE = 24;

/** Whether a payment still counts: on a gateway's page one may fail, and the next attempt at the same order succeed. */
export const is_payable = (top_up: TopUp): boolean =>
  is_open(top_up) ||
  (top_up.status === 'failed' &&
    top_up.failed_at_gateway === 1 &&
    seconds_since(top_up.date_time) < SECOND_CHANCE * 3600);

/** Writes the row of an order that its gateway has taken. `columns` replace the usual ones. */
export const open_top_up = (
  payer: Account,
  label: string,
  orderid: string,
  amount: Paise,
  columns: Row = {},
) =>
  insert(
    ...insertion('paymentreq', {
      web_url: server_host(),
      date_time: now(),
      user: payer.username,
      bank: label,
      mode: 'ONLINE',
      type: 'credit',
      amount: rupees(amount),
      balance: payer.balance,
      reference: orderid,
      orderid,
      remark: 'Process From Payment Gateway',
      status: 'process',
      ours: 1,
      ...columns,
    }),
  );

/** Closes an open order on its gateway's word; no money moves. False when it was no longer open. */
export const fail_top_up = (id: number, reason: string): Promise<boolean> =>
  changes_row(
    `UPDATE paymentreq SET status = 'failed', remark = ?, failed_at_gateway = 1
     WHERE id = ? AND mode = 'ONLINE' AND status = 'process'`,
    [fitting('paymentreq.remark', reason), id],
  );

/** The same for good, also where the gateway was first. */
export const close_top_up = (id: number, reason: string): Promise<boolean> =>
  changes_row(
    `UPDATE paymentreq SET status = 'failed', remark = ?, failed_at_gateway = 0
     WHERE id = ? AND mode = 'ONLINE' AND (status = 'process' OR (status = 'failed' AND failed_at_gateway = 1))`,
    [fitting('paymentreq.remark', reason), id],
  );

/** Whether the top-up pays for a recharge, and where states are given, for one that stands so. */
export function rpay_is_intent({ orderid }: TopUp, ...states: IntentState[]): Promise<boolean> {
  const [standing, ...values] = states.length > 0 ? among('state', states) : ['TRUE'];
  return exists(`recharge_intents WHERE pay_order = ? AND ${standing}`, [orderid, ...values]);
}

/** Our id of an order at Razorpay, PhonePe, PayU and, with an "S", SmartUPI. Its hour is that of a 12-hour clock. */
export const receipt_id = (payer: Pick<Account, 'id'>, letter = 'P'): Promise<string> =>
  unused_id(() => {
    const at = Date.now();
    const clock = digits_of(long_time(at).slice(12));
    return `${compact_time(at).slice(0, 6)}${clock}${random_digits(6)}${letter}${payer.id}`;
  });

/** Ids drawn within a second are so alike that one may come again. */
export async function unused_id(draw: () => string, taken = 'paymentreq WHERE orderid = ?'): Promise<string> {
  for (;;) {
    const id = draw();
    if (!(await exists(taken, [id]))) return id;
  }
}

/** "05-01-2026" for a stored time or day. */
export const day_first = (stored: string): string => stored.slice(0, 10).split('-').reverse().join('-');
