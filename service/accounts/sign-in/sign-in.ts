import { type Account, is_demo_user } from '../../frame/account.ts';
import { type Answer, ApiException, out } from '../../frame/answer.ts';
import type { Actions } from '../../frame/endpoint.ts';
import { param, raw_param, search_param } from '../../frame/input.ts';
import { user_allowed_on_this_site } from '../../frame/session.ts';
import { refuse_foreign_address, staff_row } from '../../frame/staff.ts';
import { consume_otp, send_code, who_waits_for } from './account-codes.ts';
import { require_entry } from './find-account.ts';
import { refuse_owner } from './own-site.ts';
import { account_with_password } from './password-limit.ts';
import { finish_login } from './sessions.ts';
import { find_device, keep_device, needs_no_code, trusted_again } from './trusted-devices.ts';

/** Shared accounts always prove themselves with a code. */
const may_trust = (account: Account) => !is_demo_user(account) && account.usertype !== 'staff';

async function send_sign_in_code(account: Account): Promise<Answer> {
  const sent = await send_code(account, 'login');
  return out(true, 'OTP Send Successfully', sent, { otp_token: sent.otp_token });
}

export const sign_in: Actions = {
  async login() {
    const name = search_param('username');
    const password = raw_param('password');
    if (!name || !password) throw new ApiException('Username and password are required.', 'MISSING_PARAM');
    const account = await account_with_password(name, password);
    require_entry(account);
    if (account.is_apiuser !== '0') throw new ApiException('Invalid Credentials', 'BAD_LOGIN');
    if (!(await user_allowed_on_this_site(account))) return refuse_owner(account);
    if (account.usertype === 'staff')
      await refuse_foreign_address(account, (await staff_row(account.id))?.ip_list);

    const device = may_trust(account) ? await find_device(account) : undefined;
    if (device && needs_no_code(account, device))
      return finish_login(account, { note: 'trusted device', device_token: await trusted_again(device) });
    return send_sign_in_code(account);
  },

  async verify_otp() {
    const account = await consume_otp(param('otp_token'), param('otp'), 'login');
    require_entry(account);
    const note = 'otp ok';
    if (param('trust_device') !== '1' || is_demo_user(account))
      return finish_login(account, { note, device_token: null });
    const trusted = may_trust(account);
    const token = await keep_device(account, trusted);
    return finish_login(account, { note, device_token: trusted ? token : null, known_token: token });
  },

  async resend_otp() {
    const account = await who_waits_for(param('otp_token'));
    if (!account) throw new ApiException('Please login again.', 'OTP_EXPIRED');
    return send_sign_in_code(account);
  },
};
