// A gateway's call only names an order. What it was paid is asked at the gateway, with our own key.

import { paise, short_rupees } from '../../../contract/money.ts';
import { type Answer, ApiException, out, Page } from '../../frame/answer.ts';
import { hooklog_finish, hooklog_refused, hooklog_start } from '../../frame/hook-log.ts';
import { param } from '../../frame/input.ts';
import { is_record, read_json, text_in } from '../../frame/json.ts';
import { throttle } from '../../frame/limits.ts';
import { error_text, log } from '../../frame/log.ts';
import { client_network, header, request } from '../../frame/request.ts';
import { secret } from '../../frame/secrets.ts';
import { cut } from '../../frame/text.ts';
import { is_razorpay_order, signed_with } from '../gateways/razorpay.ts';
import type { AfterCredit } from './credit.ts';
import { find_top_up, is_open, is_payable, type TopUp } from './order.ts';
import { apply_check, is_tez, job_check_online_order, unless_failed } from './settle.ts';

/**
 * Both hooks credit through here. Only the order from our own table goes in; no amount or state
 * from the incoming call is passed on.
 */
const credit_if_paid = async (top_up: TopUp, after_credit: AfterCredit) =>
  apply_check(top_up, unless_failed(await job_check_online_order(top_up)), after_credit);

/** Settles an order of Razorpay that is no top-up, and says what happened. NOT_FOUND: it is not ours at all. */
type SettleOther = (order_id: string) => Promise<{ message: string }>;

/**
 * The first value is for the log and does not set the HTTP status: CLOSED is logged as not ok, yet
 * Razorpay gets a 200, since repeating the event would change nothing.
 */
type Logged = [ok: boolean, words: string];

const NOTHING_OPEN: Logged = [true, 'Nothing open for this order (already credited, or not ours)'];

/** Somebody's money lies at Razorpay, and only the office can give it to him. */
const CLOSED: Logged = [false, 'Paid, but the order is closed: nothing was credited'];

/** These two would come again with every repeat of the event. */
function final_refusal(error: unknown): Logged {
  // For an error that is no ApiException this is false, so it matches neither code and is thrown
  // on. razorpay_hook then answers 500 and the event comes again.
  const code = error instanceof ApiException && error.errorCode;
  if (code === 'NOT_FOUND') return NOTHING_OPEN;
  if (code === 'BAD_AMOUNT') return [false, error_text(error)];
  throw error;
}

async function settle_event(
  id: string,
  after_credit: AfterCredit,
  settle_other: SettleOther,
): Promise<Logged> {
  const named = await find_top_up('reference = ?', id);
  // final_refusal is the second argument of then, so it sees only what settle_other throws. A
  // NOT_FOUND from there means the order belongs to nobody here and ends as a normal 200.
  if (!named) return settle_other(id).then(({ message }) => [true, message], final_refusal);
  if (!is_payable(named)) return named.status === 'success' ? NOTHING_OPEN : CLOSED;
  const { top_up, changed } = await credit_if_paid(named, after_credit);
  // Still open after the check is no error: the event is answered with 200, and the order waits
  // for another event or look.
  if (is_open(top_up)) return [true, 'Razorpay does not show a captured payment yet: pending'];
  if (top_up.status !== 'success') return CLOSED;
  // changed is false when another caller credited the order between our reading it and applying
  // the result.
  return [true, changed ? `Credited ${short_rupees(paise(top_up.amount))}` : 'Already credited'];
}

/**
 * Gives null for a good signature and otherwise the words for the log. The missing key is tested
 * first, so without a saved secret no call gets through. The comparison needs the raw body, since
 * JSON parsed and written again may differ in its bytes.
 */
async function signature_fault(): Promise<string | null> {
  const key = await secret('razorpay_webhook_secret');
  const signature = header('X-Razorpay-Signature');
  if (!key) return 'No webhook secret saved (Admin > Settings)';
  if (!signature) return 'Missing signature';
  if (signed_with(key, request().raw, signature)) return null;
  return 'Bad signature: the secret saved here is not the one Razorpay signs with';
}

const PAID_EVENTS = ['payment.captured', 'payment.authorized', 'order.paid'];

export async function razorpay_hook(after_credit: AfterCredit, settle_other: SettleOther): Promise<Answer> {
  const fault = await signature_fault();
  const body = read_json(request().raw.toString('utf8'));
  const said = (path: string) => text_in(body, path);
  const event = said('event');
  const order_id = said('payload.payment.entity.order_id') || said('payload.order.entity.id');
  const call = { order_id, ref_id: said('payload.payment.entity.id'), event };
  // The log row is opened before anything is decided, also for a refused call, and reply closes it
  // on every way out. A body that is no JSON object is logged without details.
  const row = await (fault ? hooklog_refused : hooklog_start)('razorpay', is_record(body) ? call : {});
  const reply = async ([ok, words]: Logged, message = 'OK', http = 200) => {
    await hooklog_finish(row, ok, words);
    return out(http === 200, message, null, {}, http);
  };

  if (fault) return reply([false, fault], 'Unauthorised', 401);
  if (!is_record(body)) return reply([false, 'Not JSON'], 'Bad request', 400);
  if (!PAID_EVENTS.includes(event)) return reply([true, `Ignored event ${event}`]);
  if (!is_razorpay_order(order_id)) return reply([false, 'No order id'], 'Bad request', 400);
  try {
    // The await keeps reply inside the try: a failure while finishing the log row also ends in the
    // 500 below instead of leaving the function.
    return await reply(await settle_event(order_id, after_credit, settle_other));
  } catch (error) {
    log('razorpay_hook', error);
    // Razorpay sends the event again.
    return reply([false, cut(error_text(error), 150)], 'Try again', 500);
  }
}

/** TezGateway signs nothing, and every look costs a call there. What goes wrong here is left to the job. */
export async function tezhook(after_credit: AfterCredit): Promise<Page> {
  try {
    await throttle(`tezhook:${client_network()}`, 120, 60);
    const id = param('order_id');
    if (/^[\w-]{6,60}$/.test(id)) {
      // A second limit, counted for each order. It comes after the pattern, so only ids of 6 to 60
      // letters, digits, hyphens or underscores become part of a key.
      await throttle(`tezhook:o:${id}`, 8, 3600);
      const top_up = await find_top_up('reference = ?', id);
      if (top_up && is_payable(top_up) && is_tez(top_up)) await credit_if_paid(top_up, after_credit);
    }
  } catch (error) {
    if (!(error instanceof ApiException)) log('tezhook', error);
  }
  return new Page('OK', 'text/plain; charset=utf-8');
}
