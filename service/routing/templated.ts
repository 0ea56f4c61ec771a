/*
 * Buys recharges through a provider's templates, asks about them later and sends complaints. A
 * purchase starts from an errand, the two others from a stored order, but all of them fill
 * templates, send, log and read the answer by the field names in the row. Before the purchase is
 * sent, a problem means 'Failed'; afterwards only the provider's own status word can mean that,
 * and every doubt is 'Pending'.
 */
import { short_rupees } from '../../contract/money.ts';
import type { RechargeState } from '../../contract/recharge.ts';
import { http_call } from '../frame/http.ts';
import { cut } from '../frame/text.ts';
import { parse_provider_body, state_of, text_at, word_in } from './answers.ts';
import { speaks_of_first_attempt } from './claims.ts';
import { log_exchange } from './order-log.ts';
import { mark_disputed, type Order } from './orders.ts';
import {
  type DisputeResult,
  type Errand,
  NO_MESSAGE,
  type Provider,
  type ProviderResult,
  type StatusCheckResult,
} from './providers.ts';
import { credentials, type Template, type Values, type Written, write_request } from './templates.ts';

const ORDER_SECONDS = 45;
const QUESTION_SECONDS = 30;

/**
 * Sends the real address and body; those in call.shown are for the log.
 */
const send = (call: Written, seconds: number) =>
  http_call(call.method, call.address, call.body, call.headers, seconds);

/**
 * The errand counts in paise: 19900 gives '199' as AMOUNT_INT. Missing options and bills become
 * empty texts, because a name without a value would leave its placeholder standing in the request.
 * APIREF_ID is empty since the provider has given no number yet.
 */
const errand_values = (errand: Errand, provider: Provider): Values => ({
  ...credentials(provider),
  ORDER_ID: errand.order_id,
  REQ_ID: errand.order_id,
  NUMBER: errand.number,
  AMOUNT: short_rupees(errand.amount),
  AMOUNT_INT: String(Math.round(errand.amount / 100)),
  PROVIDER_CODE: errand.code,
  OPERATOR: errand.operator_id,
  OPTIONAL1: errand.optional?.[0] ?? '',
  OPTIONAL2: errand.optional?.[1] ?? '',
  OPTIONAL3: errand.optional?.[2] ?? '',
  OPTIONAL4: errand.optional?.[3] ?? '',
  BILL: errand.bill ?? '',
  APIREF_ID: '',
});

/** At a provider of whole rupees 198.50 would buy what costs 199. A bill's paise are the biller's affair. */
const would_round = ({ amount, bill }: Errand, { api_url, headers, payload }: Provider): boolean =>
  !bill && amount % 100 !== 0 && [api_url, headers, payload].some((text) => text.includes('{AMOUNT_INT}'));

/** Buys with one call written from the provider's templates. Only a clear word of refusal is a failure. */
export async function templated_recharge(errand: Errand, provider: Provider): Promise<ProviderResult> {
  const { order_id } = errand;
  // For every end without a usable answer: our own order id stands in for the provider's number.
  const answered = (status: ProviderResult['status'], message: string): ProviderResult => ({
    status,
    message,
    opid: '',
    txnid: order_id,
  });
  // Must come before the request is written and sent. With {AMOUNT_INT} in a template and no bill,
  // 19850 stops here, while 19900 goes on.
  if (would_round(errand, provider)) return answered('Failed', 'Only whole rupees can be recharged.');
  const call = write_request(
    {
      method: provider.api_method,
      address: provider.api_url,
      headers: provider.headers,
      payload: provider.payload,
    },
    errand_values(errand, provider),
  );
  // Nothing was sent, so another provider may try.
  if (!call) return answered('Failed', 'Recharge Failed');

  const { body, error } = await send(call, ORDER_SECONDS);
  // From here on the provider may have taken the order, so an error proves nothing. 'Failed' could
  // let a second provider deliver it again.
  if (error) return answered('Pending', `Curl Error: ${error}`);
  const data = parse_provider_body(provider.api_format, body);
  if (Object.keys(data).length === 0) return answered('Pending', 'Invalid or empty API response');
  // A word made of blanks counts as missing, and the order stays pending.
  const word = text_at(data, provider.status_value).trim();
  if (!word) return answered('Pending', 'Status not found in response');

  // The number is cut to 100 characters; when the answer has none, our order id takes its place.
  const txnid = cut(text_at(data, provider.apiref_id_value), 100) || order_id;
  const { address, body: payload } = call.shown;
  // A GET has a null body and is logged by its address alone; a POST gets its payload on a second
  // line. Both come from call.shown, where the key and the password are '***'.
  const sent = call.body === null ? address : `${address}\nPayload: ${payload}`;
  await log_exchange(order_id, { provider, what: 'Recharge', sent, came: body, txn_id: txnid });
  return {
    status: state_of(provider, word),
    message: text_at(data, provider.remark_value) || NO_MESSAGE,
    opid: cut(text_at(data, provider.operator_id_value), 100),
    txnid,
  };
}

