// Money that the office moves by hand has no order that could hold it to once. What looks like the same again is asked.

import { atomic, fetch_one } from '../database/sql.ts';
import { long_time, moment } from '../frame/clock.ts';
import { ask_first } from '../frame/doubt.ts';
import { like } from '../frame/input.ts';
import type { Movement, Owner } from './ledger.ts';

type Earlier = { user: string; type: Movement['type']; amount: string; date_time: string; remark: string };

const movement =
  (order: 'id' | 'id DESC') =>
  (where: string, ...values: Array<string | number>): Promise<Earlier | undefined> =>
    fetch_one<Earlier>(
      `SELECT user, LOWER(type) AS type, amount, date_time, remark FROM paymentreq WHERE ${where} ORDER BY ${order} LIMIT 1`,
      values,
    );

const [first, latest] = [movement('id'), movement('id DESC')];

const earlier = (where: string, ...values: Array<string | number>) =>
  latest(`${where} AND status = 'success'`, ...values);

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
  const holding = like(number);
  const paid = "mode = 'ONLINE' AND date_time > NOW() - INTERVAL 90 DAY AND remark LIKE ?";
  const refunded = "reference IN (?, ?) AND type = 'credit' AND mode <> 'COMMISSION'";
  return (
    (await earlier("reference LIKE 'ADJ%' AND type = ? AND remark LIKE ?", type, holding)) ??
    (await earlier(`user = ? AND type = ? AND ${paid}`, username, type, holding)) ??
    (await earlier(`user = ? AND type = ? AND ${refunded}`, username, type, number, `TXN${number}`))
  );
}

/** What the order has cost, under any of the references that debits have. */
const charge_of = (order_id: string) =>
  first(
    "reference IN (?, ?, ?, ?) AND type = 'debit' AND mode <> 'COMMISSION'",
    ...['', 'TXN', 'INS', 'UTI'].map((prefix) => prefix + order_id),
  );

/** Under the account's lock, so that of two clerks at once the second one is asked. */
export async function ask_about_repeat(
  account: Owner,
  { type, amount, remark }: Pick<Movement, 'type' | 'amount' | 'remark'>,
): Promise<void> {
  for (const number of numbers_in(remark)) {
    const before = await earlier_with(number, account, type);
    if (before) return ask_first(`An earlier ${type} has the number ${number} already.\n${told(before)}`);
    const charge = type === 'credit' && (await charge_of(number));
    if (charge)
      return ask_first(
        `The order ${number} gives its money back by itself when it fails. To refund it now, end the order instead.\n${told(charge)}`,
      );
  }
  // A refund that an order has had meanwhile counts as well; a sale of the same amount does not.
  const made =
    type === 'credit'
      ? "reference REGEXP '^(ADJ|TXN|REF)' AND mode NOT IN ('COMMISSION', 'UPIATM')"
      : "reference LIKE 'ADJ%'";
  const same = await earlier(
    `user = ? AND date_time > NOW() - INTERVAL 1 DAY AND type = ? AND amount = ? AND ${made}`,
    account.username,
    type,
    amount / 100,
  );
  if (same) return ask_first(`There was a ${type} of the same amount within a day.\n${told(same)}`);
  if (type === 'debit') return;
  const open = await latest(
    "user = ? AND mode = 'ONLINE' AND type = 'credit' AND amount = ? AND status = 'process'",
    account.username,
    amount / 100,
  );
  if (open)
    ask_first(
      `The gateway may still credit the same amount. If it was paid there, end the order under "Add money waiting" instead.\n${told(open)}`,
    );
}

/**
 * Asks whether a clerk has moved this order's money by hand already. A credit counts also for one that succeeds: its
 * buyer would keep both.
 */
export async function ask_about_hand(order_id: string): Promise<void> {
  const by_hand = "reference LIKE 'ADJ%'";
  const [number] = numbers_in(order_id);
  const begun = order_id
    ? ((await charge_of(order_id)) ?? (await first('orderid = ?', order_id)))
    : undefined;
  const before =
    (number && (await earlier(`${by_hand} AND remark LIKE ?`, like(number)))) ||
    (begun &&
      (await earlier(
        `${by_hand} AND user = ? AND amount = ? AND date_time >= ?`,
        begun.user,
        begun.amount,
        begun.date_time,
      )));
  if (!before) return;
  const [done, undo] = before.type === 'credit' ? ['credited', 'debit'] : ['debited', 'credit'];
  ask_first(
    `The money of this order may have been ${done} by hand already. If it was, go on only if the order must end, and then ${undo} the same amount.\n${told(before)}`,
  );
}

/**
 * An order gets its end from the office, and its money follows. `decide` throws or gives null or false when somebody
 * else was faster: then there is nothing to ask. The question comes last: by then the owner is locked, and what another
 * clerk does by hand in the same moment is seen.
 */
export const decided_at_desk = <Done>(order_id: string, decide: () => Promise<Done>): Promise<Done> =>
  atomic(async () => {
    const done = await decide();
    if (done) await ask_about_hand(order_id);
    return done;
  });

/** One bank transfer rarely pays two payouts. */
export async function ask_about_utr(utr: string, payout: number): Promise<void> {
  const before = await earlier(
    "reference = ? AND mode = 'PAYOUT' AND type = 'debit' AND id <> ?",
    utr,
    payout,
  );
  if (before) ask_first(`Another payout has this UTR already.\n${told(before)}`);
}
