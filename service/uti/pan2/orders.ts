import { text_in } from '../../frame/json.ts';
import { cut } from '../../frame/text.ts';
import type { OrderKind } from '../../money/order-kind.ts';
import type { RechpayAnswer } from '../../pan/rechpay.ts';

export const PAN2: OrderKind = {
  table: 'pancard',
  owner: 'user_id',
  price: 'amount',
  mode: 'PANCARD',
  prefix: { debit: '', shares: '' },
  words: { pending: ['Pending'], success: ['Success', 'Objection'], failed: ['Failed'] },
  early_shares: true,
};

/** A row of `pancard`. `txn_id` is the provider's id of the order, `pay_ref_no` that of its payment. */
export type Pan2 = Record<'id' | 'user_id', number> &
  Record<'order_id' | 'txn_id' | 'pay_ref_no' | 'application_no' | 'request_log', string> &
  Record<'mode' | 'name' | 'dob' | 'amount' | 'status' | 'created_at', string>;

export const refund_words = (amount: string, name: string): string =>
  `Rs.${amount} Has Been Refunded Into Wallet for Failed PAN 49A Application ${name}`;

/** The provider's numbers, as far as it has them: while it works on a form it says so in place of the application's. */
export function numbers_in(answer: RechpayAnswer) {
  const said = (name: string) => cut(text_in(answer, `results.${name}`), 255) || undefined;
  const reference = said('ref_id');
  return {
    pay_ref_no: said('txn_id'),
    application_no: /process/i.test(reference ?? '') ? undefined : reference,
  };
}
