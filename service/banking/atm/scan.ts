// A fingerprint on its way to Pay2New. Nothing of it is stored or logged but the sizes of its parts.

import { BEING_APPROVED, CAPTURE_KEYS, type Capture } from '../../../contract/banking.ts';
import type { Account } from '../../frame/account.ts';
import { unix_time } from '../../frame/clock.ts';
import { company_reason } from '../../frame/company-words.ts';
import { outside } from '../../frame/config.ts';
import { ApiException } from '../../frame/errors.ts';
import { is_record, own } from '../../frame/json.ts';
import { cut } from '../../frame/text.ts';
import { p2n_log } from '../../wallet/pay2new/call-log.ts';
import { type P2nAnswer, p2n_call, p2n_msg } from '../../wallet/pay2new/client.ts';
import type { Outlet } from './agents.ts';
import { aadhaar_of, form_error, is_aadhaar } from './applicant.ts';
import { note_kyc } from './kyc.ts';

/** The encrypted block of a level 1 device is large. */
const LONGEST = 60_000;

/** The known parts of a capture, for the shopkeeper's own Aadhaar whatever the phone said. */
export async function checked_capture(shop: Account, referenceKey: string, sent: unknown): Promise<Capture> {
  // Nothing is logged here, since there are no parts yet whose sizes could be told.
  if (!is_record(sent) || !referenceKey || referenceKey.length > 200)
    throw form_error('The fingerprint capture is missing. Please scan again.');
  // A missing part or null becomes empty text and a number becomes its digits. An object or array
  // becomes undefined, which marks it as not text for the check below.
  const parts = CAPTURE_KEYS.map((key) => {
    const value = own(sent, key) ?? '';
    return [key, typeof value === 'object' ? undefined : String(value)] as const;
  });
  const sizes = Object.fromEntries(parts.map(([key, text]) => [key, text?.length ?? 'not text']));
  const note = (about: object, answer: string) =>
    p2n_log(shop.username, 'biometricKyc (refused here, not sent)', { ...about, sizes }, 0, answer);

  // The first bad part is named. If there is none, the empty array leaves `field` undefined.
  // 60,000 characters pass, 60,001 do not.
  const [field] = parts.find(([, text]) => text === undefined || text.length > LONGEST) ?? [];
  if (field) {
    await note({ field }, 'The fingerprint capture is not valid.');
    throw form_error(`The fingerprint capture is not valid (${field}: ${sizes[field]}). Please scan again.`);
  }
  // The cast holds because each known key has a text by now: parts without one have thrown above.
  const capture = Object.fromEntries(parts) as Capture;
  // The number sent by the phone counts only if the account has no valid one of its own.
  if (is_aadhaar(aadhaar_of(shop))) capture.aadhaar_number = aadhaar_of(shop);
  // Only these parts are demanded; another may be empty and still goes out.
  if (is_aadhaar(capture.aadhaar_number) && capture.pidData && capture.sessionKey && capture.hmac)
    return capture;
  await note({ what: 'a part of the scan is empty' }, 'Empty part of the capture.');
  throw form_error('Enter the 12-digit Aadhaar number and scan the finger again.');
}

/**
 * A function, so that `outside` is asked when a message is needed and not when the module loads.
 */
const uidai_texts = (): Record<string, string> => ({
  300: 'The fingerprint did not match the Aadhaar record (UIDAI 300). The scan must be the finger of the person who OWNS this Aadhaar number, a finger that is registered in Aadhaar. Clean and dry the finger and the scanner, press firmly and steadily, and try another finger (thumb or index).',
  330: `This Aadhaar has its biometrics LOCKED (UIDAI 330). The owner must unlock biometrics in the mAadhaar app or on ${outside('uidai', 'the UIDAI website')}, then scan again.`,
  710: 'The scan data was not accepted (UIDAI 710). Scan again with the latest RD Service app of your device.',
  997: 'This Aadhaar is not active (UIDAI 997). Contact the Aadhaar holder to resolve it with UIDAI.',
  998: 'The Aadhaar number is not valid (UIDAI 998). Check the 12 digits.',
});

/** Pay2New passes on UIDAI's bare codes; a shopkeeper needs to know what to do about them. */
function refusal_words(message: string): string {
  // 'UIDAI 300' finds its text above. A code without one, say 'UIDAI 811', keeps the message and
  // adds 'Please scan again.', and a message without a code goes through `company_reason`.
  const [, code] = /UIDAI\s+(\d{3})\b/i.exec(message) ?? [];
  return code ? (uidai_texts()[code] ?? `${message} Please scan again.`) : company_reason(message, 'company');
}

type Scan = { referenceKey: string; latitude: string; longitude: string; biometricData: Capture };

export async function submit_scan(agent: Outlet, scan: Scan): Promise<P2nAnswer> {
  const body = { ...scan, request_id: `KYC${agent.user_id}${unix_time()}` };
  const answer = await p2n_call('/upiAtm/v1/biometricKyc', body, {
    who: agent.username,
    outlet: agent.outlet_id,
  });
  // Thrown before anything is noted, so a refused scan leaves the agent's KYC state as it was.
  if (answer.status === 2 || answer.unreachable)
    throw new ApiException(refusal_words(p2n_msg(answer, 'The KYC was not accepted.')), 'FAILED');
  // `kyc_ok` is left alone: an accepted scan is not yet an approval. `BEING_APPROVED` is the state
  // by which `job_upiatm_kyc` finds the agent and asks until the answer changes.
  const set = 'kyc_state = ?, kyc_msg = ?, kyc_submitted_at = NOW(), updated_at = NOW()';
  await note_kyc(agent, set, BEING_APPROVED, cut(p2n_msg(answer, 'KYC submitted'), 190));
  return answer;
}
