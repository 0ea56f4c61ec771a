// How an order is written for Hubble and its answer read, for gift cards and Google Play codes alike.

import { digits_of } from '../../../contract/digits.ts';
import type { Paise } from '../../../contract/money.ts';
import { type Account, has_proved_email } from '../../frame/account.ts';
import { local_config } from '../../frame/config.ts';
import { text_in } from '../../frame/json.ts';
import { server_host } from '../../frame/site.ts';
import { capitalised, cut } from '../../frame/text.ts';
import { is_email } from '../../messaging/mail.ts';
import type { OrderState } from '../../money/order-kind.ts';
import {
  drop_token,
  type HubbleAnswer,
  hbl_http,
  hbl_token,
  hbl_why,
  is_accepted,
  no_login,
} from './client.ts';
import type { Basket } from './lines.ts';
import { hbl_env } from './store.ts';
import { vouchers_in } from './vouchers.ts';
import { note_low_wallet } from './wallet.ts';

export const ORDERS = '/v1/partners/orders';

export const by_reference = (order_id: string): string =>
  `${ORDERS}/by-reference/${encodeURIComponent(order_id)}`;

/** Of `hubble_brands`. */
export const SOLD_BY_HUBBLE = "status = 'ACTIVE' AND listed = 1";

type Buyer = Pick<Account, 'owner_name' | 'mobile_no' | 'email_id' | 'proved_email'>;

/**
 * Hubble takes no order without a name of plain letters, ten digits and a mail address. It may mail the codes, so an address
 * that anybody may have typed gets none.
 */
function go_customer(buyer: Partial<Buyer> = {}) {
  const { owner_name, mobile_no, email_id } = buyer;
  const digits = digits_of(mobile_no ?? '');
  return {
    name: cut((owner_name ?? '').replace(/[^A-Za-z ]+/g, ' ').trim(), 60) || 'Customer',
    phoneNumber: digits.length >= 10 ? digits.slice(-10) : '9999999999',
    email:
      email_id && has_proved_email(buyer) && is_email(email_id)
        ? email_id
        : text_in(local_config(), 'no_reply_mail') || `no-reply@${server_host()}`,
  };
}

type Wanted = Omit<Basket, 'qty'> & {
  product: string;
  order_id: string;
  buyer?: Partial<Buyer>;
  pool: Paise;
};

export const order_body = ({ product, order_id, lines, face, buyer, pool }: Wanted) => ({
  productId: product,
  referenceId: order_id,
  amount: face / 100,
  denominationDetails: lines,
  customerDetails: go_customer(buyer),
  ...(pool > 0 && { discountAmount: Math.min(pool, face) / 100 }),
});

/** With these Hubble may have the order all the same. */
const UNCLEAR = [408, 409, 429];

/** Why an order was clearly refused or never left, so that nothing was bought; empty for any other answer. */
export function refusal_in(answer: HubbleAnswer): string {
  const { http, data, connected } = answer;
  if (!connected) return hbl_why(answer);
  const said = text_in(data, 'message').trim();
  // What failed at once may never have got a number.
  if (is_accepted(answer) && FAILURES.includes(status_word(data)) && !holds_record(answer))
    return text_in(data, 'failureReason').trim() || said || capitalised(status_word(data));
  return http >= 400 && http < 500 && !UNCLEAR.includes(http) ? said || `Refused (HTTP ${http})` : '';
}

/** Sends a real order, once. Null when it could not leave for want of a token. */
export async function send_order(label: string, body: object): Promise<HubbleAnswer | null> {
  hbl_env('live');
  const token = await hbl_token().catch(no_login);
  if (token === null) return null;
  const answer = await hbl_http(label, 'POST', ORDERS, body, token, 45);
  if (answer.http === 401) await drop_token();
  const refusal = refusal_in(answer);
  if (refusal && /balance|E300/i.test(`${refusal} ${text_in(answer.data, 'id')}`)) await note_low_wallet();
  return answer;
}

export const status_word = (record: unknown): string => text_in(record, 'status').toUpperCase();

const FAILURES = ['FAILED', 'CANCELLED', 'REVERSED'];
export const ORDER_WORDS = ['SUCCESS', 'PROCESSING', ...FAILURES];

/** Whether the answer is Hubble's record of an order. Without any number of one, "failed" is said of our question. */
export const holds_record = (answer: HubbleAnswer): boolean =>
  is_accepted(answer) &&
  status_word(answer.data) !== '' &&
  ['id', 'referenceId'].some((name) => text_in(answer.data, name) !== '');

/**
 * A success counts only with all its cards, since nobody asks about it again: until they come, and with any word that we
 * do not know, the order waits. One card may be worth them all.
 */
export function read_order(record: unknown, { qty = 1, face }: { qty?: number; face?: string } = {}) {
  const [word, cards] = [status_word(record), vouchers_in(record)];
  const worth = cards.reduce((sum, { amount }) => sum + (amount ?? 0), 0);
  const are_here = cards.length >= qty || (cards.length > 0 && worth >= Number(face));
  const otherwise = FAILURES.includes(word) ? 'failed' : 'pending';
  const state: OrderState = word === 'SUCCESS' && are_here ? 'success' : otherwise;
  return {
    state,
    word,
    cards,
    id: cut(text_in(record, 'id'), 40),
    reason: text_in(record, 'failureReason').trim(),
  };
}
