import { createHmac } from 'node:crypto';
import { minus, type Paise } from '../../../contract/money.ts';
import type { CheckoutOrder } from '../../../contract/top-ups.ts';
import type { Account } from '../../frame/account.ts';
import { outside } from '../../frame/config.ts';
import { ApiException } from '../../frame/errors.ts';
import { broke_down, decoded, http_call } from '../../frame/http.ts';
import { is_record, text_in, write_json } from '../../frame/json.ts';
import { error_text } from '../../frame/log.ts';
import { same_text } from '../../frame/passwords.ts';
import { site } from '../../frame/site.ts';
import {
  NOT_REACHABLE,
  no_order,
  PENDING,
  paid_less_fee,
  paise_in,
  setting,
  type TopUpCheck,
} from './gateway.ts';

export const RAZORPAY_API = 'https://api.razorpay.com';
export const RAZORPAY_CHECKOUT = 'https://checkout.razorpay.com/v1/checkout.js';

export const is_razorpay_order = (id: string): boolean => /^order_[A-Za-z0-9]{6,40}$/.test(id);

export const razorpay_configured = async (): Promise<boolean> =>
  Boolean((await setting('razorpay_keyId')) && (await setting('razorpay_keySecret')));

/** Unlike the other gateways' calls it throws, for a refusal and for no answer alike. */
export async function razorpay_request(method: 'GET' | 'POST', path: string, body?: object) {
  const basic = `${await setting('razorpay_keyId')}:${await setting('razorpay_keySecret')}`;
  const address = `${outside('razorpay', RAZORPAY_API)}/v1${path}`;
  const headers = ['Content-Type: application/json'];
  const result = await http_call(method, address, body && write_json(body), headers, 30, { basic });
  const answer = decoded(result);
  if (is_record(answer) && !answer.error && !broke_down(result)) return answer;
  throw new ApiException(text_in(answer, 'error.description') || 'Payment gateway error', 'GATEWAY_ERROR');
}

export const hmac = (key: string, text: string | Buffer): string =>
  createHmac('sha256', key).update(text).digest('hex');

/** Without a key anybody could sign, so then nothing counts as signed. */
export const signed_with = (key: string, text: string | Buffer, signature: string): boolean =>
  key !== '' && same_text(hmac(key, text), signature);

export const razorpay_signature_ok = async (order_id: string, payment_id: string, signature: string) =>
  signed_with(await setting('razorpay_keySecret'), `${order_id}|${payment_id}`, signature);

/** Makes an order at Razorpay and gives its id. */
export async function razorpay_order(receipt: string, amount: Paise, notes?: Record<string, string>) {
  const order = { receipt, amount, currency: 'INR', payment_capture: 1, notes };
  const answer = await razorpay_request('POST', '/orders', order).catch((error) => {
    throw no_order('Razorpay', error_text(error));
  });
  const id = text_in(answer, 'id');
  if (!id) throw no_order('Razorpay', '');
  return id;
}

export const checkout_order = async (
  payer: Account,
  order_id: string,
  amount: Paise,
): Promise<CheckoutOrder> => ({
  key_id: await setting('razorpay_keyId'),
  order_id,
  amount_paise: amount,
  currency: 'INR',
  name: (await site()).webname || 'Kavro',
  prefill: { name: payer.owner_name ?? '', email: payer.email_id ?? '', contact: payer.mobile_no ?? '' },
});

/** Every attempt to pay an order. */
export async function razorpay_payments(order_id: string): Promise<unknown[]> {
  const { items } = await razorpay_request('GET', `/orders/${encodeURIComponent(order_id)}/payments`);
  if (!Array.isArray(items)) throw new ApiException(NOT_REACHABLE, 'GATEWAY_ERROR');
  return items;
}

export const is_paid = (payment: unknown): boolean =>
  ['captured', 'authorized'].includes(text_in(payment, 'status'));

/** The attempt that has paid an order, if one has. */
export const razorpay_payment = async (order_id: string): Promise<unknown> =>
  (await razorpay_payments(order_id)).find(is_paid);

/** What is left of a payment: the office may have sent some of it back there. */
const left_of = (payment: unknown): Paise =>
  minus(paise_in(payment, 'amount'), paise_in(payment, 'amount_refunded'));

/** What is left of an order's payment. The order stays "paid" when all of it was sent back. */
export const razorpay_holds = async (order_id: string): Promise<Paise> =>
  left_of(await razorpay_payment(order_id));

export const razorpay_paid = (payment: unknown, remark: string): Promise<TopUpCheck> =>
  paid_less_fee(
    left_of(payment),
    text_in(payment, 'method') === 'upi' ? 'razorpay_upi_charges' : 'razorpay_charges',
    remark,
  );

/** An order never fails there: after a failed attempt the member may pay it again. */
export async function razorpay_check(order_id: string): Promise<TopUpCheck> {
  const payment = await razorpay_payment(order_id);
  if (!payment) return PENDING;
  return razorpay_paid(
    payment,
    `Received Razorpay | Mode:${text_in(payment, 'method')} | PaymentID:${text_in(payment, 'id')} | OrderID:${order_id}`,
  );
}
