import { update_of } from '../database/insertion.ts';
import { atomic, execute, fetch_value, insert } from '../database/sql.ts';
import { type Account, is_demo_user } from '../frame/account.ts';
import { ApiException, bad_input } from '../frame/answer.ts';
import { param, raw_param } from '../frame/input.ts';
import {
  hash_password,
  initial_pin,
  new_token,
  type PasswordHash,
  password_matches,
  pin_mark,
  stored_pin,
  token_hash,
} from '../frame/passwords.ts';
import { forgive_pins, verify_pin } from '../frame/pin.ts';
import { forgive, right_try } from '../frame/tries.ts';
import { end_session } from './sign-in/sessions.ts';
import { forget_devices } from './sign-in/trusted-devices.ts';

/** The new password that the request brings. */
export function chosen_password(): string {
  const chosen = raw_param('new_password');
  if (Buffer.byteLength(chosen) < 8) throw bad_input('Password must be at least 8 characters.');
  return chosen;
}

/** Codes under way went to a phone or mailbox, or were asked for with a password, that may no longer be the owner's. */
export const end_codes = ({ id }: Pick<Account, 'id'>): Promise<number> =>
  execute('DELETE FROM api_otp WHERE user_id = ?', [id]);

/**
 * Whoever knew the old password is out: the session ends, unless its owner himself changes his own, and every phone asks
 * for a code again.
 */
export async function set_password(
  { id }: Pick<Account, 'id'>,
  password: PasswordHash,
  by?: Pick<Account, 'id'>,
): Promise<void> {
  await atomic(async () => {
    await execute(...update_of('loginusers', id, { password }));
    if (by?.id !== id) {
      await end_session({ id });
      // Who changes his own could go on asking for codes, and the number that they go to may be a stranger's.
      await forgive(['loginotp', id]);
    }
    await forget_devices({ id });
    await end_codes({ id });
    await forgive(['otpday', id], ['ownpass', id]);
  });
}

/** Some changes would hand the account to whoever has found an open session. */
export async function require_password(
  member: Account,
  typed = raw_param('password'),
  refusal = 'Password is Invalid!',
): Promise<void> {
  // A field that was not sent is no guess.
  const right =
    typed !== '' &&
    (await right_try([['ownpass', member.id]], () => password_matches(typed, member.password)));
  if (!right) throw new ApiException(refusal, 'BAD_PASSWORD');
}

export async function change_password(member: Account): Promise<void> {
  if (is_demo_user(member)) throw new ApiException('Not allowed for the demo account.', 'FORBIDDEN');
  await require_password(member, raw_param('old_password'), 'Current password is wrong.');
  await set_password(member, await hash_password(chosen_password()), member);
}

export const forget_pay_token = ({ id }: Pick<Account, 'id'>): Promise<number> =>
  execute('DELETE FROM api_pay_tokens WHERE user_id = ?', [id]);

/** A new PIN ends payments by fingerprint on every phone. */
export async function set_pin(account: Pick<Account, 'id' | 'username'>, pin: string): Promise<void> {
  const t_pin = await stored_pin(account.username, pin);
  await atomic(async () => {
    await execute(...update_of('loginusers', account.id, { t_pin }));
    await forget_pay_token(account);
    await forgive_pins(account);
  });
}

export async function change_pin(member: Account): Promise<void> {
  await require_password(member);
  const chosen = param('new_pin');
  if (!/^\d{4}$/.test(chosen) || chosen === initial_pin())
    throw bad_input(`Enter a 4 digit PIN (not ${initial_pin()}).`);
  await set_pin(member, chosen);
}

/** Gives the phone a token that stands for the PIN. One phone at a time: the old token ends with the new one. */
export async function pay_token_enable(member: Account): Promise<string> {
  await verify_pin(member, raw_param('t_pin'));
  const token = new_token();
  const made_with = await pin_mark(member);
  await atomic(async () => {
    // With the account's row locked, two phones take turns.
    await fetch_value('SELECT id FROM loginusers WHERE id = ? FOR UPDATE', [member.id]);
    await forget_pay_token(member);
    await insert(
      'INSERT INTO api_pay_tokens (user_id, token_hash, made_with, created_at) VALUES (?, ?, ?, NOW())',
      [member.id, token_hash(token), made_with],
    );
  });
  return token;
}
