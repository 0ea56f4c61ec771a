import { randomInt } from 'node:crypto';
import { setTimeout as sleep } from 'node:timers/promises';
import type { Account } from '../../frame/account.ts';
import { param } from '../../frame/input.ts';
import { password_matches } from '../../frame/passwords.ts';
import { client_network } from '../../frame/request.ts';
import { type Count, right_try } from '../../frame/tries.ts';
import { bad_login, find_login_user } from './find-account.ts';
import { write_history } from './history.ts';
import { under_password } from './password-mark.ts';
import { live_device } from './trusted-devices.ts';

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
    ? [['devicelogin', under_password(account, device.id)]]
    : [
        ['login', under_password(account, `${client_network()}:${typed}`)],
        ['loginfail', under_password(account, typed)],
        ['loginnet', client_network()],
      ];
  const right = await right_try(limits, () => password_matches(password, account?.password));
  return account && right ? account : wrong_password(name, account);
}
