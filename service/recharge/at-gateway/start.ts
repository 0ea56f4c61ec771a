/*
 * Offers the gateways that can pay for a recharge and opens such a payment. rpay_gateways weighs
 * each fee against the wallet's price, and rpay_create applies the same test again before it opens
 * anything. It then refuses repeats and numbers whose payment still waits, creates the gateway's
 * order, and has store write the top-up and the intent. The intent keeps the price of this moment,
 * which the later run compares with the current one.
 */
import { randomBytes } from 'node:crypto';
import { minus, type Paise, rupees } from '../../../contract/money.ts';
import { type AddMoneyMethod, less_fee } from '../../../contract/top-ups.ts';
import { insertion } from '../../database/insertion.ts';
import { atomic, insert } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { type Answer, ApiException, bad_input, out } from '../../frame/answer.ts';
import { compact_time, now } from '../../frame/clock.ts';
import { throttle } from '../../frame/limits.ts';
import { log } from '../../frame/log.ts';
import { checkout_order, razorpay_configured, razorpay_order } from '../../wallet/gateways/razorpay.ts';
import { add_money_methods, top_ups_on } from '../../wallet/top-ups/methods.ts';
import { open_top_up, receipt_id } from '../../wallet/top-ups/order.ts';
import { recharge_validate, type ValidatedRecharge } from '../check.ts';
import { refuse_repeat } from '../order.ts';
import { find_intent, RPAY_TTL, rpay_expire_old } from './intent.ts';

/** Those with a checkout window: the shop never leaves the recharge. */
const RPAY_GATEWAYS = ['razorpay'];

/** A recharge is paid for its own amount, so the limits of a top-up do not hold. */
const LIMITS = { min: 1, max: 100_000 };

/** Those that leave enough of the amount for the wallet's price, at least in one way of paying. */
export async function rpay_gateways(amount: Paise, total: Paise): Promise<AddMoneyMethod[]> {
  // The limits are in rupees and the amount in paise, hence the factor of 100: from 100 to
  // 10,000,000 paise, both included.
  if (!(await top_ups_on()) || amount < LIMITS.min * 100 || amount > LIMITS.max * 100) return [];
  const methods = await add_money_methods();
  // A method stays if at least one of its fees is bearable. One without any listed fee is dropped,
  // since every is true for an empty list.
  return methods
    .filter(({ id }) => RPAY_GATEWAYS.includes(id))
    .map((method) => {
      // For 199.00 at a price of 196.01, a fee of 2 percent leaves 195.02 and is too much; no fee
      // leaves 199.00 and is not.
      const fees = (method.fees ?? []).map((fee) => ({
        ...fee,
        too_much: less_fee(amount, fee.percent) < total,
      }));
      // LIMITS comes after the method, so its min and max replace the method's own.
      return { ...method, ...LIMITS, fees };
    })
    .filter(({ fees }) => !fees.every(({ too_much }) => too_much));
}

/** Opens the payment of a recharge. No PIN is asked: paying at the gateway is the permission. */
export async function rpay_create(
  user: Account,
  number: string,
  operator: string,
  typed: string,
  gateway: string,
): Promise<Answer> {
  if (!RPAY_GATEWAYS.includes(gateway))
    throw new ApiException('This payment method is not available.', 'SERVICE_DOWN');
  const recharge = await recharge_validate(user, number, operator, typed);
  const { amount, total } = recharge;
  if (total <= 0) throw bad_input('Invalid input');
  // Asked again here, because the caller names the gateway and the fees may have changed since the
  // list was shown.
  if (!(await rpay_gateways(amount, total)).some(({ id }) => id === gateway))
    throw new ApiException('This payment method is not available for this amount.', 'SERVICE_DOWN');
  await throttle(`rpay:${user.id}`, 10, 3600);
  await refuse_repeat(number);
  // Must come before the search below: an overdue intent still marked awaiting would otherwise
  // block its number as a duplicate.
  await rpay_expire_old();
  const waiting = "user_id = ? AND state IN ('awaiting', 'running') AND number = ?";
  const earlier = await find_intent(waiting, user.id, number);
  if (earlier) {
    const words = 'A payment for this number is already waiting. Finish it or wait for it to expire.';
    // This amount hides the outer one on purpose of the answer: pay is what the waiting payment
    // costs, not what was just asked for.
    const { intent_id, amount } = earlier;
    return out(false, words, { intent_id, gateway: earlier.gateway, pay: amount }, { code: 'DUPLICATE' });
  }
  if (!(await razorpay_configured())) throw new ApiException('Payment gateway is not configured.', 'CONFIG');

  const order_id = await receipt_id(user);
  // The gateway's order comes first because its reference is stored with the top-up. If it fails,
  // no rows have been written.
  const reference = await razorpay_order(order_id, amount);
  // The fields are evaluated in order, so the checkout is prepared only after store has succeeded;
  // a payment that could not be stored is never shown to the seller. The commission is the amount
  // less the price, such as 199.00 - 196.01 = 2.99.
  return out(true, 'Payment started', {
    intent_id: await store(user, recharge, { gateway, order_id, reference }),
    order_id,
    gateway,
    amount: rupees(amount),
    pay: rupees(amount),
    commission: rupees(minus(amount, total)),
    expires_in: RPAY_TTL,
    checkout: await checkout_order(user, reference, amount),
  });
}

type Opened = { gateway: string; order_id: string; reference: string };

/** Writes the top-up and its intent together; gives the intent's id. */
async function store(user: Account, recharge: ValidatedRecharge, { gateway, order_id, reference }: Opened) {
  // One instant serves all three times, so the intent expires exactly RPAY_TTL seconds after its
  // creation.
  const at = Date.now();
  const intent = {
    intent_id: `RI${compact_time(at)}${randomBytes(4).toString('hex').toUpperCase()}`,
    user_id: user.id,
    username: user.username,
    gateway,
    pay_order: order_id,
    number: recharge.number,
    operator: recharge.operator.operator_id,
    amount: rupees(recharge.amount),
    total: rupees(recharge.total),
    created_at: now(at),
    expires_at: now(at + RPAY_TTL * 1000),
    updated_at: now(at),
  };
  try {
    // In one transaction, so that neither a top-up without its intent nor an intent without its
    // top-up is left behind when one insert fails.
    await atomic(async () => {
      const remark = 'Process From Payment Gateway - Recharge';
      await open_top_up(user, 'Razorpay', order_id, recharge.amount, { reference, remark });
      await insert(...insertion('recharge_intents', intent));
    });
  } catch (error) {
    // The cause goes to the log with the order's id; the seller gets only a general message.
    log('rpay', error, `could not store the intent ${order_id}:`);
    throw new ApiException('Could not start the payment. Please try again.', 'SERVER_ERROR', 500);
  }
  return intent.intent_id;
}
