import { setTimeout as sleep } from 'node:timers/promises';
import type { PartnerService } from '../../../contract/partners.ts';
import { fetch_one, type Row } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { after_response } from '../../frame/answer.ts';
import { within_limit } from '../../frame/limits.ts';
import { log } from '../../frame/log.ts';
import type { OrderKind } from '../../money/order-kind.ts';
import { partner_word, type Reply, reply, type Word } from '../reply.ts';

/** An order id that a partner has used, as far as its order's state needs it. `page_at` is set by a fresh link. */
export type Reserved = Record<'order_id' | 'partner_order' | 'token', string> & {
  id: number;
  page_at?: string | null;
};

/** One thing that partners can order: where its orders stand, and how their state is told. */
export type Service<Order extends Row = Row> = {
  name: PartnerService;
  kind: OrderKind;
  /** What our own order ids begin with. */
  prefix: string;
  /** How the provider is asked about a pending order, which is settled by his answer. */
  recheck?: { is_due(order: Order): boolean; ask(order: Order): Promise<unknown> };
  /** `orderid` is the partner's own. */
  tell(order: Order, word: Word, orderid: string, reserved: Reserved): Reply;
};

export const order_row = <Order extends Row>(partner: Account, { kind }: Service<Order>, order_id: string) =>
  fetch_one<Order>(`SELECT * FROM ${kind.table} WHERE order_id = ? AND ${kind.owner} = ?`, [
    order_id,
    kind.owner === 'user' ? partner.username : partner.id,
  ]);

export const being_created = (orderid: string): Reply =>
  reply('Pending', 'The order is being created. Ask again in a moment.', { orderid });

/** A silent provider may think for half a minute, and the partner's program would give up on us. */
const ASKED_SECONDS = 4;

/** Where an order stands now. About one that waits the provider is asked, at most twice a minute. */
export async function partner_state<Order extends Row>(
  partner: Account,
  service: Service<Order>,
  reserved: Reserved,
): Promise<Reply> {
  const { order_id, partner_order: orderid } = reserved;
  const { name, recheck } = service;
  const read = () => order_row(partner, service, order_id);
  const order = await read();
  if (!order) return being_created(orderid);
  const word = partner_word(String(order.status));
  const is_asked =
    word === 'Pending' && recheck?.is_due(order) && (await within_limit(`pst:${order_id}`, 1, 30));
  if (!is_asked) return service.tell(order, word, orderid, reserved);

  const asked = recheck!.ask(order).catch((error) => log('partner', error, `${name} refresh ${order_id}:`));
  // What it brings after our answer is called back.
  after_response(() => asked);
  await Promise.race([asked, sleep(ASKED_SECONDS * 1000, undefined, { ref: false })]);
  const settled = (await read()) ?? order;
  return service.tell(settled, partner_word(String(settled.status)), orderid, reserved);
}
