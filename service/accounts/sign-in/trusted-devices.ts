// Devices on which an account's owner signs in without a code, and where no stranger's wrong tries count against him.

import { device_label } from '../../../contract/device-label.ts';
import { execute, fetch_all, fetch_one, insert } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { param } from '../../frame/input.ts';
import { is_token, new_token, password_mark, same_text, token_hash } from '../../frame/passwords.ts';
import { client_ip, is_near } from '../../frame/request.ts';
import { user_agent } from './history.ts';

const DEVICE_DAYS = 30;
const DEVICE_MAX = 8;

type Device = { id: number; last_ip: string };

/** Trust lasts for a time, and ends with the password that it was given for, whoever writes a new one. */
const TRUSTED = `api_trusted_devices d WHERE user_id = ? AND expires_at > NOW()
  AND made_with = (SELECT CONVERT(SHA2(u.password, 256) USING ascii) FROM loginusers u WHERE u.id = d.user_id)`;

const shown_token = (): string => param('device_token');

/** The device that calls, when the account trusts it. */
export const shown_device = async (user_id: number): Promise<Device | undefined> =>
  is_token(shown_token())
    ? fetch_one<Device>(`SELECT id, last_ip FROM ${TRUSTED} AND token_hash = ?`, [
        user_id,
        token_hash(shown_token()),
      ])
    : undefined;

/** Elsewhere it takes a code. Addresses of one connection change within its network. */
export const is_at_home = ({ last_ip }: Device): boolean => is_near(last_ip);

/** Renews the trust, in the network that the device is in now. */
export const refresh_device = ({ id }: Device): Promise<number> =>
  execute(
    `UPDATE api_trusted_devices
     SET last_ip = ?, last_used = NOW(), expires_at = NOW() + INTERVAL ${DEVICE_DAYS} DAY, label = ? WHERE id = ?`,
    [client_ip(), device_label(user_agent()), id],
  );

/** Trusts the device that calls, and gives the token that it keeps. The least recently used ones make room. */
export async function trust_device(account: Account): Promise<string> {
  const { id } = account;
  const known = await shown_device(id);
  if (known) {
    await refresh_device(known);
    return shown_token();
  }
  const token = new_token();
  await insert(
    `INSERT INTO api_trusted_devices
       (user_id, token_hash, made_with, label, last_ip, agent, created_at, last_used, expires_at)
     VALUES (?, ?, ?, ?, ?, ?, NOW(), NOW(), NOW() + INTERVAL ${DEVICE_DAYS} DAY)`,
    [id, token_hash(token), password_mark(account), device_label(user_agent()), client_ip(), user_agent()],
  );
  // Read first: hardly anybody has so many, and a deletion that looks for them locks the devices of all others.
  const surplus = await fetch_all<Pick<Device, 'id'>>(
    `SELECT id FROM api_trusted_devices WHERE user_id = ?
     ORDER BY last_used DESC, id DESC LIMIT 100 OFFSET ${DEVICE_MAX}`,
    [id],
  );
  for (const { id } of surplus) await execute('DELETE FROM api_trusted_devices WHERE id = ?', [id]);
  return token;
}

type ListedDevice = Device & { label: string; created_at: string; last_used: string; expires_at: string };

/** What the account trusts, as its owner sees it; the device that asks is marked. */
export async function list_devices({ id }: Account) {
  const rows = await fetch_all<ListedDevice & { token_hash: string }>(
    `SELECT id, label, last_ip, created_at, last_used, expires_at, token_hash FROM ${TRUSTED}
     ORDER BY last_used DESC, id DESC`,
    [id],
  );
  const own = token_hash(shown_token());
  return rows.map(({ token_hash, ...device }) => ({ ...device, current: same_text(token_hash, own) }));
}

export const forget_devices = ({ id }: Pick<Account, 'id'>): Promise<number> =>
  execute('DELETE FROM api_trusted_devices WHERE user_id = ?', [id]);
