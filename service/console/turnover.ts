import { money } from '../../contract/money.ts';
import { key_from } from '../database/forced-key.ts';
import { fetch_one, fetch_value, type Row } from '../database/sql.ts';
import type { Account } from '../frame/account.ts';
import { today } from '../frame/clock.ts';
import { SIGNED_AMOUNT } from '../money/ledger.ts';
import { ledger_by_mode, own_ledger, SAVED } from '../money/own-ledger.ts';

const month_start = () => `${today().slice(0, 8)}01`;

const amounts = (row: Row | undefined): Record<string, string> =>
  Object.fromEntries(Object.entries(row ?? {}).map(([name, value]) => [name, money(value)]));

/** Commissions and top-ups of the month, and how much of each is today's. */
export async function money_flow({ username }: Account) {
  const sum = (what: string) => `COALESCE(SUM(IF(${what}, ${SIGNED_AMOUNT}, 0)), 0)`;
  // Asked apart: no key holds both everybody's commissions and whose they are.
  const own = await fetch_one(
    `SELECT ${sum('date_time >= ?')} AS my_today, SUM(${SIGNED_AMOUNT}) AS my_month
     FROM ${await own_ledger()}
     WHERE user = ? AND mode = 'COMMISSION' AND status = 'success' AND date_time >= ?`,
    [today(), username, month_start()],
  );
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
  const margins = await fetch_one(
    `SELECT SUM(IF(date = ?, ${SAVED}, 0)) AS margin_today, SUM(${SAVED}) AS margin_month
     FROM recharges ${await key_from('recharges', 'date')} WHERE status = 'success' AND date >= ?`,
    [today(), month_start()],
  );
  // Payouts that were taken from the wallets and have not reached the banks.
  const pending = await fetch_value(
    "SELECT SUM(amount) FROM paymentreq WHERE mode = 'PAYOUT' AND status = 'process'",
  );
  return { ...amounts(own), ...amounts(all), ...amounts(margins), payment_pending: money(pending) };
}

const SOLD = "status = 'success'";

/** A failed order has its money back. One that waits counts, for some wait for days. */
const STANDING = "status NOT IN ('failed', 'rejected')";

const MEMBERS = "usertype NOT IN ('mainadmin', 'staff')";

/** Each service with its page in the console, its orders, which of them count and the column with their day. */
const BUSINESS = [
  ['recharge', 'Recharges & bills', '/admin/recharges', 'recharges', SOLD, 'date', 'amount'],
  ['nsdl', 'NSDL PAN', '/admin/orders/nsdl', 'ekycpancard', STANDING, 'date_time', 'amount'],
  ['paam', 'NSDL Offline', '/admin/pan-apps', 'paam_apps', STANDING, 'date_time', 'amount'],
  ['utipan', 'PAN 2.0', '/admin/orders/uti', 'pancard', STANDING, 'created_at', 'amount'],
  ['findpan', 'Find PAN', '/admin/orders/find', 'findpan', STANDING, 'date_time', 'amount'],
  ['coupons', 'UTI tokens', '/admin/orders/token', 'couponreq', STANDING, 'date_time', 'amount'],
  ['bank', 'Bank accounts', '/admin/bank', 'imb_accounts', STANDING, 'date_time', 'price'],
  ['users', 'New accounts', '/admin/users', 'loginusers', MEMBERS, 'joined_on', '0'],
] as const;

export const business = () =>
  Promise.all(
    BUSINESS.map(async ([key, label, link, orders, counted, day, amount]) => {
      const counts = await fetch_one(
        `SELECT COALESCE(SUM(${day} >= ?), 0) AS today, COALESCE(SUM(IF(${day} >= ?, ${amount}, 0)), 0) AS amount_today,
           COUNT(*) AS month, COALESCE(SUM(${amount}), 0) AS amount_month
         FROM ${orders} ${await key_from(orders, day)} WHERE ${day} >= ? AND ${counted}`,
        [today(), today(), month_start()],
      );
      return {
        key,
        label,
        link,
        today: Number(counts?.today),
        amount_today: money(counts?.amount_today),
        month: Number(counts?.month),
        amount_month: money(counts?.amount_month),
      };
    }),
  );
