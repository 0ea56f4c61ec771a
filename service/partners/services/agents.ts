// The PSA agents that a partner asked for, and how each request ends. His fee is held until then.

import { atomic, execute, fetch_all, fetch_one, type Row } from '../../database/sql.ts';
import { now } from '../../frame/clock.ts';
import { in_time } from '../../frame/cron.ts';
import { read_record, text_in, write_json } from '../../frame/json.ts';
import { log } from '../../frame/log.ts';
import { master } from '../../frame/site.ts';
import { cut } from '../../frame/text.ts';
import { partner_notify_order } from '../../messaging/partner-callback.ts';
import { type FinalState, type OrderKind, paid_order } from '../../money/order-kind.ts';
import { fail_order, state_now, succeed_order, was_sent } from '../../money/order-life.ts';
import { pass_fee_on } from '../../uti/fees.ts';
import { psa_login_url, vle_status } from '../../uti/psa/provider.ts';
import type { Service } from '../orders/service.ts';
import { reply } from '../reply.ts';

export const AGENTS: OrderKind = {
  table: 'partner_psa',
  owner: 'user_id',
  price: 'fee',
  mode: 'PSAACTIVE',
  prefix: { debit: 'INS', shares: 'TXN' },
  words: { pending: ['pending'], success: ['success'], failed: ['failed'] },
};

/** A row of `partner_psa`. `vle_id` is the id that we sent, `psa_id` the one that the provider gave. */
export type Agent = Row &
  Record<'order_id' | 'vle_id' | 'mobile' | 'status' | 'message' | 'created_at', string> &
  Record<'psa_id' | 'response', string | null>;

const may_be_asked_about = ({ response, created_at }: Agent) => was_sent(response, created_at);

export const PSA: Service<Agent> = {
  name: 'psa',
  kind: AGENTS,
  prefix: 'PSA',
  recheck: { is_due: may_be_asked_about, ask: partner_psa_refresh },
  tell({ psa_id, mobile, message, response }, word, orderid) {
    const named = { orderid, vle_mob: mobile };
    if (word === 'Pending') return reply(word, 'Application pending', named);
    if (word === 'Failed') return reply(word, `Onboarding failed. ${message}`, named);
    return reply(word, `Onboarding success. PSA ID: ${psa_id}`, {
      ...named,
      vle_id: psa_id,
      registration_code: text_in(read_record(response ?? ''), 'registration_code') || undefined,
      login_url: psa_login_url(),
    });
  },
};

export const newest_agent = (partner: { id: number }, mobile: string): Promise<Agent | undefined> =>
  fetch_one<Agent>('SELECT * FROM partner_psa WHERE user_id = ? AND mobile = ? ORDER BY id DESC LIMIT 1', [
    partner.id,
    mobile,
  ]);

/** Ends a pending request: the fee goes on to the owner of the platform, or back. Of many at once, one does it. */
export async function partner_psa_settle(agent: Agent, to: FinalState, psa_id: string, message: string) {
  const order = await paid_order(AGENTS, agent);
  if (!order) return;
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
}

async function partner_psa_refresh(agent: Agent): Promise<void> {
  const { state, psa_id, answer } = await vle_status(agent.vle_id);
  if (state === 'pending') return;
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
