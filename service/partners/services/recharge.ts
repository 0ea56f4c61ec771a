/*
 * Sells recharges to partners and lets them dispute a delivered one. RECHARGE describes a recharge
 * to the shared order code: when to ask the provider again, and how a stored order is worded.
 * partner_recharge gives place_order a check and a sale, and partner_dispute finds its order
 * through the same description. A fresh sale is worded in sell from the engine's answer, a stored
 * order in tell from its row, so a change to the reply's fields may concern both.
 */
import { maybe_paise, money, NOTHING, rupees } from '../../../contract/money.ts';
import type { Account } from '../../frame/account.ts';
import { seconds_since } from '../../frame/clock.ts';
import { ApiException, bad_input } from '../../frame/errors.ts';
import { param } from '../../frame/input.ts';
import { throttle } from '../../frame/limits.ts';
import { recharge_validate } from '../../recharge/check.ts';
import { recharge_execute } from '../../recharge/order.ts';
import { member_dispute } from '../../routing/disputes.ts';
import { type Order, RECHARGES, was_disputed } from '../../routing/orders.ts';
import { settle_recharge } from '../../routing/outcome.ts';
import { is_being_processed, recharge_status_from_provider } from '../../routing/status.ts';
import { WAITS } from '../../routing/times.ts';
import { told_order, told_reference } from '../../routing/told.ts';
import { place_order } from '../orders/place.ts';
import { order_not_found, partner_find } from '../orders/reservation.ts';
import { order_row, type Service } from '../orders/service.ts';
import { partner_word, type Reply, reply } from '../reply.ts';

export const RECHARGE: Service<Order> = {
  name: 'recharge',
  kind: RECHARGES,
  prefix: '',
  recheck: {
    // An order without an api_id is left out, as is one that is_being_processed still reports.
    is_due: (order) => Boolean(order.api_id) && !is_being_processed(order),
    async ask(order) {
      const { status, opid, message } = await recharge_status_from_provider(order);
      // A pending answer changes nothing, so the order can be asked about again later.
      if (status !== 'pending') await settle_recharge(order, status, opid, message);
    },
  },
  tell: (order, word, orderid) =>
    reply(word, told_order(order).remark, {
      mobile: order.number,
      amount: money(order.amount),
      orderid,
      opid: word === 'Success' ? told_reference(order) : '',
      refid: order.order_id,
      dispute: order.is_dispute ?? '',
      date_time: order.time,
    }),
};

export function partner_recharge(partner: Account): Promise<Reply> {
  // Spaces go before the number is used: "98111 00001" and "9811100001" define the same order.
  const mobile = (param('mobile') || param('number')).replace(/\s/g, '');
  const operator = param('opt') || param('operator');
  // Where maybe_paise gives no value, NOTHING takes its place, so the amount is judged in check
  // with the other fields.
  const face = maybe_paise(param('amount')) ?? NOTHING;
  const amount = rupees(face);
  return place_order(partner, RECHARGE, {
    defined_by: [mobile, operator, amount],
    check() {
      if (!mobile || !operator || face <= 0) throw bad_input('mobile, opt and amount are required.');
    },
    // refid is our id, under which the recharge is executed; orderid is the partner's own and is
    // only handed back.
    async sell({ order_id: refid, partner_order: orderid }) {
      const checked = await recharge_validate(partner, mobile, operator, amount);
      const { message, data } = await recharge_execute(partner, checked, refid);
      const { state, ref_id: opid = '', debited, balance } = data;
      return reply(partner_word(state), message, { mobile, amount, orderid, opid, refid, debited, balance });
    },
  });
}

export async function partner_dispute(partner: Account): Promise<Reply> {
  // Comes before the look-up, so that requests for unknown orders pass the throttle too.
  await throttle(`pdisp:${partner.id}`, 20, 60);
  const { order_id, partner_order: orderid } = await partner_find(partner, RECHARGE);
  const order = await order_row(partner, RECHARGE, order_id);
  if (!order) throw order_not_found();
  if (was_disputed(order))
    throw new ApiException('A dispute for this order was already raised.', 'ALREADY_DISPUTED');
  // An order whose age is exactly WAITS.delivery is still refused.
  if (order.status.toLowerCase() !== 'success' || seconds_since(order.time) <= WAITS.delivery)
    throw new ApiException('Only a successful order older than 3 minutes can be disputed.', 'NOT_ELIGIBLE');
  return reply('Pending', await member_dispute(order.id), { orderid });
}
