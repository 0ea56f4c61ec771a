import { NEW_MOBILE_CODE_SECONDS } from '../../../contract/codes.ts';
import { is_mobile } from '../../../contract/numbers.ts';
import { REFUSALS } from '../../../contract/refusals.ts';
import { atomic, execute, exists, fetch_one, insert } from '../../database/sql.ts';
import { ApiException, bad_input, out } from '../../frame/answer.ts';
import { today } from '../../frame/clock.ts';
import type { Actions } from '../../frame/endpoint.ts';
import { param } from '../../frame/input.ts';
import { log } from '../../frame/log.ts';
import { hash_password, is_token, new_token } from '../../frame/passwords.ts';
import { client_ip, client_network } from '../../frame/request.ts';
import { count } from '../../frame/tries.ts';
import { msg_mask } from '../../messaging/redact.ts';
import { send_template } from '../../messaging/templates.ts';
import { check_code, is_code, new_code } from '../sign-in/one-time-code.ts';

function mobile_param(): string {
  const mobile = param('mobile_no');
  if (!is_mobile(mobile)) throw bad_input('Invalid Mobile Number');
  return mobile;
}

/** People do not see this field of the form; whoever fills it in is a program. */
export function refuse_programs(words: string): void {
  if (param('website')) throw bad_input(`${words} Please try again later.`);
}

type StoredCode = { id: number; code_hash: string };

/** Throws unless the code proves that the person holds the number. `consume` uses it up: one code, one account. */
export async function reg_otp_check(mobile: string, { consume }: { consume: boolean }): Promise<void> {
  const token = param('otp_token');
  const code = param('otp');
  if (!is_token(token) || !is_code(code))
    throw new ApiException('Verify your mobile number with the OTP first.', 'OTP_REQUIRED');
  const expired = new ApiException(REFUSALS.code_expired, 'OTP_EXPIRED');
  const stored = await fetch_one<StoredCode>(
    'SELECT id, code_hash FROM api_reg_otp WHERE token = ? AND mobile = ? AND expires_at >= NOW()',
    [token, mobile],
  );
  if (!stored) throw expired;
  await check_code('api_reg_otp', stored, code, expired);
  if (consume) {
    if (!(await execute('DELETE FROM api_reg_otp WHERE id = ?', [stored.id]))) throw expired;
    return;
  }
  // The check has counted a guess, which a right code is not.
  await execute('UPDATE api_reg_otp SET attempts = attempts - 1 WHERE id = ? AND attempts > 0', [stored.id]);
}

/** An earlier one to the same number is dead from now on. */
async function store_code(mobile: string, token: string, code: string): Promise<void> {
  const code_hash = await hash_password(code);
  await atomic(async () => {
    await execute('DELETE FROM api_reg_otp WHERE mobile = ?', [mobile]);
    await insert(
      `INSERT INTO api_reg_otp (token, mobile, code_hash, expires_at, created_at, ip)
       VALUES (?, ?, ?, NOW() + INTERVAL ${NEW_MOBILE_CODE_SECONDS} SECOND, NOW(), ?)`,
      [token, mobile, code_hash, client_ip()],
    );
  });
}

/** Not with each new one: newcomers who ask at the same moment would wait for one another in a circle. */
export const forget_number_codes = (): Promise<number> =>
  execute('DELETE FROM api_reg_otp WHERE expires_at < NOW()');

/** Proves a mobile number before there is an account. */
export const mobile_check: Actions = {
  async register_otp() {
    const mobile = mobile_param();
    refuse_programs('Could not send the OTP.');
    await count('regotp-ip', client_network());
    await count('regotp-mob', mobile);
    await count('regotp-all', today());
    if (await exists('loginusers WHERE mobile_no = ?', [mobile]))
      throw new ApiException('This mobile number is already registered. Please sign in.', 'DUPLICATE');

    const otp_token = new_token();
    const code = new_code();
    await store_code(mobile, otp_token, code);
    const { sent, detail } = await send_template('OTP', mobile, { OTP: code });
    const masked = msg_mask(mobile);
    if (!sent) {
      log('auth', `registration OTP not accepted by SMS gateway for ${masked}: ${detail}`);
      throw new ApiException(
        'We could not send the OTP right now. Please try again in a minute.',
        'SMS_FAILED',
        503,
      );
    }
    return out(true, 'OTP sent to your mobile number.', { otp_token, mobile: masked });
  },

  async register_otp_check() {
    await reg_otp_check(mobile_param(), { consume: false });
    return out(true, 'Mobile number verified.', { verified: true });
  },
};
