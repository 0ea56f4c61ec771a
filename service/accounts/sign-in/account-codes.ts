import { atomic, execute, fetch_one, fetch_value, insert } from '../../database/sql.ts';
import { type Account, account_by_id, is_demo_user } from '../../frame/account.ts';
import { ApiException } from '../../frame/answer.ts';
import { throttle } from '../../frame/limits.ts';
import { hash_password, is_token, new_token } from '../../frame/passwords.ts';
import { secret } from '../../frame/secrets.ts';
import { check_code, is_code, new_code } from './one-time-code.ts';

/** What a code is for: signing in, or a new password. */
type CodePurpose = 'login' | 'reset';

/** Store reviewers cannot read our text messages: they may sign in with a fixed code, where one is set. */
export async function review_code(account: Account): Promise<string> {
  const code = is_demo_user(account) ? await secret('review_code') : '';
  return is_code(code) ? code : '';
}

/** Makes a code for the account; an earlier one for the same purpose is dead from now on. */
export async function issue_otp(
  account: Account,
  purpose: CodePurpose,
): Promise<{ otp_token: string; code: string }> {
  const otp_token = new_token();
  const code = (purpose === 'login' && (await review_code(account))) || new_code();
  const code_hash = await hash_password(code);
  await atomic(async () => {
    await execute('DELETE FROM api_otp WHERE user_id = ? AND purpose = ?', [account.id, purpose]);
    await insert(
      `INSERT INTO api_otp (otp_token, user_id, purpose, code_hash, expires_at, created_at)
       VALUES (?, ?, ?, ?, NOW() + INTERVAL 300 SECOND, NOW())`,
      [otp_token, account.id, purpose, code_hash],
    );
  });
  return { otp_token, code };
}

/** The account that was sent this sign-in code, however long ago. */
export async function who_waits_for(otp_token: string): Promise<Account | undefined> {
  if (!is_token(otp_token)) return undefined;
  const id = await fetch_value<number>(
    "SELECT user_id FROM api_otp WHERE otp_token = ? AND purpose = 'login'",
    [otp_token],
  );
  return id === undefined ? undefined : account_by_id(id);
}

type StoredCode = { id: number; user_id: number; code_hash: string };

/** The account that the code belongs to. A code works once: whoever deletes its row may go on. */
export async function consume_otp(otp_token: string, code: string, purpose: CodePurpose): Promise<Account> {
  if (!is_token(otp_token) || !is_code(code)) throw new ApiException('OTP is Invalid', 'BAD_OTP');
  const expired = new ApiException('OTP expired. Please request a new one.', 'OTP_EXPIRED');
  const stored = await fetch_one<StoredCode>(
    `SELECT id, user_id, code_hash FROM api_otp WHERE otp_token = ? AND purpose = ? AND expires_at >= NOW()`,
    [otp_token, purpose],
  );
  if (!stored) throw expired;
  // Four codes an hour, with five guesses each, would open every twentieth account within a day.
  if (purpose === 'reset') await throttle(`forgotday:${stored.user_id}`, 50, 86_400);
  await check_code('api_otp', stored, code, expired);
  if (!(await execute('DELETE FROM api_otp WHERE id = ?', [stored.id]))) throw expired;
  const account = await account_by_id(stored.user_id);
  if (!account) throw new ApiException('User not found.', 'NO_USER');
  return account;
}
