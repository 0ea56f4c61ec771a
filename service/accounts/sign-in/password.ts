import { randomInt } from 'node:crypto';
import { setTimeout as sleep } from 'node:timers/promises';
import type { Account } from '../../frame/account.ts';
import { ApiException } from '../../frame/answer.ts';
import { password_matches } from '../../frame/passwords.ts';
import { client_network } from '../../frame/request.ts';
import { type Count, right_try } from '../../frame/tries.ts';
import { find_login_user, who_calls } from './caller.ts';
import { write_history } from './history.ts';

/** What a wrong password or sign-in code counts against beside the limit of its account. */
export const network_guesses = (trusted: boolean): Count[] => (trusted ? [] : [['guess', client_network()]]);

/** The account of a typed name and password. Every door that takes them counts against the same limits. */
export async function account_with_password(name: string, password: string): Promise<Account> {
  const { id, account } = await find_login_user(name);
  const { who, trusted } = await who_calls(id);
  // Whoever has a new password, from his leader perhaps, can use it at once.
  const limits: Count[] = [['login', `${who} ${account?.password}`], ...network_guesses(trusted)];
  const right = await right_try(limits, () => password_matches(password, account?.password));
  if (account && right) return account;
  await write_history({ user_id: account?.id ?? null, username: name, ok: false, note: 'bad password' });
  await sleep(randomInt(250, 601));
  throw new ApiException('Invalid Username OR Password', 'BAD_LOGIN');
}
