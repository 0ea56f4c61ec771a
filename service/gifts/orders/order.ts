import type { GiftState } from '../../../contract/gift-desk.ts';
import { fetch_one, type Value } from '../../database/sql.ts';
import { ApiException } from '../../frame/errors.ts';
import type { OrderKind } from '../../money/order-kind.ts';

/** "sending" lasts until Hubble's first answer, or until it is clear that none will come. */
export const GIFT_ORDERS: OrderKind = {
  table: 'gift_orders',
  owner: 'user_id',
  price: 'debit',
  words: { pending: ['sending', 'processing'], success: ['success'], failed: ['failed'] },
  mode: 'GIFTCARD',
  prefix: { debit: 'TXN', shares: 'TXN' },
};

export const OPEN = "status IN ('sending', 'processing')";

/** Open for so long that somebody should look. */
export const STUCK = `${OPEN} AND created_at <= NOW() - INTERVAL 15 MINUTE`;

/** A row of `gift_orders`. `earn` is the buyer's own, below 0 for a charge, and is already in `debit`. */
export type GiftOrder = Record<'order_id' | 'username' | 'brand_id' | 'brand_title' | 'lines_json', string> &
  Record<'face' | 'debit' | 'earn' | 'pool' | 'hubble_id' | 'note' | 'created_at', string> &
  Record<'req_id' | 'credits_json' | 'vouchers' | 'updated_at', string | null> &
  Record<'user_id' | 'qty' | 'checks', number> & { status: GiftState };

export const order_where = (condition: string, ...values: Value[]): Promise<GiftOrder | undefined> =>
  fetch_one<GiftOrder>(`SELECT * FROM gift_orders WHERE ${condition} LIMIT 1`, values);

/** With a buyer, only among his own. */
export async function gift_order_named(order_id: string, buyer?: { id: number }): Promise<GiftOrder> {
  const order = await order_where('order_id = ?', order_id);
  if (order && (!buyer || order.user_id === buyer.id)) return order;
  throw new ApiException('Order not found.', 'NOT_FOUND', 404);
}
