/*
 * Tells a partner how one of his orders stands, and runs the job for PSA agents that wait. A
 * question first passes the throttle, then finds the partner's row in `partner_orders`; the
 * service named in that row decides which `Service` object goes to `partner_state` for the answer.
 * A PSA question without an order id takes a detour through the agent's mobile number to reach the
 * same kind of row.
 */
import type { PartnerService } from '../../../contract/partners.ts';
import { fetch_one } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { param } from '../../frame/input.ts';
import { own } from '../../frame/json.ts';
import { check_agents } from '../../uti/psa/partner-agents.ts';
import { status_throttle } from '../auth.ts';
import type { Reply } from '../reply.ts';
import { newest_agent, PSA } from '../services/agents.ts';
import { FIND_PAN } from '../services/find-pan.ts';
import { NSDL } from '../services/nsdl.ts';
import { RECHARGE } from '../services/recharge.ts';
import { TOKENS } from '../services/tokens.ts';
import {
  asked_order_id,
  free_unused_ids,
  order_not_found,
  partner_find,
  type Reservation,
} from './reservation.ts';
import { being_created, partner_state, type Service } from './service.ts';

/**
 * The keys are the values of the `service` column. The `Record` type makes the compiler ask for an
 * entry when `PartnerService` gains a name, and the job below frees unused ids for the same list.
 */
const SERVICES: Record<PartnerService, Service> = {
  recharge: RECHARGE,
  nsdl: NSDL,
  findpan: FIND_PAN,
  coupon: TOKENS,
  psa: PSA,
};

/** The state of one of his orders: of any service, or only of the given one. */
export async function order_status(partner: Account, only?: Service): Promise<Reply> {
  await status_throttle(partner);
  const reserved = await partner_find(partner, only);
  // A row whose service is not in the table has no state to tell, so it gets the answer for an
  // order still being created.
  const service = own(SERVICES, reserved.service);
  return service ? partner_state(partner, service, reserved) : being_created(reserved.partner_order);
}

/** An agent may also be named by his mobile number. */
export async function psa_status(partner: Account): Promise<Reply> {
  // An order id wins over a mobile number. This return stands before the throttle because
  // `order_status` runs it itself; the other way round, one question would count twice.
  if (asked_order_id() || !param('vle_mob')) return order_status(partner, PSA);
  await status_throttle(partner);
  const agent = await newest_agent(partner, param('vle_mob'));
  const reserved =
    agent &&
    (await fetch_one<Reservation>(
      "SELECT * FROM partner_orders WHERE order_id = ? AND service = 'psa' AND user_id = ?",
      [agent.order_id, partner.id],
    ));
  // An unknown mobile number and an agent without a partner order end in the same refusal.
  if (!reserved) throw order_not_found();
  return partner_state(partner, PSA, reserved);
}

/** The agents that wait, then the order ids that were never used. */
export async function job_partner_psa(limit: number, over: AbortSignal): Promise<string[]> {
  const lines = await check_agents(limit, over);
  const freed = await free_unused_ids(Object.values(SERVICES));
  return freed > 0 ? [...lines, `freed ${freed} unused order ids`] : lines;
}
