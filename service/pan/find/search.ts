import { randomInt } from 'node:crypto';
import { type Paise, paise } from '../../../contract/money.ts';
import { update_of } from '../../database/insertion.ts';
import { execute, exists, fetch_one } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { now, unix_time } from '../../frame/clock.ts';
import { ApiException } from '../../frame/errors.ts';
import { text_in, write_json } from '../../frame/json.ts';
import { cut } from '../../frame/text.ts';
import { type OrderState, order_state } from '../../money/order-kind.ts';
import { fail_order } from '../../money/order-life.ts';
import { type NewOrder, pay_for_order } from '../../money/pay-order.ts';
import { plan_of } from '../../money/plans.ts';
import { rechpay, state_in } from '../rechpay.ts';
import { is_whole_pan, masked_aadhaar, type Person, person_words, SEARCHES } from './orders.ts';
import { pan_found } from './outcome.ts';

/** Nothing means that the search is not sold to him. */
export const find_price = async (seller: Account): Promise<Paise> =>
  paise((await plan_of(seller)).panfind ?? 0);

/** The id and the words of a search that is not the app's. */
type Terms = {
  order_id?: string;
  /** The row's first remark. */
  accepted?: string;
  /** The refusal of a number that was searched a moment ago. */
  too_soon?: string;
  /** The remark of a refund that follows at once. */
  refund?: string;
};

export type Searched = {
  order_id: string;
  state: OrderState;
  /** Empty unless it succeeded. */
  pan: string;
  /** Why it failed, or what the provider said of one that waits. */
  message: string;
  /** It waits because the provider answered with a word that we do not know. */
  unclear: boolean;
  /** The wallet after the debit. */
  balance: Paise;
};

const draw_id = () => `PFAPP${unix_time()}${randomInt(100, 1000)}`;

const searched_lately = (uid: string) =>
  exists(
    "findpan WHERE uid = ? AND date_time >= NOW() - INTERVAL 600 SECOND AND status IN ('Success', 'Pending')",
    [uid],
  );

/** Sells one search. Only the provider's clear refusal gives the money back; what stays open is asked about by the job. */
export async function find_pan(
  seller: Account,
  person: Person,
  price: Paise,
  terms: Terms = {},
): Promise<Searched> {
  const { name, uid, dob } = person;
  const { too_soon = 'Frequent transactions cannot be accepted within 10 minutes.' } = terms;
  const order = await pay_for_order(SEARCHES, seller, {
    order_id: terms.order_id ?? draw_id,
    price,
    remark: `Find PAN : ${person_words(person)}`,
    async check() {
      if (await searched_lately(uid)) throw new ApiException(too_soon, 'DUPLICATE');
    },
    row: () => ({ date_time: now(), uid, dob, name, remark: terms.accepted ?? 'Request Accepted' }),
  });

  const answer = await rechpay('panfind', { txn_id: order.order_id, uid, name, dob });
  const masked = (text: string) => text.replaceAll(uid, masked_aadhaar(uid));
  const state = state_in(answer);
  const message = cut(masked(text_in(answer, 'message')), 1000) || 'No message';
  await execute(...update_of('findpan', order.id, { logs: masked(write_json(answer)) }));

  const pan = text_in(answer, 'results.pan_no').trim();
  if (state === 'success' && is_whole_pan(pan)) await pan_found(order, pan);
  if (state === 'failed') {
    const refund = terms.refund ?? `Find PAN REFUND : ${person_words(person)}`;
    await fail_order(order, { set: { remark: message }, refund });
  }
  return as_it_stands(order, message, !state && answer.http !== 0);
}

/** By its row, for the job or the office may have settled it before the first answer came. */
async function as_it_stands(order: NewOrder, said: string, unknown_word: boolean): Promise<Searched> {
  const { id, order_id, balance } = order;
  const row = await fetch_one<Record<'status' | 'pan' | 'remark', string>>(
    'SELECT status, pan, remark FROM findpan WHERE id = ?',
    [id],
  );
  const state = order_state(SEARCHES, row?.status ?? '') ?? 'pending';
  return {
    order_id,
    state,
    pan: (state === 'success' && row?.pan) || '',
    message: state === 'failed' && row?.remark !== said ? 'Request failed' : said,
    unclear: state === 'pending' && unknown_word,
    balance,
  };
}
