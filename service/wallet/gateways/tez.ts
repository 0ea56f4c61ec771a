/*
 * Creates orders at TezGateway and checks them, with the user token added to each call. An order
 * comes back as links for UPI apps, a QR image and a payment page; a check compares the gateway's
 * answer with the order before it counts as paid.
 */
import { type Paise, rupees } from '../../../contract/money.ts';
import { UPI_APP_LINKS, type UpiAppOrder } from '../../../contract/top-ups.ts';
import type { Account } from '../../frame/account.ts';
import { outside } from '../../frame/config.ts';
import { ApiException } from '../../frame/errors.ts';
import { http_post_form } from '../../frame/http.ts';
import { text_in } from '../../frame/json.ts';
import { secret } from '../../frame/secrets.ts';
import { return_url } from '../../frame/site.ts';
import {
  failed,
  NOT_REACHABLE,
  no_order,
  PENDING,
  paid,
  same_amount,
  says_yes,
  type TopUpCheck,
} from './gateway.ts';

export const tez_token = (): Promise<string> => secret('tez_user_token');

/**
 * The token comes after the spread, so no field can replace it.
 */
const call = async (path: string, fields: Record<string, string>) =>
  http_post_form(`${outside('tez')}/api/${path}`, { ...fields, user_token: await tez_token() });

export async function tez_order(payer: Account, order_id: string, amount: Paise): Promise<UpiAppOrder> {
  const answer = await call('create-order', {
    customer_mobile: payer.mobile_no ?? '',
    amount: rupees(amount),
    order_id,
    redirect_url: return_url('wallet'),
    remark1: payer.username,
    remark2: 'Wallet Recharge',
  });
  // No answer gets its own code, apart from a refusal, which carries the gateway's message.
  if (!answer) throw new ApiException(NOT_REACHABLE, 'GATEWAY_DOWN');
  if (!says_yes(answer, 'status'))
    throw no_order('TezGateway', text_in(answer, 'message') || 'Unable to create order');
  // Empty text becomes null, so a link that was not given is null and not ''.
  const said = (path: string) => text_in(answer, `result.${path}`) || null;
  return {
    ...Object.fromEntries(UPI_APP_LINKS.map((link) => [link, said(`data.${link}`)])),
    int_permit: said('data.intPermit'),
    qr_image: said('data.qr_image'),
    payment_url: said('payment_url'),
  } as UpiAppOrder;
}

export async function tez_check(order_id: string, amount: Paise): Promise<TopUpCheck> {
  const first = await call('check-order', { order_id });
  // Older accounts know only the older address.
  const answer = says_yes(first, 'status') ? first : await call('check-order-status', { order_id });
  const said = (name: string) => text_in(answer, `result.${name}`);
  // The state may stand under either name and in any case of letters.
  const word = (said('txnStatus') || said('payment_status')).toUpperCase();
  // An answer about another order decides nothing; one that names no order is accepted.
  if (said('orderId') && said('orderId') !== order_id) return PENDING;
  if (word === 'FAILURE' || word === 'FAILED') return failed('Payment failed or cancelled at TezGateway');
  // A differing amount keeps the top-up pending, while a missing one is let through. What is then
  // credited is the ordered amount.
  if (word !== 'SUCCESS' || (said('amount') && !same_amount(said('amount'), amount))) return PENDING;
  return paid(amount, `TezGateway Success | OrderID:${order_id}`);
}
