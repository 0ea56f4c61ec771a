/*
 * Lets somebody who cannot sign in choose a new password, in two calls. `forgot_request` stores a
 * code and answers with its token; `forgot_verify` takes token, code and password, and the account
 * comes from the stored code, not from a name that the caller gives.
 */
import { is_demo_user, may_enter } from '../../frame/account.ts';
import { ApiException, after_response, out } from '../../frame/answer.ts';
import type { Actions } from '../../frame/endpoint.ts';
import { param, search_param } from '../../frame/input.ts';
import { hash_password, new_token } from '../../frame/passwords.ts';
import { client_network } from '../../frame/request.ts';
import { count } from '../../frame/tries.ts';
import { chosen_password, set_password } from '../credentials.ts';
import { consume_otp, issue_otp, send_otp_sms } from './account-codes.ts';
import { find_login_user, who_calls } from './caller.ts';
import { new_code } from './one-time-code.ts';

export const forgotten_password: Actions = {
  /** Neither the answer, nor its time, nor what follows it tells whether the account exists. */
  async forgot_request() {
    const name = search_param('username');
    if (!name) throw new ApiException('Username or mobile number is required.', 'MISSING_PARAM');
    const { id, account } = await find_login_user(name);
    await count('forgot', client_network());
    // A name of nobody has a steady number too, so its requests add up to the same refusal.
    await count('forgotu', (await who_calls(id)).who);
    const owner = account && may_enter(account) ? account : undefined;
    // Nobody can type the other one.
    const code = owner ? new_code() : new_token();
    // Stored for unknown names as well, so that their token also leads to a row when a code is
    // tried.
    const otp_token = await issue_otp(id, 'reset', code);
    if (owner) after_response(() => send_otp_sms(owner, code));
    const words = 'If the account exists, an OTP has been sent to the registered mobile.';
    return out(true, words, { otp_token }, { otp_token });
  },

  async forgot_verify() {
    // Read before the code is consumed: if the password is refused here, the code can still be
    // used.
    const password = chosen_password();
    const account = await consume_otp(param('otp_token'), param('otp'), 'reset');
    // The account is known only once the code is consumed, so this refusal costs the code.
    if (is_demo_user(account)) throw new ApiException('Not allowed for the demo account.', 'FORBIDDEN');
    await set_password(account, await hash_password(password));
    return out(true, 'Password changed successfully. Please login.');
  },
};
