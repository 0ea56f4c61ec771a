// Hubble's webhook. About an order it is only a prompt: the record that is read back decides.

import { createHmac } from 'node:crypto';
import { fetch_one } from '../database/sql.ts';
import { type Answer, ApiException, out } from '../frame/answer.ts';
import { hooklog_finish, hooklog_refused, hooklog_start } from '../frame/hook-log.ts';
import { number_in, read_json, text_in } from '../frame/json.ts';
import { error_text, log } from '../frame/log.ts';
import { same_text } from '../frame/passwords.ts';
import { header, request } from '../frame/request.ts';
import { cut } from '../frame/text.ts';
import { has_answered } from '../routing/attempts.ts';
import { hbl_call, hbl_why } from '../routing/hubble/client.ts';
import { ORDER_WORDS, ORDERS, read_order, status_word } from '../routing/hubble/orders.ts';
import { hrc_api_id, hrc_apply } from '../routing/hubble/recharge.ts';
import { hbl_env, hbl_get } from '../routing/hubble/store.ts';
import { keep_reading, note_low_wallet } from '../routing/hubble/wallet.ts';
import type { Order } from '../routing/orders.ts';
import { settle_recharge } from '../routing/outcome.ts';
import { is_done_for_good, TOO_OLD } from '../routing/status.ts';
import { BRAND_WORDS, gh_brand, gh_discount } from './catalogue/news.ts';
import { gift_order_named, order_where } from './orders/order.ts';
import { go_answer } from './orders/outcome.ts';

/**
 * The digest is taken over the bytes as they came: JSON written anew could differ by a space and
 * would no longer match. A missing secret has to fail here, since the second call in doubt() does
 * not test for it.
 */
const gh_signed = (raw: Buffer, signature: string, secret: string): boolean =>
  secret !== '' && same_text(signature, createHmac('sha256', secret).update(raw).digest('base64'));

/** For the administrator's log, why a call is not believed; empty when it is. */
async function doubt(raw: Buffer, signature: string): Promise<string> {
  if (!signature) return 'Missing X-Verify header';
  const secret = await hbl_get('live_hook_secret');
  if (!secret) return 'No webhook secret saved here';
  if (gh_signed(raw, signature, secret)) return '';
  // This only chooses the wording for the log. Both texts are non-empty, so the call is refused
  // either way.
  return gh_signed(raw, signature, await hbl_get('live_client_secret'))
    ? 'Bad signature: it matches the API client secret, save that as the webhook secret'
    : 'Bad signature: the secret saved here is not the one Hubble signs with';
}

/**
 * Judges the signature, opens a log row for refused and accepted calls alike, and only then acts.
 * Each reply goes through answer(), which closes that row.
 */
export async function hubble_hook(): Promise<Answer> {
  const { raw } = request();
  const refusal = await doubt(raw, header('x-verify').trim());
  const sent = read_json(raw.toString('utf8'));
  // Anything that is not an object, such as a bare number, becomes null and ends as a 400 below;
  // the log then gets an empty record.
  const body = typeof sent === 'object' && sent !== null ? { ...sent } : null;
  const row = await (refusal ? hooklog_refused : hooklog_start)('hubble', body ?? {});
  // The sender sees only the short reply, while the reason goes into the log, cut to 150
  // characters. Only a 200 marks the row as a success.
  const answer = async (http: number, reply: string, logged: string) => {
    await hooklog_finish(row, http === 200, cut(logged, 150));
    return out(http === 200, reply, null, {}, http);
  };

  if (refusal) return answer(401, 'Unauthorised', refusal);
  if (!body) return answer(400, 'Bad request', 'Not JSON');
  try {
    // The outer await keeps a failure while closing the log row inside this try too, so it also
    // ends as a 500.
    return await answer(200, 'OK', await gh_handle(body));
  } catch (error) {
    log('hubble_hook', error);
    return answer(500, 'Try again', error_text(error));
  }
}

