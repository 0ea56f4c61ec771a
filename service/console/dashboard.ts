/*
 * Gathers the figures of the console's first page. PARTS maps each field of the answer to the
 * function that reads it, and dashboard starts them together, then adds the totals. Staff and the
 * menu's repeated request leave early with the waiting counts alone, so the heavier queries do not
 * run for them.
 */
import { money } from '../../contract/money.ts';
import { key_from } from '../database/forced-key.ts';
import { fetch_all, fetch_one } from '../database/sql.ts';
import { acting } from '../frame/acting.ts';
import { out } from '../frame/answer.ts';
import { today } from '../frame/clock.ts';
import { disk_is_filling } from '../frame/disk-watch.ts';
import { param } from '../frame/input.ts';
import { services } from '../frame/switches.ts';
import { business, money_flow } from './turnover.ts';
import { waiting_counts } from './waiting.ts';

const DAY = 86_400_000;
/**
 * since(0) is today and since(6) is six days back, which makes seven days with today.
 */
const since = (days: number) => today(Date.now() - days * DAY);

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
  // Built from TYPES and not from the rows, so a type without accounts still appears, with zeros,
  // and the office's own types stay out.
  return Object.entries(TYPES).map(([key, label]) => {
    const group = groups.find((row) => row.key === key);
    const { users = 0, active = 0, balance } = group ?? {};
    return { key, label, users: Number(users), active: Number(active), balance: money(balance) };
  });
}

async function last_week() {
  const rows = await fetch_all(
    `SELECT date, SUM(amount) AS amt, COUNT(*) AS n FROM recharges ${await key_from('recharges', 'date')}
     WHERE status = 'success' AND date >= ? GROUP BY date`,
    [since(6)],
  );
  // The query gives no row for a day without successful recharges; such a day is filled with zero,
  // oldest day first.
  return [6, 5, 4, 3, 2, 1, 0].map((days) => {
    const row = rows.find(({ date }) => date === since(days));
    return { date: since(days), amt: money(row?.amt), n: row?.n ?? 0 };
  });
}

/**
 * The five best are picked before the join, which only adds names. The order is repeated outside
 * because a join need not keep it.
 */
const sellers = () =>
  fetch_all(
    `SELECT u.username, u.owner_name, n, amt FROM (
       SELECT user_id, COUNT(*) AS n, SUM(amount) AS amt FROM recharges WHERE status = 'success' AND date = ?
       GROUP BY user_id ORDER BY amt DESC LIMIT 5) best
     JOIN loginusers u ON u.id = user_id ORDER BY amt DESC`,
    [today()],
  );

/**
 * The pending test stands in the join condition: in a WHERE it would drop providers with nothing
 * pending, who now show 0.
 */
const providers = () =>
  fetch_all(
    `SELECT a.api_id, a.api_name, a.status, COUNT(r.id) AS pending
     FROM apis a LEFT JOIN recharges r ON r.api_id = a.api_id AND r.status = 'pending' GROUP BY a.api_id`,
  );

const sales_today = () =>
  fetch_all(
    'SELECT status, COUNT(*) AS n, SUM(amount) AS amt FROM recharges WHERE date = ? GROUP BY status',
    [today()],
  );

const coupons_waiting = () =>
  fetch_all("SELECT type, COUNT(*) AS n FROM couponreq WHERE status = 'pending' GROUP BY type");

async function totals() {
  const types = Object.keys(TYPES);
  // The date's question mark comes before those of the types, so today() must lead the values. SUM
  // over a comparison counts the rows where it holds, and is NULL when there are none.
  const row = await fetch_one(
    `SELECT COUNT(*) AS users_total, SUM(joined_on = ?) AS users_today, SUM(balance) AS wallet_total
     FROM loginusers WHERE usertype IN (${types.map(() => '?')})`,
    [today(), ...types],
  );
  return {
    users_total: row?.users_total ?? 0,
    users_today: Number(row?.users_today ?? 0),
    wallet_total: money(row?.wallet_total),
  };
}

/** Every part of the page with what it shows. */
const PARTS = {
  waiting: waiting_counts,
  money: money_flow,
  recharge_today: sales_today,
  trend: last_week,
  coupons_waiting,
  services,
  business,
  network,
  top_users: sellers,
  apis: providers,
  disk_is_filling,
};

/** The state of the platform on one page. The menu asks again and again, and only for what waits. */
export async function dashboard() {
  const admin = await acting();
  if (admin.usertype === 'staff' || param('only') === 'waiting')
    return out(true, 'Successfully', { waiting: await waiting_counts() });
  // One part that fails makes the whole page fail, since Promise.all rejects with it.
  const parts = Object.entries(PARTS).map(async ([name, read]) => [name, await read(admin)]);
  return out(true, 'Successfully', { ...Object.fromEntries(await Promise.all(parts)), ...(await totals()) });
}
