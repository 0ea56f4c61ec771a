/*
 * Places orders with the SmartUPI gateway and asks later how they ended, both through one helper
 * that adds the token. Creating gives the address of a page to pay on; checking turns the
 * gateway's words into paid, failed or pending.
 */
import { maybe_paise, type Paise } from '../../../contract/money.ts';
import type { Account } from '../../frame/account.ts';
import { outside } from '../../frame/config.ts';
import { http_post_json } from '../../frame/http.ts';
import { text_in } from '../../frame/json.ts';
import {
  customer,
  failed,
  PENDING,
  PURPOSE,
  paid,
  paid_less_fee,
  payment_page,
  plain_return_url,
  setting,
  type TopUpCheck,
} from './gateway.ts';

const call = async (path: string, fields: object) =>
  http_post_json(`${outside('smartupi')}/order/${path}`, {
    token: await setting('smartupi_token'),
    ...fields,
  });

export async function smartupi_order(payer: Account, order_id: string, amount: Paise) {
  // The amount goes out in rupees as a number: 12345 paise become 123.45.
  const answer = await call('create', {
    order_id,
    txn_amount: amount / 100,
    txn_note: payer.username,
    product_name: PURPOSE,
    ...customer(payer),
    callback_url: plain_return_url(),
  });
  return {
    pay_url: payment_page(answer, {
      gateway: 'SmartUPI',
      yes: 'status',
      address: 'results.payment_url',
      why: 'message',
    }),
  };
}

export async function smartupi_check(order_id: string, ordered: Paise): Promise<TopUpCheck> {
  const answer = await call('status', { order_id });
  const said = (name: string) => text_in(answer, `results.${name}`);
  if (said('status') === 'Failed') return failed();
  // Any word but the two known ones leaves the top-up pending.
  if (said('status') !== 'Success') return PENDING;
  // If the amount in the answer cannot be read, the ordered one counts.
  const amount = maybe_paise(said('txn_amount')) ?? ordered;
  const remark = `Received from Payment Gateway - UPI BankRRN:${said('utr_number')}`;
  // A missing mode takes the fee branch too.
  return said('payment_mode') === 'UPI'
    ? paid(amount, remark)
    : paid_less_fee(amount, 'smartupi_charges', remark);
}
