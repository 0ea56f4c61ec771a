import { money } from '../../contract/money.ts';
import { fetch_all, fetch_one, fetch_value, type Row } from '../database/sql.ts';
import type { Account } from '../frame/account.ts';
import { acting } from '../frame/acting.ts';
import { out } from '../frame/answer.ts';
import { today } from '../frame/clock.ts';
import { param } from '../frame/input.ts';
import { services } from '../frame/switches.ts';
import { SIGNED_AMOUNT } from '../money/ledger.ts';
import { waiting_counts } from './waiting.ts';

const DAY = 86_400_000;
const since = (days: number) => today(Date.now() - days * DAY);
const month_start = () => `${today().slice(0, 8)}01`;

const amounts = (row: Row | undefined): Record<string, string> =>
  Object.fromEntries(Object.entries(row ?? {}).map(([name, value]) => [name, money(value)]));

/** Commissions and top-ups of the month, and how much of each is today's. */
async function money_flow({ username }: Account) {
  const sum = (what: string) => `COALESCE(SUM(IF(${what}, ${SIGNED_AMOUNT}, 0)), 0)`;
  const row = await fetch_one(
    `SELECT ${sum("mode = 'COMMISSION' AND user = ? AND date_time >= ?")} AS my_today,
       ${sum("mode = 'COMMISSION' AND user = ?")} AS my_month,
       ${sum("mode = 'COMMISSION' AND date_time >= ?")} AS commission_today,
       ${sum("mode = 'COMMISSION'")} AS commission_month,
       ${sum("mode = 'ONLINE' AND date_time >= ?")} AS wallet_load_today,
       ${sum("mode = 'ONLINE'")} AS wallet_load_month,
       ${sum("mode IN ('OFFER', 'PROMO', 'REFER')")} AS offers_month
     FROM paymentreq WHERE mode IN ('COMMISSION', 'ONLINE', 'OFFER', 'PROMO', 'REFER') AND status = 'success'
       AND date_time >= ?`,
    [username, today(), username, today(), today(), month_start()],
  );
  const margins = await fetch_one(
    `SELECT SUM(IF(date = ?, amount - debit_amt, 0)) AS margin_today, SUM(amount - debit_amt) AS margin_month
     FROM recharges WHERE status = 'success' AND date >= ?`,
    [today(), month_start()],
  );
  // Payouts that were taken from the wallets and have not reached the banks.
  const pending = await fetch_value(
    "SELECT SUM(amount) FROM paymentreq WHERE mode = 'PAYOUT' AND status = 'process'",
  );
  return { ...amounts(row), ...amounts(margins), payment_pending: money(pending) };
}

const SOLD = "(SELECT * FROM recharges WHERE status = 'success') sold";

/** Each service with its page in the console, its orders and the column with their day. */
const BUSINESS = [
  ['recharge', 'Recharges & bills', '/admin/recharges', SOLD, 'date', 'amount'],
  ['nsdl', 'NSDL PAN', '/admin/orders/nsdl', 'ekycpancard', 'date_time', 'amount'],
  ['utipan', 'PAN 2.0', '/admin/orders/uti', 'pancard', 'created_at', 'amount'],
  ['findpan', 'Find PAN', '/admin/orders/find', 'findpan', 'date_time', 'amount'],
  ['coupons', 'UTI tokens', '/admin/orders/token', 'couponreq', 'date_time', 'amount'],
  ['users', 'New accounts', '/admin/users', 'loginusers', 'joined_on', '0'],
] as const;

const business = () =>
  Promise.all(
    BUSINESS.map(async ([key, label, link, orders, day, amount]) => {
      const counts = await fetch_one(
        `SELECT COALESCE(SUM(${day} >= ?), 0) AS today, COALESCE(SUM(IF(${day} >= ?, ${amount}, 0)), 0) AS amount_today,
           COUNT(*) AS month, COALESCE(SUM(${amount}), 0) AS amount_month
         FROM ${orders} WHERE ${day} >= ?`,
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

const TYPES: Record<string, string> = {
  retailer: 'Retailers',
  distributor: 'Distributors',
  supdistributor: 'Super distributors',
  wluser: 'White-label owners',
  apipartner: 'API partners',
};

async function network() {
  const groups = await fetch_all(
    `SELECT usertype AS \`key\`, COUNT(*) AS users, SUM(status = 'approved') AS active, SUM(balance) AS balance
     FROM loginusers GROUP BY usertype`,
  );
  return Object.entries(TYPES).map(([key, label]) => {
    const group = groups.find((row) => row.key === key);
    const { users = 0, active = 0, balance } = group ?? {};
    return { key, label, users: Number(users), active: Number(active), balance: money(balance) };
  });
}

async function last_week() {
  const rows = await fetch_all(
    `SELECT date, SUM(amount) AS amt, COUNT(*) AS n FROM recharges
     WHERE status = 'success' AND date >= ? GROUP BY date`,
    [since(6)],
  );
  return [6, 5, 4, 3, 2, 1, 0].map((days) => {
    const row = rows.find(({ date }) => date === since(days));
    return { date: since(days), amt: money(row?.amt), n: row?.n ?? 0 };
  });
}

const sellers = () =>
  fetch_all(
    `SELECT u.username, u.owner_name, COUNT(*) AS n, SUM(r.amount) AS amt
     FROM recharges r JOIN loginusers u ON u.id = r.user_id
     WHERE r.status = 'success' AND r.date = ? GROUP BY u.id ORDER BY SUM(r.amount) DESC LIMIT 5`,
    [today()],
  );

const providers = () =>
  fetch_all(
    `SELECT a.api_id, a.api_name, a.status, COUNT(r.id) AS pending
     FROM apis a LEFT JOIN recharges r ON r.api_id = a.api_id AND r.status = 'pending' GROUP BY a.api_id`,
  );

/** The state of the platform on one page. The menu asks again and again, and only for what waits. */
export async function dashboard() {
  const admin = await acting();
  if (admin.usertype === 'staff' || param('only') === 'waiting')
    return out(true, 'Successfully', { waiting: await waiting_counts() });
  const [waiting, flow, by_status, trend, coupons, sold, groups, top_users, apis, total] = await Promise.all([
    waiting_counts(),
    money_flow(admin),
    fetch_all(
      'SELECT status, COUNT(*) AS n, SUM(amount) AS amt FROM recharges WHERE date = ? GROUP BY status',
      [today()],
    ),
    last_week(),
    fetch_all("SELECT type, COUNT(*) AS n FROM couponreq WHERE status = 'pending' GROUP BY type"),
    business(),
    network(),
    sellers(),
    providers(),
    fetch_one(
      `SELECT COUNT(*) AS users_total, SUM(joined_on = ?) AS users_today, SUM(balance) AS wallet_total
       FROM loginusers WHERE usertype IN (${Object.keys(TYPES).map(() => '?')})`,
      [today(), ...Object.keys(TYPES)],
    ),
  ]);
  return out(true, 'Successfully', {
    waiting,
    money: flow,
    wallet_total: money(total?.wallet_total),
    recharge_today: by_status,
    trend,
    coupons_waiting: coupons,
    services: services(),
    business: sold,
    network: groups,
    top_users,
    apis,
    users_total: total?.users_total ?? 0,
    users_today: Number(total?.users_today ?? 0),
  });
}
