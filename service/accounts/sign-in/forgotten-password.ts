import { is_demo_user, may_enter } from '../../frame/account.ts';
import { ApiException, after_response, out } from '../../frame/answer.ts';
import type { Actions } from '../../frame/endpoint.ts';
import { param, search_param } from '../../frame/input.ts';
import { client_network } from '../../frame/request.ts';
import { type Count, count, have_room } from '../../frame/tries.ts';
import { send_otp_sms } from '../../messaging/templates.ts';
import { chosen_password, set_password } from '../credentials.ts';
import { consume_otp, issue_otp, issue_otp_to_nobody } from './account-codes.ts';
import { find_login_user } from './find-account.ts';
import { stand_in_for } from './nobody.ts';
import { is_trusted, live_device } from './trusted-devices.ts';

export const forgotten_password: Actions = {
  /** Neither the answer, nor its time, nor what follows it tells whether the account exists. */
  async forgot_request() {
    const name = search_param('username');
    if (!name) throw new ApiException('Username or mobile number is required.', 'MISSING_PARAM');
    const found = await find_login_user(name);
    const account = found && may_enter(found) ? found : undefined;
    const device = account && (await live_device(account, param('device_token')));
    const own: Count[] = device ? [['deviceforgot', device.id]] : [];
    if (device && !is_trusted(account, device)) own.push(['knownforgot', device.id]);
    const by_name: Count[] = [
      ['forgot', client_network()],
      ['forgotu', account?.id ?? stand_in_for(name)],
    ];
    for (const one of device && (await have_room(...own)) ? own : by_name) await count(...one);
    let otp_token: string;
    if (account) {
      const issued = await issue_otp(account, 'reset', device);
      otp_token = issued.otp_token;
      after_response(() => send_otp_sms(account, issued.code));
    } else otp_token = await issue_otp_to_nobody(stand_in_for(name));
    const words = 'If the account exists, an OTP has been sent to the registered mobile.';
    return out(true, words, { otp_token }, { otp_token });
  },

  async forgot_verify() {
    const password = chosen_password();
    const account = await consume_otp(param('otp_token'), param('otp'), 'reset');
    if (is_demo_user(account)) throw new ApiException('Not allowed for the demo account.', 'FORBIDDEN');
    await count('codepass', account.id);
    await set_password(account, password);
    return out(true, 'Password changed successfully. Please login.');
  },
};
