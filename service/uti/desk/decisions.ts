// What the office does to one order: asks its provider, or decides it.

import { fetch_one } from '../../database/sql.ts';
import { account_by_username } from '../../frame/account.ts';
import { acting, confirmed } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { ApiException, bad_input, out } from '../../frame/answer.ts';
import { now } from '../../frame/clock.ts';
import { param, param_int } from '../../frame/input.ts';
import { cut, first_capital } from '../../frame/text.ts';
import { order_state } from '../../money/order-kind.ts';
import { decided_before } from '../../money/order-life.ts';
import { CHARGE, uti_agent_refund } from '../agents/uti-wallet.ts';
import { COUPONS, type Coupons } from '../tokens/orders.ts';
import { coupon_check as ask_about_coupons, settle_coupon } from '../tokens/outcome.ts';
import { admin_force_service, admin_remark, changed_meanwhile } from './force.ts';
import { order_of, service_called } from './services.ts';

/**
 * Ends the words with one full stop: 'refunded' becomes 'Refunded.', and 'Done.' keeps the stop it
 * has.
 */
const sentence = (words: string) => first_capital(words).replace(/\.?$/, '.');

const is_pending = ({ status }: { status: string }) => status.toLowerCase() === 'pending';

export async function svc_check() {
  const [by, service] = [await acting(), service_called(param('service'))];
  const order = await order_of(service, param_int('id'));
  // A provider's late word must not undo a decision, nor cost a call.
  if (!is_pending(order)) throw await decided_before({ ...service, order_id: order.order_id });
  // The check may give no words at all; the reply and the log then say that the user was not
  // found.
  const done = (await service.check(order)) ?? 'user not found';
  await admin_log(by, 'svc_check', order.order_id, { service: param('service'), done });
  return out(true, sentence(done));
}

/** `seen` is the status that the administrator had before him: an order that has another by now is left alone. */
async function decide(action: string, key: string, to: string, seen: string) {
  // The clock is read after the confirmation and before any work, and this time is handed to the
  // log, so a slow step does not shift it.
  const [admin, decided_at] = [await confirmed(), now()];
  const service = service_called(key);
  const order = await order_of(service, param_int('id'));
  // Both sides go through order_state with the order's own kind, so states are compared and not
  // the raw words. An empty seen skips the comparison.
  if (seen && order_state(service.kind, seen) !== order_state(service.kind, order.status))
    throw await changed_meanwhile({ kind: service.kind, order_id: order.order_id });
  // The form's names are not the columns' names: its txn_id is the pay_ref_no, while the column
  // txn_id takes provider_order_id. Mixing them up would store the payment number as the
  // provider's order.
  const numbers = {
    pay_ref_no: param('txn_id'),
    application_no: param('ref_id'),
    txn_id: param('provider_order_id'),
  };
  const note = cut(param('note'), 100);
  const done = await admin_force_service(key, order, to, note, numbers);
  await admin_log(admin, action, order.order_id, { service: key, from: order.status, to, note }, decided_at);
  return out(true, done);
}

/** Only a pending application is asked for its numbers, so who sends them saw one. */
export const svc_force = () =>
  decide('svc_force', param('service'), param('status'), param('txn_id') ? 'pending' : param('seen'));

/**
 * A refund is a decision for 'failed' that gives 'pending' as the status seen, so an order in
 * another state is turned away.
 */
export function service_refund() {
  if (param('type') === 'token') throw bad_input('Unknown service.');
  return decide('service_refund', param('type'), 'failed', 'pending');
}

const named_coupons = () => order_of<Coupons>({ kind: COUPONS }, param_int('id'));

export async function coupon_check() {
  const [by, order] = [await acting(), await named_coupons()];
  if (!is_pending(order)) throw await decided_before({ kind: COUPONS, order_id: order.order_id });
  const done = await ask_about_coupons(order);
  await admin_log(by, 'coupon_check', order.order_id, { done });
  return out(true, sentence(done), sentence(done));
}

export async function coupon_resolve() {
  const [admin, decided_at] = [await confirmed(), now()];
  const decision = param('decision');
  if (decision !== 'success' && decision !== 'failed') throw bad_input('Choose success or failed.');
  const order = await named_coupons();
  // No pending check comes first here: an empty result from settle_coupon tells that the order was
  // decided before, and then nothing is logged.
  const done = await settle_coupon(order, decision, admin_remark(decision));
  if (!done) throw await decided_before({ kind: COUPONS, order_id: order.order_id });
  await admin_log(admin, 'coupon_resolve', order.order_id, { decision, done }, decided_at);
  return out(true, sentence(done), done);
}

export async function uti_wallet_refund() {
  const [admin, decided_at] = [await confirmed(), now()];
  // The id is that of the ledger row, and the condition lets only a UTI charge through. Its order
  // id is the reference without the first three characters, UTI123 giving 123; the refund finds
  // the margins under TXN123 and takes them back under RVC123.
  const charge = await fetch_one<Record<'user' | 'amount' | 'order_id', string>>(
    `SELECT p.user, p.amount, ${CHARGE.order_id} AS order_id FROM paymentreq p WHERE p.id = ? AND ${CHARGE.is}`,
    [param_int('id')],
  );
  const agent = charge && (await account_by_username(charge.user));
  if (!agent) throw new ApiException('Order not found.', 'NOT_FOUND');
  const note = cut(param('note'), 80);
  // False means that the agent had his money back already; it ends in an error here, whereas the
  // provider's refund hook answers a repeat with success.
  if (!(await uti_agent_refund(agent, charge, charge.order_id, note)))
    throw new ApiException('Nothing was changed: this order was refunded before.', 'CHANGED');
  await admin_log(admin, 'uti_wallet_refund', charge.order_id, { amount: charge.amount, note }, decided_at);
  return out(true, `Refunded Rs.${charge.amount} to ${agent.username}, commissions taken back.`);
}
