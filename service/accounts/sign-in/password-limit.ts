import { randomInt } from 'node:crypto';
import { setTimeout as sleep } from 'node:timers/promises';
import type { Account } from '../../frame/account.ts';
import { param } from '../../frame/input.ts';
import { password_matches } from '../../frame/passwords.ts';
import { client_network } from '../../frame/request.ts';
import { type Count, forgive, right_try } from '../../frame/tries.ts';
import { bad_login, find_login_user } from './find-account.ts';
import { write_history } from './history.ts';
import { live_device } from './trusted-devices.ts';

/** What anybody can use up who knows the name. */
const of_name = (name: string): Count[] => [
  ['login', `${client_network()}:${name.toLowerCase()}`],
  ['loginfail', name.toLowerCase()],
];

/** Writes the failure down, lets the caller wait a little and refuses him. */
async function wrong_password(name: string, account: Account | undefined): Promise<never> {
  await write_history({ user_id: account?.id ?? null, username: name, ok: false, note: 'bad password' });
  await sleep(randomInt(250, 601));
  throw bad_login();
}

/** Who has a new password can use it at once, under his name and his number. */
export async function forgive_passwords(
  account: Pick<Account, 'id' | 'username' | 'mobile_no'>,
): Promise<void> {
  const names = [account.username, account.mobile_no].filter((name) => name !== null);
  await forgive(
    ...names.flatMap(of_name),
    ['loginotp', account.id],
    ['otpday', account.id],
    ['ownpass', account.id],
  );
}

/** The account of a typed name and password. Every door that takes them counts against the same limits. */
export async function account_with_password(name: string, password: string): Promise<Account> {
  const account = await find_login_user(name);
  const device = account && (await live_device(account, param('device_token')));
  const limits: Count[] = device
    ? [['devicelogin', device.id]]
    : [...of_name(name), ['loginnet', client_network()]];
  const right = await right_try(limits, () => password_matches(password, account?.password));
  return account && right ? account : wrong_password(name, account);
}
