/*
 * Adds up the console's figures for the current month and for today within it. money_flow takes
 * commissions, top-ups and offers from the ledger and margins from the recharges; business takes
 * orders and new accounts service by service. Both follow one pattern: WHERE cuts the rows at the
 * first of the month, and conditions inside the sums pick out today's share, so one pass gives
 * both figures. Amounts leave through money, and the column names chosen in money_flow's queries
 * are the names in its answer.
 */
import { money } from '../../contract/money.ts';
import { ACCOUNT_REQUESTS } from '../banking/accounts/requests.ts';
import { key_from } from '../database/forced-key.ts';
import { fetch_one, fetch_value, type Row } from '../database/sql.ts';
import { count_if, sum_if } from '../database/sums.ts';
import type { Account } from '../frame/account.ts';
import { today } from '../frame/clock.ts';
import { SIGNED_AMOUNT } from '../money/ledger.ts';
import type { OrderKind } from '../money/order-kind.ts';
import { ledger_by_mode, own_ledger, SAVED } from '../money/own-ledger.ts';
import { SEARCHES } from '../pan/find/orders.ts';
import { APPLICATIONS } from '../pan/nsdl/orders.ts';
import { OFFLINE_APPLICATIONS } from '../pan/offline/applications.ts';
import { RECHARGES } from '../routing/orders.ts';
import { PAN2 } from '../uti/pan2/orders.ts';
import { COUPONS } from '../uti/tokens/orders.ts';
import { IS_MEMBER } from './accounts.ts';
import { status_in } from './reports/sales.ts';

/**
 * Keeps the year and month of today's date with the hyphen and puts 01 behind them: 2026-12-27
 * gives "2026-12-", then "2026-12-01".
 */
const month_start = () => `${today().slice(0, 8)}01`;

/**
 * Formats each column under its own name, so renaming a column in a query renames it for the
 * console too. Without a row the result has no names at all.
 */
const amounts = (row: Row | undefined): Record<string, string> =>
  Object.fromEntries(Object.entries(row ?? {}).map(([name, value]) => [name, money(value)]));

/** Commissions and top-ups of the month, and how much of each is today's. */
export async function money_flow({ username }: Account) {
  // Rows that do not meet the condition add 0, and COALESCE turns the NULL of an empty month into
  // 0. The condition goes into the SQL as text, so it must be written here in the code; values
  // belong in its question marks.
  const sum = (what: string) => `COALESCE(SUM(IF(${what}, ${SIGNED_AMOUNT}, 0)), 0)`;
  // Asked apart: no key holds both everybody's commissions and whose they are.
  const own = await fetch_one(
    `SELECT ${sum('date_time >= ?')} AS my_today, SUM(${SIGNED_AMOUNT}) AS my_month
     FROM ${await own_ledger()}
     WHERE user = ? AND mode = 'COMMISSION' AND status = 'success' AND date_time >= ?`,
    [today(), username, month_start()],
  );
  // The values follow the question marks from left to right: today for the commissions, today for
  // the top-ups, then the start of the month for WHERE. The month's sums need no date of their
  // own, because WHERE has already dropped the older rows.
  const all = await fetch_one(
    `SELECT ${sum("mode = 'COMMISSION' AND date_time >= ?")} AS commission_today,
       ${sum("mode = 'COMMISSION'")} AS commission_month,
       ${sum("mode = 'ONLINE' AND date_time >= ?")} AS wallet_load_today,
       ${sum("mode = 'ONLINE'")} AS wallet_load_month,
       ${sum("mode IN ('OFFER', 'PROMO', 'REFER')")} AS offers_month
     FROM ${await ledger_by_mode()} WHERE mode IN ('COMMISSION', 'ONLINE', 'OFFER', 'PROMO', 'REFER') AND status = 'success'
       AND date_time >= ?`,
    [today(), today(), month_start()],
  );
  // The margin is summed from the recharges themselves and not from the ledger. A successful
  // recharge of today is in both figures, one from earlier in the month only in margin_month.
  const margins = await fetch_one(
    `SELECT SUM(IF(date = ?, ${SAVED}, 0)) AS margin_today, SUM(${SAVED}) AS margin_month
     FROM recharges ${await key_from('recharges', 'date')} WHERE status = 'success' AND date >= ?`,
    [today(), month_start()],
  );
  // What is still to be sent to the banks. The wallets have paid the charges too.
  const pending = await fetch_value(
    "SELECT SUM(COALESCE(payout_amt, amount)) FROM paymentreq WHERE mode = 'PAYOUT' AND status = 'process'",
  );
  // The rows are merged by name, and a later one would overwrite an earlier one of the same name,
  // so a new column needs a name that the others do not use. payment_pending has no date limit: a
  // payout that has waited since last month is still in it.
  return { ...amounts(own), ...amounts(all), ...amounts(margins), payment_pending: money(pending) };
}

