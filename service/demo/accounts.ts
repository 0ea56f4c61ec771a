/*
 * Fills a demo database with one account for each entry of `PEOPLE` and returns the plain
 * credentials beside the ids. Passwords are drawn and hashed together first; the rows then go in
 * one at a time, because `ids` grows on the way and later people refer to earlier ones. The
 * `paymentreq` rows follow last.
 */
import { randomBytes } from 'node:crypto';
import type { Connection } from 'mariadb';
import type { UserType } from '../../contract/account.ts';
import { rupees } from '../../contract/money.ts';
import { long_time, now } from '../frame/clock.ts';
import { hash_password, new_pin } from '../frame/passwords.ts';
import { PEOPLE, STAFF_RIGHTS } from './people.ts';
import { insert } from './rows.ts';
import { white_label_host } from './sites.ts';
import { first_loads } from './wallets.ts';

/** What a person needs to sign in and to pay. */
export interface DemoAccount {
  username: string;
  /**
   * Ten hex digits in plain text; the row gets only the hash.
   */
  password: string;
  t_pin: string;
  usertype: UserType;
  mobile_no: string;
}

/** A PIN as the database keeps it. */
type HashPin = (username: string, pin: string) => string | Promise<string>;

const DAY = 86_400_000;

/** Makes the accounts with their wallets; gives their numbers by user name, and how to sign in. */
export async function make_accounts(connection: Connection, host: string, hash_pin: HashPin) {
  const { balances, ledger } = first_loads(PEOPLE, host);
  const accounts: DemoAccount[] = PEOPLE.map(({ username, usertype, mobile_no }) => ({
    username,
    password: randomBytes(5).toString('hex'),
    t_pin: new_pin(),
    usertype,
    mobile_no,
  }));
  const hashes = await Promise.all(accounts.map(({ password }) => hash_password(password)));

  const ids = new Map<string, number>();
  // What is taken out by name here stays out of `person`, whose remaining fields are spread into
  // the row as columns.
  for (const [index, { load, prices, referred_by = '', white_label, ...person }] of PEOPLE.entries()) {
    const { username, usertype } = person;
    const [p_coupon, e_coupon, p_nsdl, p_uti, find_pan] = prices;
    // A referrer who is not yet in `ids` gives `refer_id` 0, so he must stand earlier in `PEOPLE`.
    // Joining dates move on a day per entry: index 0 joined 60 days ago, index 10 joined 50 days
    // ago.
    const id = await insert(connection, 'loginusers', {
      ...person,
      password: hashes[index]!,
      t_pin: usertype === 'staff' ? '' : await hash_pin(username, accounts[index]!.t_pin),
      status: 'approved',
      kyc_status: 'Completed',
      is_otp: '1',
      web_url: white_label ? white_label_host(host) : host,
      refer_id: ids.get(referred_by) ?? 0,
      date_time: long_time(Date.now() - (60 - index) * DAY),
      balance: rupees(balances.get(username)!),
      p_coupon,
      e_coupon,
      p_nsdl,
      p_uti,
      find_pan,
    });
    ids.set(username, id);
    // The PIN of staff is kept here as a hash, while their `t_pin` above stays empty. ADMIN must
    // already have been inserted to be named as creator.
    if (usertype === 'staff')
      await insert(connection, 'staff_perms', {
        user_id: id,
        perms: JSON.stringify(STAFF_RIGHTS),
        created_by: ids.get('ADMIN')!,
        created_at: now(),
        pin_hash: await hash_password(accounts[index]!.t_pin),
      });
    // Partners call from listed addresses only.
    if (usertype === 'apipartner')
      for (const ip of ['127.0.0.1', '::1']) await insert(connection, 'api_ip', { user_id: id, ip });
  }
  for (const row of ledger) await insert(connection, 'paymentreq', row);
  return { accounts, ids };
}
