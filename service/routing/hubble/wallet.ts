// Our own wallet at Hubble, which every order is paid from.

import type { WalletReading } from '../../../contract/gift-desk.ts';
import { money, paise } from '../../../contract/money.ts';
import { now, unix_time } from '../../frame/clock.ts';
import { number_in, read_record, write_json } from '../../frame/json.ts';
import { hbl_call, no_login } from './client.ts';
import { go_limit, has_keys, hbl_env, hbl_get, hbl_put } from './store.ts';

export const note_low_wallet = (): Promise<void> => hbl_put('gc_low', now());

export async function keep_reading(balance: number, threshold?: number): Promise<WalletReading> {
  const reading = { balance, threshold, t: unix_time(), at: now() };
  await hbl_put('gc_bal', write_json(reading));
  return reading;
}

/** The last reading, unless it is so many seconds old. */
export async function last_reading(too_old = Infinity): Promise<WalletReading | null> {
  const stored = read_record(await hbl_get('gc_bal'));
  const [balance, t] = [number_in(stored, 'balance'), number_in(stored, 't') ?? 0];
  return balance !== null && unix_time() - t < too_old ? { balance, t, at: String(stored.at ?? '') } : null;
}

/** Null when Hubble does not tell. */
async function read_wallet(): Promise<WalletReading | null> {
  hbl_env('live');
  const answer = await hbl_call('balance', '/v1/partners/wallet/balance').catch(no_login);
  const balance = answer?.http === 200 ? number_in(answer.data, 'balance') : null;
  if (balance === null) return null;
  if (paise(balance) < (await go_limit('min_bal'))) await note_low_wallet();
  return keep_reading(balance);
}

/** A reading of the last ten minutes, else a new one, else the last that there is. */
export async function gc_balance_check(): Promise<WalletReading | null> {
  if (!(await has_keys('live'))) return null;
  return (await last_reading(600)) ?? (await read_wallet()) ?? last_reading();
}

/** The wallet as it is now, for somebody who asks: an older reading would pass a broken connection for a sound one. */
export async function hrc_balance() {
  const reading = await read_wallet();
  if (!reading) return { ok: false, message: 'Could not read the Hubble balance', data: null };
  const balance = money(reading.balance);
  return { ok: true, message: `Balance Rs.${balance}`, data: { balance, at: reading.at } };
}
