// A refusal before the payment is thrown. After it nothing is: "try again" would buy the cards twice.

import type { GiftOrderView, GiftQuote } from '../../../contract/gifts.ts';
import { money, rupees } from '../../../contract/money.ts';
import type { Account } from '../../frame/account.ts';
import { now } from '../../frame/clock.ts';
import { ApiException } from '../../frame/errors.ts';
import { write_json } from '../../frame/json.ts';
import { log } from '../../frame/log.ts';
import { new_order_id } from '../../money/order-id.ts';
import { pay_for_order, Repeated } from '../../money/pay-order.ts';
import { LOGIN_PROBLEM } from '../../routing/hubble/client.ts';
import { type AskedLine, go_lines } from '../../routing/hubble/lines.ts';
import { order_body, refusal_in, send_order } from '../../routing/hubble/orders.ts';
import { hbl_ready } from '../../routing/hubble/store.ts';
import { go_sellable } from '../catalogue/brands.ts';
import { gc_quote } from '../rules/prices.ts';
import { check_limits, not_available } from './limits.ts';
import { GIFT_ORDERS, type GiftOrder, gift_order_named, order_where } from './order.ts';
import { go_answer, go_fail } from './outcome.ts';
import { go_view, view_with_cards } from './view.ts';

/**
 * Both the quote and the purchase go through here, so a buyer is charged by the same steps that
 * showed him the price. The brand and the Hubble setup are checked before the lines are read. A
 * price that is not ok, where the company would lose, is refused with the same words as one that
 * leaves nothing to pay.
 */
async function priced(user: Account, brand_id: string, asked: AskedLine[]) {
  const brand = await go_sellable(user, brand_id);
  if (!(await hbl_ready('live'))) throw new ApiException('Gift cards are not configured yet.', 'CONFIG');
  const basket = go_lines(brand, asked);
  const price = await gc_quote(user, brand, basket.face);
  if (!price.ok || price.debit <= 0) throw not_available();
  return { brand, ...basket, ...price };
}

type Priced = Awaited<ReturnType<typeof priced>>;

export async function go_quote(user: Account, brand_id: string, asked: AskedLine[]): Promise<GiftQuote> {
  const { face, qty, debit, earn } = await priced(user, brand_id, asked);
  // The sign of earn goes into the effect and its size into the amount: -700 paise reads as a
  // charge of 7.
  const effect = earn > 0 ? 'commission' : earn < 0 ? 'charge' : 'none';
  return { face: rupees(face), qty, pay: rupees(debit), effect, amount: money(Math.abs(earn) / 100) };
}

/**
 * Throws the earlier order itself inside Repeated, so that go_buy can show it. Without a req_id
 * there is nothing to look up, and the order goes on.
 */
async function refuse_repetition(user: Account, req_id: string | null): Promise<void> {
  const first = req_id && (await order_where('user_id = ? AND req_id = ?', user.id, req_id));
  if (first) throw new Repeated(first);
}

async function pay(user: Account, sale: Priced, req_id: string | null): Promise<GiftOrder> {
  const { brand, qty, face } = sale;
  // The terms are fixed here, with amounts as rupee strings. The credits are stored too, because
  // go_commissions pays out from this row later and does not price the order again.
  const row = {
    req_id,
    username: user.username,
    brand_id: brand.id,
    brand_title: brand.title,
    lines_json: write_json(sale.lines),
    qty,
    face: rupees(face),
    earn: rupees(sale.earn),
    pool: rupees(sale.pool),
    credits_json: write_json(sale.credits),
    created_at: now(),
  };
  const { order_id } = await pay_for_order(GIFT_ORDERS, user, {
    order_id: () => new_order_id('GC'),
    price: sale.debit,
    remark: `Gift card: ${brand.title} x${qty}, Amt Rs.${row.face}`,
    // The second look is needed because a twin request may have placed its order after the first
    // look in go_buy. It comes before the limits: the first order already counts in the day's sum,
    // so a repeat could otherwise be refused for a limit instead of getting its order back.
    check: () => refuse_repetition(user, req_id).then(() => check_limits(user, face)),
    row: () => row,
  });
  const unanswered = { hubble_id: '', note: '', vouchers: null, checks: 0, updated_at: null };
  return { ...row, ...unanswered, order_id, user_id: user.id, debit: rupees(sale.debit), status: 'sending' };
}

async function place(buyer: Account, order: GiftOrder, sale: Priced): Promise<void> {
  const body = order_body({ ...sale, product: order.brand_id, order_id: order.order_id, buyer });
  const answer = await send_order(`order ${order.brand_title}`, body);
  // No answer counts as a refusal with the login problem as its reason. A refusal ends the order
  // through go_fail, while go_answer may also leave it waiting.
  const refusal = answer ? refusal_in(answer) : LOGIN_PROBLEM;
  await (answer && !refusal ? go_answer(order, answer) : go_fail(order, refusal));
}

/** The order as it stands after the work; as a pending one when anything goes wrong. */
async function told(order: GiftOrder, work?: Promise<void>): Promise<GiftOrderView> {
  try {
    // A failure of the work lands in the same catch as a failure of the reading. The order is read
    // again because the work changes the row, not the object held here.
    await work;
    return await view_with_cards(await gift_order_named(order.order_id));
  } catch (error) {
    log('gift', error, `${order.order_id}:`);
    // go_view asks nothing of the database, so this reply can be built even when a query was what
    // failed.
    return go_view({ ...order, status: 'processing' });
  }
}

export async function go_buy(
  user: Account,
  brand_id: string,
  asked: AskedLine[],
  request_id: string,
): Promise<GiftOrderView> {
  // An id of another form does not stop the purchase; it only goes without the look for a repeat.
  const req_id = /^[\w-]{8,40}$/.test(request_id) ? request_id : null;
  try {
    await refuse_repetition(user, req_id);
    const sale = await priced(user, brand_id, asked);
    const order = await pay(user, sale, req_id);
    return await told(order, place(user, order, sale));
  } catch (error) {
    // Repeated may come from the first look or from the check inside the payment. No work is
    // passed to told, so nothing is sent to Hubble a second time.
    if (error instanceof Repeated) return told(error.order as GiftOrder);
    throw error;
  }
}
