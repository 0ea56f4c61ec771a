import { execute, fetch_all, fetch_one, fetch_value, insert } from '../../database/sql.ts';
import { in_steps } from '../../database/steps.ts';
import type { Account } from '../../frame/account.ts';
import { after_response } from '../../frame/answer.ts';
import { log } from '../../frame/log.ts';
import { client_ip, header, is_near } from '../../frame/request.ts';
import { cut } from '../../frame/text.ts';

type Entry = { user_id: number | null; username: string; ok: boolean; note: string };

export const user_agent = (): string => header('user-agent').slice(0, 160);

/** Attempts under names of no account: anybody can add as many as he likes, so they go after a month. */
export const forget_strangers = (): Promise<number> =>
  execute('DELETE FROM api_login_log WHERE user_id IS NULL AND created_at < NOW() - INTERVAL 30 DAY');

/** Nobody reads further back, and a program may sign in all day. */
const KEPT = 1000;

async function forget_earlier(user_id: number, ok: boolean): Promise<void> {
  const first = await fetch_value<string>(
    `SELECT created_at FROM api_login_log WHERE user_id = ? AND ok = ?
     ORDER BY created_at DESC, id DESC LIMIT 1 OFFSET ${KEPT - 1}`,
    [user_id, Number(ok)],
  );
  if (first)
    await in_steps('DELETE FROM api_login_log WHERE user_id = ? AND ok = ? AND created_at < ?', [
      user_id,
      Number(ok),
      first,
    ]);
}

/** Nobody is kept out because his sign-in could not be written down. */
export async function write_history({ user_id, username, ok, note }: Entry): Promise<void> {
  try {
    await insert(
      `INSERT INTO api_login_log (user_id, username, ok, note, ip, agent, created_at)
       VALUES (?, ?, ?, ?, ?, ?, NOW())`,
      [user_id, cut(username, 80), ok ? 1 : 0, note, client_ip(), user_agent()],
    );
    if (user_id) after_response(() => forget_earlier(user_id, ok));
  } catch (error) {
    log('auth', error, 'login log:');
  }
}

export const last_login = async ({ id }: Pick<Account, 'id'>) =>
  (await fetch_one<{ created_at: string; ip: string }>(
    'SELECT created_at, ip FROM api_login_log WHERE user_id = ? AND ok = 1 ORDER BY created_at DESC, id DESC LIMIT 1',
    [id],
  )) ?? null;

/**
 * Whether the account was signed in near the caller's address within a month, or only seen there: open on one of its
 * devices. That takes no proof, and may be a copied session.
 */
export async function was_here({ id }: Pick<Account, 'id'>): Promise<'home' | 'seen' | undefined> {
  const latest = await fetch_all<{ ip: string; place: 'home' | 'seen' }>(
    `(SELECT ip, 'home' AS place FROM api_login_log
      WHERE user_id = ? AND ok = 1 AND created_at > NOW() - INTERVAL 30 DAY ORDER BY created_at DESC, id DESC LIMIT 100)
     UNION ALL SELECT seen_ip, 'seen' FROM api_trusted_devices
      WHERE user_id = ? AND last_used > NOW() - INTERVAL 30 DAY ORDER BY place`,
    [id, id],
  );
  // On mobile data every connection is a network of its own.
  return latest.find(({ ip }) => is_near(ip, 3))?.place;
}

/** Whoever only tries names must not push the sign-ins out of the list. */
export async function latest_logins({ id }: Account) {
  const latest = (ok: 0 | 1, most: number) =>
    `(SELECT id, created_at, ok, note, ip, agent FROM api_login_log
      WHERE user_id = ? AND ok = ${ok} ORDER BY created_at DESC, id DESC LIMIT ${most})`;
  return fetch_all(`${latest(1, 10)} UNION ALL ${latest(0, 5)} ORDER BY id DESC`, [id, id]);
}
