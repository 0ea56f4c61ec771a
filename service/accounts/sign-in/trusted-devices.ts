import { device_label } from '../../../contract/device-label.ts';
import { execute, fetch_all, fetch_one, insert } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { is_token, new_token, token_hash } from '../../frame/passwords.ts';
import { client_ip, is_near } from '../../frame/request.ts';
import { may_go_on } from '../../frame/tries.ts';
import { user_agent } from './history.ts';
import { keyed } from './one-time-code.ts';
import { password_mark } from './password-mark.ts';

const DEVICE_DAYS = 30;
const DEVICE_MAX = 8;

export type Device = {
  id: number;
  /** Of the token that was shown: what a device counts goes by it, so a copy of an older one uses up nothing. */
  token_hash: string;
  is_newest: number;
  last_ip: string;
  made_with: string;
  is_in_time: number;
  created_at: string;
};

/**
 * The device with this token, or with the one before. It stays known for a year: the phone of whoever never signs out is
 * a stranger otherwise, just when he has to sign in again.
 */
export async function live_device({ id }: Pick<Account, 'id'>, token: string): Promise<Device | undefined> {
  if (!is_token(token)) return undefined;
  const shown = token_hash(token);
  return fetch_one<Device>(
    `SELECT id, ? AS token_hash, token_hash = ? AS is_newest, last_ip, made_with, created_at,
       expires_at > NOW() AS is_in_time FROM api_trusted_devices
     WHERE user_id = ? AND ? IN (token_hash, old_hash) AND last_used > NOW() - INTERVAL 1 YEAR`,
    [shown, shown, id, shown],
  );
}

/**
 * Whether the trust lasts, and the account still has the password that it was given for. A new one may have been set
 * against whoever holds a device: from then on it is only known, and always needs a code.
 */
export const is_trusted = (account: Account, { made_with, is_in_time }: Device): boolean =>
  Boolean(is_in_time) && made_with === password_mark(account);

/** A trusted device needs no code where it was last. */
export const needs_no_code = (account: Account, device: Device): boolean =>
  is_near(device.last_ip) && is_trusted(account, device);

/**
 * The token that the device goes on with: a new one at each code and once a day, so that copies are soon worth nothing.
 * The old one holds until the next, for the answer may get lost; then, or in another tab, it leads to the same new one.
 */
async function renew_token({ id, is_newest }: Device, token: string, by_code: boolean): Promise<string> {
  const next = (await keyed('device', token)).slice(0, 40);
  if (!is_newest) return next;
  if (!by_code && !(await may_go_on('devicetoken', id))) return token;
  await execute(
    'UPDATE api_trusted_devices SET old_hash = token_hash, token_hash = ? WHERE id = ? AND token_hash = ?',
    [token_hash(next), id, token_hash(token)],
  );
  return next;
}

/** Notes where the device is now, unless somebody has taken its trust meanwhile. Gives its token from now on. */
export async function refresh_device(
  device: Device,
  token: string,
  { by_code = false } = {},
): Promise<string> {
  await execute(
    `UPDATE api_trusted_devices SET last_ip = ?, last_used = NOW(),
       expires_at = NOW() + INTERVAL ${DEVICE_DAYS} DAY, label = ? WHERE id = ? AND made_with = ?`,
    [client_ip(), device_label(user_agent()), device.id, device.made_with],
  );
  return renew_token(device, token, by_code);
}

/**
 * Keeps the device of somebody who has proved himself with a code, and gives its token. Without trust it is only known,
 * and needs a code each time. Those without trust, and then the least recently used, make room.
 */
export async function keep_device(account: Account, old_token: string, trusted: boolean): Promise<string> {
  const { id } = account;
  const mark = password_mark(account);
  const made_with = trusted ? mark : 'known';
  const old = await live_device(account, old_token);
  if (old?.made_with === made_with) return refresh_device(old, old_token, { by_code: true });
  // Copies of a token without trust must not get any. It stays known, in case this answer gets lost.
  const token = new_token();
  await insert(
    `INSERT INTO api_trusted_devices
       (user_id, token_hash, made_with, label, last_ip, agent, created_at, last_used, expires_at)
     VALUES (?, ?, ?, ?, ?, ?, COALESCE(?, NOW()), NOW(), NOW() + INTERVAL ${DEVICE_DAYS} DAY)`,
    [
      id,
      token_hash(token),
      made_with,
      device_label(user_agent()),
      client_ip(),
      user_agent(),
      old?.created_at ?? null,
    ],
  );
  await execute(
    `DELETE FROM api_trusted_devices WHERE id IN (SELECT id FROM (
       SELECT id FROM api_trusted_devices WHERE user_id = ?
       ORDER BY made_with = ? DESC, last_used DESC, id DESC LIMIT 100 OFFSET ${DEVICE_MAX}) AS surplus)`,
    [id, mark],
  );
  return token;
}

/** Ends payments by fingerprint. */
export const forget_pay_token = ({ id }: Pick<Account, 'id'>): Promise<number> =>
  execute('DELETE FROM api_pay_tokens WHERE user_id = ?', [id]);

/**
 * Takes the trust from one device or from all, and the fingerprint that pays, which may be on one of them. They stay
 * known until their time is over: whoever takes it from others must not also shut their owner out, whose name strangers
 * may have used up. Who is just coming in on one has read `sign_outs` before it counts here, and is refused. Removing one
 * that has no trust does nothing, or whoever is in an open session would keep its owner from signing in.
 */
export async function distrust_devices(
  account: Pick<Account, 'id'>,
  device: number | null = null,
): Promise<boolean> {
  const changed = await execute(
    "UPDATE api_trusted_devices SET made_with = 'removed' WHERE user_id = ? AND id = COALESCE(?, id)",
    [account.id, device],
  );
  if (device !== null && !changed) return false;
  await forget_pay_token(account);
  await execute('UPDATE loginusers SET sign_outs = sign_outs + 1 WHERE id = ?', [account.id]);
  return true;
}

type ListedDevice = Pick<Device, 'id' | 'last_ip' | 'created_at'> & {
  label: string;
  last_used: string;
  expires_at: string;
};

/** What the account trusts, as its owner sees it; the device that asks is marked. */
export async function list_devices(account: Account, own_token: string) {
  const own = await live_device(account, own_token);
  const rows = await fetch_all<ListedDevice>(
    `SELECT id, label, last_ip, created_at, last_used, expires_at FROM api_trusted_devices
     WHERE user_id = ? AND made_with = ? AND expires_at > NOW() ORDER BY last_used DESC, id DESC`,
    [account.id, password_mark(account)],
  );
  return rows.map((device) => ({ ...device, current: device.id === own?.id }));
}
