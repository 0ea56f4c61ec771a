import { atomic, execute, fetch_value, insert } from '../database/sql.ts';
import { type Account, is_demo_user } from '../frame/account.ts';
import { ApiException, bad_input } from '../frame/answer.ts';
import { param, raw_param } from '../frame/input.ts';
import { throttle } from '../frame/limits.ts';
import {
  hash_password,
  initial_pin,
  new_token,
  password_matches,
  stored_pin,
  token_hash,
} from '../frame/passwords.ts';
import { verify_pin } from '../frame/pin.ts';
import { forget_devices } from './sign-in/trusted-devices.ts';

/** The new password that the request brings. */
export function chosen_password(): string {
  const chosen = raw_param('new_password');
  if (Buffer.byteLength(chosen) < 8) throw bad_input('Password must be at least 8 characters.');
  return chosen;
}

/** A new password makes every phone ask for a code again; the session that changed it goes on. */
export async function change_password(member: Account): Promise<void> {
  if (is_demo_user(member)) throw new ApiException('Not allowed for the demo account.', 'FORBIDDEN');
  await throttle(`chgpwd:${member.id}`, 5, 900);
  if (!(await password_matches(raw_param('old_password'), member.password)))
    throw new ApiException('Current password is wrong.', 'BAD_PASSWORD');
  const password = await hash_password(chosen_password());
  await atomic(async () => {
    await execute('UPDATE loginusers SET password = ? WHERE id = ?', [password, member.id]);
    await forget_devices(member);
  });
}

/** A password that somebody sets for the account. Whoever knew the old one is signed out, and every phone asks for a code again. */
export async function reset_password({ id }: Account, password: string, by: Account): Promise<void> {
  const hash = await hash_password(password);
  await atomic(async () => {
    await execute('UPDATE loginusers SET password = ? WHERE id = ?', [hash, id]);
    // The administrator must still be able to read his own.
    if (id !== by.id) await execute('UPDATE loginusers SET app_token = NULL WHERE id = ?', [id]);
    await forget_devices({ id });
  });
}

export const forget_pay_token = ({ id }: Pick<Account, 'id'>) =>
  execute('DELETE FROM api_pay_tokens WHERE user_id = ?', [id]);

/** Some changes would hand the account to whoever has found an open session. `change` names the limit. */
export async function require_password(member: Account, change: 'chgpin' | 'chgcontact'): Promise<void> {
  await throttle(`${change}:${member.id}`, 5, 900);
  if (!(await password_matches(raw_param('password'), member.password)))
    throw new ApiException('Password is Invalid!', 'BAD_PASSWORD');
}

/** A new PIN ends payments by fingerprint on every phone. */
export async function change_pin(member: Account): Promise<void> {
  await require_password(member, 'chgpin');
  const chosen = param('new_pin');
  if (!/^\d{4}$/.test(chosen) || chosen === initial_pin())
    throw bad_input(`Enter a 4 digit PIN (not ${initial_pin()}).`);
  const t_pin = await stored_pin(member.username, chosen);
  await atomic(async () => {
    await execute('UPDATE loginusers SET t_pin = ? WHERE id = ?', [t_pin, member.id]);
    await forget_pay_token(member);
  });
}

/** Gives the phone a token that stands for the PIN. One phone at a time: the old token ends with the new one. */
export async function pay_token_enable(member: Account): Promise<string> {
  await verify_pin(member, raw_param('t_pin'));
  const token = new_token();
  await atomic(async () => {
    // With the account's row locked, two phones take turns.
    await fetch_value('SELECT id FROM loginusers WHERE id = ? FOR UPDATE', [member.id]);
    await forget_pay_token(member);
    await insert('INSERT INTO api_pay_tokens (user_id, token_hash, created_at) VALUES (?, ?, NOW())', [
      member.id,
      token_hash(token),
    ]);
  });
  return token;
}

/** Blocks an account. Its session does not come back when it is let in again. */
export async function shut_out(id: number): Promise<void> {
  await execute("UPDATE loginusers SET status = 'blocked', app_token = NULL WHERE id = ?", [id]);
  await forget_devices({ id });
}
