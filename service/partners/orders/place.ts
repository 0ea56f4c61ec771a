// The one road of every order of a partner. His program repeats an order after each time-out and believes every word.

import { createHash } from 'node:crypto';
import type { ServiceKey } from '../../../contract/services.ts';
import type { Account } from '../../frame/account.ts';
import { seconds_since } from '../../frame/clock.ts';
import { ApiException } from '../../frame/errors.ts';
import { param } from '../../frame/input.ts';
import { throttle } from '../../frame/limits.ts';
import { log } from '../../frame/log.ts';
import { require_service } from '../../frame/switches.ts';
import { WAITS } from '../../routing/times.ts';
import { partner_money_gate } from '../auth.ts';
import { type Reply, reply } from '../reply.ts';
import {
  earlier_request,
  partner_order_id,
  partner_release,
  partner_reserve,
  type Reservation,
} from './reservation.ts';
import { partner_state, type Service } from './service.ts';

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
  const repeated = async (first: Reservation) => {
    const told = await partner_state(partner, service, first);
    // This order may still wait for its first answer, and most of those bring no callback.
    const is_new = seconds_since(first.created_at) < WAITS.sale;
    const message = told.status === 'Pending' && is_new ? BEING_CHECKED : told.message;
    return { ...told, message, duplicate: true };
  };
  // Before the gates: one that is shut for a repeat would tell him that an order which is charged was not.
  const first = await earlier_request(partner, service, fingerprint);
  if (first) return repeated(first);

  if (wish.switch) require_service(wish.switch);
  await partner_money_gate(partner);
  const orderid = partner_order_id();
  const terms = await wish.check();
  // His program leaves the checking to us: what one customer mistypes must not keep out the next ones.
  if (wish.hourly) await throttle(`${wish.hourly[0]}:${partner.id}`, wish.hourly[1], 3600);
  const row = await partner_reserve(partner, service, orderid, fingerprint);
  if (!row) {
    const faster = await earlier_request(partner, service, fingerprint);
    if (faster) return repeated(faster);
    throw new ApiException('Please try again.', 'BUSY');
  }
  try {
    return (await wish.sell(row, terms)) ?? (await partner_state(partner, service, row));
  } catch (error) {
    // Where we cannot even look, the order may be alive.
    if (await partner_release(partner, service, row).catch(() => false)) throw error;
    log('partner', error, `${service.name} ${row.order_id}:`);
    const ours = service.name === 'recharge' ? 'refid' : 'txid';
    return reply('Pending', BEING_CHECKED, { orderid, [ours]: row.order_id });
  }
}
