import { has_proved_email, is_demo_user, may_enter } from '../../frame/account.ts';
import { ApiException, after_response, out } from '../../frame/answer.ts';
import type { Actions } from '../../frame/endpoint.ts';
import { param, search_param } from '../../frame/input.ts';
import { hash_password } from '../../frame/passwords.ts';
import { forgive_pins } from '../../frame/pin.ts';
import { count, forgive, have_room, may_go_on } from '../../frame/tries.ts';
import { sends_texts } from '../../messaging/chain.ts';
import { chosen_password, set_password } from '../credentials.ts';
import { tell_owner } from '../owner-news.ts';
import { consume_otp, draw_reset_code, expect_reset_code } from './account-codes.ts';
import { may_text, reset_limits, who_calls } from './caller.ts';
import { reaches_owner, send_otp_sms } from './code-letter.ts';
import { find_login_users } from './find-account.ts';

export const forgotten_password: Actions = {
  /** Neither the answer, nor its time, nor what follows it tells whether the account exists. */
  async forgot_request() {
    const name = search_param('username').toLowerCase();
    if (!name) throw new ApiException('Username or mobile number is required.', 'MISSING_PARAM');
    const [found] = await find_login_users(name);
    const account = found && may_enter(found) ? found : undefined;
    const caller = await who_calls(account);
    for (const one of await reset_limits(caller, name)) await count(...one);
    const otp_token = await expect_reset_code(account, name);
    if (account)
      after_response(async () => {
        const texts = await may_text(caller);
        if (!(await reaches_owner(account, texts))) return;
        const code = await draw_reset_code(otp_token);
        await send_otp_sms(account, 'reset', code, texts ? {} : { _only: 'mail' });
      });
    const words = 'If the account exists, an OTP has been sent to the registered mobile.';
    return out(true, words, { otp_token }, { otp_token });
  },

  async forgot_verify() {
    let password = '';
    const account = await consume_otp(param('otp_token'), param('otp'), 'reset', async (owner) => {
      password = await chosen_password(owner);
    });
    if (is_demo_user(account)) throw new ApiException('Not allowed for the demo account.', 'FORBIDDEN');
    await count('codepass', account.id);
    await set_password(account, await hash_password(password), { by_code: true });
    // Without a mailbox the code was on the phone alone, and proves as much as one for a new PIN, of which whoever was put
    // out may have left none.
    if (!has_proved_email(account) && (await sends_texts())) await forgive_pins(account);
    // With one he may at least choose a new PIN. Whoever reads the mailbox must not guess at its codes without end.
    else if (!(await have_room(['pincodes', account.id])) && (await may_go_on('codesforgiven', account.id)))
      await forgive(['pincodes', account.id]);
    tell_owner(account, 'your password was changed');
    return out(true, 'Password changed successfully. Please login.');
  },
};
