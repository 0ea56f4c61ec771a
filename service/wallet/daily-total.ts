/*
 * Adds up the balances of three account types and stores the sum in totalbalance with the host and
 * the time. The save first looks for a row from today on, so a later run on the same day ends
 * early.
 */
import { money } from '../../contract/money.ts';
import { execute, exists, fetch_value } from '../database/sql.ts';
import { now, today } from '../frame/clock.ts';
import { failure_line } from '../frame/cron.ts';
import { server_host } from '../frame/site.ts';

/** What all shops and distributors together hold in their wallets. */
export const held_in_wallets = async (): Promise<string> =>
  money(
    await fetch_value(
      "SELECT SUM(balance) FROM loginusers WHERE usertype IN ('retailer', 'distributor', 'supdistributor')",
    ),
  );

/** Keeps that sum once a day. */
export async function save_daily_total(): Promise<string> {
  try {
    if (await exists('totalbalance WHERE date_time >= ?', [`${today()} 00:00:00`]))
      return 'already saved today';
    const total = await held_in_wallets();
    await execute('INSERT INTO totalbalance (web_url, date_time, balance) VALUES (?, ?, ?)', [
      server_host(),
      now(),
      total,
    ]);
    return `saved ${total}`;
  } catch (error) {
    // A failure becomes the returned text, as success does, so the caller gets a line in both
    // cases.
    return failure_line(error, 'daily total');
  }
}
