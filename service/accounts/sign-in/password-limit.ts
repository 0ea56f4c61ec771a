import { randomInt } from 'node:crypto';
import { setTimeout as sleep } from 'node:timers/promises';
import { REFUSALS } from '../../../contract/refusals.ts';
import type { Account } from '../../frame/account.ts';
import { ApiException } from '../../frame/answer.ts';
import { throttle, throttle_clear } from '../../frame/limits.ts';
import { password_matches } from '../../frame/passwords.ts';
import { find_login_user } from './find-account.ts';
import { write_history } from './history.ts';

const MOST_WRONG = 12;

const key = (name: string) => `loginfail:${name.toLowerCase()}`;

/**
 * After too many wrong passwords nobody signs in under the name for a while, not even with the right one. Each is
 * counted before it is compared: those that arrive together would otherwise all be tried before the first one counts.
 */
const count_password = (name: string): Promise<void> =>
  throttle(key(name), MOST_WRONG, 1800).catch((error) => {
    if (!(error instanceof ApiException)) throw error;
    throw new ApiException(REFUSALS.too_many_passwords, 'RATE_LIMIT', 429);
  });

/** Writes the failure down, lets the caller wait a little and refuses him. */
async function wrong_password(name: string, account: Account | undefined): Promise<never> {
  await write_history({ user_id: account?.id ?? null, username: name, ok: false, note: 'bad password' });
  await sleep(randomInt(250, 601));
  throw new ApiException('Invalid Username OR Password', 'BAD_LOGIN');
}

export const forgive_passwords = (name: string): Promise<number> => throttle_clear(key(name));

/** The account of a typed name and password. Every door that takes them counts against the same limit. */
export async function account_with_password(name: string, password: string): Promise<Account> {
  await count_password(name);
  const account = await find_login_user(name);
  if (!account || !(await password_matches(password, account.password))) return wrong_password(name, account);
  await forgive_passwords(name);
  return account;
}
