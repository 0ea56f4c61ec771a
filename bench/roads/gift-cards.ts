/*
 * Drives purchases of gift cards and audits them against the simulated provider's orders.
 * `hubble_sales` reads every order that the simulator holds, so the audit here keeps the keys that
 * begin with GC, and the recharges road takes the others. `lost_cards` looks from the buyer's side
 * at successful orders of both tables and reports those whose vouchers open to no card.
 */
import { fetch_all } from '../../service/database/sql.ts';
import { GIFT_ORDERS } from '../../service/gifts/orders/order.ts';
import { HRC_NAME } from '../../service/routing/hubble/recharge.ts';
import { go_open } from '../../service/routing/hubble/vouchers.ts';
import type { Order } from '../../simulators/hubble/orders.ts';
import type { Scene } from '../fire/scene.ts';
import { column, orders_of, type Roads, type Sale } from './road.ts';

/** Of gift cards and of Google Play codes. */
export const hubble_sales = async ({ look }: Scene): Promise<Sale[]> =>
  (await look<Order[]>('/hubble-orders')).map(({ referenceId, status, calls }) => ({
    key: referenceId,
    state: status === 'SUCCESS' ? 'success' : status === 'FAILED' ? 'failed' : 'pending',
    times: calls,
  }));

/**
 * The LEFT JOIN keeps a successful recharge that has no `hubble_recharge` row. Its vouchers are
 * then NULL, and it can still be reported as lost; an inner join would hide it.
 */
const CARDS = `
  SELECT order_id, vouchers FROM gift_orders WHERE status = 'success' UNION ALL
  SELECT r.order_id, h.vouchers FROM recharges r JOIN apis a USING (api_id) LEFT JOIN hubble_recharge h USING (order_id)
  WHERE r.status = 'success' AND a.api_name = '${HRC_NAME}'`;

/** A card's number is cash, so whoever has paid for one must be able to read it. What the office decided may have none. */
async function lost_cards({ rulings }: Scene): Promise<string[]> {
  const sold = await fetch_all<{ order_id: string; vouchers: string | null }>(CARDS);
  const opened = sold.map(async ({ order_id, vouchers }) => ({ order_id, cards: await go_open(vouchers) }));
  return (await Promise.all(opened))
    .filter(({ order_id, cards }) => cards.length === 0 && !rulings.has(order_id))
    .map(({ order_id }) => `${order_id} is paid for, and its card cannot be read`);
}

export const gift_cards: Roads = (scene) => [
  {
    name: 'gift card',
    // An ending of 07 asks for a card of 207. Each tap sends the turn's mobile as `req_id`, which
    // the audit reads as the customer, so a double tap must be charged once only.
    drive: ({ shop, taps, mobile, ending }) =>
      scene.buy(taps, shop, 'gift', 'buy', {
        brand_id: 'DEMOSTORE',
        lines: [{ denomination: Number(`2${ending}`), quantity: 1 }],
        req_id: mobile,
      }),
    audit: async () => ({
      orders: await orders_of(GIFT_ORDERS, 'req_id AS customer'),
      sales: (await hubble_sales(scene)).filter(({ key }) => key.startsWith('GC')),
      listed: column(await scene.office('gift_orders', { status: 'processing' })),
      open_is_taken: true,
      faults: await lost_cards(scene),
    }),
  },
];
