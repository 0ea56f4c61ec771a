// From which servers a partner may call, and where he is called back.

import { isIP } from 'node:net';
import type { AllowedIp, CallbackAddresses } from '../../../contract/partners.ts';
import { atomic, execute, fetch_all } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { ApiException, bad_input } from '../../frame/answer.ts';
import { param } from '../../frame/input.ts';
import { lock_user } from '../../money/ledger.ts';

/**
 * Held by add_ip alone, which counts the rows under a lock before it inserts.
 */
const MOST_IPS = 20;

export const allowed_ips = ({ id }: Pick<Account, 'id'>): Promise<AllowedIp[]> =>
  fetch_all<AllowedIp>('SELECT id, ip FROM api_ip WHERE user_id = ? ORDER BY id DESC', [id]);

export async function add_ip(partner: Account, ip: string): Promise<void> {
  // isIP also accepts an IPv6 address with a zone suffix of any length, so the length needs its
  // own bound.
  if (!isIP(ip) || ip.length > 45) throw bad_input('Enter a valid IP address.');
  await atomic(async () => {
    // Adds for one partner wait for each other here until the transaction ends. Without the lock,
    // several requests could each count 19 rows and all insert.
    await lock_user(partner);
    const listed = await allowed_ips(partner);
    // Tested before the duplicate, so a full list answers LIMIT even for an address it already
    // holds.
    if (listed.length >= MOST_IPS)
      throw new ApiException(`Maximum ${MOST_IPS} IP addresses allowed.`, 'LIMIT');
    if (listed.some((row) => row.ip === ip))
      throw new ApiException('IP address already exists.', 'DUPLICATE');
    await execute('INSERT INTO api_ip (user_id, ip) VALUES (?, ?)', [partner.id, ip]);
  });
}

/**
 * The condition on user_id keeps a partner to his own rows. The office reads the resolved number
 * as whether a row went.
 */
export const remove_ip = (partner: Account, id: number): Promise<number> =>
  execute('DELETE FROM api_ip WHERE id = ? AND user_id = ?', [id, partner.id]);

/**
 * Each name is both a request field and a column of loginusers, and it is written into SQL text,
 * so a new entry must exist as a column too.
 */
export const CALLBACKS = ['callback', 'nsdl_callback_url'] as const;

/** Empty when the request has none. */
export function asked_callback(column: keyof CallbackAddresses): string {
  const address = param(column);
  if (address && !/^https?:\/\/\S{4,300}$/i.test(address))
    throw bad_input('Callback must be a full http(s) URL.');
  return address;
}
