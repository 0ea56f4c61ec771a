import { createHash } from 'node:crypto';
import { ACCOUNT_CODE_SECONDS, NEW_PASSWORD_DIGITS } from '../../../contract/codes.ts';
import { atomic, execute, fetch_one, insert } from '../../database/sql.ts';
import { type Account, account_active, account_by_id, is_demo_user } from '../../frame/account.ts';
import { ApiException } from '../../frame/answer.ts';
import { is_token, new_token, random_digits, token_hash } from '../../frame/passwords.ts';
import { client_network } from '../../frame/request.ts';
import { secret } from '../../frame/secrets.ts';
import { type Count, count, give_back, may_go_on, pass_limits } from '../../frame/tries.ts';
import { msg_mask } from '../../messaging/redact.ts';
import { type Caller, make_room, reset_code_limits, who_calls } from './caller.ts';
import { type CodePurpose, type OwnPurpose, send_otp_sms } from './code-letter.ts';
import { check_code, hash_code, is_code } from './one-time-code.ts';
import { under_password } from './under-password.ts';

/** What a code was made for: it ends with the password, the number and the address that the account had then. */
const code_mark = ({ password, mobile_no, email_id }: Account): string =>
  token_hash([password, mobile_no, email_id].join('\n'));

/** Store reviewers cannot read our text messages: they have a fixed code, where one is set. */
async function review_code(account: Account): Promise<string> {
  const code = is_demo_user(account) ? await secret('review_code') : '';
  return is_code(code) ? code : '';
}

/**
 * Keeps a code for the account and gives the token that goes with it. An earlier one for the same purpose ends, unless
 * anybody may ask for them: strangers could end the owner's before he has typed it.
 */
async function store_code(
  user_id: number,
  purpose: CodePurpose,
  code: string,
  made_with: string,
): Promise<string> {
  const otp_token = new_token();
  const code_hash = await hash_code(code);
  await atomic(async () => {
    if (purpose !== 'reset')
      await execute('DELETE FROM api_otp WHERE user_id = ? AND purpose = ?', [user_id, purpose]);
    await insert(
      `INSERT INTO api_otp (otp_token, user_id, purpose, code_hash, made_with, expires_at, created_at)
       VALUES (?, ?, ?, ?, ?, NOW() + INTERVAL ${ACCOUNT_CODE_SECONDS} SECOND, NOW())`,
      [otp_token, user_id, purpose, code_hash, made_with],
    );
  });
  return otp_token;
}

/**
 * Makes a code for the account; an earlier one for the same purpose is dead from now on. Where it can reach nobody it has
 * no digits, or it would be there only to be guessed.
 */
export async function issue_otp(
  account: Account,
  purpose: OwnPurpose,
): Promise<{ otp_token: string; code: string }> {
  const draw = () => (account.mobile_no || account.email_id ? random_digits(4) : new_token());
  const code = (await review_code(account)) || draw();
  return { otp_token: await store_code(account.id, purpose, code, code_mark(account)), code };
}

function guesses_at(purpose: OwnPurpose, account: Account | undefined, user_id: number): Count[] {
  // Whoever sits in the open session may set one new password after the other.
  if (purpose === 'pin') return [['pincodes', user_id]];
  const whose = under_password(account, user_id);
  return [
    ['otpday', whose],
    ['otpweek', whose],
  ];
}

/** Sends a code to somebody who has given his password. One that does not arrive can be asked for again. */
export async function send_code(account: Account, purpose: OwnPurpose) {
  await count('loginotp', under_password(account, account.id));
  if (!account_active(account)) {
    await count('newcomercodes', under_password(account, account.id));
    await count('newcomerday', account.id);
  }
  // Or he would wait for a code that is refused, however right.
  await pass_limits(guesses_at(purpose, account, account.id));
  const { otp_token, code } = await issue_otp(account, purpose);
  const mobile = msg_mask(account.mobile_no ?? '');
  if (await review_code(account))
    return { otp_token, mobile, sms_sent: true, words: 'Enter your 4-digit review code.' };
  const { sms_sent, words } = await send_otp_sms(account, purpose, code);
  return { otp_token, mobile, sms_sent, words };
}

