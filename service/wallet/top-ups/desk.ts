// The office's hand on top-ups that still wait for their gateway.

import { paise, rupees } from '../../../contract/money.ts';
import type { WaitingTopUp } from '../../../contract/wallet-desk.ts';
import { fetch_all } from '../../database/sql.ts';
import { acting, confirmed } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { ApiException, bad_input, out } from '../../frame/answer.ts';
import { param, param_int, report_page } from '../../frame/input.ts';
import { text_in } from '../../frame/json.ts';
import { failed, paid, paise_in } from '../gateways/gateway.ts';
import { razorpay_payments } from '../gateways/razorpay.ts';
import type { AfterCredit } from './credit.ts';
import { find_top_up, is_open, is_payable, type TopUp } from './order.ts';
import { apply_check, job_check_online_order, type Settled, settle_top_up } from './settle.ts';

/**
 * Newest first, with the id deciding between equal times so that pages keep their order. An order
 * whose user has no account is still listed, with a null `owner_name`, and a time ahead of the
 * database's clock gives age 0.
 */
export async function wallet_pending() {
  const { limit, offset } = report_page(500, 2000);
  const rows = await fetch_all<WaitingTopUp>(
    `SELECT p.id, p.date_time, GREATEST(0, TIMESTAMPDIFF(MINUTE, p.date_time, NOW())) AS age_min, p.user, u.owner_name,
       p.bank AS gateway, p.orderid, p.amount
     FROM paymentreq p LEFT JOIN loginusers u ON u.username = p.user
     WHERE p.mode = 'ONLINE' AND p.type = 'credit' AND p.status = 'process'
     ORDER BY p.date_time DESC, p.id DESC LIMIT ? OFFSET ?`,
    [limit, offset],
  );
  return out(true, 'Successfully', rows);
}

/**
 * Gives the order in whatever state it is, so callers must test that themselves.
 */
async function named_top_up(): Promise<TopUp> {
  const top_up = await find_top_up('id = ?', param_int('id'));
  if (!top_up) throw new ApiException('Order not found.', 'NOT_FOUND');
  return top_up;
}

/**
 * The row tells how the order stands, and `changed` whether this call brought it there: a success
 * reads "Credited Rs.980.00" the first time and "already credited" after that.
 */
function in_words({ top_up, changed }: Settled): string {
  if (is_open(top_up)) return 'The gateway shows no payment yet. The order stays open.';
  const credited = top_up.status === 'success';
  if (!changed)
    return `The order was already ${credited ? 'credited' : 'closed as failed'}. Nothing was done.`;
  return credited
    ? `Credited Rs.${top_up.amount} to @${top_up.user}.`
    : `Closed as failed (${top_up.remark}). The wallet was not credited.`;
}

/**
 * Only a change goes into the admin log, so repeated checks leave no entries.
 */
async function tell(action: string, settled: Settled) {
  const { user, orderid, status, amount } = settled.top_up;
  if (settled.changed) await admin_log(await acting(), action, user, { order: orderid, status, amount });
  return out(true, in_words(settled), { state: is_open(settled.top_up) ? 'pending' : status });
}

/**
 * An order that can no longer be paid comes back unchanged, without a question to the gateway.
 */
const ask_gateway = async (top_up: TopUp, after_credit: AfterCredit): Promise<Settled> =>
  is_payable(top_up) ? settle_top_up(top_up, after_credit) : { top_up, changed: false };

/** Does now what the job would do. */
export const wallet_check = async (after_credit: AfterCredit) =>
  tell('wallet_check', await ask_gateway(await named_top_up(), after_credit));

/**
 * A decision that had no effect is an error here, so that the office does not take it for its own,
 * as when two people settle the same order. `wallet_check` gives the same words as a plain answer.
 */
const told_decision = async (settled: Settled) => {
  if (!settled.changed) throw new ApiException(in_words(settled), 'CHANGED');
  return tell('wallet_settle', settled);
};

/**
 * By hand, whatever the gateway says. A success credits what was ordered, without a fee; once the gateway has closed
 * the order, it credits only what that confirms.
 */
export async function wallet_settle(after_credit: AfterCredit) {
  // Comes before all else, so a wrong PIN stops the call before an order is read.
  const { username } = await confirmed();
  const wanted = param('do');
  if (wanted !== 'success' && wanted !== 'failed') throw bad_input('Choose success or failed.');
  const top_up = await named_top_up();
  // An order of 1000 that was closed and then paid with 900 gets 900 here, not the ordered sum. A
  // wish for "failed" passes on to `apply_check` even when the order is closed.
  if (wanted === 'success' && !is_open(top_up)) return told_decision(await ask_gateway(top_up, after_credit));
  const verdict =
    wanted === 'success'
      ? paid(paise(top_up.amount), `Received from Payment Gateway - confirmed by ${username}`)
      : failed('Payment not completed, closed by the office');
  // With `by_hand`, `write_credit` demands under its lock that the order is still open. Should the
  // gateway's refusal close it after the reading above, the full amount is not credited.
  return told_decision(await apply_check(top_up, { ...verdict, by_hand: true }, after_credit));
}

/**
 * Gives, for example, "pay_1: captured, Rs.1000.00 by card", with the gateway's reason in brackets
 * where it names one.
 */
function attempt_words(payment: unknown): string {
  const said = (name: string) => text_in(payment, name);
  const reason = said('error_description') && ` (${said('error_description')})`;
  return `${said('id')}: ${said('status')}, Rs.${rupees(paise_in(payment, 'amount'))} by ${said('method')}${reason}`;
}

/**
 * Razorpay can list each attempt at an order, so all are shown. The other gateways give one
 * verdict, put in words by its state.
 */
async function gateway_words(top_up: TopUp): Promise<string> {
  if (/razor/i.test(top_up.bank)) {
    const attempts = await razorpay_payments(top_up.reference);
    return attempts.map(attempt_words).join('; ') || 'No payment was attempted for this order.';
  }
  const { state, credit, remark } = await job_check_online_order(top_up);
  // All three sentences are built before one is picked, so `credit` must be a valid amount in a
  // pending or failed check too.
  return {
    success: `Paid; it would credit Rs.${rupees(credit)}. ${remark}`,
    failed: `Not paid: ${remark}`,
    pending: 'No payment is confirmed, or the gateway gave no answer.',
  }[state];
}

/** What the gateway says about an order. Moves nothing. */
export async function wallet_why() {
  const top_up = await named_top_up();
  if (!is_payable(top_up)) throw new ApiException(in_words({ top_up, changed: false }), 'CHANGED');
  return out(true, await gateway_words(top_up));
}
