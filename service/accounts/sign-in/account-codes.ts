import { ACCOUNT_CODE_SECONDS } from '../../../contract/codes.ts';
import { atomic, execute, fetch_one, fetch_value, insert } from '../../database/sql.ts';
import { type Account, account_by_id, is_demo_user } from '../../frame/account.ts';
import { ApiException } from '../../frame/answer.ts';
import { log } from '../../frame/log.ts';
import { hash_password, is_token, new_token } from '../../frame/passwords.ts';
import { client_network } from '../../frame/request.ts';
import { secret } from '../../frame/secrets.ts';
import { type Count, count } from '../../frame/tries.ts';
import { msg_mask } from '../../messaging/redact.ts';
import { write_to } from '../../messaging/templates.ts';
import { who_calls } from './caller.ts';
import { check_code, is_code, new_code } from './one-time-code.ts';
import { network_guesses } from './password.ts';

/** What a code is for: signing in, or a new password. */
type CodePurpose = 'login' | 'reset';

/** Keeps a code and gives the token that goes with it; an earlier one for the same purpose is dead from now on. */
export async function issue_otp(user_id: number, purpose: CodePurpose, code: string): Promise<string> {
  const otp_token = new_token();
  const code_hash = await hash_password(code);
  await atomic(async () => {
    await execute('DELETE FROM api_otp WHERE user_id = ? AND purpose = ?', [user_id, purpose]);
    await insert(
      `INSERT INTO api_otp (otp_token, user_id, purpose, code_hash, expires_at, created_at)
       VALUES (?, ?, ?, ?, NOW() + INTERVAL ${ACCOUNT_CODE_SECONDS} SECOND, NOW())`,
      [otp_token, user_id, purpose, code_hash],
    );
  });
  return otp_token;
}

/** By text, with a copy by mail. One that does not arrive can be asked for again, so it stops nobody. */
export async function send_otp_sms(account: Account, code: string): Promise<boolean> {
  const { sent, detail } = await write_to(account, 'OTP', { OTP: code });
  if (!sent) log('auth', `OTP not accepted by SMS gateway for user ${account.username}: ${detail}`);
  return sent;
}

/** Store reviewers cannot read our text messages: they may sign in with a fixed code, where one is set. */
async function review_code(account: Account): Promise<string> {
  const code = is_demo_user(account) ? await secret('review_code') : '';
  return is_code(code) ? code : '';
}

/** Sends a code to somebody who has given his password. */
export async function send_sign_in_code(account: Account) {
  await count('loginotp', account.id);
  const fixed = await review_code(account);
  const code = fixed || new_code();
  const otp_token = await issue_otp(account.id, 'login', code);
  const sms_sent = fixed !== '' || (await send_otp_sms(account, code));
  return { otp_token, mobile: msg_mask(account.mobile_no ?? ''), sms_sent };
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

/** What a wrong code counts against. */
async function limits_of(purpose: CodePurpose, user_id: number): Promise<Count[]> {
  const { who, trusted } = await who_calls(user_id);
  return purpose === 'login'
    ? [['otpday', user_id], ...network_guesses(trusted)]
    : [
        ['forgotday', who],
        ['forgotv', client_network()],
      ];
}

type StoredCode = { id: number; user_id: number; code_hash: string };

/** The account that the code belongs to. A code works once: whoever deletes its row may go on. */
export async function consume_otp(otp_token: string, code: string, purpose: CodePurpose): Promise<Account> {
  if (!is_token(otp_token) || !is_code(code)) throw new ApiException('OTP is Invalid', 'BAD_OTP');
  const expired = new ApiException('OTP expired. Please request a new one.', 'OTP_EXPIRED');
  const stored = await fetch_one<StoredCode>(
    'SELECT id, user_id, code_hash FROM api_otp WHERE otp_token = ? AND purpose = ? AND expires_at >= NOW()',
    [otp_token, purpose],
  );
  if (!stored) throw expired;
  await check_code('api_otp', stored, code, expired, await limits_of(purpose, stored.user_id));
  if (!(await execute('DELETE FROM api_otp WHERE id = ?', [stored.id]))) throw expired;
  const account = await account_by_id(stored.user_id);
  if (!account) throw new ApiException('User not found.', 'NO_USER');
  return account;
}

/** Anybody can ask for codes for a new password, under any name. One to sign in can be sent again later. */
export const forget_reset_codes = (): Promise<number> =>
  execute("DELETE FROM api_otp WHERE purpose = 'reset' AND expires_at < NOW()");
