// The one door to rechpay, through which we reach Find PAN, NSDL tracking, UTI and insurance.

import { outside } from '../frame/config.ts';
import { ApiException } from '../frame/errors.ts';
import { answered, http_call, JSON_TYPES } from '../frame/http.ts';
import { is_record, text_in, write_json } from '../frame/json.ts';
import { secret } from '../frame/secrets.ts';

/**
 * Has `status`, `message` and `results`. Where `unreachable` is true its "Failed" is ours: nobody knows what rechpay
 * did, unless the call was `unsent`.
 */
export type RechpayAnswer = Record<string, unknown> & { unreachable?: true; unsent?: true };

const UNREACHABLE: RechpayAnswer = {
  status: 'Failed',
  message: 'Provider is not reachable. Please try again.',
  unreachable: true,
};

/** Refuses when address or token are missing. A sale asks this before the PIN, so that nothing is debited in vain. */
export async function require_rechpay(): Promise<{ base: string; token: string }> {
  const account = { base: outside('rechpay'), token: await secret('rechpayToken') };
  if (!account.base || !account.token) throw new ApiException('PAN provider is not configured.', 'CONFIG');
  return account;
}

const WORDS = ['Success', 'Failed', 'Pending', 'Process'];

const usual_word = (said: unknown): unknown =>
  WORDS.find((word) => word.toLowerCase() === String(said).trim().toLowerCase()) ?? said;

/** With its words for a state in the capitals that we compare them with. */
const in_usual_words = ({ status, results, ...answer }: Record<string, unknown>): RechpayAnswer => ({
  ...answer,
  status: usual_word(status),
  results:
    is_record(results) && 'status' in results ? { ...results, status: usual_word(results.status) } : results,
});

export async function rechpay(endpoint: string, payload: Record<string, unknown>): Promise<RechpayAnswer> {
  const { base, token } = await require_rechpay();
  const { token: _, ...fields } = payload;
  const body = write_json({ token, ...fields });
  const result = await http_call('POST', `${base}/api/${endpoint}`, body, JSON_TYPES, 45, {
    whose: 'rechpay',
  });
  const answer = answered(result);
  // Without a status it is about works there, or somebody else's, and not about what we asked.
  if (is_record(answer) && (answer.status ?? '') !== '') return in_usual_words(answer);
  return result.connected ? { ...UNREACHABLE } : { ...UNREACHABLE, unsent: true };
}

/** True while nobody knows what became of the order that was sent: it must wait. */
export const is_in_doubt = ({ unreachable, unsent }: RechpayAnswer): boolean =>
  unreachable === true && !unsent;

/** Whether a look-up found something: these calls say so with true or with a word. */
export const rechpay_found = (answer: RechpayAnswer): boolean =>
  answer.status === true || !['', '0', 'Failed'].includes(text_in(answer, 'status'));
