// How an order is written for Hubble and its answer read, for gift cards and Google Play codes alike.

import { digits_of } from '../../../contract/digits.ts';
import type { Paise } from '../../../contract/money.ts';
import type { Account } from '../../frame/account.ts';
import { local_config } from '../../frame/config.ts';
import { gave_up } from '../../frame/http.ts';
import { text_in } from '../../frame/json.ts';
import { server_host } from '../../frame/site.ts';
import { cut } from '../../frame/text.ts';
import { is_email } from '../../messaging/mail.ts';
import type { OrderState } from '../../money/order-kind.ts';
import { WAITS } from '../times.ts';
import { type HubbleAnswer, hbl_call, hbl_why, is_accepted, no_login } from './client.ts';
import type { Basket } from './lines.ts';
import { hbl_env } from './store.ts';
import { vouchers_in } from './vouchers.ts';
import { note_low_wallet } from './wallet.ts';

export const ORDERS = '/v1/partners/orders';

export const by_reference = (order_id: string): string =>
  `${ORDERS}/by-reference/${encodeURIComponent(order_id)}`;

/** Of `hubble_brands`. */
export const SOLD_BY_HUBBLE = "status = 'ACTIVE' AND listed = 1";

type Buyer = Pick<Account, 'owner_name' | 'mobile_no' | 'email_id'>;

/** Hubble takes no order without a name of plain letters, ten digits and a mail address. */
function go_customer({ owner_name, mobile_no, email_id }: Partial<Buyer> = {}) {
  const digits = digits_of(mobile_no ?? '');
  return {
    name: cut((owner_name ?? '').replace(/[^A-Za-z ]+/g, ' ').trim(), 60) || 'Customer',
    phoneNumber: digits.length >= 10 ? digits.slice(-10) : '9999999999',
    email:
      email_id && is_email(email_id)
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

/** Why an order without a record was clearly refused or never left, so that nothing was bought; empty for any other answer. */
export function refusal_in(answer: HubbleAnswer): string {
  const { http, data, connected } = answer;
  if (!connected) return hbl_why(answer);
  if (holds_record(answer) || http < 400 || http >= 500 || UNCLEAR.includes(http)) return '';
  return text_in(data, 'message').trim() || `Refused (HTTP ${http})`;
}

/** Sends a real order. Null when it could not leave for want of a token. */
export async function send_order(label: string, body: object): Promise<HubbleAnswer | null> {
  hbl_env('live');
  const answer = await hbl_call(label, ORDERS, body, WAITS.answer).catch(no_login);
  if (!answer) return null;
  const { state, reason, id } = read_order(answer.data);
  const is_refused = state === 'failed' || refusal_in(answer) !== '';
  if (is_refused && /balance|E300/i.test(`${reason} ${id}`)) await note_low_wallet();
  return answer;
}

export const status_word = (record: unknown): string => text_in(record, 'status').toUpperCase();

const FAILURES = ['FAILED', 'CANCELLED', 'REVERSED'];
export const ORDER_WORDS = ['SUCCESS', 'PROCESSING', ...FAILURES];

/** Whether the answer tells how an order stands: Hubble's own words do so whatever HTTP status they come with. */
export const holds_record = (answer: HubbleAnswer): boolean => {
  const word = status_word(answer.data);
  return is_accepted(answer) ? word !== '' : ORDER_WORDS.includes(word) && !gave_up({ code: answer.http });
};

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
    reason: (text_in(record, 'failureReason') || text_in(record, 'message')).trim(),
  };
}
