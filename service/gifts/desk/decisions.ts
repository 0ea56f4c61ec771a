/*
 * Lets the office ask again about one gift order, look at what Hubble holds of it, or end it by
 * hand. Checking and forcing load the order through order_at_rest, which refuses one that is being
 * sent; the probe skips that test because it changes nothing. The change itself is left to
 * go_refresh, go_succeed and go_fail, and TOLD turns the resulting state into the answer.
 */
import { type GiftProbe, type GiftState, is_open } from '../../../contract/gift-desk.ts';
import type { Voucher } from '../../../contract/recharge.ts';
import { acting, confirmed } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { ApiException, bad_input, found, out } from '../../frame/answer.ts';
import { param, param_rows } from '../../frame/input.ts';
import { as_number, number_in, text_in } from '../../frame/json.ts';
import { cut } from '../../frame/text.ts';
import { decided_before } from '../../money/order-life.ts';
import { hbl_call, hbl_why } from '../../routing/hubble/client.ts';
import { by_reference, holds_record, read_order } from '../../routing/hubble/orders.ts';
import { hbl_env } from '../../routing/hubble/store.ts';
import { GIFT_ORDERS, type GiftOrder, gift_order_named } from '../orders/order.ts';
import { go_fail, go_refresh, go_succeed, is_on_its_way } from '../orders/outcome.ts';

const WAITING = 'The order is still waiting. Its amount stays held.';

/**
 * Record over GiftState makes the type check demand a sentence for each state, including one added
 * later.
 */
const TOLD: Record<GiftState, string> = {
  sending: WAITING,
  processing: WAITING,
  success: 'The order succeeded. The team commission is paid.',
  failed: 'The order failed. The amount is back in the wallet of the user.',
};

async function order_at_rest(): Promise<GiftOrder> {
  const order = await gift_order_named(param('order_id'));
  // Deciding an order while its call is under way could clash with the answer that call brings.
  if (is_on_its_way(order))
    throw new ApiException('This order is being sent right now. Try again after 2 minutes.', 'TOO_NEW');
  return order;
}

export async function gift_check() {
  const order = await order_at_rest();
  const state = await go_refresh(order, 0);
  // An order already finished when it was loaded gets its answer without a log entry.
  if (is_open(order.status)) await admin_log(await acting(), 'gift_check', order.order_id, { state });
  return out(true, TOLD[state], { state });
}

/** What Hubble knows of an order. Nothing is changed. */
export async function gift_probe() {
  const { order_id } = await gift_order_named(param('order_id'));
  // The environment must be chosen before hbl_call, which isn't told which one to use.
  hbl_env('live');
  const answer = await hbl_call('probe', by_reference(order_id));
  const { word: status, id, cards, reason } = read_order(answer.data);
  // The fields read above count only if the answer holds a record. Otherwise a 404 passes on
  // Hubble's own message, and other failures are explained by hbl_why. Cards are given as a
  // number, never by content.
  const probe: GiftProbe = holds_record(answer)
    ? { found: true, status, id, amount: number_in(answer.data, 'amount'), cards: cards.length, reason }
    : {
        found: false,
        http: answer.http,
        message: answer.http === 404 ? text_in(answer.data, 'message') : hbl_why(answer),
      };
  return found(probe);
}

function typed_cards(): Voucher[] {
  const cards = param_rows('cards').map((card) => {
    const text = (name: string, most: number) => cut((card.get(name) ?? '').trim(), most);
    return {
      cardType: text('cardType', 40),
      cardNumber: text('cardNumber', 60),
      cardPin: text('cardPin', 40),
      validTill: text('validTill', 20),
      amount: as_number(card.get('amount')),
    };
  });
  // A row needs a number or a PIN to count as a card; one with just a type and an amount is
  // dropped.
  return cards.filter(({ cardNumber, cardPin }) => cardNumber || cardPin);
}

/** The log counts the typed cards and never holds them. */
export async function gift_force() {
  const [to, reason] = [param('to'), cut(param('reason'), 180)];
  if (to !== 'success' && to !== 'fail') throw bad_input('Choose success or fail.');
  if (reason.length < 5) throw bad_input('Write the reason in 5 letters or more.');
  const [admin, order] = [await confirmed(), await order_at_rest()];
  // The request says "fail" but the state is called "failed". Cards typed along with a failure are
  // ignored, so the log then counts 0.
  const [state, note, cards] = [
    to === 'fail' ? 'failed' : to,
    `Admin: ${reason}`,
    to === 'fail' ? [] : typed_cards(),
  ] as const;
  // A falsy result means this request did not decide the order, so the error from decided_before
  // is thrown and nothing is logged.
  const done = await (to === 'fail' ? go_fail(order, note) : go_succeed(order, [...cards], note));
  if (!done) throw await decided_before({ kind: GIFT_ORDERS, order_id: order.order_id });
  await admin_log(admin, 'gift_force', order.order_id, { state, reason, cards: cards.length });
  return out(true, TOLD[state], { state });
}