/**
 * Unlike errand_values, this takes the amount as the order holds it, without counting from paise,
 * and sends the stored txn_id under both of its names.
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
  // ' post ' counts as POST. For any other word than POST or GET the headers are empty, and
  // write_request makes it a GET.
  const method = question.method.trim().toUpperCase();
  const headers =
    method === 'POST' ? question.headers : method === 'GET' ? '{"Accept":"application/json"}' : '';
  return write_request({ ...question, headers }, values);
}

/**
 * Each early return says 'pending', so a question that failed or was answered about something else
 * does not decide the order.
 */
export async function templated_status(order: Order, provider: Provider): Promise<StatusCheckResult> {
  const open = (message: string): StatusCheckResult => ({ status: 'pending', opid: '', message });
  const call = write_question(
    {
      method: provider.status_method || provider.api_method,
      address: provider.status_check_url,
      headers: provider.status_headers,
      payload: provider.status_payload,
    },
    order_values(order, provider),
  );
  if (!call) return open('the status request cannot be written');
  const { body, error } = await send(call, QUESTION_SECONDS);
  if (error) return open(`curl: ${error}`);
  await log_exchange(order.order_id, { provider, what: 'Status', sent: call.shown.address, came: body });
  const data = parse_provider_body(provider.api_format, body);
  // Tested after the log, which thus shows the answer, but before the state is read: an earlier
  // attempt that failed must not fail the present one.
  if (speaks_of_first_attempt(order, text_at(data, provider.apiref_id_value)))
    return open('the answer is about an earlier attempt');
  return {
    status: state_of(provider, text_at(data, provider.status_value)).toLowerCase() as RechargeState,
    opid: text_at(data, provider.operator_id_value),
    message: text_at(data, provider.remark_value),
  };
}

/** Tells the provider that the customer did not get what it reported as done. */
export async function templated_dispute(order: Order, provider: Provider): Promise<DisputeResult> {
  if (!provider.dispute_url.trim())
    return { status: 'Pending', message: 'Dispute URL not configured for this API' };
  const complaint = `Recharge of ${order.amount} on ${order.number} (order ${order.order_id}) shows success but the customer did not get it. Please check.`;
  // The complaint goes in twice: DISPUTE_MESSAGE is encoded by write_request if it stands in an
  // address, DISPUTE_MESSAGE_ENC is encoded here and not again there. toWellFormed keeps
  // encodeURIComponent from throwing on half a surrogate pair.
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
  if (!call) return { status: 'Failed', message: 'Dispute request could not be sent' };
  const { body, error } = await send(call, QUESTION_SECONDS);
  if (error) return { status: 'Failed', message: `Curl Error: ${error}` };
  await log_exchange(order.order_id, { provider, what: 'Dispute', sent: call.shown.address, came: body });
  // Reached only when the call brought no error; a complaint that did not get through leaves the
  // order unmarked.
  await mark_disputed(order);
  // A row without a format has its answer read as JSON.
  const data = parse_provider_body(provider.api_format || 'json', body);
  const taken = word_in(provider.dispute_success_values, text_at(data, provider.dispute_status_key));
  return {
    status: taken ? 'Success' : 'Failed',
    message: text_at(data, provider.remark_value) || 'Dispute request submitted',
  };
}
