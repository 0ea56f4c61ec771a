// What becomes of a gift order. No order is refunded while its cards can still come.

import type { GiftCredit, GiftState } from '../../../contract/gift-desk.ts';
import { paise, rupees } from '../../../contract/money.ts';
import type { Voucher } from '../../../contract/recharge.ts';
import type { Condition } from '../../database/conditions.ts';
import { account_by_username } from '../../frame/account.ts';
import { now, seconds_since } from '../../frame/clock.ts';
import { may_be_about_us } from '../../frame/company-words.ts';
import { read_list } from '../../frame/json.ts';
import { cut } from '../../frame/text.ts';
import { type FinalState, paid_order } from '../../money/order-kind.ts';
import { change_order, fail_order, succeed_order } from '../../money/order-life.ts';
import { promo_settle } from '../../money/promo/bonus.ts';
import type { Share } from '../../money/shares.ts';
import { type HubbleAnswer, hbl_call, hbl_why, no_login } from '../../routing/hubble/client.ts';
import { by_reference, holds_record, read_order } from '../../routing/hubble/orders.ts';
import { hbl_env } from '../../routing/hubble/store.ts';
import { go_seal } from '../../routing/hubble/vouchers.ts';
import { WAITS } from '../../routing/times.ts';
import { GIFT_ORDERS, type GiftOrder, gift_order_named } from './order.ts';

const named = ({ order_id }: GiftOrder) => ({ kind: GIFT_ORDERS, order_id });

/** What is not told stays as it is. */
const news = (note?: string, hubble_id?: string) => ({
  note: note && cut(note, 250),
  hubble_id: hubble_id || undefined,
  updated_at: now(),
});

/** The credits were fixed when the order was placed. The income report finds them by the words "Gift card". */
async function go_commissions({ credits_json, brand_title, face }: GiftOrder): Promise<Share[]> {
  const shares: Share[] = [];
  for (const credit of read_list<GiftCredit>(credits_json)) {
    const [to, amount] = [await account_by_username(credit.to), paise(credit.amount)];
    const remark = `Rs.${rupees(amount)}, Gift card, Commission, ${brand_title}, Amt Rs.${face}`;
    if (to) shares.push({ to, through: credit.from, amount, remark });
  }
  return shares;
}

/** Tells whether it was this call that ended the order. */
export async function go_succeed(
  order: GiftOrder,
  cards: Voucher[],
  note = '',
  hubble_id = '',
): Promise<boolean> {
  const set = { ...news(note, hubble_id), vouchers: cards.length > 0 ? await go_seal(cards) : '' };
  const owner = { id: order.user_id, username: order.username };
  const paid = { ...named(order), owner, price: paise(order.debit) };
  const before_shares = await promo_settle(owner, {
    service: 'giftcards',
    order_id: order.order_id,
    amount: paise(order.face),
    method: '',
    operator: order.brand_id,
    made_at: order.created_at,
  });
  return succeed_order(paid, { set, before_shares, shares: await go_commissions(order) });
}

/** Likewise, and only if the condition holds. A buyer whose account is gone has no wallet for a refund. */
export async function go_fail(
  order: GiftOrder,
  reason: string,
  hubble_id = '',
  only?: Condition,
): Promise<boolean> {
  const [paid, set] = [await paid_order(GIFT_ORDERS, order), news(reason, hubble_id)];
  if (!paid) return change_order(named(order), 'pending', { set: { ...set, status: 'failed' }, only });
  return fail_order(paid, { set, only, refund: `Gift card not issued: Refund, Amt Rs.${order.debit}` });
}

/** What has ended stays so, whatever Hubble says later. The office reads it here, and rights it by hand. */
const note_denial = (order: GiftOrder, ended: FinalState, word: string): Promise<boolean> =>
  change_order(named(order), ended, {
    set: news(`Hubble said ${word} after this order had ended. ${order.note}`.trim()),
    only: ["note NOT LIKE 'Hubble said %'"],
  });

/** An answer that decides nothing only tells that the order is no longer on its way. */
const keep_waiting = (order: GiftOrder, answer: HubbleAnswer): Promise<boolean> =>
  change_order(named(order), 'pending', {
    set: { note: cut(hbl_why(answer), 250), status: 'processing' },
    only: ["status = 'sending'"],
  });

/** Follows Hubble's record of the order, if the answer holds one. */
export async function go_answer(order: GiftOrder, answer: HubbleAnswer): Promise<void> {
  if (!holds_record(answer)) {
    await keep_waiting(order, answer);
    return;
  }
  const { state, word, cards, id, reason } = read_order(answer.data, order);
  if (state === 'success') {
    if (!(await go_succeed(order, cards, '', id))) await note_denial(order, 'failed', word);
  } else if (state === 'failed') {
    if (!(await go_fail(order, reason || word, id))) await note_denial(order, 'success', word);
  } else {
    const come = cards.length > 0 ? `with ${cards.length} of ${order.qty}` : 'without';
    const note = word === 'SUCCESS' ? `Success ${come} cards: check again` : undefined;
    await change_order(named(order), 'pending', { set: { ...news(note, id), status: 'processing' } });
  }
}

const seconds_ago = (seconds: number) => now(Date.now() - seconds * 1000);

/** Hubble may not have such an order yet: it would say "no such order", and the cards would come after the refund. */
export const is_on_its_way = ({ status, created_at }: GiftOrder): boolean =>
  status === 'sending' && created_at > seconds_ago(WAITS.attempt);

/** What Hubble says when it is asked about an order. */
async function go_told(order: GiftOrder, answer: HubbleAnswer): Promise<unknown> {
  const { state, reason } = read_order(answer.data);
  const is_unknown = answer.http === 404 && !answer.is_page && !holds_record(answer);
  // A slow Hubble may still be making it.
  const is_early = is_unknown && seconds_since(order.created_at) < WAITS.sale;
  const is_failure = is_unknown || state === 'failed';
  if (is_early || (is_failure && may_be_about_us(reason, answer.http))) return keep_waiting(order, answer);
  return is_unknown ? go_fail(order, 'Not received by the provider') : go_answer(order, answer);
}

/** Asks Hubble about an open order, unless somebody did in the last `gap` seconds. Gives the state that it has then. */
export async function go_refresh(order: GiftOrder, gap = 30): Promise<GiftState> {
  if (is_on_its_way(order)) return order.status;
  const my_turn = await change_order(named(order), 'pending', {
    set: { checks: ['checks % 32767 + 1'], asked_at: now() },
    only: ['COALESCE(asked_at, created_at) <= ?', seconds_ago(gap)],
  });
  hbl_env('live');
  const answer = my_turn ? await hbl_call('check', by_reference(order.order_id)).catch(no_login) : null;
  if (answer) await go_told(order, answer);
  return (await gift_order_named(order.order_id)).status;
}
