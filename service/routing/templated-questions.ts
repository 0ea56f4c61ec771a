/*
 * Asks a provider what became of an order and passes on complaints, with requests written from the
 * templates in the provider's row. Both errands go the same way: the order's values fill the
 * templates, the request is sent, the exchange is logged, and the answer is read by the field
 * names in the row. A request that cannot be written or ends in an error returns before the log. A
 * complaint returns undefined when it was taken and otherwise the reason as text.
 */
import type { RechargeState } from '../../contract/recharge.ts';
import { may_be_about_us } from '../frame/company-words.ts';
import { parse_provider_body, state_of, text_at, word_in } from './answers.ts';
import { is_old_news } from './attempts.ts';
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

/**
 * Two names for one value let a template use either. Nothing is encoded here: write_request does
 * that for the address alone.
 */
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
  // A word other than POST or GET gets empty headers here, and write_request then sends it as a
  // GET.
  const method = question.method.trim().toUpperCase();
  const headers =
    method === 'POST' ? question.headers : method === 'GET' ? '{"Accept":"application/json"}' : '';
  return write_request({ ...question, headers }, values);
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
  const { body, error, code } = await send_request(call, provider, SECONDS);
  if (error) return still_open(`curl: ${error}`);
  await log_exchange(order.order_id, { provider, what: 'Status', sent: call.shown.address, came: body });
  const data = parse_provider_body(provider.api_format, body);
  const message = text_at(data, provider.remark_value);
  // The state comes with a capital, as in 'Failed'; orders keep it in small letters.
  const status = state_of(provider, text_at(data, provider.status_value)).toLowerCase() as RechargeState;
  const number = text_at(data, provider.apiref_id_value);
  if (await is_old_news(order, number)) return still_open('the answer is about an earlier attempt');
  // Some answer each failure with HTTP 500. Who gives a number of his own knows the order.
  const names_it = !['', '0', order.order_id].includes(number);
  // For order 'A17' the numbers '', '0' and 'A17' leave names_it false, while '90331' makes it
  // true.
  return {
    status,
    opid: text_at(data, provider.operator_id_value),
    message,
    doubtful: may_be_about_us(message, code, names_it),
  };
}

/** Tells the provider that the customer did not get what it reported as done. */
export async function templated_dispute(order: Order, provider: Provider): Promise<Untaken> {
  if (!provider.dispute_url.trim()) return 'Dispute URL not configured for this API';
  const complaint = `Recharge of ${order.amount} on ${order.number} (order ${order.order_id}) shows success but the customer did not get it. Please check.`;
  // DISPUTE_MESSAGE is encoded by write_request when it stands in an address, DISPUTE_MESSAGE_ENC
  // is encoded already and goes in as it is. Without toWellFormed, half a surrogate pair would
  // make encodeURIComponent throw.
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
  // With no success words in the row, any answer that came without an error counts as taken.
  if (!taken.trim() || word_in(taken, text_at(data, word))) return undefined;
  return text_at(data, provider.remark_value) || 'The complaint was refused';
}