/** As the business report counts them: what has succeeded, and beside it what still waits. */
const orders_of = ({ table, words }: OrderKind) => ({
  table,
  counted: status_in(words.success),
  waits: status_in(words.pending),
});

/**
 * Has the shape that orders_of gives, so that accounts can be counted like orders. FALSE makes
 * their waiting count 0, and the amount '0' in their row of BUSINESS makes their sums 0.
 */
const MEMBERS = { table: 'loginusers', counted: IS_MEMBER, waits: 'FALSE' };

/** Each service with its page in the console, its orders, and the columns with their day and amount. */
const BUSINESS = [
  ['recharge', 'Recharges & bills', '/admin/recharges', orders_of(RECHARGES), 'date', 'amount'],
  ['nsdl', 'NSDL PAN', '/admin/orders/nsdl', orders_of(APPLICATIONS), 'date_time', 'amount'],
  ['paam', 'NSDL Offline', '/admin/pan-apps', orders_of(OFFLINE_APPLICATIONS), 'date_time', 'amount'],
  ['utipan', 'PAN 2.0', '/admin/orders/uti', orders_of(PAN2), 'created_at', 'amount'],
  ['findpan', 'Find PAN', '/admin/orders/find', orders_of(SEARCHES), 'date_time', 'amount'],
  ['coupons', 'UTI tokens', '/admin/orders/token', orders_of(COUPONS), 'date_time', 'amount'],
  ['bank', 'Bank accounts', '/admin/bank', orders_of(ACCOUNT_REQUESTS), 'date_time', 'price'],
  ['users', 'New accounts', '/admin/users', MEMBERS, 'joined_on', '0'],
] as const;

/**
 * Runs one query per service, all started together, and keeps the order of BUSINESS whichever is
 * finished first. If one of them fails, the whole answer fails.
 */
export const business = () =>
  Promise.all(
    BUSINESS.map(async ([key, label, link, { table, counted, waits }, day, amount]) => {
      // Three question marks stand before WHERE and take today, and the fourth takes the start of
      // the month. An order that succeeded yesterday, in the same month, is in month and
      // amount_month only; one still pending from today is in waiting_today only. Table, columns
      // and conditions come from the constants above, never from the request.
      const counts = await fetch_one(
        `SELECT ${count_if(`${day} >= ? AND ${counted}`)} AS today, ${count_if(`${day} >= ? AND ${waits}`)} AS waiting_today,
           ${sum_if(`${day} >= ? AND ${counted}`, amount)} AS amount_today,
           ${count_if(counted)} AS month, ${sum_if(counted, amount)} AS amount_month
         FROM ${table} ${await key_from(table, day)} WHERE ${day} >= ?`,
        [today(), today(), today(), month_start()],
      );
      // The counts are made numbers here, since they may come as text from the database, while the
      // amounts stay text in the form that money gives them.
      return {
        key,
        label,
        link,
        today: Number(counts?.today),
        waiting_today: Number(counts?.waiting_today),
        amount_today: money(counts?.amount_today),
        month: Number(counts?.month),
        amount_month: money(counts?.amount_month),
      };
    }),
  );
