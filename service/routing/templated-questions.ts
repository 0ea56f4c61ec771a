import type { RechargeState } from '../../contract/recharge.ts';
import { execute } from '../database/sql.ts';
import { is_in_trouble, knows_no_order, turns_us_away } from '../frame/about-us.ts';
import { seconds_since } from '../frame/clock.ts';
import { broke_down } from '../frame/http.ts';
import { parse_provider_body, state_of, text_at, word_in } from './answers.ts';
import { speaks_of_first_attempt, was_refused_before } from './claims.ts';
import { log_exchange } from './order-log.ts';
import type { Order } from './orders.ts';
import { type Provider, type StatusCheckResult, still_open, type Untaken } from './providers.ts';
import {
  credentials,
  send_request,
  type Template,
  type Values,
  type Written,
  write_request,
} from './templates.ts';

const SECONDS = 30;

const order_values = (order: Order, provider: Provider): Values => ({
  ...credentials(provider),
  ORDER_ID: order.order_id,
  REQ_ID: order.order_id,
  NUMBER: order.number,
  AMOUNT: order.amount,
  TXID: order.txn_id,
  APIREF_ID: order.txn_id,
});

/** Only a question by POST uses the header templates; one by GET says what it can read. */
function write_question(question: Template, values: Values): Written | null {
  const method = question.method.trim().toUpperCase();
  const headers =
    method === 'POST' ? question.headers : method === 'GET' ? '{"Accept":"application/json"}' : '';
  return write_request({ ...question, headers }, values);
}

/** Whether its provider has given the order a number that we know. */
const is_numbered = ({ txn_id, order_id }: Order): boolean => Boolean(txn_id) && txn_id !== order_id;

/** A short one may stand for anything, and so may a word: a biller's customer types his "number" himself. */
const can_be_named = (id: string): boolean => id.length > 5 && /\d/.test(id);

/**
 * Whether an answer holds the order's id, here or there, or the customer's number.
 * `theirs` is the provider's number in the answer, which may be the first that we hear of it.
 */
const names = (order: Order, body: string, theirs: string): boolean =>
  [order.order_id, order.number, is_numbered(order) ? order.txn_id : theirs].some(
    (id) => can_be_named(id) && new RegExp(`(?<!\\w)${RegExp.escape(id)}(?!\\w)`).test(body),
  );

/**
 * Only a success is surely about the order: "failed" can also be said of our question. Who has named one does so always; a
 * customer may have chosen a number that is too short to be looked for.
 */
async function keep_habit(
  { api_id, names_orders }: Provider,
  { number }: Order,
  is_named: boolean,
): Promise<void> {
  if (is_named ? names_orders !== 1 : names_orders === null && can_be_named(number))
    await execute('UPDATE apis SET names_orders = ? WHERE api_id = ?', [Number(is_named), api_id]);
}

const is_delivered = ({ status }: Order): boolean => status.toLowerCase() === 'success';

const HOUR = 3_600;

/**
 * Whether "failed" counts in an answer that names no order. From a provider that never does, while it surely remembers a
 * delivered one: a sale that turns out to have failed is the shop's money. From any other it is mostly about our
 * question, but what still waits an hour after its sale must have an end. Trouble there may last longer, and is over in
 * a day.
 */
function may_leave_unnamed(order: Order, { names_orders }: Provider, is_trouble: boolean): boolean {
  const age = seconds_since(order.time);
  if (is_trouble) return !is_delivered(order) && age > 24 * HOUR;
  return is_delivered(order) ? names_orders === 0 && age < 72 * HOUR : names_orders === 0 || age > HOUR;
}

/** Asks the provider what became of an order. */
export async function templated_status(order: Order, provider: Provider): Promise<StatusCheckResult> {
  const call = write_question(
    {
      method: provider.status_method || provider.api_method,
      address: provider.status_check_url,
      headers: provider.status_headers,
      payload: provider.status_payload,
    },
    order_values(order, provider),
  );
  if (!call) return still_open('the status request cannot be written');
  const reply = await send_request(call, provider, SECONDS);
  const { body, error, code } = reply;
  if (error) return still_open(`curl: ${error}`);
  await log_exchange(order.order_id, { provider, what: 'Status', sent: call.shown.address, came: body });
  const data = parse_provider_body(provider.api_format, body);
  const theirs = text_at(data, provider.apiref_id_value);
  const message = text_at(data, provider.remark_value);
  const state = state_of(provider, text_at(data, provider.status_value));
  if (speaks_of_first_attempt(order, theirs) || (state === 'Failed' && was_refused_before(order, theirs)))
    return still_open('the answer is about an earlier attempt');
  const is_named = names(order, body, theirs);
  if (state === 'Success') await keep_habit(provider, order, is_named);
  // With an expired key, or at an hour of trouble there, all that waits would be refunded, and delivered all the same.
  if (state === 'Failed' && ([401, 403, 429].includes(code) || broke_down(reply) || turns_us_away(message)))
    return still_open(message || `HTTP ${code}`);
  // Whoever has delivered it or given it a number had it, and whoever never answered may have: he has forgotten it, or
  // his row holds another account of ours since then, or another company's address.
  const was_taken = is_delivered(order) || is_numbered(order);
  const may_be_elsewhere = was_taken || order.time <= (provider.account_since ?? '');
  const is_unknown = knows_no_order(message);
  const is_trouble = is_in_trouble(message, code);
  // Many answers repeat what was asked. Of an order that waits, trouble is a usual reason, too.
  const is_told = is_named
    ? !(is_trouble && is_delivered(order))
    : may_leave_unnamed(order, provider, is_trouble);
  const is_about_it = is_unknown ? !may_be_elsewhere : is_told;
  if (state === 'Failed' && !is_about_it) return still_open(message || 'the answer names no order');
  return {
    status: state.toLowerCase() as RechargeState,
    opid: text_at(data, provider.operator_id_value),
    message,
  };
}

/** Tells the provider that the customer did not get what it reported as done. */
export async function templated_dispute(order: Order, provider: Provider): Promise<Untaken> {
  if (!provider.dispute_url.trim()) return 'Dispute URL not configured for this API';
  const complaint = `Recharge of ${order.amount} on ${order.number} (order ${order.order_id}) shows success but the customer did not get it. Please check.`;
  const call = write_question(
    {
      method: provider.dispute_method,
      address: provider.dispute_url,
      headers: provider.dispute_headers,
      payload: provider.dispute_payload,
    },
    {
      ...order_values(order, provider),
      DISPUTE_MESSAGE: complaint,
      DISPUTE_MESSAGE_ENC: encodeURIComponent(complaint.toWellFormed()),
    },
  );
  if (!call) return 'Dispute request could not be sent';
  const { body, error } = await send_request(call, provider, SECONDS);
  if (error) return `Curl Error: ${error}`;
  await log_exchange(order.order_id, { provider, what: 'Dispute', sent: call.shown.address, came: body });
  const data = parse_provider_body(provider.api_format || 'json', body);
  const { dispute_success_values: taken, dispute_status_key: word } = provider;
  if (!taken.trim() || word_in(taken, text_at(data, word))) return undefined;
  return text_at(data, provider.remark_value) || 'The complaint was refused';
}
