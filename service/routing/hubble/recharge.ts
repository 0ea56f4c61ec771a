// Hubble as a recharge provider: a Google Play recharge is a gift card of that brand.

import { pool_of } from '../../../contract/gift-rules.ts';
import { rupees, short_rupees } from '../../../contract/money.ts';
import type { Voucher } from '../../../contract/recharge.ts';
import { execute, fetch_one, fetch_value } from '../../database/sql.ts';
import { account_by_id } from '../../frame/account.ts';
import { seconds_since } from '../../frame/clock.ts';
import { may_be_about_us } from '../../frame/company-words.ts';
import { ApiException } from '../../frame/errors.ts';
import { read_record, text_in, write_json } from '../../frame/json.ts';
import { capitalised, cut, first_capital } from '../../frame/text.ts';
import type { Outcome } from '../attempts.ts';
import { log_exchange, NOT_SENT } from '../order-log.ts';
import type { Order } from '../orders.ts';
import type { Errand, Provider, ProviderResult, StatusCheckResult } from '../providers.ts';
import { hbl_call, hbl_clean, hbl_why, LOGIN_PROBLEM, no_login } from './client.ts';
import { go_lines } from './lines.ts';
import {
  by_reference,
  holds_record,
  ORDERS,
  order_body,
  read_order,
  refusal_in,
  SOLD_BY_HUBBLE,
  send_order,
} from './orders.ts';
import { hbl_env } from './store.ts';
import { go_open, go_seal } from './vouchers.ts';

/**
 * Providers are recognised by this exact name in `apis`, so the stored name and this constant have
 * to change together.
 */
export const HRC_NAME = 'Hubble';

export const hrc_row_is = ({ api_name }: Pick<Provider, 'api_name'>): boolean => api_name === HRC_NAME;

/**
 * BINARY compares case as strictly as `hrc_row_is` does. Among several rows of that name the
 * lowest id wins.
 */
export const hrc_api_id = (): Promise<number | undefined> =>
  fetch_value<number>('SELECT api_id FROM apis WHERE api_name = BINARY ? ORDER BY api_id LIMIT 1', [
    HRC_NAME,
  ]);

type Product = { id: string; title: string; amounts: string | null; discount_pct: string | null };

/** The order as it is sent, or the words why it cannot be. */
async function prepared({ order_id, code, amount }: Errand, provider: Provider) {
  // A returned text means that the order must not be sent; the caller tells it from a ready order
  // by its type.
  if (provider.status !== '1') return 'Provider is off';
  const brand = await fetch_one<Product>(
    `SELECT id, title, amounts, discount_pct FROM hubble_brands WHERE id = ? AND ${SOLD_BY_HUBBLE}`,
    [code],
  );
  if (!brand) return 'Gift card is not available at the provider';
  // The owner's id travels on with the body, because `hrc_apply` stores the codes under it and
  // `hrc_codes` opens them for that user alone.
  const user_id =
    (await fetch_value<number>('SELECT user_id FROM recharges WHERE order_id = ?', [order_id])) ?? 0;
  const [buyer, pool] = [await account_by_id(user_id), pool_of(amount, brand.discount_pct)];
  try {
    const basket = go_lines(brand, [{ denomination: rupees(amount), quantity: 1 }]);
    const body = order_body({ ...basket, product: brand.id, order_id, buyer, pool });
    return { label: `recharge ${brand.title}`, body, user_id };
  } catch (error) {
    // A broken amount rule becomes the reason of an unsent recharge; any other error, such as one
    // from the database, goes on to the caller.
    if (error instanceof ApiException) return error.message;
    throw error;
  }
}

export async function hrc_recharge(errand: Errand, provider: Provider): Promise<ProviderResult> {
  const { order_id, code, amount } = errand;
  const log = (outcome: Outcome, sent: string, came: string, txn_id = order_id) =>
    log_exchange(order_id, { provider, what: 'Order', sent, came, txn_id, outcome });
  const answered = (status: ProviderResult['status'], why: string): ProviderResult => ({
    status,
    message: cut(why, 150),
    opid: '',
    txnid: order_id,
  });
  // `unsent` sets these failures apart from a refusal by Hubble: here no order reached it.
  const not_sent = async (why: string): Promise<ProviderResult> => {
    await log('unsent', `${NOT_SENT} (productId ${code}, amount ${short_rupees(amount)})`, `Failed: ${why}`);
    return { ...answered('Failed', why), unsent: true };
  };

  const order = await prepared(errand, provider);
  if (typeof order === 'string') return not_sent(order);
  const answer = await send_order(order.label, order.body);
  if (!answer) return not_sent(LOGIN_PROBLEM);
  // No connection means that the order never left, unlike an answer that got lost on the way back,
  // which ends as pending below.
  if (!answer.connected) return not_sent(`Curl Error: ${answer.error}`);
  // Hubble's own id is taken only from an answer that holds a record; without one, or with an
  // empty id, our order id stands in.
  const txnid = (holds_record(answer) && read_order(answer.data).id) || order_id;
  const came = hbl_clean(answer.error || write_json(answer.data));
  await log(
    answer.error ? 'silent' : 'answered',
    `POST ${ORDERS} ${hbl_clean(write_json(order.body))}`,
    came,
    txnid,
  );
  // Without a record only a clear refusal fails the recharge. A 422 gives Failed, while a 409 or a
  // 500 gives Pending, since Hubble may have taken the order and failing it could lose a card
  // already bought.
  if (!holds_record(answer)) {
    const refusal = refusal_in(answer);
    return refusal ? answered('Failed', refusal) : answered('Pending', hbl_why(answer));
  }
  // `hrc_apply` speaks of "success" where a provider result needs "Success", hence the capital.
  const { status, ...said } = await hrc_apply(order_id, order.user_id, answer.data);
  return { ...said, status: first_capital(status) as ProviderResult['status'], txnid };
}

