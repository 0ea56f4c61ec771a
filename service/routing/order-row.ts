import { type Paise, rupees } from '../../contract/money.ts';
import type { Row } from '../database/sql.ts';
import type { Account } from '../frame/account.ts';
import { long_time, now, today } from '../frame/clock.ts';
import { server_host } from '../frame/site.ts';

/** Twelve digits of the clock, which stand in a sale's row until there is a reference. told.ts keeps them in the house. */
export function clock_digits(at = Date.now()): string {
  const [year = '', month, day, hour, minute, second] = now(at).split(/\D/);
  const hour12 = String(Number(hour) % 12 || 12).padStart(2, '0');
  return `${hour12}${minute}${second}${month}${day}${year.slice(2)}`;
}

/** Where and when a recharge or bill was sold, and the wallet after its debit. */
export function sold_now(user: Pick<Account, 'state'>, balance: Paise): Row {
  // One look at the clock: by its day and by its time a sale at midnight belongs to the same day.
  const at = Date.now();
  return {
    web_url: server_host() || 'cron',
    balance: rupees(balance),
    state: user.state,
    date_time: long_time(at),
    date: today(at),
    time: now(at),
    ref_id: clock_digits(at),
  };
}
