import { fetch_one, type Row } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { within_limit } from '../../frame/limits.ts';
import { log } from '../../frame/log.ts';
import type { PartnerService } from '../../messaging/partner-callback.ts';
import type { OrderKind } from '../../money/order-kind.ts';
import { partner_word, type Reply, reply, type Word } from '../reply.ts';

/** One thing that partners can order: where its orders stand, and how their state is told. */
export type Service<Order extends Row = Row> = {
  name: PartnerService;
  kind: OrderKind;
  /** What our own order ids begin with. */
  prefix: string;
  /** How the provider is asked about a pending order, which is settled by his answer. */
  recheck?: { is_due(order: Order): boolean; ask(order: Order): Promise<unknown> };
  /** `orderid` is the partner's own. */
  tell(order: Order, word: Word, orderid: string): Reply;
};

export const order_row = <Order extends Row>(partner: Account, { kind }: Service<Order>, order_id: string) =>
  fetch_one<Order>(`SELECT * FROM ${kind.table} WHERE order_id = ? AND ${kind.owner} = ?`, [
    order_id,
    kind.owner === 'user' ? partner.username : partner.id,
  ]);

export const being_created = (orderid: string): Reply =>
  reply('Pending', 'The order is being created. Ask again in a moment.', { orderid });

/** Where an order stands now. About one that waits the provider is asked, at most twice a minute. */
export async function partner_state<Order extends Row>(
  partner: Account,
  service: Service<Order>,
  { order_id, partner_order: orderid }: { order_id: string; partner_order: string },
): Promise<Reply> {
  let order = await order_row(partner, service, order_id);
  if (!order) return being_created(orderid);
  const { name, recheck } = service;
  const waits = String(order.status).toLowerCase() === 'pending';
  if (waits && recheck?.is_due(order) && (await within_limit(`pst:${order_id}`, 1, 30))) {
    await recheck.ask(order).catch((error) => log('partner', error, `${name} refresh ${order_id}:`));
    order = (await order_row(partner, service, order_id)) ?? order;
  }
  return service.tell(order, partner_word(String(order.status)), orderid);
}