/** Hubble does not name its events: each is known by its fields. */
async function gh_handle(body: Record<string, unknown>): Promise<string> {
  const [word, id] = [status_word(body), text_in(body, 'id')];
  // Null counts as missing, but 0 and an empty text count as present: a balance of 0 still reports
  // a low wallet.
  const has = (...names: string[]) => names.every((name) => (body[name] ?? null) !== null);
  if (has('orderId')) return gh_order(text_in(body, 'orderId'));
  // Orders and brands both come with a plain id, so the status word tells them apart. This test
  // stands before the brand's: an order word wins even if amountRestrictions is there.
  if (id && ORDER_WORDS.includes(word)) return gh_order(id);
  if (has('brandId', 'subventionPercentage')) return gh_discount(body);
  if (has('balance', 'threshold')) return wallet_low(body);
  if (id && (BRAND_WORDS.includes(word) || has('amountRestrictions'))) return gh_brand(body);
  return 'ignored';
}

async function wallet_low(body: object): Promise<string> {
  const balance = number_in(body, 'balance');
  await note_low_wallet();
  // The warning above is noted even when the balance is no number; only a readable one is kept,
  // with 0 for a missing threshold.
  if (balance !== null) await keep_reading(balance, number_in(body, 'threshold') ?? 0);
  return `wallet low: ${text_in(body, 'balance')}`;
}

async function gh_order(id: string): Promise<string> {
  // The id becomes part of the request's path, so a slash or a dot must not get through. This
  // returns instead of throwing: the call is answered with 200, as another try would bring the
  // same id.
  if (!/^[\w-]{6,60}$/.test(id)) return 'bad order id';
  hbl_env('live');
  const answer = await hbl_call('hook order', `${ORDERS}/${id}`);
  const reference = text_in(answer.data, 'referenceId');
  // An empty record with status 200 counts as unread too. Throwing leads to the 500 in
  // hubble_hook, so nothing is decided on a guess.
  if (answer.http !== 200 || Object.keys(answer.data).length === 0)
    throw new ApiException(`Could not read the order: ${hbl_why(answer)}`, 'PROVIDER');

  // Our own reference is tried first, Hubble's id only when that finds nothing.
  const gift = (await order_where('order_id = ?', reference)) ?? (await order_where('hubble_id = ?', id));
  if (gift) {
    await go_answer(gift, answer);
    // Read again, because `gift` still holds the state from before go_answer.
    const { status } = await gift_order_named(gift.order_id);
    const { state, word } = read_order(answer.data, gift);
    // A pending word from Hubble contradicts nothing. A final one that differs from our status is
    // added to the log line, for instance when Hubble says failed and the order here stays as it
    // was.
    const denied = state !== 'pending' && state !== status ? `, but Hubble says ${word}` : '';
    return `order ${gift.order_id} is now ${status}${denied}`;
  }
  const api_id = (await hrc_api_id()) ?? 0;
  // The api_id in the condition leaves alone a recharge that carries the same reference but now
  // belongs to another route.
  const recharge = await fetch_one<Order>('SELECT * FROM recharges WHERE order_id = ? AND api_id = ?', [
    reference,
    api_id,
  ]);
  if (!recharge) return `order is not ours: ${cut(id, 40)}`;
  const { status, opid, message } = await hrc_apply(recharge.order_id, recharge.user_id, answer.data);
  // The answer to the order itself is still on its way here, and then the backup gets its turn.
  if (status === 'failed' && !(await has_answered(recharge.order_id, api_id)))
    throw new ApiException(`recharge ${recharge.order_id} is being placed`, 'PROVIDER');
  // Only a failure is held back for a recharge that is done for good; a success still goes on to
  // settle_recharge. Being a plain return, it is answered with 200.
  if (status === 'failed' && is_done_for_good(recharge)) return `recharge ${recharge.order_id}: ${TOO_OLD}`;
  const done =
    status === 'pending' ? 'still pending' : await settle_recharge(recharge, status, opid, message);
  return `recharge ${recharge.order_id}: ${done}`;
}
