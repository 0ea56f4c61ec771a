import { EASY_PASSWORD, EASY_PIN, is_easy_password, is_easy_pin } from '../../contract/easy-guesses.ts';
import { atomic, execute, insert } from '../database/sql.ts';
import { type Account, is_demo_user } from '../frame/account.ts';
import { type Answer, ApiException, after_response, bad_input, out } from '../frame/answer.ts';
import { param, raw_param } from '../frame/input.ts';
import {
  hash_password,
  initial_pin,
  new_token,
  type PasswordHash,
  password_mark,
  password_matches,
  pin_mark,
  stored_pin,
  token_hash,
} from '../frame/passwords.ts';
import { forgive_pins, verify_pin } from '../frame/pin.ts';
import { hold_account, hold_session } from '../frame/session.ts';
import { count, may_go_on, right_try } from '../frame/tries.ts';
import { write_to } from '../messaging/templates.ts';
import { end_left_behind, type Step } from './left-behind.ts';
import { tell_owner } from './owner-news.ts';
import { consume_otp, send_code } from './sign-in/account-codes.ts';
import { way_of_pin_news } from './sign-in/code-letter.ts';
import { new_session } from './sign-in/sessions.ts';
import { under_password } from './sign-in/under-password.ts';

/** The new password that the request brings for its owner. With the old one whoever knew it would be back. */
export async function chosen_password(owner: Account): Promise<string> {
  const chosen = raw_param('new_password');
  if (Buffer.byteLength(chosen) < 8) throw bad_input('Password must be at least 8 characters.');
  if (is_easy_password(chosen, owner)) throw bad_input(EASY_PASSWORD);
  if (await password_matches(chosen, owner.password))
    throw bad_input('This is the password you have now. Choose another one.');
  return chosen;
}

/**
 * However the account gets a new password, whoever knew the old one is out: his session and his codes end, and every
 * phone asks for a code again. What a member asks for in his session ends with it.
 */
export async function set_password(
  account: Account,
  password: PasswordHash,
  { in_session = false, by_code = false, step = 'new_password' as Step } = {},
): Promise<void> {
  await atomic(async () => {
    if (in_session) await hold_session(account);
    // The office may have given the account back to its owner since the code was typed.
    if (by_code)
      await hold_account(account, new ApiException('OTP expired. Please request a new one.', 'OTP_EXPIRED'));
    await end_left_behind([account], step);
    const change = 'UPDATE loginusers SET password = ?, session_password = ?, app_token = NULL WHERE id = ?';
    await execute(change, [password, password_mark({ password }), account.id]);
  });
}

/** Gives the session with which its owner goes on. */
export async function change_password(member: Account): Promise<string> {
  if (is_demo_user(member)) throw new ApiException('Not allowed for the demo account.', 'FORBIDDEN');
  await require_password(member, raw_param('old_password'), 'Current password is wrong.');
  const chosen = await chosen_password(member);
  await count('newpass', member.id);
  const hash = await hash_password(chosen);
  const session = await atomic(async () => {
    await set_password(member, hash, { in_session: true });
    return new_session(member);
  });
  tell_owner(member, 'your password was changed');
  return session;
}

/** Some changes would hand the account to whoever has found an open session. */
export async function require_password(
  member: Account,
  typed = raw_param('password'),
  refusal = 'Password is Invalid!',
): Promise<void> {
  const whose = under_password(member, member.id);
  const limits = [
    ['ownpass', whose],
    ['ownpassday', whose],
  ] as const;
  if (!(await right_try(limits, () => password_matches(typed, member.password))))
    throw new ApiException(refusal, 'BAD_PASSWORD');
}

/** A new PIN ends payments by fingerprint on every phone. */
export async function set_pin(
  account: Account,
  pin: string,
  { in_session = false, step = 'new_pin' as Step } = {},
): Promise<void> {
  const stored = await stored_pin(account.username, pin);
  await atomic(async () => {
    if (in_session) await hold_session(account);
    await execute('UPDATE loginusers SET t_pin = ? WHERE id = ?', [stored, account.id]);
    await end_left_behind([account], step);
    await forgive_pins(account);
  });
}

/** Sends the code that the second call of a change must bring. */
export async function ask_for_code(member: Account, purpose: 'pin' | 'email'): Promise<Answer> {
  const sent = await send_code(member, purpose);
  return out(false, sent.words, sent, { code: 'CODE_REQUIRED' });
}

/** Gives the account as it was when the code was typed. */
export async function require_code(member: Account, purpose: 'pin' | 'email'): Promise<Account> {
  const proven = await consume_otp(param('otp_token'), param('otp'), purpose);
  if (proven.id !== member.id) throw new ApiException('OTP is Invalid', 'BAD_OTP');
  return proven;
}

/**
 * A browser knows its owner's password and fills it in for whoever sits there, so the password alone proves nobody: the
 * first call sends a code, which the second one brings.
 */
export async function change_pin(member: Account): Promise<Answer> {
  const has_code = param('otp_token') !== '';
  // It was only given to whoever knew the password.
  if (!has_code) await require_password(member);
  const chosen = param('new_pin');
  if (!/^\d{4}$/.test(chosen) || chosen === initial_pin())
    throw bad_input(`Enter a 4 digit PIN (not ${initial_pin()}).`);
  if (is_easy_pin(chosen, member)) throw bad_input(EASY_PIN);
  if (!has_code) return ask_for_code(member, 'pin');
  await require_code(member, 'pin');
  await set_pin(member, chosen, { in_session: true });
  if (await may_go_on('pintext', member.id))
    after_response(async () => write_to(member, 'PIN_CHANGED', await way_of_pin_news()));
  return out(true, 'Transaction PIN Change Successfully!');
}

/** Gives the phone a token that stands for the PIN. One phone at a time: the old token ends with the new one. */
export async function pay_token_enable(member: Account): Promise<string> {
  await verify_pin(member, raw_param('t_pin'));
  const token = new_token();
  const made_with = await pin_mark(member);
  await atomic(async () => {
    // This locks the account's row, so two phones take turns.
    await hold_session(member);
    await end_left_behind([member], 'fingerprint');
    await insert(
      'INSERT INTO api_pay_tokens (user_id, token_hash, made_with, created_at) VALUES (?, ?, ?, NOW())',
      [member.id, token_hash(token), made_with],
    );
  });
  return token;
}
