import { randomInt } from 'node:crypto';
import { setTimeout as sleep } from 'node:timers/promises';
import { REFUSALS } from '../../../contract/refusals.ts';
import type { Account } from '../../frame/account.ts';
import { ApiException } from '../../frame/answer.ts';
import { is_used_up, throttle, throttle_clear } from '../../frame/limits.ts';
import { write_history } from './history.ts';

const MOST_WRONG = 12;

const key = (name: string) => `loginfail:${name.toLowerCase()}`;

/** After too many wrong passwords nobody signs in under the name for a while, not even with the right one. */
export async function refuse_resting(name: string): Promise<void> {
  if (await is_used_up(key(name), MOST_WRONG))
    throw new ApiException(REFUSALS.too_many_passwords, 'RATE_LIMIT', 429);
}

/** Counts the failure, lets the caller wait a little and refuses him. */
export async function wrong_password(name: string, account: Account | undefined): Promise<never> {
  await throttle(key(name), MOST_WRONG, 1800).catch(() => {});
  await write_history({ user_id: account?.id ?? null, username: name, ok: false, note: 'bad password' });
  await sleep(randomInt(250, 601));
  throw new ApiException('Invalid Username OR Password', 'BAD_LOGIN');
}

export const forgive_passwords = (name: string): Promise<number> => throttle_clear(key(name));