/** "No such order" leaves a recharge open for a day: meanwhile an administrator decides it, or sends it elsewhere. */
export async function hrc_status_order(order: Order, provider: Provider): Promise<StatusCheckResult> {
  const { order_id, user_id, status, ours, time } = order;
  const open = (why: string): StatusCheckResult => ({ status: 'pending', opid: '', message: cut(why, 150) });
  // Has to come before the call: a request starts on the sandbox, and both the address and the
  // token depend on this choice. Orders are sent to the live server, so only that one can know
  // them.
  hbl_env('live');
  const answer = await hbl_call('recharge check', by_reference(order_id)).catch(no_login);
  if (!answer) return open(LOGIN_PROBLEM);
  const came = hbl_clean(answer.error || `HTTP ${answer.http} ${write_json(answer.data)}`);
  await log_exchange(order_id, { provider, what: 'Status', sent: `GET ${by_reference(order_id)}`, came });
  if (!holds_record(answer)) {
    const told = open(hbl_why(answer));
    // Only a 404 from Hubble itself speaks about the order. Other answers without a record, and a
    // page from something in front of Hubble, leave it pending.
    if (answer.http !== 404 || answer.is_page) return told;
    // After two hours a 404 gives "failed" but doubtful. Once 86,400 seconds have passed the doubt
    // is dropped, provided the order is still pending and `ours` is set; otherwise it remains
    // however old the order is.
    const is_given_up = status === 'pending' && ours !== null && seconds_since(time) >= 86_400;
    return { ...told, status: 'failed', doubtful: !is_given_up };
  }
  const told = await hrc_apply(order_id, user_id, answer.data);
  return { ...told, doubtful: may_be_about_us(told.message, answer.http) };
}

/** What Hubble's record means for a recharge. Its codes are stored first; a record without any erases none. */
export async function hrc_apply(
  order_id: string,
  user_id: number,
  record: unknown,
): Promise<StatusCheckResult> {
  // No quantity is passed, so one card is enough. SUCCESS without any card comes back as pending
  // and nothing is stored.
  const { state, word, cards, id, reason } = read_order(record);
  // A second report of the same order replaces the id and the codes in its row, but keeps the user
  // and the creation time of the first.
  if (state === 'success')
    await execute(
      `INSERT INTO hubble_recharge (order_id, user_id, hubble_id, vouchers, created_at) VALUES (?, ?, ?, ?, NOW())
       ON DUPLICATE KEY UPDATE hubble_id = VALUES(hubble_id), vouchers = VALUES(vouchers), updated_at = NOW()`,
      [order_id, user_id, id, await go_seal(cards)],
    );
  const messages = {
    success: 'Recharge Success',
    failed: cut(reason || `Recharge ${capitalised(word)}`, 200),
    pending: word === 'SUCCESS' ? 'Success without a code: checking again' : 'Recharge Pending',
  };
  return { status: state, opid: id, message: messages[state] };
}

/** How many deliveries of codes there were to the owner of an order, as a column beside `recharges` under that alias. */
export const codes_of = (alias: string): string =>
  `(SELECT COUNT(*) FROM hubble_recharge h WHERE h.order_id = ${alias}.order_id AND h.user_id = ${alias}.user_id)`;

/** Empty for anybody but the order's owner. */
export const hrc_codes = async (order_id: string, user_id: number): Promise<Voucher[]> =>
  go_open(
    (await fetch_value<string>('SELECT vouchers FROM hubble_recharge WHERE order_id = ? AND user_id = ?', [
      order_id,
      user_id,
    ])) ?? null,
  );

/** The status word and the message of an answer as it stands in an order's log. */
export function hrc_logged_words(came: string): { word: string; message: string } {
  // Status checks are logged with "HTTP 200 " or the like before the JSON, orders without it; the
  // prefix has to go before the text can be read.
  const data = read_record(came.replace(/^HTTP \d+ /, ''));
  const message = text_in(data, 'failureReason') || text_in(data, 'message');
  // An answer with a message but no status is shown as "Error"; with neither, both texts are
  // empty.
  return { word: text_in(data, 'status') || (message && 'Error'), message };
}
