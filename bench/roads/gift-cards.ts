import { GIFT_ORDERS } from '../../service/gifts/orders/order.ts';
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

export const gift_cards: Roads = (scene) => [
  {
    name: 'gift card',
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
    }),
  },
];
