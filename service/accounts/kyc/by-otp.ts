import type { KycCaptcha } from '../../../contract/kyc.ts';
import { valid_aadhaar, valid_pan } from '../../../contract/numbers.ts';
import { update_of } from '../../database/insertion.ts';
import { execute, exists } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { ApiException } from '../../frame/errors.ts';
import { text_in, write_json } from '../../frame/json.ts';
import { end_photo_rest } from '../../frame/photos.ts';
import { hold_account } from '../../frame/session.ts';
import { cut } from '../../frame/text.ts';
import { refuse_known, while_nobody_joins } from '../new-account.ts';
import { tell_verified } from '../owner-news.ts';
import { remove_papers, replace_evidence } from './evidence.ts';
import type { Numbers } from './form.ts';
import { person_in } from './person.ts';
import { ask_provider, type ProviderAnswer, whole_record } from './provider.ts';
import { bad_token, open_step, seal_step } from './step-token.ts';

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
  if (!accepted) throw reached ? refusal : new ApiException(message, 'GATEWAY_ERROR');
}

/**
 * Anybody's own Aadhaar would make him the owner of an account that he finds open. One registered number is enough, since
 * the provider links each PAN to one Aadhaar: the other may have been typed wrong. What can be nobody's number says
 * nothing, like a missing one.
 */
function require_registered({ uid_no, pan_no }: Account, { aadhaar, pan }: Numbers): void {
  const [uid = '', registered_pan = ''] = [uid_no, pan_no].map((number) =>
    String(number ?? '')
      .trim()
      .toUpperCase(),
  );
  const knows_somebody = valid_aadhaar(uid) || valid_pan(registered_pan);
  if (knows_somebody && uid !== aadhaar && registered_pan !== pan)
    throw new ApiException(
      'These are not the numbers of your registration. Check both, or upload your documents and we compare them.',
      'NOT_ALLOWED',
    );
}

/** Has the provider text a code to the Aadhaar's mobile, and gives the token that goes with it. */
export async function send_code(
  member: Account,
  numbers: Numbers,
  captcha_code: string,
  captcha_token: string,
): Promise<string> {
  const { aadhaar, pan } = numbers;
  const { a, auth } = await open_step(member, captcha_token);
  if (a !== aadhaar || !auth) throw bad_token('Captcha does not match this Aadhaar.');
  require_registered(member, numbers);
  require_accepted(
    await ask_provider('pan_aadhaar_status', { aadhaar_number: aadhaar, pan_number: pan }),
    new ApiException(`Your PAN <${pan}> is Linked To Some Other Aadhaar`, 'PAN_NOT_LINKED'),
  );
  const sent = await ask_provider('aadhaar_okyc_otp', { aadhaar_number: aadhaar, captcha_code }, auth);
  require_accepted(sent, new ApiException('Invalid Captcha Code', 'BAD_CAPTCHA'));
  return seal_step(member, { a: aadhaar, p: pan, auth: text_in(sent.body, 'authorization') });
}

const words_of = (name: string, shortest: number): Set<string> =>
  new Set(
    name
      .toUpperCase()
      .match(/[\p{L}\p{M}]+/gu)
      ?.filter((word) => word.length >= shortest),
  );

/**
 * One paper has a middle name more, another one an initial, or the family's name first. A single word in common is too
 * little: thousands have it. Where there is no second one, as often in the south, other initials tell a namesake.
 */
export function is_same_name(...names: [string, string]): boolean {
  const by_size = (shortest: number) =>
    names.map((name) => words_of(name, shortest)).sort((one, other) => one.size - other.size);
  const [few, many] = by_size(2);
  if (few!.size === 0 || few!.size < Math.min(2, many!.size)) return false;
  const [short, long] = many!.size > 1 ? [few, many] : by_size(1);
  return short!.isSubsetOf(long!);
}

/**
 * Whom the office has asked for his own papers has no number to compare, but the name that it has typed for them. Whoever
 * else can sign in would show his.
 */
async function require_named({ username, owner_name }: Account, name = ''): Promise<void> {
  if (is_same_name(name, owner_name)) return;
  if (await exists("api_admin_log WHERE detail = ? AND action = 'kyc_renew'", [username]))
    throw new ApiException(
      'This Aadhaar has another name than our office was told. Upload your documents, and we compare them.',
      'NOT_ALLOWED',
    );
}

const shown_elsewhere = () =>
  new ApiException(
    'The KYC of another account was done with this Aadhaar. Sign in there if it is yours. To use this account, upload your documents, and our office looks at them.',
    'NOT_ALLOWED',
  );

/**
 * The right code completes the check, also when its owner has signed in on another phone since. The provider takes seconds
 * to look at it: whoever was put out of the account meanwhile does not become its owner.
 */
export async function verify_code(member: Account, kyc_token: string, otp: string): Promise<void> {
  const { a, p, auth } = await open_step(member, kyc_token);
  if (!a || !p || !auth) throw bad_token();
  const answer = await ask_provider('aadhaar_okyc_verify', { aadhaar_number: a, otp }, auth);
  if (!answer.accepted) throw new ApiException(answer.message || 'OTP verification failed', 'BAD_OTP');

  const record = await whole_record(answer, a);
  const person = person_in(record);
  await require_named(member, person.owner_name);
  const columns = { ...person, kyc_status: 'Completed', uid_no: a, pan_no: p };
  const replaced = await while_nobody_joins(async () => {
    await hold_account(member);
    // One person could open any number of shops with made-up numbers, and take what is meant for each new customer. Only
    // its holder reads the code, so nobody else uses up an Aadhaar.
    await refuse_known({ uid_no: a }, shown_elsewhere, member.id);
    await execute(...update_of('loginusers', member.id, columns));
    return replace_evidence(member.id, {
      kyc_response: write_json(record),
      aadhaar_image: text_in(record, 'image'),
      aadhaar_mobile: cut(text_in(record, 'mobile'), 255),
    });
  });
  tell_verified({ ...member, ...columns });
  await remove_papers(replaced);
  await end_photo_rest(member.id);
}
