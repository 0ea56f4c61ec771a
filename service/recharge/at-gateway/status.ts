/*
 * Tells how a payment intent stands and lets its owner cancel it. Asking is not passive: while an
 * intent is awaiting, a status question checks its top-up, applies the result, and then either
 * runs the recharge or hands the intent a failure reason. The intent is then read again, so the
 * answer shows what the question itself changed. Intents and recharge orders are looked up
 * together with the user's id, so another account's id finds nothing.
 */
import { minus, paise, rupees } from '../../../contract/money.ts';
import type { IntentStatus, RechargeState } from '../../../contract/recharge.ts';
import { fetch_one } from '../../database/sql.ts';
import { type Account, account_by_id, available_balance } from '../../frame/account.ts';
import { seconds_since } from '../../frame/clock.ts';
import { ApiException } from '../../frame/errors.ts';
import { throttle } from '../../frame/limits.ts';
import { log } from '../../frame/log.ts';
import type { Order } from '../../routing/orders.ts';
import { told_order } from '../../routing/told.ts';
import { PENDING } from '../../wallet/gateways/gateway.ts';
import { checkout_order } from '../../wallet/gateways/razorpay.ts';
import { is_open, is_payable } from '../../wallet/top-ups/order.ts';
import { apply_check, job_check_online_order } from '../../wallet/top-ups/settle.ts';
import { rpay_after_credit } from '../after-credit.ts';
import { find_intent, type Intent, rpay_expire_old, rpay_set, top_up_of } from './intent.ts';
import { rpay_run } from './run.ts';

const own_intent = (user: Account, intent_id: string) =>
  find_intent('intent_id = ? AND user_id = ?', intent_id, user.id);

/** Asks the gateway while the top-up is open, and takes the intent where the top-up has gone. */
async function follow(intent: Intent): Promise<void> {
  let top_up = await top_up_of(intent);
  if (!top_up) return;
  let reason = '';
  if (is_payable(top_up)) {
    await throttle(`rpaystat:${intent.user_id}`, 90, 120);
    // A check that throws is logged and handed on as PENDING, so trouble at the gateway does not
    // fail the app's question; the next one can try again.
    const check = await job_check_online_order(top_up).catch((error) => {
      log('rpay_status', error);
      return PENDING;
    });
    // The top-up that comes back replaces the one read earlier. The tests below must see its state
    // after the check, or a payment that has just arrived would wait for another question.
    ({ top_up } = await apply_check(top_up, check, rpay_after_credit));
    if (check.state === 'failed') reason = check.remark;
  }
  // Reached also when the top-up was no longer payable and the gateway was not asked, so a payment
  // credited elsewhere still starts its recharge here.
  if (top_up.status === 'success') await rpay_run(intent);
  else if (!is_open(top_up))
    await rpay_set(intent, ['awaiting', 'pay_failed'], reason || 'The payment failed or was cancelled.');
}

async function checkout_of(user: Account, intent: Intent): Promise<IntentStatus['checkout']> {
  const top_up = await top_up_of(intent);
  return top_up && checkout_order(user, top_up.reference, paise(top_up.amount));
}

async function recharge_of(user: Account, order_id: string): Promise<IntentStatus['recharge']> {
  const order = await fetch_one<Order>('SELECT * FROM recharges WHERE order_id = ? AND user_id = ?', [
    order_id,
    user.id,
  ]);
  if (!order) return undefined;
  const { number, operator, amount, debit_amt, ref_id, status, remark, date_time } = told_order(order);
  // An amount of 199 with 196.01 debited gives a cashback of 2.99. The account is looked up again
  // for the balance, since the user passed in was loaded before this request may have moved money.
  return {
    order_id,
    number,
    operator,
    amount,
    ref_id,
    date_time,
    message: remark,
    debited: debit_amt,
    cashback: rupees(minus(paise(amount), paise(debit_amt))),
    state: status.toLowerCase() as RechargeState,
    balance: rupees(available_balance((await account_by_id(user.id)) ?? user)),
  };
}

/** Where an intent stands. While the app waits, its questions are what settles the payment. */
export async function rpay_status(user: Account, intent_id: string): Promise<IntentStatus> {
  let intent = await own_intent(user, intent_id);
  if (!intent) throw new ApiException('Payment not found.', 'NOT_FOUND');
  if (intent.state === 'awaiting') {
    await follow(intent);
    // Comes after follow, so a payment that has already arrived is taken up before old intents are
    // expired.
    await rpay_expire_old();
    intent = (await own_intent(user, intent_id)) ?? intent;
  }
  const { state, message, number, amount, gateway, expires_at, recharge_order } = intent;
  // An expiry 59.4 seconds ahead gives 59, and one in the past gives 0. The checkout is added just
  // for an awaiting intent, and the recharge once an order exists.
  return {
    intent_id: intent.intent_id,
    state,
    message,
    number,
    amount,
    pay: amount,
    gateway,
    seconds_left: Math.max(0, Math.floor(-seconds_since(expires_at))),
    ...(state === 'awaiting' && { checkout: await checkout_of(user, intent) }),
    ...(recharge_order && { recharge: await recharge_of(user, recharge_order) }),
  };
}

/** The top-up stays open: what is paid all the same comes into the wallet. */
export async function rpay_cancel(user: Account, intent_id: string): Promise<void> {
  const intent = await own_intent(user, intent_id);
  const words = 'You closed the payment window, so the recharge was cancelled.';
  // An id that finds no intent of this user is passed over without an error.
  if (intent) await rpay_set(intent, ['awaiting', 'expired'], words);
}
