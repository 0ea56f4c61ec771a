import { execute, fetch_all, fetch_one, insert } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { log } from '../../frame/log.ts';
import { client_ip, header } from '../../frame/request.ts';
import { cut } from '../../frame/text.ts';

type Entry = { user_id: number | null; username: string; ok: boolean; note: string };

export const user_agent = (): string => header('user-agent').slice(0, 160);

/** Attempts under names of no account: anybody can add as many as he likes, so they go after a month. */
export const forget_strangers = (): Promise<number> =>
  execute('DELETE FROM api_login_log WHERE user_id IS NULL AND created_at < NOW() - INTERVAL 30 DAY');

/** Nobody is kept out because his sign-in could not be written down. */
export async function write_history({ user_id, username, ok, note }: Entry): Promise<void> {
  try {
    await insert(
      `INSERT INTO api_login_log (user_id, username, ok, note, ip, agent, created_at)
       VALUES (?, ?, ?, ?, ?, ?, NOW())`,
      [user_id, cut(username, 80), ok ? 1 : 0, note, client_ip(), user_agent()],
    );
  } catch (error) {
    log('auth', error, 'login log:');
  }
}

export const last_login = async ({ id }: Account) =>
  (await fetch_one<{ created_at: string; ip: string }>(
    'SELECT created_at, ip FROM api_login_log WHERE user_id = ? AND ok = 1 ORDER BY created_at DESC, id DESC LIMIT 1',
    [id],
  )) ?? null;

export const latest_logins = ({ id, username }: Account) =>
  fetch_all(
    `SELECT created_at, ok, note, ip, agent FROM api_login_log
     WHERE user_id = ? OR username = ? ORDER BY id DESC LIMIT 15`,
    [id, username],
  );
