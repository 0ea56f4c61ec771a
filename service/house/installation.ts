import { randomBytes, randomInt } from 'node:crypto';
import type { Connection, SqlError } from 'mariadb';
import { connect_apart, is_denied, type Login } from '../database/connection.ts';
import { key_words, missing_keys } from '../database/keys.ts';
import { make_tables } from '../database/tables.ts';
import { long_time } from '../frame/clock.ts';
import { deployment } from '../frame/config.ts';
import { log } from '../frame/log.ts';
import { hash_password, stored_pin } from '../frame/passwords.ts';
import { write_configured_rows } from './configured-rows.ts';
import { missing_settings } from './missing-settings.ts';
import { STARTING_PRICES } from './starting-prices.ts';

/** Nothing in the platform makes the first administrator, and without the main site's row no request is served. */
export async function is_installed(connection: Connection): Promise<boolean> {
  const [found] = await connection.query(
    `SELECT EXISTS(SELECT 1 FROM loginusers WHERE usertype = 'mainadmin') AND
       EXISTS(SELECT 1 FROM settings WHERE id = 1) AS installed`,
  );
  return Number(found.installed) === 1;
}

/** Brings the database to what this release needs. */
export async function prepare_database(login: Login): Promise<void> {
  const connection = await connect_apart(login);
  await make_tables(connection).catch((error: SqlError) => {
    if (!is_denied(error)) throw error;
    const by_hand = 'Somebody who may has to run service/database/*.sql after each update.';
    log('database', `This login may not make tables (${error.sqlMessage}). ${by_hand}`);
  });
  for (const key of await missing_keys(connection))
    log(
      'database',
      `A key is missing, ${key.unique ? 'which payments rely on' : 'so this table is slow'}: ${key_words(key)} (npm run keys)`,
    );
  await write_configured_rows(connection);
  if (!(await is_installed(connection)))
    throw new Error('This database has no administrator yet. Make one with "npm run set-up".');
  if (!(await knows_host(connection)))
    throw new Error(
      `No row of the table settings is for ${deployment().host}, the host that site.json names.`,
    );
  for (const gap of await missing_settings(connection)) log('house', gap);
  await connection.end();
}

async function knows_host(connection: Connection): Promise<boolean> {
  const host = deployment().host.replace(/^www\./i, '');
  const rows = await connection.query('SELECT 1 FROM settings WHERE weburl IN (?, ?)', [host, `www.${host}`]);
  return host === '' || rows.length > 0;
}

type FirstPerson = { name: string; mobile: string; email: string };

/** Makes the administrator and the main site; gives what he signs in and pays with, which is stored nowhere. */
export async function install(connection: Connection, person: FirstPerson) {
  const { host } = deployment();
  if (!host) throw new Error('site.json must name the host that this installation serves.');
  const username = 'ADMIN';
  const password = randomBytes(8).toString('hex');
  const pin = String(randomInt(1000, 8000));
  await connection.beginTransaction();
  const { insertId } = await connection.query(
    `INSERT INTO loginusers (username, usertype, status, kyc_status, owner_name, mobile_no, email_id, password, t_pin,
       plan_name, web_url, date_time, p_coupon, e_coupon, p_nsdl, p_uti, find_pan)
     VALUES (?, 'mainadmin', 'approved', 'Completed', ?, ?, ?, ?, ?, 'White Label', ?, ?, 90, 60, 90, 90, 10)`,
    [
      ...[username, person.name, person.mobile, person.email, await hash_password(password)],
      ...[await stored_pin(username, pin), host, long_time()],
    ],
  );
  const prices = Object.keys(STARTING_PRICES);
  await connection.query(
    `INSERT INTO settings (id, weburl, status, users, webname, webemail, webmob1, gateway_api, ${prices.join(', ')})
     VALUES (1, ?, 'active', ?, 'Kavro', ?, ?, ?, ${prices.map(() => '?').join(', ')})
     ON DUPLICATE KEY UPDATE users = VALUES(users)`,
    [
      ...[host, insertId, person.email, person.mobile, JSON.stringify({ recharge_active: 'Active' })],
      ...Object.values(STARTING_PRICES),
    ],
  );
  await connection.commit();
  return { username, password, pin };
}
