import type { ResendOptions } from '../../../contract/order-desk.ts';
import { atomic, fetch_one } from '../../database/sql.ts';
import { acting, confirmed } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { ApiException, bad_input, out } from '../../frame/answer.ts';
import { now } from '../../frame/clock.ts';
import { param, param_int } from '../../frame/input.ts';
import { own } from '../../frame/json.ts';
import { may } from '../../frame/staff.ts';
import { first_capital } from '../../frame/text.ts';
import { admin_force_recharge } from '../forced-end.ts';
import { is_disputed, no_such_order, type Order, order_by_row } from '../orders.ts';
import { settle_recharge } from '../outcome.ts';
import { order_changed, rsd_send } from '../resend.ts';
import { rsd_block, rsd_choices, rsd_is_safe } from '../resend-choices.ts';
import { BEING_PROCESSED, recharge_status_from_provider } from '../status.ts';

/** The order that the request names by its row. */
export async function named_order(): Promise<Order> {
  const order = await order_by_row(param_int('id'));
  if (!order) throw no_such_order();
  return order;
}

const in_dispute = (order: Order) => order.status.toLowerCase() === 'success' && is_disputed(order);

/** Asks the provider now what became of an open order. Its answer ends the order, and a dispute either way. */
export async function recharge_check() {
  const [by, order] = [await acting(), await named_order()];
  const disputed = in_dispute(order);
  if (order.status.toLowerCase() !== 'pending' && !disputed)
    throw new ApiException('This order has its end and no open dispute.', 'NO_CHANGE');
  const { status, opid, message, uncounted } = await recharge_status_from_provider(order);
  const tell = async (words: string, change?: { done: string }) => {
    await admin_log(by, 'recharge_check', order.order_id, { answer: status, ...change });
    return out(true, words);
  };
  if (message === BEING_PROCESSED) return tell(message);
  // The provider's own words may name it.
  const why = by.usertype === 'staff' || !message ? '' : ` (${message})`;
  if (uncounted)
    return tell(
      `The provider says failed${why}, but it may have forgotten the order, or mean our key there. Please decide.`,
    );
  if (status === 'pending') return tell(`No final answer yet${why}.`);
  if (disputed && !(await may(by, 'dispute_decide'))) return tell(`The provider says ${status}.`);
  const done = await settle_recharge(order, status, opid, message, { complaint_over: true });
  return tell(`The provider says ${status}: ${done}.`, { done });
}

/** A colleague or the provider may have been faster. */
function dispute_over({ is_dispute }: Order): ApiException {
  const how = own({ Success: 'was accepted already', Rejected: 'was rejected already' }, String(is_dispute));
  return new ApiException(
    how ? `Nothing was changed: the dispute ${how}.` : 'This order has no open dispute.',
    'NO_CHANGE',
  );
}

/** Ends a member's complaint about a successful order, for him or against him. */
export async function recharge_dispute() {
  const by = await acting();
  const decision = param('decision');
  if (decision !== 'accept' && decision !== 'reject') throw bad_input('Choose accept or reject.');
  const decided_at = now();
  const { order_id, done } = await atomic(async () => {
    // Of two who decide at once, the second finds the dispute closed.
    const order = await fetch_one<Order>('SELECT * FROM recharges WHERE id = ? FOR UPDATE', [
      param_int('id'),
    ]);
    if (!order) throw no_such_order();
    if (!in_dispute(order)) throw dispute_over(order);
    const settled =
      decision === 'accept'
        ? await settle_recharge(order, 'failed', order.ref_id, 'Dispute accepted', { at_desk: true })
        : await settle_recharge(order, 'success', order.ref_id, order.remark, { at_desk: true });
    return { order_id: order.order_id, done: settled };
  });
  await admin_log(by, 'recharge_dispute', order_id, { decision }, decided_at);
  return out(true, `${first_capital(done)}.`);
}

/** The provider at which the administrator saw the order. It may have moved on without his knowing. */
const seen_api = ({ api_id }: Order): number | null => param_int('seen_api', api_id ?? 0) || null;

/** The administrator gives an order its end, whatever the provider says. */
export async function recharge_force() {
  const admin = await confirmed();
  const decided_at = now();
  const current = await named_order();
  const [status, note] = [param('status'), param('note')];
  // He decided about what he saw: an order that has had another end since then must not lose it unread.
  const order = { ...current, status: param('seen', current.status), api_id: seen_api(current) };
  const done = await admin_force_recharge(order, status, note);
  const change = { from: order.status, to: status, note };
  await admin_log(admin, 'recharge_force', order.order_id, change, decided_at);
  return out(true, done);
}

export async function recharge_resend_options() {
  const order = await named_order();
  const options: ResendOptions = {
    apis: await rsd_choices(order),
    never_sent: await rsd_is_safe(order),
    reason: rsd_block(order),
  };
  return out(true, 'Successfully', options);
}

export async function recharge_resend() {
  const admin = await confirmed();
  const order = await named_order();
  const { id, order_id, api_id: from } = order;
  // The risk that he accepts is that of the provider that he saw.
  if (seen_api(order) !== from) throw order_changed();
  const [to, risk] = [param_int('api_id'), param('risk') === '1'];
  const { state, message } = await rsd_send(id, to, risk);
  await admin_log(admin, 'recharge_resend', order_id, { from, to, risk, state });
  return out(true, message);
}
