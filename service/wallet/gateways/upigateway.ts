/*
 * Creates orders at the UPI gateway, finds the session id in what it answers, and checks how an
 * order ended. A check needs the order's day as well as its id, because the gateway is asked for
 * both.
 */
import { maybe_paise, type Paise, short_rupees } from '../../../contract/money.ts';
import type { Account } from '../../frame/account.ts';
import { outside } from '../../frame/config.ts';
import { http_post_json } from '../../frame/http.ts';
import { text_in } from '../../frame/json.ts';
import { return_url } from '../../frame/site.ts';
import { customer, failed, PENDING, PURPOSE, paid, setting, type TopUpCheck } from './gateway.ts';

/**
 * No answer becomes an empty record, so callers read empty texts from it instead of handling null.
 */
const call = async (path: string, fields: object) =>
  (await http_post_json(`${outside('upigateway')}/api/${path}`, {
    ...fields,
    key: await setting('upigateway_token'),
  })) ?? {};

export const upigateway_create = (payer: Account, order_id: string, amount: Paise) =>
  call('create_order', {
    client_txn_id: order_id,
    amount: short_rupees(amount),
    p_info: PURPOSE,
    ...customer(payer),
    redirect_url: return_url('wallet'),
    udf1: '',
    udf2: '',
    udf3: '',
  });

/** The gateway has had several names for it, and once none but the end of the page's address. */
export const upigateway_session_id = (created: unknown): string =>
  ['session_id', 'sessionId', 'session'].map((name) => text_in(created, `data.${name}`)).find(Boolean) ??
  URL.parse(text_in(created, 'data.payment_url'))?.pathname.replace(/\/+$/, '').split('/').at(-1) ??
  '';

/** `day` is written DD-MM-YYYY. */
const upigateway_status = (order_id: string, day: string) =>
  call('check_order_status', { client_txn_id: order_id, txn_date: day });

export const NO_REASON = 'Failed';

export async function upigateway_check(order_id: string, day: string): Promise<TopUpCheck> {
  const answer = await upigateway_status(order_id, day);
  const said = (name: string) => text_in(answer, `data.${name}`);
  // This also catches a call without an answer: its id reads as empty, does not match, and the
  // top-up stays pending.
  if (said('client_txn_id') !== order_id) return PENDING;
  const status = said('status').toLowerCase();
  if (status === 'failure') return failed(said('remark') || NO_REASON);
  if (status !== 'success') return PENDING;
  // The amount is the gateway's own and is null if unreadable; the ordered amount is not known
  // here to fall back on.
  return paid(maybe_paise(said('amount')), 'Received from Payment Gateway - UPI', said('upi_txn_id'));
}
