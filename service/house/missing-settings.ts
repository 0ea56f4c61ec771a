/*
 * Gathers, in sentences for whoever runs the installation, what cannot work with the present
 * configuration, home folder and database. The checks do not depend on each other and each adds
 * one sentence at most, so several gaps come out together in the order of the code. An empty list
 * means that no check found a gap, while a query that fails rejects the whole call.
 */
import { existsSync } from 'node:fs';
import type { Connection } from 'mariadb';
import { data_file, deployment, local_config } from '../frame/config.ts';
import { KEYED } from '../frame/passwords.ts';
import { command_line, listening_place, THIS_COMPUTER } from './place.ts';

const MOST_SECONDS_APART = 5;

/** What the installation cannot do as it stands. */
export async function missing_settings(connection: Connection): Promise<string[]> {
  // One active text gateway or one saved mail setting is enough. An empty or NULL smtp counts as
  // none.
  const [codes] = await connection.query(
    `SELECT EXISTS(SELECT 1 FROM sms_apis WHERE status = 'ACTIVE') OR
       EXISTS(SELECT 1 FROM settings WHERE id = 1 AND smtp <> '') AS can_leave`,
  );
  const missing: string[] = [];
  // Who saved the console's delivery settings has signed in.
  if (!Number(codes.can_leave) && !existsSync(data_file('smschain.json')))
    missing.push('Nobody can sign in: local.json names no text gateway or mail server for one-time codes.');
  if (!local_config().cron_token && !existsSync(data_file('cron_token.txt')))
    missing.push('No background job can run: local.json names no cron_token for the scheduler.');
  // The file is looked for first, so accounts are searched only when it is gone. A database
  // without keyed PINs needs no key yet and gives no complaint.
  if (!existsSync(data_file('pin.key')) && (await has_keyed_pins(connection)))
    missing.push('No PIN can be checked: private/pin.key is gone. Restore the home folder of this database.');
  const [clock] = await connection.query('SELECT UNIX_TIMESTAMP(NOW(3)) AS seconds');
  // Positive when the database is ahead: 1000.6 there and 994.0 here give 7, which is reported,
  // while a difference of 5.4 rounds to 5 and passes.
  const apart = Math.round(Number(clock.seconds) - Date.now() / 1000);
  if (Math.abs(apart) > MOST_SECONDS_APART)
    missing.push(
      `Sales and their money get different times: the database's clock is ${apart} seconds from this machine's. Synchronise both.`,
    );
  if (!('photo_salt' in local_config()))
    missing.push(
      `Anybody can work out the addresses of members' photos. Run this and start again: ${command_line('set-up')}`,
    );
  const { front_servers, behind_cloudflare } = deployment();
  if (listening_place().host === THIS_COMPUTER && front_servers.length === 0 && !behind_cloudflare)
    missing.push('All visitors count as one and share their limits: site.json names no front_servers.');
  return missing;
}

const has_keyed_pins = async (connection: Connection): Promise<boolean> =>
  (await connection.query('SELECT 1 FROM loginusers WHERE t_pin LIKE ? LIMIT 1', [`${KEYED}%`])).length > 0;
