import { randomInt } from 'node:crypto';
import { setTimeout as sleep } from 'node:timers/promises';
import type { Account } from '../../frame/account.ts';
import { param } from '../../frame/input.ts';
import { password_matches } from '../../frame/passwords.ts';
import { client_network } from '../../frame/request.ts';
import { type Count, right_try } from '../../frame/tries.ts';
import { bad_login, find_login_user } from './find-account.ts';
import { write_history } from './history.ts';
import { live_device } from './trusted-devices.ts';

/**
 * Wrong passwords are counted against the one that they missed: whoever has a new one starts afresh, on his own device
 * too, and wherever he was when it was set.
 */
export const aimed_at = (account: Pick<Account, 'password'> | undefined, whose: string | number): string =>
  `${whose}:${account?.password}`;

/** Writes the failure down, lets the caller wait a little and refuses him. */
async function wrong_password(name: string, account: Account | undefined): Promise<never> {
  await write_history({ user_id: account?.id ?? null, username: name, ok: false, note: 'bad password' });
  await sleep(randomInt(250, 601));
  throw bad_login();
}

/** The account of a typed name and password. Every door that takes them counts against the same limits. */
export async function account_with_password(name: string, password: string): Promise<Account> {
  const account = await find_login_user(name);
  const device = account && (await live_device(account, param('device_token')));
  const typed = name.toLowerCase();
  const limits: Count[] = device
    ? [['devicelogin', aimed_at(account, device.id)]]
    : [
        ['login', aimed_at(account, `${client_network()}:${typed}`)],
        ['loginfail', aimed_at(account, typed)],
        ['loginnet', client_network()],
      ];
  const right = await right_try(limits, () => password_matches(password, account?.password));
  return account && right ? account : wrong_password(name, account);
}