/** No account has a number from here on. */
const NOBODY = 2 ** 31;

/**
 * The place of a code for a new password, whether an account has the name or not, which who asks must not learn. It can be
 * guessed at, but nothing is right before `draw_reset_code`.
 */
export function expect_reset_code(account: Account | undefined, name: string): Promise<string> {
  const stand_in = NOBODY + (createHash('sha256').update(name).digest().readUInt32BE() % NOBODY);
  return store_code(account?.id ?? stand_in, 'reset', new_token(), account ? code_mark(account) : '');
}

/** Just before it leaves: one that reaches nobody would be there only to be guessed. */
export async function draw_reset_code(otp_token: string): Promise<string> {
  const code = random_digits(NEW_PASSWORD_DIGITS);
  await execute('UPDATE api_otp SET code_hash = ? WHERE otp_token = ?', [await hash_code(code), otp_token]);
  return code;
}

/** Anybody can ask for as many codes for a new password as he likes. One to sign in can be sent again later. */
export const forget_reset_codes = (): Promise<number> =>
  execute("DELETE FROM api_otp WHERE purpose <> 'login' AND expires_at < NOW()");

type StoredCode = { id: number; user_id: number; code_hash: string; made_with: string };

/** The account that was sent this sign-in code, however long ago. */
export async function who_waits_for(otp_token: string): Promise<Account | undefined> {
  if (!is_token(otp_token)) return undefined;
  const sent = await fetch_one<StoredCode>(
    "SELECT user_id, made_with FROM api_otp WHERE otp_token = ? AND purpose = 'login'",
    [otp_token],
  );
  const account = sent && (await account_by_id(sent.user_id));
  return account && code_mark(account) === sent.made_with ? account : undefined;
}

/** A known device is spared the limit of its network, not those of the account: each would bring new guesses. */
function limits_of(purpose: CodePurpose, user_id: number, caller: Caller): Count[] | Promise<Count[]> {
  if (purpose === 'reset') return reset_code_limits(caller, user_id);
  const of_account = guesses_at(purpose, caller.account, user_id);
  return caller.device ? of_account : [...of_account, ['otp', client_network()]];
}

/**
 * The account that the code belongs to. A code works once: whoever deletes its row may go on. What `check` refuses can be
 * mended with the same code; it looks only once the code is proven, or strangers would learn from it about the owner.
 */
export async function consume_otp(
  otp_token: string,
  code: string,
  purpose: CodePurpose,
  check?: (account: Account) => Promise<unknown>,
): Promise<Account> {
  if (!is_token(otp_token) || !is_code(code, purpose === 'reset' ? NEW_PASSWORD_DIGITS : 4))
    throw new ApiException('OTP is Invalid', 'BAD_OTP');
  const expired = new ApiException('OTP expired. Please request a new one.', 'OTP_EXPIRED');
  const stored = await fetch_one<StoredCode>(
    `SELECT id, user_id, code_hash, made_with FROM api_otp
     WHERE otp_token = ? AND purpose = ? AND expires_at >= NOW()`,
    [otp_token, purpose],
  );
  if (!stored) throw expired;
  // Read before the code goes: a new password that is set meanwhile is noticed by the account's.
  const account = await account_by_id(stored.user_id);
  if (account && code_mark(account) !== stored.made_with) throw expired;
  const limits = await limits_of(purpose, stored.user_id, await who_calls(account));
  await check_code(limits, 'api_otp', stored, code, expired);
  if (account) await check?.(account);
  if (!(await execute('DELETE FROM api_otp WHERE id = ?', [stored.id]))) throw expired;
  if (!account) throw new ApiException('User not found.', 'NO_USER');
  if (purpose !== 'reset' && (await may_go_on('rightotp', account.id)))
    await give_back('loginotp', under_password(account, account.id));
  if (purpose === 'login' || purpose === 'reset') await make_room(account, purpose);
  return account;
}
