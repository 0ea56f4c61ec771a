/*
 * Brings a database to the state that the service needs before it answers, and makes the first
 * administrator with the main site. prepare_database runs at the start of a configured
 * installation: it makes tables, writes the configured rows and then decides whether the service
 * may go on. A missing administrator or an unknown host stops the start, while gaps in keys and
 * settings are only logged. install writes exactly the two rows that is_installed looks for, so a
 * database passes that check after it.
 */
import { randomBytes } from 'node:crypto';
import type { Connection, SqlError } from 'mariadb';
import { bring_shops_home } from '../accounts/home-site.ts';
import { learn_columns } from '../database/columns.ts';
import { connect_apart, is_denied, type Login, with_database } from '../database/connection.ts';
import { insertion } from '../database/insertion.ts';
import { make_tables } from '../database/tables.ts';
import { long_time } from '../frame/clock.ts';
import { deployment } from '../frame/config.ts';
import { log } from '../frame/log.ts';
import { hash_password, new_pin, stored_pin } from '../frame/passwords.ts';
import { domain_names } from '../frame/site.ts';
import { STARTING_PRICES } from '../money/starting-prices.ts';
import { write_configured_rows } from './configured-rows.ts';
import { missing_settings } from './missing-settings.ts';
import { find_older_portal, inspect_database, work_for_keys } from './older-portal.ts';

/** Brings the database to what this release needs. */
export async function prepare_database(login: Login): Promise<void> {
  const connection = await connect_apart(login);
  if (await find_older_portal(connection))
    log(
      'house',
      'An older portal has accounts here, so PINs, keys and settings stay as it needs them. Once it is gone for good, write "shared_database": false into local.json.',
    );
  await inspect_database(connection);
  // Only a refused right is passed over, since the tables may have been made by hand; every other
  // error stops the start.
  await make_tables(connection).catch((error: SqlError) => {
    if (!is_denied(error)) throw error;
    const by_hand = 'Somebody who may has to run service/database/*.sql after each update.';
    log('database', `This login may not make tables (${error.sqlMessage}). ${by_hand}`);
  });
  for (const fault of await work_for_keys(connection)) log('database', fault);
  // This comes after make_tables, so that it meets the tables as they are now.
  await learn_columns(connection);
  await write_configured_rows(connection);
  if (!(await is_installed(connection)))
    throw new Error('This database has no administrator yet. Make one with "npm run set-up".');
  if (!(await knows_host(connection)))
    throw new Error(
      `No row of the table settings is for ${deployment().host}, the host that site.json names.`,
    );
  for (const gap of await missing_settings(connection)) log('house', gap);
  await connection.end();
  // The shops come last, on a connection of their own, and a failure here is logged without
  // stopping the start.
  await with_database(login, bring_shops_home).catch((error) =>
    log('house', error, 'Some shops may stand on another site than their distributor:'),
  );
}

/** Nothing in the platform makes the first administrator, and without the main site's row no request is served. */
export async function is_installed(connection: Connection): Promise<boolean> {
  const [found] = await connection.query(
    `SELECT EXISTS(SELECT 1 FROM loginusers WHERE usertype = 'mainadmin') AND
       EXISTS(SELECT 1 FROM settings WHERE id = 1) AS installed`,
  );
  // The query gives 1 only if both rows exist. Number() makes the comparison hold whether the
  // driver gives a number or a bigint.
  return Number(found.installed) === 1;
}

async function knows_host(connection: Connection): Promise<boolean> {
  const { host } = deployment();
  // An empty host means that the installation answers for any domain, so there is no row to look
  // for.
  if (host === '') return true;
  const rows = await connection.query('SELECT 1 FROM settings WHERE weburl IN (?, ?)', domain_names(host));
  return rows.length > 0;
}

type FirstPerson = { name: string; mobile: string; email: string };

/** Makes the administrator and the main site; gives what he signs in and pays with, which is stored nowhere. */
export async function install(connection: Connection, { name, mobile, email }: FirstPerson) {
  const { host } = deployment();
  // This is checked before anything is written, because the host goes into both rows.
  if (!host) throw new Error('site.json must name the host that this installation serves.');
  const username = 'ADMIN';
  // Eight random bytes become 16 hexadecimal digits.
  const password = randomBytes(8).toString('hex');
  const pin = new_pin();
  const administrator = {
    username,
    usertype: 'mainadmin',
    status: 'approved',
    kyc_status: 'Completed',
    owner_name: name,
    mobile_no: mobile,
    email_id: email,
    password: await hash_password(password),
    t_pin: await stored_pin(username, pin),
    plan_name: 'White Label',
    web_url: host,
    date_time: long_time(),
    p_coupon: 90,
    e_coupon: 60,
    p_nsdl: 90,
    p_uti: 90,
    find_pan: 10,
  };
  // The site needs the administrator's id, and one row without the other would not count as
  // installed, so both are committed together.
  await connection.beginTransaction();
  const { insertId } = await connection.query(...insertion('loginusers', administrator));
  const [sql, values] = insertion('settings', {
    id: 1,
    weburl: host,
    status: 'active',
    users: insertId,
    webname: 'Kavro',
    webmob1: mobile,
    gateway_api: JSON.stringify({ recharge_active: 'Active' }),
    ...STARTING_PRICES,
  });
  // If row 1 is there already, only its owner changes; its host, name and prices stay, and the
  // values given above are not used.
  await connection.query(`${sql} ON DUPLICATE KEY UPDATE users = VALUES(users)`, values);
  await connection.commit();
  return { username, password, pin };
}
