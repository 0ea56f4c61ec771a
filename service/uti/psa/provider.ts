// PAN Mitra's calls about PSA agents, for members and for the agents of partners.

import { exists } from '../../database/sql.ts';
import { outside } from '../../frame/config.ts';
import { without_markup } from '../../frame/text.ts';
import type { OrderState } from '../../money/order-kind.ts';
import { type PanMitraAnswer, panmitra_get } from '../tokens/panmitra.ts';

/** UTI's own page, where an agent signs in. */
export const psa_login_url = (): string => outside('psa_login');

/** What a request is called until the provider has given its own id. */
export const temporary_psa_id = (mobile: string): string => `KAVRO${mobile}`;

/**
 * Whether somebody else is an agent under this mobile, or asks to be one. The provider knows agents by it, also those
 * who have another one by now: whoever took it over would get their tokens.
 */
export async function is_agents_mobile(mobile: string, but_id = 0): Promise<boolean> {
  const id = temporary_psa_id(mobile);
  return (
    (await exists("partner_psa WHERE mobile = ? AND status IN ('pending', 'success')", [mobile])) ||
    exists(
      "loginusers WHERE id <> ? AND (psanew_vle_id IN (?, ?) OR (mobile_no = ? AND psanew_vle_id <> ''))",
      [but_id, id, `PANM-${id}`, mobile],
    )
  );
}

type Field = 'id' | 'name' | 'mob' | 'email' | 'shop' | 'loc' | 'state' | 'pin' | 'uid' | 'pan';

type Told = { state: OrderState; psa_id: string; answer: PanMitraAnswer };

/**
 * Asks for a new agent. Whatever is no clear yes or no is pending. A request that surely never left would wait for ever,
 * and keep the fee and the number.
 */
export async function add_vle(person: Record<`vle_${Field}`, string>): Promise<Told> {
  const answer = await panmitra_get('add_vle', person);
  if (!answer.connected) {
    const message = 'The provider is not reachable. Please try again later.';
    return { state: 'failed', psa_id: '', answer: { ...answer, message } };
  }
  if (answer.status === 'SUCCESS')
    return { state: 'success', psa_id: answer.said('vle_id', 'VleId') || person.vle_id, answer };
  return { state: answer.status === 'FAILED' ? 'failed' : 'pending', psa_id: '', answer };
}

/** How a request stands. Once it is approved the provider knows it only with "PANM-" before the id that we sent. */
export async function vle_status(vle_id: string): Promise<Told & { is_unknown: boolean }> {
  const first = await panmitra_get('vle_status', { vle_id });
  const answers = [first];
  if (first.json && !first.said('vle_status') && !/^PANM-/i.test(vle_id))
    answers.push(await panmitra_get('vle_status', { vle_id: `PANM-${vle_id}` }));
  const answer = answers.find(({ said }) => said('vle_status')) ?? first;
  const is_unknown = answers.every(
    ({ status, message }) => status === 'FAILED' && /not found/i.test(message),
  );
  const [word, psa_id] = [answer.said('vle_status').toUpperCase(), answer.said('vle_id')];
  if (answer.status === 'SUCCESS' && word === 'APPROVED' && psa_id)
    return { state: 'success', psa_id, answer, is_unknown };
  return {
    state: ['REJECTED', 'FAILED', 'DECLINED'].includes(word) ? 'failed' : 'pending',
    psa_id: '',
    answer,
    is_unknown,
  };
}

/** Why a request ends that broke off before it was sent: nobody has heard of it by now. */
export const NEVER_SENT = 'The request did not reach the provider';

/** Longer than any request is on its way. */
export const SENT_WITHIN_SECONDS = 600;

export async function pass_reset(
  vle_id: string,
): Promise<{ done: OrderState; message: string; answer: PanMitraAnswer }> {
  const answer = await panmitra_get('pass_reset', { vle_id });
  const word = answer.status.toLowerCase();
  return {
    done: answer.http === 200 && (word === 'success' || word === 'pending') ? word : 'failed',
    message: without_markup(answer.message) || 'No response message received.',
    answer,
  };
}
