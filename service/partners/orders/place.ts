// The one road of every order of a partner. His program repeats an order after each time-out and believes every word.

import { createHash } from 'node:crypto';
import type { ServiceKey } from '../../../contract/services.ts';
import type { Account } from '../../frame/account.ts';
import { param } from '../../frame/input.ts';
import { throttle } from '../../frame/limits.ts';
import { log } from '../../frame/log.ts';
import { require_service } from '../../frame/switches.ts';
import { partner_money_gate } from '../auth.ts';
import { type Reply, reply } from '../reply.ts';
import {
  asked_order_id,
  free_id,
  PARTNER_ID_RE,
  partner_order_id,
  partner_release,
  partner_reserve,
  type Reservation,
} from './reservation.ts';
import { call_back_if_awaited, partner_state, type Service, will_be_called_back } from './service.ts';

type Wish<Terms> = {
  /** The fields that make a request the same as an earlier one. */
  defined_by: Array<string | number>;
  switch?: ServiceKey;
  /** A limit of its own: the name, and how many in an hour. */
  hourly?: [name: string, most: number];
  /** Looks at the fields, the price and the provider's key, and throws to refuse. */
  check(): Terms | Promise<Terms>;
  /** Debits and calls the provider. Without a reply of its own, the order's state is the answer. */
  sell(reserved: Reservation, terms: Terms): Promise<Reply | undefined>;
};

const BEING_CHECKED = 'The order was received and is being checked. Ask for its status in a minute.';

/** A name with single spaces. */
export const name_param = (key: string): string => param(key).replace(/\s+/g, ' ');

export async function place_order<Terms>(
  partner: Account,
  service: Service,
  wish: Wish<Terms>,
): Promise<Reply> {
  const fingerprint = createHash('sha1')
    .update([service.name, ...wish.defined_by].join('|'))
    .digest('hex');
  // A request without a readable id repeats nothing, so a shut gate is told first.
  if (!PARTNER_ID_RE.test(asked_order_id())) await pass_gates(partner, wish);
  // The id before the gates: one that is shut for a repeat would tell him that an order which is charged was not.
  const { is_new, row } = await partner_reserve(partner, service, partner_order_id(), fingerprint);
  if (!is_new) return { ...(await partner_state(partner, service, row)), duplicate: true };

  const checked = async () => {
    await pass_gates(partner, wish);
    const terms = await wish.check();
    // His program leaves the checking to us: what one customer mistypes must not keep out the next ones.
    if (wish.hourly) await throttle(`${wish.hourly[0]}:${partner.id}`, wish.hourly[1], 3600);
    return terms;
  };
  const terms = await checked().catch(async (refusal) => {
    await free_id(row);
    throw refusal;
  });
  call_back_if_awaited(partner, service, row);
  try {
    const told = (await wish.sell(row, terms)) ?? (await partner_state(partner, service, row));
    // The order may have its end although the news of it was lost on the way here.
    if (told.status === 'Pending') await will_be_called_back(row).catch(() => {});
    return told;
  } catch (error) {
    // Where we cannot even look, the order may be alive.
    if (await partner_release(partner, service, row).catch(() => false)) throw error;
    log('partner', error, `${service.name} ${row.order_id}:`);
    await will_be_called_back(row).catch(() => {});
    const ours = service.name === 'recharge' ? 'refid' : 'txid';
    return reply('Pending', BEING_CHECKED, { orderid: row.partner_order, [ours]: row.order_id });
  }
}

async function pass_gates<Terms>(partner: Account, wish: Wish<Terms>): Promise<void> {
  if (wish.switch) require_service(wish.switch);
  await partner_money_gate(partner);
}
