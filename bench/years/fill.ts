// Fills a new demo with a hundred busy days. Its books balance afterwards.

import type { Connection } from 'mariadb';
import { MOVED } from '../../service/money/books.ts';
import { SIGNED_AMOUNT } from '../../service/money/ledger.ts';
import { FIRST_SELLER, make_crowd, SELLERS } from '../crowd.ts';
import { type Copier, copiers } from './copies.ts';
import { DAYS, KINDS } from './kinds.ts';

/**
 * Carries its own WHERE, so it has to stand last in a FROM, and further conditions are joined to
 * it with AND.
 */
const CROWD = `loginusers who WHERE who.id >= ${FIRST_SELLER}`;

/**
 * Opening balances are dated a day before the earliest copy, so a seller's ledger begins with
 * money: 200,000 for the crowd, 90,000,000 for the two busy accounts. One in a hundred of the
 * crowd is also referred by RT1000001.
 */
const BEFORE = [
  `UPDATE loginusers SET owner_name = CONCAT('Owner ', id), shop_name = CONCAT('Shop ', id),
     refer_id = IF(id % 100 = 0, (SELECT id FROM loginusers WHERE username = 'RT1000001'), 0) WHERE id >= ${FIRST_SELLER}`,
  `INSERT INTO paymentreq (web_url, date_time, user, mode, type, amount, balance, remark)
   SELECT 'localhost', NOW() - INTERVAL ${DAYS + 1} DAY, username, 'PORTAL', 'credit', opening, opening, 'Opening balance'
   FROM (SELECT username, IF(id >= ${FIRST_SELLER}, 200000, 90000000) AS opening FROM loginusers
     WHERE id >= ${FIRST_SELLER} OR username IN ('RT1000001', 'AP1000001')) sellers`,
];

/** Older notices are cleared away. */
const NOTICE_DAYS = 89;

/** Every movement leaves a notice, and a top account reads none of them. */
const NOTICES: Copier = (day) =>
  `INSERT INTO app_notif (user_id, kind, title, body, created_at, read_at)
   SELECT STRAIGHT_JOIN u.id, 'money', l.mode, l.remark, l.date_time, IF(u.usertype = 'retailer', l.date_time, NULL)
   FROM paymentreq l JOIN loginusers u ON u.username = l.user
   WHERE l.date_time >= CURDATE() - INTERVAL ${DAYS - 1 - day} DAY AND l.date_time < CURDATE() - INTERVAL ${DAYS - 2 - day} DAY`;

/** What the demo has no row of, or none that could be copied by itself. */
const AFTER = [
  'TRUNCATE commission_days',
  `INSERT INTO app_notices (id, title, body, send_at, created_at, sent_at, recipients)
   SELECT 1000 + seq, 'News', 'For every shop', NOW(), NOW(), NOW(), ${SELLERS} FROM seq_1_to_25`,
  `INSERT INTO app_notif (user_id, notice_id, title, body, created_at, read_at)
   SELECT STRAIGHT_JOIN who.id, sent.id, title, body, NOW(), IF(who.id % 3, NOW(), NULL)
   FROM app_notices sent JOIN ${CROWD} AND sent.id > 1000`,
  `INSERT INTO api_login_log (user_id, username, ok, ip, created_at)
   SELECT who.id, who.username, 1, '127.0.0.1', NOW() - INTERVAL seq * 10 DAY FROM seq_0_to_9 JOIN ${CROWD}`,
  `INSERT INTO cl_shares (code, user_id, campaign_id, created_at, hits)
   SELECT LPAD(HEX(who.id), 8, '0'), who.id, 500000 + who.id % 300, NOW(), who.id % 7 FROM ${CROWD}`,
  `INSERT INTO cl_share_clicks SELECT id, 1 + id % ${SELLERS} FROM cl_clicks WHERE id % 5 = 0`,
  `INSERT INTO p2n_agents (user_id, username, outlet_id, status, kyc_ok, created_at)
   SELECT who.id, who.username, who.id, 'success', 1, NOW() FROM ${CROWD} AND who.id % 4 = 0`,
  `INSERT INTO p2n_topups (user_id, username, request_id, amount, status, created_at)
   SELECT user_id, username, request_id, amount, status, created_at FROM p2n_withdrawals`,
  `INSERT INTO promo_claims (id, promo_id, user_id, service, amount, bonus, created_at, expires_at, state, live)
   SELECT id, (SELECT MIN(promo_id) FROM promo_uses), user_id, 'mobile', amount, 1, time, time, 'used', NULL
   FROM recharges WHERE id > 1000 AND id % 10 = 0`,
  `INSERT INTO promo_uses (claim_id, promo_id, code, user_id, username, service, order_id, amount, bonus, created_at)
   SELECT c.id, c.promo_id, 'RECHARGE1', c.user_id, r.username, c.service, r.order_id, c.amount, c.bonus, c.created_at
   FROM promo_claims c JOIN recharges r USING (id) WHERE c.id > 1000`,
  `INSERT INTO paymentreq (web_url, date_time, user, bank, mode, type, amount, balance, reference, remark)
   SELECT 'localhost', created_at, username, username, 'PROMO', 'credit', bonus, bonus, CONCAT('PROMO', claim_id), 'Promo bonus'
   FROM promo_uses WHERE claim_id > 1000`,
  `UPDATE loginusers u JOIN (SELECT user, SUM(${SIGNED_AMOUNT}) AS total FROM paymentreq WHERE ${MOVED} GROUP BY user) l
   ON l.user = u.username SET u.balance = l.total`,
];

