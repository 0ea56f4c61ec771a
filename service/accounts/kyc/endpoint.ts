/*
 * Answers the KYC calls of a signed-in member: his state, the three steps by code, and the upload
 * of pictures. Each action that changes something or asks the provider is throttled first, then
 * checks its input, and leaves the work to `by-otp.ts` or `by-upload.ts`. The client carries the
 * token from `captcha` to `send_otp` and a new one from there to `verify_otp`.
 */
import type { KycStatus } from '../../../contract/kyc.ts';
import { valid_aadhaar } from '../../../contract/numbers.ts';
import type { Account } from '../../frame/account.ts';
import { bad_input, found, out } from '../../frame/answer.ts';
import { endpoint, gated } from '../../frame/endpoint.ts';
import { param } from '../../frame/input.ts';
import { throttle } from '../../frame/limits.ts';
import { auth_user } from '../../frame/session.ts';
import { draw_captcha, send_code, verify_code } from './by-otp.ts';
import { asked_papers, submit_papers } from './by-upload.ts';
import { asked_birth, asked_numbers, can_submit, kyc_state } from './form.ts';
import { provider_is_set_up } from './provider.ts';

const actions = endpoint<[member: Account]>({
  status: async (member) =>
    found({
      kyc_status: kyc_state(member),
      can_submit: can_submit(member),
      by_code: await provider_is_set_up(),
    } satisfies KycStatus),

  async captcha(member) {
    // Counted by member and under a key of its own for each action, and before the input is
    // checked, so mistyped requests count as well.
    await throttle(`kyccap:${member.id}`, 10, 900);
    if (!valid_aadhaar(param('aadhaar'))) throw bad_input('Aadhaar Number Not Valid');
    return out(true, 'Captcha Generated Successfully', await draw_captcha(member, param('aadhaar')));
  },

  async send_otp(member) {
    await throttle(`kycotp:${member.id}`, 8, 900);
    // Also refuses a member whose KYC is submitted or completed, before the provider is asked.
    const numbers = asked_numbers(member);
    if (!param('captcha_code')) throw bad_input('Enter Captcha Code');
    const kyc_token = await send_code(member, numbers, param('captcha_code'), param('captcha_token'));
    return out(true, 'OTP Has Been Sent Successfully', { kyc_token });
  },

  async verify_otp(member) {
    await throttle(`kycv:${member.id}`, 10, 900);
    // Anything but six digits cannot be the code, and is refused without asking the provider.
    if (!/^\d{6}$/.test(param('otp'))) throw bad_input('OTP Not Valid');
    // Aadhaar and PAN are not asked for again: the token holds them.
    await verify_code(member, param('kyc_token'), param('otp'));
    return out(true, 'Congratulations KYC Verified Successfully', { kyc_status: 'Completed' });
  },

  async upload(member) {
    await throttle(`kycup:${member.id}`, 5, 3600);
    // The typed fields are checked before the pictures are read, so a mistake there is the first
    // thing the member hears of.
    const typed = { ...asked_numbers(member), ...asked_birth() };
    await submit_papers(member, typed, await asked_papers(member));
    return out(true, 'KYC Details Submitted Successfully', { kyc_status: 'Submitted' });
  },
});

/**
 * `kyc: false` lets in members whose KYC is still open; they could not complete it here otherwise.
 */
export const kyc = gated(actions, async (dispatch) => dispatch(await auth_user({ kyc: false })));
