/*
 * Completes a KYC with an outside provider in three calls: a captcha is drawn, its solution has a
 * code texted, and the code brings the person's record. What one call must hand to the next, the
 * numbers and the provider's authorization, goes to the client in a token sealed for the member
 * and comes back with the next request. The account becomes `Completed` only in the last call,
 * where the Aadhaar is checked for other accounts once more and the evidence is replaced together
 * with the row.
 */
import type { KycCaptcha } from '../../../contract/kyc.ts';
import { update_of } from '../../database/insertion.ts';
import { execute, exists } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { ApiException } from '../../frame/errors.ts';
import { text_in, write_json } from '../../frame/json.ts';
import { end_photo_rest } from '../../frame/photos.ts';
import { cut } from '../../frame/text.ts';
import { while_nobody_joins } from '../new-account.ts';
import { remove_papers, replace_evidence } from './evidence.ts';
import type { Numbers } from './form.ts';
import { person_in } from './person.ts';
import { ask_provider, type ProviderAnswer, whole_record } from './provider.ts';
import { bad_token, open_step, seal_step } from './step-token.ts';

/**
 * Seals the Aadhaar together with the provider's authorization, so that `send_code` can tell
 * whether the captcha was drawn for the number it is given.
 */
export async function draw_captcha(member: Account, aadhaar: string): Promise<KycCaptcha> {
  const { accepted, message, body } = await ask_provider('aadhaar_okyc_captcha', { aadhaar_number: aadhaar });
  if (!accepted) throw new ApiException(message || 'Captcha failed', 'GATEWAY_ERROR');
  return {
    captcha_image: text_in(body, 'captcha_image') || null,
    captcha_token: await seal_step(member, { a: aadhaar, auth: text_in(body, 'authorization') }),
  };
}

/** Silence is no refusal: the member must not read that his PAN or his captcha was wrong. */
function require_accepted({ reached, accepted, message }: ProviderAnswer, refusal: ApiException): void {
  // `reached` is also false when the provider complains about our own account there, so such
  // trouble is not blamed on the member either.
  if (!accepted) throw reached ? refusal : new ApiException(message, 'GATEWAY_ERROR');
}

/** One person could open any number of shops, and take what is meant for each new customer. */
async function refuse_used({ id }: Account, aadhaar: string): Promise<void> {
  if (await exists("loginusers WHERE uid_no = ? AND kyc_status = 'Completed' AND id <> ?", [aadhaar, id]))
    throw new ApiException(
      'The KYC of another account was done with this Aadhaar. Sign in there if it is yours. To use this account, upload your documents, and our office looks at them.',
      'NOT_ALLOWED',
    );
}

/** Has the provider text a code to the Aadhaar's mobile, and gives the token that goes with it. */
export async function send_code(
  member: Account,
  { aadhaar, pan }: Numbers,
  captcha_code: string,
  captcha_token: string,
): Promise<string> {
  const { a, auth } = await open_step(member, captcha_token);
  // A captcha drawn for one number cannot be used for another. An empty `auth` is refused too,
  // because the request for the code has to carry it.
  if (a !== aadhaar || !auth) throw bad_token('Captcha does not match this Aadhaar.');
  // Asked before the provider is, so that a member who would be refused in the end gets no text.
  // `verify_code` asks again, as another account may complete in between.
  await refuse_used(member, aadhaar);
  require_accepted(
    await ask_provider('pan_aadhaar_status', { aadhaar_number: aadhaar, pan_number: pan }),
    new ApiException(`Your PAN <${pan}> is Linked To Some Other Aadhaar`, 'PAN_NOT_LINKED'),
  );
  const sent = await ask_provider('aadhaar_okyc_otp', { aadhaar_number: aadhaar, captcha_code }, auth);
  require_accepted(sent, new ApiException('Invalid Captcha Code', 'BAD_CAPTCHA'));
  // This token also holds `p`, which the one from `draw_captcha` lacks. By that `verify_code`
  // tells the two steps apart.
  return seal_step(member, { a: aadhaar, p: pan, auth: text_in(sent.body, 'authorization') });
}

/** The right code completes the check, whatever has become of the account since it was sent. */
export async function verify_code(member: Account, kyc_token: string, otp: string): Promise<void> {
  // The numbers come from the token and not from the request, so what is stored is what the
  // provider has checked.
  const { a, p, auth } = await open_step(member, kyc_token);
  if (!a || !p || !auth) throw bad_token();
  const answer = await ask_provider('aadhaar_okyc_verify', { aadhaar_number: a, otp }, auth);
  if (!answer.accepted) throw new ApiException(answer.message || 'OTP verification failed', 'BAD_OTP');

  const record = await whole_record(answer, a);
  // `person_in` leaves out what the record lacks, and those columns keep their old values. Aadhaar
  // and PAN replace whatever was typed at the registration.
  const columns = { ...person_in(record), kyc_status: 'Completed', uid_no: a, pan_no: p };
  // Check and write belong together: of two accounts that verify the same Aadhaar at once, the
  // second must find the first one `Completed`. The provider was asked before, so nobody waits
  // here for its answer.
  const replaced = await while_nobody_joins(async () => {
    await refuse_used(member, a);
    await execute(...update_of('loginusers', member.id, columns));
    return replace_evidence(member.id, {
      kyc_response: write_json(record),
      aadhaar_image: text_in(record, 'image'),
      aadhaar_mobile: cut(text_in(record, 'mobile'), 255),
    });
  });
  // Only after the transaction: if it were rolled back, the old row would still name these files.
  await remove_papers(replaced);
  await end_photo_rest(member.id);
}
