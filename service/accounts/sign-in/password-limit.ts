import { randomInt } from 'node:crypto';
import { setTimeout as sleep } from 'node:timers/promises';
import type { Account } from '../../frame/account.ts';
import { password_matches } from '../../frame/passwords.ts';
import { right_try } from '../../frame/tries.ts';
import { password_limits, who_calls } from './caller.ts';
import { bad_login, find_login_users } from './find-account.ts';
import { write_history } from './history.ts';

/** Writes the failure down, lets the caller wait a little and refuses him. */
async function wrong_password(name: string, account: Account | undefined): Promise<never> {
  await write_history({ user_id: account?.id ?? null, username: name, ok: false, note: 'bad password' });
  await sleep(randomInt(250, 601));
  throw bad_login();
}

async function is_password_of(account: Account | undefined, name: string, password: string) {
  const caller = await who_calls(account);
  const limits = await password_limits(caller, name.toLowerCase());
  return right_try(limits, () => password_matches(password, account?.password));
}

/** The account of a typed name and password. Every door that takes them counts against the same limits. */
export async function account_with_password(name: string, password: string): Promise<Account> {
  const [first, ...others] = await find_login_users(name);
  for (const account of [first, ...others])
    if ((await is_password_of(account, name, password)) && account) return account;
  return wrong_password(name, first);
}
