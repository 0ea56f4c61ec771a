import { setTimeout as sleep } from 'node:timers/promises';
import type { PartnerService } from '../../../contract/partners.ts';
import { execute, exists, fetch_one, type Row } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { after_response } from '../../frame/answer.ts';
import { within_limit } from '../../frame/limits.ts';
import { log } from '../../frame/log.ts';
import { type FinalState, type OrderKind, order_state } from '../../money/order-kind.ts';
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
  /** Calls the partner back about an order whose first answer may hold its end, which calls back nobody. */
  ended?(partner: Account, order: Order, to: FinalState): void;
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

/** Whoever reads "Pending" waits for a callback, also when the first answer to the order will hold its end. */
export const will_be_called_back = ({ id }: Pick<Reserved, 'id'>): Promise<number> =>
  execute('UPDATE partner_orders SET awaited = 1 WHERE id = ? AND awaited = 0', [id]);

/** Calls back an order that ended with its first answer, if somebody else was told to wait for it meanwhile. */
export function call_back_if_awaited<Order extends Row>(
  partner: Account,
  service: Service<Order>,
  { id, order_id }: Reserved,
): void {
  after_response(async () => {
    if (!service.ended || !(await exists('partner_orders WHERE id = ? AND awaited = 1', [id]))) return;
    const order = await order_row(partner, service, order_id);
    const state = order && order_state(service.kind, String(order.status));
    if (state === 'success' || state === 'failed') service.ended(partner, order!, state);
  });
}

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
  const waits = (order: Order | undefined) => !order || String(order.status).toLowerCase() === 'pending';

  let order = await read();
  if (order && waits(order) && recheck?.is_due(order) && (await within_limit(`pst:${order_id}`, 1, 30))) {
    const asked = recheck.ask(order).catch((error) => log('partner', error, `${name} refresh ${order_id}:`));
    // What it brings after our answer is called back.
    after_response(() => asked);
    await Promise.race([asked, sleep(ASKED_SECONDS * 1000, undefined, { ref: false })]);
    order = await read();
  }
  if (waits(order)) {
    // Noted first, and then looked at again: the order may end in between.
    await will_be_called_back(reserved);
    order = await read();
  }
  return order
    ? service.tell(order, partner_word(String(order.status)), orderid, reserved)
    : being_created(orderid);
}
