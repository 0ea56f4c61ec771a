import { fetch_all, fetch_one } from '../database/sql.ts';
import { failure_line } from '../frame/cron.ts';
import { log } from '../frame/log.ts';
import { forget_old_claims } from './claims.ts';
import type { Order } from './orders.ts';
import { settle_recharge } from './settlement.ts';
import { recharge_status_from_provider } from './status.ts';

/** Younger orders may still be in the hands of the request that placed them. */
const DUE = `status = 'pending' AND time BETWEEN NOW() - INTERVAL 10 DAY AND NOW() - INTERVAL 300 SECOND`;

const AT_ONCE = 8;

/**
 * Asks the providers what became of pending orders, eight at a time. What the deadline leaves over comes in
 * a later run; the random order keeps a silent provider from holding up the others.
 */
export async function settle_pending_orders(deadline: number): Promise<string[]> {
  await forget_old_claims();
  const due = await fetch_all<{ id: number }>(`SELECT id FROM recharges WHERE ${DUE} ORDER BY RAND()`);
  const lines: string[] = [];
  const work = async () => {
    while (Date.now() < deadline) {
      const next = due.pop();
      if (!next) return;
      const order = await fetch_one<Order>(`SELECT * FROM recharges WHERE id = ? AND ${DUE}`, [next.id]);
      if (order) lines.push(`${order.order_id}: ${await settle_pending_order(order)}`);
    }
  };
  await Promise.all(Array.from({ length: AT_ONCE }, work));
  return lines;
}

async function settle_pending_order(order: Order): Promise<string> {
  try {
    // The provider's number is written before anything is sent to it.
    if (order.api_id === null) return await settle_recharge(order, 'failed', '', 'Recharge Failed');
    const { status, opid, message } = await recharge_status_from_provider(order);
    return status === 'pending' ? 'still pending' : await settle_recharge(order, status, opid, message);
  } catch (error) {
    log('recharge', error, `status check of ${order.order_id}:`);
    return failure_line(error);
  }
}
