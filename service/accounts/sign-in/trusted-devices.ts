// Devices that an account knows. On one that it also trusts, its owner signs in without a code; what strangers have used up
// keeps him out on none of them. A device shows a token, which changes: the newest and the one before are live, and older
// ones outdated.

import { device_label } from '../../../contract/device-label.ts';
import { execute, fetch_all, fetch_one, insert } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { param } from '../../frame/input.ts';
import { is_token, new_token, password_mark, token_hash } from '../../frame/passwords.ts';
import { client_ip, is_near, per_request } from '../../frame/request.ts';
import { user_agent } from './history.ts';
import { keyed } from './one-time-code.ts';

const DEVICE_DAYS = 30;
const DEVICE_MAX = 8;

export type Device = {
  id: number;
  /** The token that was shown is the newest, or the one before and the newest never arrived. */
  is_live: number;
  is_newest: number;
  /** Whose it is what the device counts: its token's, so that an older copy uses up nothing. Those share one count. */
  counts_as: string;
  /** It was not in use yet today. */
  is_new_day: number;
  /** Where it signed in last. */
  last_ip: string;
  /** The mark of the password that the trust was given for; "known" or "removed" without any. */
  made_with: string;
  is_in_time: number;
  created_at: string;
};

/** What all tokens of a device begin with. It tells whose an outdated one was, and proves nothing. */
export const line_of = (token: string): string => token.slice(0, 16);

const shown_token = (): string => param('device_token');

async function read_device(id: number): Promise<Device | undefined> {
  const token = shown_token();
  if (!is_token(token)) return undefined;
  const shown = token_hash(token);
  return fetch_one<Device>(
    `SELECT id, ? IN (token_hash, old_hash) AS is_live, token_hash = ? AS is_newest,
       IF(? IN (token_hash, old_hash), ?, CONCAT('old:', id)) AS counts_as, last_used < CURDATE() AS is_new_day,
       last_ip, made_with, created_at, expires_at > NOW() AS is_in_time
     FROM api_trusted_devices WHERE user_id = ? AND (line = ? OR ? IN (token_hash, old_hash))`,
    [shown, shown, shown, shown, id, line_of(token), shown],
  );
}

/** The account's device that calls. An outdated token is a copy's, or its owner's, whom a copy has overtaken. */
export const find_device = ({ id }: Pick<Account, 'id'>): Promise<Device | undefined> =>
  per_request(`device:${id}`, () => read_device(id));

/**
 * Whether the trust lasts, and the account still has the password that it was given for. A new one may have been set
 * against whoever holds a device: from then on it is only known, and always needs a code.
 */
export const is_trusted = (account: Account, { is_live, made_with, is_in_time }: Device): boolean =>
  Boolean(is_live && is_in_time) && made_with === password_mark(account);

/** Holds for the devices that the account `u` trusts, whoever shows them. */
export const TRUSTED =
  'user_id = u.id AND expires_at > NOW() AND made_with = CONVERT(SHA2(u.password, 256) USING ascii)';

/** A trusted device needs no code where it signed in last. That it was open elsewhere proves nobody. */
export const needs_no_code = (account: Account, device: Device): boolean =>
  is_near(device.last_ip) && is_trusted(account, device);

/**
 * Notes that the device is in use, and gives the token that it goes on with: a new one each day and at each code, so
 * that copies are soon worth nothing. The one before holds until the new one is shown, for the answer may get lost; then,
 * or in another tab, it leads to the same new one.
 */
async function refresh_device(
  { id, is_newest, is_new_day }: Device,
  { last_ip, by_code = false }: { last_ip: string; by_code?: boolean },
): Promise<string> {
  const token = shown_token();
  const goes_on = is_newest && !is_new_day && !by_code;
  const next = goes_on ? token : line_of(token) + (await keyed('device', token)).slice(0, 24);
  await execute(
    `UPDATE api_trusted_devices SET last_ip = ?, seen_ip = ?, label = ?, last_used = NOW(),
       expires_at = IF(? OR expires_at > NOW(), NOW() + INTERVAL ${DEVICE_DAYS} DAY, expires_at),
       line = ?, old_hash = ?, token_hash = ?
     WHERE id = ? AND token_hash IN (?, ?)`,
    [
      last_ip,
      client_ip(),
      device_label(user_agent()),
      Number(by_code),
      line_of(token),
      goes_on ? '' : token_hash(token),
      token_hash(next),
      id,
      token_hash(token),
      token_hash(next),
    ],
  );
  return next;
}

/** Signed in where it is trusted. */
export const trusted_again = (device: Device): Promise<string> =>
  refresh_device(device, { last_ip: client_ip() });

/**
 * The app was opened in a session: the device is in use, though it may not sign in for a year. Gives its token from now
 * on, if it is one of the account's. An outdated one stays so, or a copy would come back to life.
 */
export async function device_in_use(account: Account): Promise<string | undefined> {
  const device = await find_device(account);
  return device?.is_live ? refresh_device(device, { last_ip: device.last_ip }) : undefined;
}

/**
 * Keeps the device of somebody who has proved himself with a code, and gives its token. Without trust it is only known,
 * and needs a code each time. Those without trust, and then the least recently used, make room.
 */
export async function keep_device(account: Account, trusted: boolean): Promise<string> {
  const { id } = account;
  const mark = password_mark(account);
  const made_with = trusted ? mark : 'known';
  const old = await find_device(account);
  if (old?.is_live && old.made_with === made_with)
    return refresh_device(old, { last_ip: client_ip(), by_code: true });
  // Copies of a token without trust must not get any. It stays known, in case this answer gets lost. And whoever went on
  // with a copy of this one has proved nothing.
  if (old) await execute("UPDATE api_trusted_devices SET made_with = 'removed' WHERE id = ?", [old.id]);
  const token = new_token();
  await insert(
    `INSERT INTO api_trusted_devices
       (user_id, line, token_hash, made_with, label, last_ip, agent, created_at, last_used, expires_at)
     VALUES (?, ?, ?, ?, ?, ?, ?, COALESCE(?, NOW()), NOW(), NOW() + INTERVAL ${DEVICE_DAYS} DAY)`,
    [
      id,
      line_of(token),
      token_hash(token),
      made_with,
      device_label(user_agent()),
      client_ip(),
      user_agent(),
      old?.created_at ?? null,
    ],
  );
  // Read first: hardly anybody has so many, and a deletion that looks for them locks the devices of all others.
  const surplus = await fetch_all<Pick<Device, 'id'>>(
    `SELECT id FROM api_trusted_devices WHERE user_id = ?
     ORDER BY made_with = ? DESC, last_used DESC, id DESC LIMIT 100 OFFSET ${DEVICE_MAX}`,
    [id, mark],
  );
  for (const { id } of surplus) await execute('DELETE FROM api_trusted_devices WHERE id = ?', [id]);
  return token;
}

type ListedDevice = Pick<Device, 'id' | 'last_ip' | 'created_at'> & {
  label: string;
  last_used: string;
  expires_at: string;
};

/** What the account trusts, as its owner sees it; the device that asks is marked. */
export async function list_devices(account: Account) {
  const own = await find_device(account);
  const rows = await fetch_all<ListedDevice>(
    `SELECT d.id, label, last_ip, d.created_at, last_used, expires_at
     FROM loginusers u JOIN api_trusted_devices d ON ${TRUSTED} WHERE u.id = ? ORDER BY last_used DESC, d.id DESC`,
    [account.id],
  );
  return rows.map((device) => ({ ...device, current: Boolean(own?.is_live) && device.id === own?.id }));
}
