import { execute } from '../../database/sql.ts';
import { is_demo_user, may_enter } from '../../frame/account.ts';
import { ApiException, after_response, out } from '../../frame/answer.ts';
import type { Actions } from '../../frame/endpoint.ts';
import { param, search_param } from '../../frame/input.ts';
import { throttle } from '../../frame/limits.ts';
import { hash_password, new_token } from '../../frame/passwords.ts';
import { client_network } from '../../frame/request.ts';
import { send_otp_sms } from '../../messaging/templates.ts';
import { chosen_password } from '../credentials.ts';
import { consume_otp, issue_otp } from './account-codes.ts';
import { find_login_user } from './find-account.ts';
import { forgive_passwords } from './password-limit.ts';
import { forget_devices } from './trusted-devices.ts';

export const forgotten_password: Actions = {
  /** Neither the answer nor the time that it takes tells whether the account exists. */
  async forgot_request() {
    await throttle(`forgot:${client_network()}`, 5, 900);
    const name = search_param('username');
    if (!name) throw new ApiException('Username or mobile number is required.', 'MISSING_PARAM');
    let otp_token = new_token();
    const account = await find_login_user(name);
    if (account && may_enter(account)) {
      await throttle(`forgotu:${account.id}`, 4, 3600);
      const issued = await issue_otp(account, 'reset');
      otp_token = issued.otp_token;
      after_response(() => send_otp_sms(account, issued.code));
    } else {
      // Takes as long as storing a code does.
      await hash_password(otp_token);
    }
    const words = 'If the account exists, an OTP has been sent to the registered mobile.';
    return out(true, words, { otp_token }, { otp_token });
  },

  async forgot_verify() {
    await throttle(`forgotv:${client_network()}`, 10, 900);
    const password = chosen_password();
    const account = await consume_otp(param('otp_token'), param('otp'), 'reset');
    if (is_demo_user(account)) throw new ApiException('Not allowed for the demo account.', 'FORBIDDEN');
    await execute('UPDATE loginusers SET password = ?, app_token = ? WHERE id = ?', [
      await hash_password(password),
      new_token(),
      account.id,
    ]);
    await forget_devices(account);
    // Who was sent here by too many wrong passwords can use the new one at once.
    for (const name of [account.username, account.mobile_no]) if (name) await forgive_passwords(name);
    return out(true, 'Password changed successfully. Please login.');
  },
};
