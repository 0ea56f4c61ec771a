import { NEW_MOBILE_CODE_SECONDS } from '../../../contract/codes.ts';
import { is_mobile } from '../../../contract/numbers.ts';
import { REFUSALS } from '../../../contract/refusals.ts';
import { execute, exists, fetch_one, insert } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { type Answer, ApiException, bad_input, out } from '../../frame/answer.ts';
import { today } from '../../frame/clock.ts';
import type { Actions } from '../../frame/endpoint.ts';
import { param } from '../../frame/input.ts';
import { log } from '../../frame/log.ts';
import { is_token, new_token, random_digits } from '../../frame/passwords.ts';
import { client_ip, client_neighbourhood, client_network, is_foreign_page } from '../../frame/request.ts';
import { cut } from '../../frame/text.ts';
import { type Count, count, give_back, have_room, may_go_on, pass_limits } from '../../frame/tries.ts';
import { msg_mask } from '../../messaging/redact.ts';
import { send_template } from '../../messaging/templates.ts';
import { check_code, hash_code } from '../sign-in/one-time-code.ts';

function mobile_param(): string {
  const mobile = param('mobile_no');
  if (!is_mobile(mobile)) throw bad_input('Invalid Mobile Number');
  return mobile;
}

/** People do not see this field of the form, and have it on our own pages: whoever calls otherwise is a program. */
export function refuse_programs(words: string): void {
  if (param('website') || is_foreign_page()) throw bad_input(`${words} Please try again later.`);
}

/** "20260105", for the keys of limits that all callers share: they start afresh every day. */
export const day_key = (): string => today().replaceAll('-', '');

/** The wrong guesses of everybody. */
const wrong_today = (): Count => ['regwrong', day_key()];

type StoredCode = { id: number; code_hash: string };

const expired = () => new ApiException(REFUSALS.code_expired, 'OTP_EXPIRED');

/**
 * Throws unless the code proves that the person holds the number. It can be shown again until `use_up_reg_otp`. A member who
 * writes the number into an account needs a code that he has asked for himself: its text names him, so its reader agrees.
 */
export async function reg_otp_check(mobile: string, by?: Account): Promise<void> {
  const token = param('otp_token');
  const code = param('otp');
  if (!is_token(token) || !/^\d{4}(\d\d)?$/.test(code))
    throw new ApiException('Verify your mobile number with the OTP first.', 'OTP_REQUIRED');
  const stored = await fetch_one<StoredCode>(
    'SELECT id, code_hash FROM api_reg_otp WHERE token = ? AND mobile = ? AND asked_by = ? AND expires_at >= NOW()',
    [token, mobile, by?.id ?? 0],
  );
  if (!stored) throw expired();
  const guesses: Count = by ? ['holderguess', by.id] : ['regchk-ip', client_network()];
  const counted = await may_go_on(...wrong_today());
  // Somebody may have asked for hundreds of short ones before he began to guess. Its holder gets a long one.
  if (!counted && code.length === 4) throw expired();
  await check_code([guesses], 'api_reg_otp', stored, code, expired());
  if (counted) await give_back(...wrong_today());
  // The check has counted a guess, which a right code is not.
  await execute('UPDATE api_reg_otp SET attempts = attempts - 1 WHERE id = ? AND attempts > 0', [stored.id]);
}

/** One code, one account. */
export async function use_up_reg_otp(): Promise<void> {
  if (!(await execute('DELETE FROM api_reg_otp WHERE token = ?', [param('otp_token')]))) throw expired();
}

/** Earlier ones to the same number stay: strangers could end the one that somebody has while he fills in his form. */
async function store_code(mobile: string, asked_by: number, token: string, code: string): Promise<void> {
  await insert(
    `INSERT INTO api_reg_otp (token, mobile, asked_by, code_hash, expires_at, created_at, ip)
     VALUES (?, ?, ?, ?, NOW() + INTERVAL ${NEW_MOBILE_CODE_SECONDS} SECOND, NOW(), ?)`,
    [token, mobile, asked_by, await hash_code(code), client_ip()],
  );
}

/** Not with each new one: newcomers who ask at the same moment would wait for one another in a circle. */
export const forget_number_codes = (): Promise<number> =>
  execute('DELETE FROM api_reg_otp WHERE expires_at < NOW()');

/** Sends a code to a number, and gives the token that goes with it. */
async function send_reg_otp(mobile: string, by?: Account) {
  const otp_token = new_token();
  const digits = (await have_room(wrong_today())) ? 4 : 6;
  const code = random_digits(digits);
  await store_code(mobile, by?.id ?? 0, otp_token, code);
  const about = by && { _text: 'NUMBER_OTP', NAME: cut(by.owner_name, 30), BY: by.username };
  const { sent, detail } = await send_template('OTP', mobile, { OTP: code, ...about });
  const masked = msg_mask(mobile);
  if (!sent) {
    log('auth', `registration OTP not accepted by SMS gateway for ${masked}: ${detail}`);
    throw new ApiException(
      'We could not send the OTP right now. Please try again in a minute.',
      'SMS_FAILED',
      503,
    );
  }
  return { otp_token, mobile: masked, digits };
}

/**
 * A number opens the account that it stands in, so its holder must agree before somebody writes it there: the first call
 * sends him a code, and gives the answer that says so; the second one brings it. It is used up with the change.
 */
export async function ask_holder(by: Account, mobile: string): Promise<Answer | undefined> {
  if (param('otp_token')) {
    await reg_otp_check(mobile, by);
    return undefined;
  }
  await count('regotp-mob', `${mobile} ${by.id}`);
  await count('holdercodes', by.id);
  const sent = await send_reg_otp(mobile, by);
  const words = `Enter the ${sent.digits}-digit code that we have sent to ${sent.mobile}. Whoever has that phone reads it to you. If none arrives, ask for another one, or call the office.`;
  return out(false, words, sent, { code: 'CODE_REQUIRED' });
}

/** Proves a mobile number before there is an account. */
export const mobile_check: Actions = {
  async register_otp() {
    const mobile = mobile_param();
    refuse_programs('Could not send the OTP.');
    // Whoever asks for many numbers to learn which of them have accounts soon has none left. Those that have cost no text.
    const here: Count = ['regotp-ip', client_network()];
    // Nor does anybody fill in the whole form on a day when no more can register.
    await pass_limits([here, ['register-day', day_key()]]);
    if (await exists('loginusers WHERE mobile_no = ?', [mobile]))
      throw new ApiException(
        'This mobile number is already registered. Please sign in. If that account is not yours, contact support: we take the number out of it.',
        'DUPLICATE',
      );
    await count(...here);
    // Strangers may have used these up, so they refuse nobody the first codes of his own network.
    const first =
      (await may_go_on('firstregotp', client_network())) &&
      (await may_go_on('firstsfornumber', `${client_neighbourhood()}:${mobile}`)) &&
      (await may_go_on('firstsnearby', client_neighbourhood()));
    const passes = first ? may_go_on : count;
    await passes('regotp-mob', mobile);
    await passes('regotp-all', day_key());

    return out(true, 'OTP sent to your mobile number.', await send_reg_otp(mobile));
  },

  async register_otp_check() {
    await reg_otp_check(mobile_param());
    return out(true, 'Mobile number verified.', { verified: true });
  },
};
