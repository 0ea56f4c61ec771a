import type { KycStatus } from '../../../contract/kyc.ts';
import { valid_aadhaar } from '../../../contract/numbers.ts';
import type { Account } from '../../frame/account.ts';
import { bad_input, found, out } from '../../frame/answer.ts';
import { today } from '../../frame/clock.ts';
import { endpoint, gated } from '../../frame/endpoint.ts';
import { param } from '../../frame/input.ts';
import { throttle } from '../../frame/limits.ts';
import { auth_user } from '../../frame/session.ts';
import { count } from '../../frame/tries.ts';
import { draw_captcha, send_code, verify_code } from './by-otp.ts';
import { asked_papers, submit_papers } from './by-upload.ts';
import { settle_refusal } from './evidence.ts';
import { already_submitted, asked_birth, asked_numbers, can_submit, kyc_state } from './form.ts';
import { provider_is_set_up } from './provider.ts';

async function count_step(step: 'kyccap' | 'kycotp' | 'kycv', { id }: Account): Promise<void> {
  await count(step, id);
  await count('kycday', `${step}:${id}:${today()}`);
}

const actions = endpoint<[member: Account]>({
  status: async (member) =>
    found({
      kyc_status: kyc_state(member),
      can_submit: can_submit(member),
      by_code: await provider_is_set_up(),
    } satisfies KycStatus),

  async captcha(member) {
    // Each is a paid call.
    if (!can_submit(member)) throw already_submitted();
    await count_step('kyccap', member);
    if (!valid_aadhaar(param('aadhaar'))) throw bad_input('Aadhaar Number Not Valid');
    return out(true, 'Captcha Generated Successfully', await draw_captcha(member, param('aadhaar')));
  },

  async send_otp(member) {
    await count_step('kycotp', member);
    const numbers = asked_numbers(member);
    if (!param('captcha_code')) throw bad_input('Enter Captcha Code');
    const kyc_token = await send_code(member, numbers, param('captcha_code'), param('captcha_token'));
    return out(true, 'OTP Has Been Sent Successfully', { kyc_token });
  },

  async verify_otp(member) {
    await count_step('kycv', member);
    if (!/^\d{6}$/.test(param('otp'))) throw bad_input('OTP Not Valid');
    await verify_code(member, param('kyc_token'), param('otp'));
    return out(true, 'Congratulations KYC Verified Successfully', { kyc_status: 'Completed' });
  },

  async upload(member) {
    await throttle(`kycup:${member.id}`, 5, 3600);
    const typed = { ...asked_numbers(member), ...asked_birth() };
    await submit_papers(member, typed, await asked_papers(member));
    return out(true, 'KYC Details Submitted Successfully', { kyc_status: 'Submitted' });
  },
});

export const kyc = gated(actions, async (dispatch) =>
  dispatch(await settle_refusal(await auth_user({ kyc: false }))),
);
