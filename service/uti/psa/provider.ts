// PAN Mitra's calls about PSA agents, for members and for the agents of partners.

import { outside } from '../../frame/config.ts';
import { without_markup } from '../../frame/text.ts';
import type { OrderState } from '../../money/order-kind.ts';
import { later_state, state_said } from '../../pan/said.ts';
import { type PanMitraAnswer, panmitra_get } from '../tokens/panmitra.ts';

/** UTI's own page, where an agent signs in. */
export const psa_login_url = (): string => outside('psa_login');

/** What a request is called until the provider has given its own id. */
export const temporary_psa_id = (mobile: string): string => `KAVRO${mobile}`;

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
  const state = state_said(answer.status) ?? 'pending';
  return {
    state,
    psa_id: state === 'success' ? answer.said('vle_id', 'VleId') || person.vle_id : '',
    answer,
  };
}

/**
 * How a request stands. Once it is approved the provider knows it only with "PANM-" before the id that we sent. UTI may
 * take weeks, so only its own word ends a request. One that it never answered ends also when it has heard of neither name.
 */
export async function vle_status(vle_id: string, unheard = false): Promise<Told> {
  const answer = await panmitra_get('vle_status', { vle_id });
  const word = answer.said('vle_status');
  const said = { ...answer, word: word || answer.status, reason: answer.message, names_it: word !== '' };
  const psa_id = answer.said('vle_id');
  const state = later_state(said, unheard);
  if (state === 'success' && psa_id) return { state, psa_id, answer };
  const told: Told = { state: state === 'failed' ? state : 'pending', psa_id: '', answer };
  if (word || !answer.json || /^PANM-/i.test(vle_id)) return told;
  const prefixed = await vle_status(`PANM-${vle_id}`, unheard);
  return prefixed.state === 'failed' && !prefixed.answer.said('vle_status') ? told : prefixed;
}

export async function pass_reset(
  vle_id: string,
): Promise<{ done: OrderState; message: string; answer: PanMitraAnswer }> {
  const answer = await panmitra_get('pass_reset', { vle_id });
  return {
    done: (answer.http === 200 && state_said(answer.status)) || 'failed',
    message: without_markup(answer.message) || 'No response message received.',
    answer,
  };
}
