/*
 * Turns what Razorpay's checkout hands over after a payment into a credited wallet. The proof
 * comes either from a signed-in member's request or from the browser page's callback, which passes
 * the order's owner. The order is found first, then the signature is checked, then the payment is
 * fetched from the gateway, and only a paid one that belongs to the order reaches `apply_check`,
 * which moves the money.
 */
import type { Account } from '../../frame/account.ts';
import { type Answer, ApiException, out } from '../../frame/answer.ts';
import { long_time, today } from '../../frame/clock.ts';
import { param } from '../../frame/input.ts';
import { text_in } from '../../frame/json.ts';
import { log } from '../../frame/log.ts';
import { auth_user } from '../../frame/session.ts';
import { is_paid, razorpay_paid, razorpay_request, razorpay_signature_ok } from '../gateways/razorpay.ts';
import type { AfterCredit } from './credit.ts';
import { balance_now, own_top_up } from './follow.ts';
import { day_first, is_payable, type TopUp } from './order.ts';
import { apply_check } from './settle.ts';

/** What the checkout hands over after a payment. */
type Proof = { order_id: string; payment_id: string; signature: string };

/**
 * Tried in this order; the first that is not empty goes into the remark.
 */
const UTR_NAMES = ['rrn', 'utr', 'upi_transaction_id', 'bank_transaction_id'];

/**
 * A repeated call for a credited order gets a success, so sending the same proof twice does no
 * harm. An order closed in another way is refused.
 */
function ended_before({ status }: TopUp): Answer {
  if (status !== 'success') throw new ApiException('Invalid order status.', 'BAD_STATE');
  return out(true, 'Already success', { state: 'success' });
}

/** A wrong signature or an unpaid attempt leaves the order open: the member may pay it again. */
export async function razorpay_finish(
  user: Account,
  proof: Proof,
  after_credit: AfterCredit,
): Promise<Answer> {
  const { order_id, payment_id, signature } = proof;
  // Razorpay's id stands in `reference`; `orderid` holds our receipt.
  const asked = await own_top_up(user, 'reference', order_id);
  if (!is_payable(asked)) return ended_before(asked);
  // Comes before the request below, so a proof that does not match costs no call to the gateway.
  if (!(await razorpay_signature_ok(order_id, payment_id, signature)))
    throw new ApiException('Payment signature failed.', 'SIGNATURE_FAILED');
  // A failed request says nothing about the payment, so the order is left as it is and can still
  // be credited later.
  const payment = await razorpay_request('GET', `/payments/${encodeURIComponent(payment_id)}`).catch(
    (error) => {
      log('addmoney', error, `payment ${payment_id}:`);
      const words =
        'The payment could not be checked yet. It is credited as soon as the gateway confirms it.';
      throw new ApiException(words, 'GATEWAY_ERROR');
    },
  );
  const said = (path: string) => text_in(payment, path);
  // The payment must also name this order, or one paid for another order would be credited here.
  if (!is_paid(payment) || said('order_id') !== order_id)
    throw new ApiException(`Payment not successful (${said('status')}).`, 'PAYMENT_FAILED');

  const utr = UTR_NAMES.map((name) => said(`acquirer_data.${name}`)).find(Boolean) ?? '';
  // Taken once, so that day and clock in the remark agree even at midnight.
  const at = Date.now();
  const time = `${day_first(today(at))} ${long_time(at).slice(12)}`;
  const remark = `Received Razorpay | Mode:${said('method')} | UTR/RRN:${utr} | PaymentID:${payment_id} | OrderID:${order_id} | Status:${said('status')} | Date:${time}`;
  const check = { ...(await razorpay_paid(payment, remark)), sms: { RRN: utr, DATETIME: time } };
  const { top_up, changed } = await apply_check(asked, check, after_credit);
  // Another call may have settled the order since it was read; the answer then follows the fresh
  // row.
  if (!changed) return ended_before(top_up);
  return out(true, 'Wallet credited', {
    state: 'success',
    credited: top_up.amount,
    balance: await balance_now(user),
  });
}

export async function razorpay_verify(after_credit: AfterCredit): Promise<Answer> {
  const user = await auth_user();
  const proof = {
    order_id: param('order_id'),
    payment_id: param('payment_id'),
    signature: param('signature'),
  };
  if (!Object.values(proof).every(Boolean)) throw new ApiException('Invalid request.', 'MISSING_PARAM');
  return razorpay_finish(user, proof, after_credit);
}
