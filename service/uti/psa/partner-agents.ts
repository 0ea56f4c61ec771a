// The PSA agents that a partner asked for, and how each request ends. His fee is held until then.

import { atomic, execute, fetch_all, fetch_one } from '../../database/sql.ts';
import { now } from '../../frame/clock.ts';
import { in_time } from '../../frame/cron.ts';
import { read_record, text_in, write_json } from '../../frame/json.ts';
import { log } from '../../frame/log.ts';
import { master } from '../../frame/site.ts';
import { cut } from '../../frame/text.ts';
import { partner_notify_order } from '../../messaging/partner-callback.ts';
import { type FinalState, type OrderKind, paid_order } from '../../money/order-kind.ts';
import { fail_order, state_now, succeed_order, was_sent } from '../../money/order-life.ts';
import { pass_fee_on } from '../fees.ts';
import { vle_status } from './provider.ts';

export const AGENTS: OrderKind = {
  table: 'partner_psa',
  owner: 'user_id',
  price: 'fee',
  mode: 'PSAACTIVE',
  prefix: { debit: 'INS', shares: 'TXN' },
  words: { pending: ['pending'], success: ['success'], failed: ['failed'] },
};

/** A row of `partner_psa`. `vle_id` is the id that we sent, `psa_id` the one that the provider gave. */
export type Agent = Record<'order_id' | 'vle_id' | 'mobile' | 'status' | 'message' | 'created_at', string> &
  Record<'psa_id' | 'response', string | null> & { id: number };

export const may_be_asked_about = ({ response, created_at }: Agent) => was_sent(response, created_at);

/** Ends a pending request: the fee goes on to the owner of the platform, or back. Of many at once, one does it. */
export async function partner_psa_settle(
  agent: Agent,
  to: FinalState,
  psa_id: string,
  message: string,
): Promise<boolean> {
  const order = await paid_order(AGENTS, agent);
  if (!order) return false;
  const { order_id, owner: buyer, price: amount } = order;
  const set = { message: cut(message, 240), updated_at: now() };
  const main = await master();
  const moved = await atomic(async () => {
    if (to === 'failed')
      return fail_order(order, { set, refund: `REFUND: PSA Activation Charge (API) ${agent.vle_id}` });
    if (!(await succeed_order(order, { set: { ...set, psa_id: cut(psa_id, 60) } }))) return false;
    await pass_fee_on({ buyer, amount, order_id }, main, `PSA Commission (API): ${agent.vle_id}`);
    return true;
  });
  const msg = to === 'success' ? 'Agent onboarded' : message || 'Onboarding failed';
  if (moved)
    partner_notify_order(buyer, 'psa', order_id, { status: to, opid: psa_id, msg, vle_mob: agent.mobile });
  return moved;
}

export async function partner_psa_refresh(agent: Agent): Promise<unknown> {
  const was_answered = text_in(read_record(agent.response ?? ''), 'status') !== '';
  const { state, psa_id, answer } = await vle_status(agent.vle_id, !was_answered);
  if (state === 'pending') return false;
  if (state === 'failed')
    return partner_psa_settle(agent, state, '', answer.message || 'Rejected by the provider');
  const registration_code = answer.said('registration_code');
  if (registration_code)
    await execute('UPDATE partner_psa SET response = ? WHERE order_id = ?', [
      write_json({ ...read_record(agent.response ?? ''), registration_code }),
      agent.order_id,
    ]);
  return partner_psa_settle(agent, state, psa_id, 'PSA approved');
}

/** Asks about one request, settles it by the answer and tells how it stands. */
export async function partner_psa_check(agent: Agent) {
  if (may_be_asked_about(agent)) await partner_psa_refresh(agent);
  const { status: state, message } = (await fetch_one<Agent>('SELECT * FROM partner_psa WHERE id = ?', [
    agent.id,
  ]))!;
  return { state, message: state === 'failed' ? `${message}. The fee went back.` : message };
}

/** By chance, so that a request that never ends holds up no other. */
export async function check_agents(limit: number, over: AbortSignal): Promise<string[]> {
  const waiting = await fetch_all<Agent>(
    `SELECT * FROM partner_psa WHERE status = 'pending' AND created_at >= NOW() - INTERVAL 14 DAY
     ORDER BY RAND() LIMIT ?`,
    [limit],
  );
  const lines: string[] = [];
  for (const agent of in_time(waiting.filter(may_be_asked_about), over)) {
    const { order_id, mobile } = agent;
    await partner_psa_refresh(agent).catch((error) => log('partner', error, `psa refresh ${order_id}:`));
    lines.push(`${mobile}: ${await state_now({ kind: AGENTS, order_id })}`);
  }
  return lines;
}
