import { randomInt } from 'node:crypto';
import { setTimeout as sleep } from 'node:timers/promises';
import type { Account } from '../../frame/account.ts';
import { param } from '../../frame/input.ts';
import { password_matches } from '../../frame/passwords.ts';
import { client_network, network_of } from '../../frame/request.ts';
import { type Count, have_room, right_try } from '../../frame/tries.ts';
import { bad_login, find_login_user } from './find-account.ts';
import { last_login, write_history } from './history.ts';
import { under_password } from './password-mark.ts';
import { is_trusted, live_device } from './trusted-devices.ts';

/** Writes the failure down, lets the caller wait a little and refuses him. */
async function wrong_password(name: string, account: Account | undefined): Promise<never> {
  await write_history({ user_id: account?.id ?? null, username: name, ok: false, note: 'bad password' });
  await sleep(randomInt(250, 601));
  throw bad_login();
}

/** Whether the last sign-in came from here too. Without an account it takes as long. */
async function was_here_last(account: Account | undefined): Promise<boolean> {
  const last = await last_login(account ?? { id: 0 });
  return last !== null && network_of(last.ip) === client_network();
}

/**
 * Strangers can use up what is counted by name alone. The owner passes it on a device that the account knows, and where
 * he signed in last: employees have no device of their own. Whoever has copied a device's token can use up its count, but
 * that leaves the owner no worse than without one.
 */
async function limits_of(name: string, account: Account | undefined): Promise<Count[]> {
  const device = account && (await live_device(account, param('device_token')));
  if (account && device) {
    const whose = under_password(account, device.id);
    const own: Count[] = [['devicelogin', whose]];
    if (!is_trusted(account, device)) own.push(['knownlogin', whose]);
    if (await have_room(...own)) return own;
  }
  const by_name: Count = ['loginfail', under_password(account, name)];
  return [
    ['login', under_password(account, `${client_network()}:${name}`)],
    ...((await was_here_last(account)) ? [] : [by_name]),
    ['loginnet', client_network()],
  ];
}

/** The last in each of two lines. */
const last_strangers: Promise<unknown>[] = [Promise.resolve(), Promise.resolve()];

/** A password takes long to compare. Those of strangers wait here, so that they never keep all threads from an owner. */
function behind_strangers(compare: () => Promise<boolean>): Promise<boolean> {
  const answer = last_strangers.shift()!.then(compare);
  last_strangers.push(answer.catch(() => {}));
  return answer;
}

/** The account of a typed name and password. Every door that takes them counts against the same limits. */
export async function account_with_password(name: string, password: string): Promise<Account> {
  const account = await find_login_user(name);
  const limits = await limits_of(name.toLowerCase(), account);
  const compare = () => password_matches(password, account?.password);
  const has_device = limits.some(([limit]) => limit === 'devicelogin');
  const right = await right_try(limits, has_device ? compare : () => behind_strangers(compare));
  return account && right ? account : wrong_password(name, account);
}
