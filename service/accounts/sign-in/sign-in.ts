/*
 * Signs an account in by password, and by a code wherever no trusted device at home makes that
 * needless. login checks the password first, then whether the account may enter, its site and, for
 * staff, the address; it ends in a finished login or in an otp_token for a code that was sent.
 * verify_otp takes that token with the code, finishes the login and may trust the device, so that
 * its next login skips the code. resend_otp starts from the same token and sends another code.
 */
import { type Account, is_demo_user, may_enter } from '../../frame/account.ts';
import { type Answer, ApiException, out } from '../../frame/answer.ts';
import type { Actions } from '../../frame/endpoint.ts';
import { param, raw_param, search_param } from '../../frame/input.ts';
import { user_allowed_on_this_site } from '../../frame/session.ts';
import { refuse_foreign_address, staff_row } from '../../frame/staff.ts';
import { consume_otp, send_sign_in_code, who_waits_for } from './account-codes.ts';
import { refuse_owner } from './own-site.ts';
import { account_with_password } from './password.ts';
import { finish_login } from './sessions.ts';
import { is_at_home, refresh_device, shown_device, trust_device } from './trusted-devices.ts';

function require_entry(account: Account): void {
  if (!may_enter(account)) throw new ApiException('Account not Approved', 'NOT_APPROVED');
}

/** Shared accounts always prove themselves with a code. */
const may_trust = (account: Account) => !is_demo_user(account) && account.usertype !== 'staff';

async function ask_for_code(account: Account): Promise<Answer> {
  const sent = await send_sign_in_code(account);
  return out(true, 'OTP Send Successfully', sent, { otp_token: sent.otp_token });
}

export const sign_in: Actions = {
  async login() {
    const name = search_param('username');
    const password = raw_param('password');
    if (!name || !password) throw new ApiException('Username and password are required.', 'MISSING_PARAM');
    const account = await account_with_password(name, password);
    // Asked after the password, so that NOT_APPROVED is told only to somebody who knows it.
    require_entry(account);
    if (account.is_apiuser !== '0') throw new ApiException('Invalid Credentials', 'BAD_LOGIN');
    if (!(await user_allowed_on_this_site(account))) return refuse_owner(account);
    if (account.usertype === 'staff')
      await refuse_foreign_address(account, (await staff_row(account.id))?.ip_list);

    const device = may_trust(account) ? await shown_device(account.id) : undefined;
    // Trust alone is not enough: a device whose last_ip is not near the caller gets a code too,
    // and its trust is not renewed by that.
    if (!device || !is_at_home(device)) return ask_for_code(account);
    await refresh_device(device);
    return finish_login(account, { note: 'trusted device', device_token: param('device_token') });
  },

  async verify_otp() {
    const account = await consume_otp(param('otp_token'), param('otp'), 'login');
    // Asked again, since the account may have lost its approval between password and code.
    require_entry(account);
    const trusted = param('trust_device') === '1' && may_trust(account);
    const device_token = trusted ? await trust_device(account) : null;
    return finish_login(account, { note: 'otp ok', device_token });
  },

  async resend_otp() {
    const account = await who_waits_for(param('otp_token'));
    if (!account) throw new ApiException('Please login again.', 'OTP_EXPIRED');
    return ask_for_code(account);
  },
};
