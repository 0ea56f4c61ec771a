// What the office does to one order: asks its provider, or decides it.

import { fetch_one } from '../../database/sql.ts';
import { account_by_username } from '../../frame/account.ts';
import { acting, confirmed, named_account } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { ApiException, bad_input, found, out } from '../../frame/answer.ts';
import { now } from '../../frame/clock.ts';
import { param, param_int } from '../../frame/input.ts';
import { read_json, text_in } from '../../frame/json.ts';
import { cut, first_capital } from '../../frame/text.ts';
import { order_state } from '../../money/order-kind.ts';
import { by_now, decided_before } from '../../money/order-life.ts';
import { decided_at_desk } from '../../money/typed-twice.ts';
import { CHARGE, uti_agent_refund } from '../agents/uti-wallet.ts';
import { psa_check_one } from '../psa/check.ts';
import { stored_answers } from '../psa/codes.ts';
import { code_answer, is_approved, psa_fetch_code, psa_id_of } from '../psa/login.ts';
import { AGENTS, type Agent, partner_psa_check, partner_psa_settle } from '../psa/partner-agents.ts';
import { psa_clear } from '../psa/register.ts';
import { COUPONS, type Coupons } from '../tokens/orders.ts';
import { coupon_check as ask_about_coupons, settle_coupon } from '../tokens/settlement.ts';
import { admin_force_service, admin_remark, changed_meanwhile } from './force.ts';
import { order_of, service_called } from './services.ts';

const sentence = (words: string) => first_capital(words).replace(/\.?$/, '.');

const is_pending = ({ status }: { status: string }) => status.toLowerCase() === 'pending';

export async function svc_check() {
  const [by, service] = [await acting(), service_called(param('service'))];
  const order = await order_of(service, param_int('id'));
  // A provider's late word must not undo a decision, nor cost a call.
  if (!is_pending(order)) throw await decided_before({ ...service, order_id: order.order_id });
  const done = (await service.check(order)) ?? 'user not found';
  await admin_log(by, 'svc_check', order.order_id, { service: param('service'), done });
  return out(true, sentence(done));
}

/** `seen` is the status that the administrator had before him: an order that has another by now is left alone. */
async function decide(action: string, key: string, to: string, seen: string) {
  const [admin, decided_at] = [await confirmed(), now()];
  const service = service_called(key);
  const order = await order_of(service, param_int('id'));
  if (seen && order_state(service.kind, seen) !== order_state(service.kind, order.status))
    throw await changed_meanwhile({ kind: service.kind, order_id: order.order_id });
  const numbers = { pay_ref_no: param('txn_id'), application_no: param('ref_id') };
  const note = cut(param('note'), 100);
  const done = await decided_at_desk(order.order_id, () =>
    admin_force_service(key, order, to, note, numbers),
  );
  await admin_log(admin, action, order.order_id, { service: key, from: order.status, to, note }, decided_at);
  return out(true, done);
}

/** Only a pending application is asked for its numbers, so who sends them saw one. */
export const svc_force = () =>
  decide('svc_force', param('service'), param('status'), param('txn_id') ? 'pending' : param('seen'));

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
  const done = await decided_at_desk(order.order_id, () =>
    settle_coupon(order, decision, admin_remark(decision)),
  );
  if (!done) throw await decided_before({ kind: COUPONS, order_id: order.order_id });
  await admin_log(admin, 'coupon_resolve', order.order_id, { decision, done }, decided_at);
  return out(true, sentence(done), done);
}

export async function uti_wallet_refund() {
  const [admin, decided_at] = [await confirmed(), now()];
  const charge = await fetch_one<Record<'user' | 'amount' | 'order_id', string>>(
    `SELECT p.user, p.amount, ${CHARGE.order_id} AS order_id FROM paymentreq p WHERE p.id = ? AND ${CHARGE.is}`,
    [param_int('id')],
  );
  const agent = charge && (await account_by_username(charge.user));
  if (!agent) throw new ApiException('Order not found.', 'NOT_FOUND');
  const note = cut(param('note'), 80);
  const refund = () => uti_agent_refund(agent, charge, charge.order_id, note);
  if (!(await decided_at_desk(charge.order_id, refund)))
    return out(true, 'This order was refunded before. Nothing was paid again.');
  await admin_log(admin, 'uti_wallet_refund', charge.order_id, { amount: charge.amount, note }, decided_at);
  return out(true, `Refunded Rs.${charge.amount} to ${agent.username}, commissions taken back.`);
}

/** A member's own wish to be a PSA agent is named by his account. A partner's, for an agent of his, has a number. */
async function named_request() {
  if (param('of_partner') === '1') {
    const agent = await order_of<Agent>({ kind: AGENTS }, param_int('id'));
    return {
      about: agent.order_id,
      order_id: agent.order_id,
      by_now: () => by_now({ kind: AGENTS, order_id: agent.order_id }),
      vle_id: agent.vle_id,
      check: () => partner_psa_check(agent),
      clear: () => partner_psa_settle(agent, 'failed', '', 'Cleared by the office'),
    };
  }
  const account = await named_account();
  const request = await stored_answers(account.id);
  return {
    about: account.username,
    order_id: text_in(read_json(request), 'order_id'),
    by_now: async () => (is_approved(await named_account()) ? 'is approved by now' : 'was cleared already'),
    vle_id: psa_id_of(account),
    check: () => psa_check_one(account),
    clear: () => psa_clear(account, request),
  };
}

const request_over = async ({ by_now: end }: Awaited<ReturnType<typeof named_request>>) =>
  new ApiException(`Nothing was changed: this request ${await end()}.`, 'CHANGED');

export async function psa_check() {
  const [by, request] = [await acting(), await named_request()];
  if (!request.vle_id) throw await request_over(request);
  const checked = await request.check();
  await admin_log(by, 'psa_check', request.about, { state: checked.state });
  return found(checked);
}

export async function psa_reset() {
  const [admin, decided_at] = [await confirmed(), now()];
  const request = await named_request();
  const { about, order_id, vle_id, clear } = request;
  if (!(await decided_at_desk(order_id, clear))) throw await request_over(request);
  await admin_log(admin, 'psa_reset', about, { vle_id }, decided_at);
  return out(true, 'Cleared.');
}

export async function psa_code() {
  const [by, account] = [await acting(), await named_account()];
  const code = await psa_fetch_code(account);
  await admin_log(by, 'psa_code', account.username, { received: code !== '' });
  return code_answer(code);
}