/**
 * Works in this order: patterns, crowd, openings, days, then the rest. The ledger, the orders and
 * the notices have a connection each, since statements on one connection wait for one another.
 */
export async function fill_years(connect: () => Promise<Connection>): Promise<void> {
  const [database, beside] = await Promise.all([connect(), connect()]);
  // The time zone belongs to a session, so it is set on each connection; otherwise NOW() and
  // CURDATE() could name different days on them.
  for (const one of [database, beside]) await one.query("SET time_zone = '+05:30'");
  // Read once and handed to all kinds, so their days end at the same moment however long the
  // filling takes.
  const [{ now }] = await database.query('SELECT NOW() AS now');
  await database.query('CREATE DATABASE patterns');
  const kinds = [];
  // The patterns have to be taken before the crowd and the copies exist, or rows of those could
  // become patterns as well.
  for (const [number, kind] of KINDS.entries()) kinds.push(await copiers(database, kind, number, now));
  await make_crowd(database);
  for (const sql of BEFORE) await database.query(sql);

  // Day by day, so that the rows' numbers follow their times as they do in life.
  const write = async (on: Connection, all: Copier[], day: number) => {
    for (const copy of all) await on.query(copy(day));
  };
  const [ledger, rows] = [kinds.flatMap((kind) => kind.ledger), kinds.flatMap((kind) => kind.rows)];
  const notices = await connect();
  await notices.query("SET time_zone = '+05:30'");
  // Notices trail by two days. A copied day runs from the hour of now to the same hour, a calendar
  // day from midnight, so the notices of day 98 need the ledger of days 98 and 99 and are written
  // in turn 100. They begin in turn 13 with day 11, which makes 89 days.
  for (let day = 0; day < DAYS + 2; day++) {
    // Outside its range a writer yields false, which Promise.all takes as done.
    await Promise.all([
      day < DAYS && write(database, ledger, day),
      day < DAYS && write(beside, rows, day),
      day >= 2 + DAYS - NOTICE_DAYS && write(notices, [NOTICES], day - 2),
    ]);
    if (day % 10 === 9) console.log(`${day + 1} of ${DAYS} days`);
  }
  // Order matters: claims come before the uses made from them, uses before their bonuses in the
  // ledger, and the balances last, because they are summed up from the ledger.
  for (const sql of AFTER) await database.query(sql);

  const tables = await database.query<string[][]>({ sql: 'SHOW TABLES', rowsAsArray: true });
  // Renews the optimizer's statistics, which might otherwise still describe much smaller tables.
  await database.query(`ANALYZE TABLE ${tables.flat()}`);
  await database.query('DROP DATABASE patterns');
  await Promise.all([database, beside, notices].map((one) => one.end()));
}
