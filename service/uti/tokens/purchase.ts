import { minus, type Paise, paise, rupees, short_rupees, times } from '../../../contract/money.ts';
import { fitting } from '../../database/columns.ts';
import { execute, fetch_all, fetch_one } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { now } from '../../frame/clock.ts';
import { ApiException } from '../../frame/errors.ts';
import { write_json } from '../../frame/json.ts';
import { server_host } from '../../frame/site.ts';
import { new_order_id } from '../../money/order-id.ts';
import { type OrderState, order_state } from '../../money/order-kind.ts';
import { change_order } from '../../money/order-life.ts';
import { pay_for_order } from '../../money/pay-order.ts';
import { plan_of } from '../../money/plans.ts';
import { first_state, number_said } from '../../pan/said.ts';
import { NO_ANSWER } from '../answers.ts';
import { COUPONS, type Coupons } from './orders.ts';
import { settle_coupon } from './outcome.ts';
import { panmitra_get } from './panmitra.ts';

export type Vle = { psanew_vle_id: string; owner_name: string; self: boolean };

/** Whom a member may buy for: himself and, unless he is a retailer, the accounts that he made. UTI's approval may follow. */
export async function allowed_vles({ id, username, usertype }: Account): Promise<Vle[]> {
  const read = "SELECT id, psanew_vle_id, owner_name FROM loginusers WHERE psanew_vle_id <> ''";
  const rows = await fetch_all<Omit<Vle, 'self'> & { id: number }>(
    `${read} AND id = ? UNION ${read} AND createby = ? AND ? <> 'retailer' ORDER BY id = ? DESC, id DESC`,
    [id, username, usertype, id],
  );
  return rows.map(({ id: whose, ...vle }) => ({ ...vle, self: whose === id }));
}

/** What one token costs him; nothing when his plan has no price. */
export const coupon_rate = async (buyer: Account): Promise<Paise> =>
  paise((await plan_of(buyer)).uti_coupon ?? 0);

export async function require_coupon_rate(buyer: Account): Promise<Paise> {
  const rate = await coupon_rate(buyer);
  if (rate <= 0) throw new ApiException('Coupon rate is not set for your plan.', 'NO_RATE');
  return rate;
}

type Said = { state: OrderState | undefined; message: string };

/** Orders the tokens and notes the answer. Without a state they may have been delivered or not. */
async function panmitra_buy_coupon(order_id: string, vle_id: string, qty: number, type = 1): Promise<Said> {
  if (!vle_id.trim() || qty <= 0) return { state: 'failed', message: 'Missing or invalid input' };
  const answer = await panmitra_get('coupon_req', { vle_id: vle_id.trim(), type, qty });
  if (!answer.connected) return { state: 'failed', message: `CURL Error: ${answer.error}` };
  if (!answer.json) return { state: undefined, message: '' };
  const number = number_said(answer.said('order_id'));
  const log = write_json({ method: 'GET', response: answer.json, http_code: answer.http });
  await execute('UPDATE couponreq SET coupon_buy_log = ?, ref_id = ? WHERE order_id = ?', [
    fitting('couponreq.coupon_buy_log', log),
    number,
    order_id,
  ]);
  const state = first_state({ ...answer, word: answer.status, reason: answer.message, number });
  return { state, message: answer.message || (state === 'failed' ? 'Unknown API response' : '') };
}

type Wish = { vle_id: string; vle_name: string; qty: number; rate: Paise };

/** How an order of the app differs from a partner's. */
type Terms = { order_id?: string; refund?: (message: string, amount: string) => string };

export type Bought = {
  order_id: string;
  /** By its row: the office may have decided it before the answer came. */
  state: OrderState;
  /** The provider's words; empty when they are not about that state. */
  message: string;
  amount: Paise;
  /** What can be spent now. */
  balance: Paise;
};

const named = (order_id: string) =>
  fetch_one<Coupons>('SELECT * FROM couponreq WHERE order_id = ?', [order_id]);

/** Sells tokens. Ask `panmitra_key` first: only what is refused before the debit should be thrown. */
export async function buy_coupons(
  buyer: Account,
  wish: Wish,
  { order_id: own_id, refund }: Terms = {},
): Promise<Bought> {
  const { vle_id, vle_name, qty, rate } = wish;
  const amount = times(rate, qty);
  const order = await pay_for_order(COUPONS, buyer, {
    order_id: own_id ?? new_order_id,
    price: amount,
    remark: `p-coupon Purchase: ${vle_id} - ${vle_name}`,
    counterparty: vle_id,
    row: ({ old_balance, balance }) => ({
      web_url: server_host(),
      date_time: now(),
      vle_id,
      vle_name,
      type: 'p-coupon',
      qty,
      rate: rupees(rate),
      old_bal: rupees(minus(old_balance, paise(buyer.backup_balance ?? 0))),
      new_bal: rupees(balance),
      // Until an answer replaces it: so it also stands there when the service stops in the middle of the call.
      remark: NO_ANSWER,
    }),
  });
  const { order_id, balance } = order;
  const row = async () => (await named(order_id))!;

  const said = await panmitra_buy_coupon(order_id, vle_id, qty);
  const { message } = said;
  if (said.state === 'pending') await change_order(order, 'pending', { set: { remark: 'Token is Pending' } });
  else if (said.state)
    await settle_coupon(await row(), said.state, message, refund?.(message, short_rupees(amount)));
  const state = order_state(COUPONS, (await row()).status) ?? 'pending';
  return { order_id, state, message: state === said.state ? message : '', amount, balance };
}
