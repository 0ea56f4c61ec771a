/*
 * Sends orders to TezExchange, asks for their state and hands in complaints. The id that
 * TezExchange gives an order links the three: without it, a question or a complaint ends before
 * any call. Purchases and questions draw on separate budgets. The id of a complaint is kept in the
 * order's log, where a later question finds it and asks how the complaint stands.
 */
import { rupees } from '../../../contract/money.ts';
import { execute } from '../../database/sql.ts';
import { may_be_about_us } from '../../frame/company-words.ts';
import { first_capital } from '../../frame/text.ts';
import { log_exchange } from '../order-log.ts';
import { is_disputed, type Order } from '../orders.ts';
import {
  type Errand,
  type Provider,
  type ProviderResult,
  type StatusCheckResult,
  still_open,
  type Untaken,
} from '../providers.ts';
import { WAITS } from '../times.ts';
import { not_sent, unanswered } from '../unanswered.ts';
import { has_budget, is_complaint_over, said, TEZEXCHANGE, their_id, tzx_call, tzx_state } from './client.ts';

const provider = { api_name: TEZEXCHANGE };

/** Key, address list, validation, balance, stock or a pause: it says so before an order exists. */
const REFUSALS = [400, 401, 403, 404, 422, 503];

/**
 * Without a status word, 'Failed' needs three things: no order_id, success false and a code from
 * REFUSALS. So code 422 alone is a failure, but with an order_id it is 'Pending'.
 */
function outcome(answer: Record<string, unknown>, gave_up: boolean): ProviderResult['status'] {
  const [code, word] = [Number(said(answer, 'code')), said(answer, 'status')];
  // Comes before the word: with these codes even 'failed' does not settle the order.
  if (code === 429 || code === 500) return 'Pending';
  const state = tzx_state(word);
  if (word)
    return state === 'failed' && gave_up ? 'Pending' : (first_capital(state) as ProviderResult['status']);
  return !said(answer, 'order_id') && answer.success === false && REFUSALS.includes(code)
    ? 'Failed'
    : 'Pending';
}

export async function tzx_recharge(
  { order_id, number, code, amount }: Errand,
  row: Provider,
): Promise<ProviderResult> {
  // Key and budget are tested before the call, the key first so that a missing one takes no room
  // from other orders.
  if (!row.api_key.trim()) return not_sent(order_id, provider, 'TezExchange API key is not set');
  if (!(await has_budget('order')))
    return not_sent(order_id, provider, 'Provider is busy, please try again in a minute');
  const plain = (status: ProviderResult['status'], message: string) => ({
    status,
    message,
    opid: '',
    txnid: order_id,
  });
  const { answer, sent, came, ...reply } = await tzx_call(row, '/recharge', WAITS.answer, {
    operator_code: code,
    circle: '0',
    mobile_number: number,
    amount: Number(rupees(amount)),
    client_ref: order_id,
  });
  const theirs = said(answer, 'order_id', 60);
  // Only a call that ended in an error is judged by unanswered; when that gives a result, the log
  // entry below is left out.
  const silence = reply.error ? await unanswered(order_id, provider, reply) : undefined;
  if (!silence)
    await log_exchange(order_id, {
      provider,
      what: 'Recharge',
      sent,
      came,
      txn_id: theirs || undefined,
      outcome: 'answered',
    });
  // A webhook may have taught us their id while we waited in vain.
  if (!theirs)
    await execute("UPDATE recharges SET txn_id = order_id WHERE order_id = ? AND COALESCE(txn_id, '') = ''", [
      order_id,
    ]);
  // Returned only now, because the txn_id above must be filled in for a call without an answer
  // too.
  if (silence) return silence;
  if (!answer) return plain('Pending', 'Invalid or empty API response');
  const status = outcome(answer, reply.gave_up);
  return {
    status,
    message: said(answer, 'message') || `Recharge ${status}`,
    opid: said(answer, 'operator_ref', 60),
    txnid: theirs || order_id,
  };
}

/** On a line of its own in the order's log, where nothing that a stranger sent can begin one. */
export const COMPLAINT_LINE = /^TezExchange complaint_id: ([A-Za-z0-9-]{8,64})$/gm;

export async function tzx_status_order(
  order: Order,
  row: Provider,
  { may_use_spare = false } = {},
): Promise<StatusCheckResult> {
  const theirs = their_id(order);
  if (!theirs) return still_open('No TezExchange order id was received for this order');
  // The spare budget is touched only when the checks are used up and the caller allows it.
  if (!(await has_budget('check')) && !(may_use_spare && (await has_budget('spare'))))
    return still_open('Status check limit reached, try again in a minute');
  const { answer, sent, came, http } = await tzx_call(
    row,
    `/recharge/${encodeURIComponent(theirs)}/status`,
    30,
  );
  await log_exchange(order.order_id, { provider, what: 'Status', sent, came });
  // The answer must name the very id we asked about, or the state of another order could settle
  // this one.
  if (answer?.success !== true || said(answer, 'order_id') !== theirs)
    return still_open(said(answer, 'message') || 'no clear answer');

  const result = { ...reported_state(answer), doubtful: may_be_about_us('', http) };
  // The last complaint in the log counts. matchAll works on a copy of the pattern, so the shared
  // one keeps its lastIndex.
  const complaint = [...order.response_log.matchAll(COMPLAINT_LINE)].at(-1)?.[1];
  if (result.status !== 'success' || !is_disputed(order) || !complaint) return result;
  // The order counts as completed all the while a complaint is open, which must not close our dispute.
  const asked = (await has_budget('check')) ? await tzx_call(row, `/complaint/${complaint}`, 30) : undefined;
  // Looks under data first, then at the top. With no check left, asked is undefined and each text
  // is empty, so the complaint reads as 'not readable now' and stays open.
  const of_complaint = (name: string, most: number) =>
    said(asked?.answer, `data.${name}`, most) || said(asked?.answer, name, most);
  const word = of_complaint('status', 30).toLowerCase();
  if (!is_complaint_over(word)) return still_open(`Complaint is ${word || 'not readable now'}`);
  return {
    ...result,
    message: `Complaint ${word}: ${of_complaint('resolution', 120)}`,
    complaint_over: true,
  };
}

/** What an answer or a signed webhook says of an order. */
export const reported_state = (answer: unknown): StatusCheckResult => ({
  status: tzx_state(said(answer, 'status')),
  opid: said(answer, 'operator_ref', 60),
  message: `TezExchange: ${said(answer, 'status', 30)}`,
});

export async function tzx_complaint(order: Order, row: Provider): Promise<Untaken> {
  const theirs = their_id(order);
  if (!theirs) return 'No TezExchange order id for this order';
  const { answer, error, sent, came } = await tzx_call(
    row,
    `/recharge/${encodeURIComponent(theirs)}/complaint`,
    30,
    {
      type: 'not_recharged',
      description: `Recharge of ${order.amount} on ${order.number} shows success but the customer did not get it. Please check.`,
    },
  );
  if (error) return `Curl Error: ${error}`;
  const id = said(answer, 'complaint_id', 64) || said(answer, 'data.complaint_id', 64);
  // The id gets its own line because COMPLAINT_LINE matches whole lines only.
  const noted = id ? `${came}\nTezExchange complaint_id: ${id}` : came;
  await log_exchange(order.order_id, { provider, what: 'Dispute', sent, came: noted });
  // Either sign is enough: an id, or success without one.
  return id !== '' || answer?.success === true
    ? undefined
    : said(answer, 'message') || 'The complaint was refused';
}
