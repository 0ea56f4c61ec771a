// The one door to rechpay, through which we reach Find PAN, NSDL tracking, UTI and insurance.

import { outside } from '../frame/config.ts';
import { ApiException } from '../frame/errors.ts';
import { answered_with, http_call, JSON_TYPES, without_key } from '../frame/http.ts';
import { is_record, text_in, write_json } from '../frame/json.ts';
import { secret } from '../frame/secrets.ts';
import type { OrderState } from '../money/order-kind.ts';
import { first_state, later_state, state_said } from './said.ts';

/** Has `status`, `message` and `results`. `http` is 0 when nobody knows what rechpay did, unless it was never `connected`. */
export type RechpayAnswer = Record<string, unknown> & { http: number; connected: boolean };

/** Refuses when address or token are missing. A sale asks this before the PIN, so that nothing is debited in vain. */
export async function require_rechpay(): Promise<{ base: string; token: string }> {
  const account = { base: outside('rechpay'), token: await secret('rechpayToken') };
  if (!account.base || !account.token) throw new ApiException('PAN provider is not configured.', 'CONFIG');
  return account;
}

export async function rechpay(endpoint: string, payload: Record<string, unknown>): Promise<RechpayAnswer> {
  const { base, token } = await require_rechpay();
  const { token: _, ...fields } = payload;
  const body = write_json({ token, ...fields });
  const result = await http_call('POST', `${base}/api/${endpoint}`, body, JSON_TYPES, 45, {
    whose: 'rechpay',
  });
  const { code: http, connected } = result;
  const hidden = without_key(token);
  // A page is opened by its whole address.
  const answer = answered_with(result, (text) => (/^https?:/i.test(text) ? text : hidden(text)));
  if (!is_record(answer))
    return { message: 'Provider is not reachable. Please try again.', http: 0, connected };
  return { ...answer, message: text_in(answer, 'message') || text_in(answer, 'error'), http, connected };
}

/** Its word for how the call went. Some calls say true or false. */
const word_of = ({ status }: RechpayAnswer): string => String(status ?? '').trim();

/** What the word means; nothing for none, or for one that we do not know. What surely never left has failed. */
export const state_in = (answer: RechpayAnswer): OrderState | undefined =>
  answer.connected ? state_said(word_of(answer)) : 'failed';

export const agreed = (answer: RechpayAnswer): boolean => state_in(answer) === 'success';

/** How a new order stands by its first answer. `number` is what rechpay calls it. */
export const first_state_in = (answer: RechpayAnswer, number: string): OrderState | undefined =>
  answer.connected
    ? first_state({ ...answer, word: word_of(answer), reason: text_in(answer, 'message'), number })
    : 'failed';

/** How an order that waits stands by a later answer. */
export function later_state_in(answer: RechpayAnswer, unheard = false): OrderState {
  const said = text_in(answer, 'results.status');
  const reason = text_in(answer, 'message');
  return later_state({ ...answer, word: said || word_of(answer), reason, names_it: said !== '' }, unheard);
}

/** Why such an order still waits, for whoever asked. */
export const why_it_waits = (answer: RechpayAnswer): string =>
  text_in(answer, 'results.status') ? 'still pending' : text_in(answer, 'message') || 'no answer';

/** Whether a look-up found something. */
export const rechpay_found = (answer: RechpayAnswer): boolean =>
  !['', '0'].includes(word_of(answer)) && state_in(answer) !== 'failed';
