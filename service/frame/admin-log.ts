import { insert } from '../database/sql.ts';
import type { Account } from './account.ts';
import { now } from './clock.ts';
import { write_json } from './json.ts';
import { client_ip } from './request.ts';

/**
 * Writes what somebody did in the console, and when he decided it: what it brought may already have a later time.
 * Never hand it a password, PIN, key or secret address.
 */
export async function admin_log(
  by: Pick<Account, 'id' | 'username'>,
  action: string,
  detail: string | number = '',
  data: Record<string, unknown> | null = null,
  at = now(),
): Promise<void> {
  await insert(
    'INSERT INTO api_admin_log (user_id, username, action, detail, data, ip, created_at) VALUES (?, ?, ?, ?, ?, ?, ?)',
    [
      by.id,
      by.username,
      action.slice(0, 80),
      String(detail).slice(0, 255),
      data && write_json(data),
      client_ip(),
      at,
    ],
  );
}
