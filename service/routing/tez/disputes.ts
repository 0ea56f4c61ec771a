import { fetch_all } from '../../database/sql.ts';
import { failure_line } from '../../frame/cron.ts';
import type { Order } from '../orders.ts';
import type { Provider } from '../providers.ts';
import { settle_recharge } from '../settlement.ts';
import { tzx_row_is } from './client.ts';
import { tzx_status_order } from './orders.ts';

const AT_ONCE = 2;

/** Applies the refunds that TezExchange gave for complaints, also when its webhook never came. */
export async function settle_tez_disputes(): Promise<string[]> {
  const rows = (await fetch_all<Provider>('SELECT * FROM apis')).filter(tzx_row_is);
  if (rows.length === 0) return [];
  const orders = await fetch_all<Order>(
    `SELECT * FROM recharges WHERE is_dispute = 'Yes' AND status = 'success' AND time >= NOW() - INTERVAL 15 DAY
       AND api_id IN (${rows.map(({ api_id }) => api_id).join()}) ORDER BY RAND() LIMIT ${AT_ONCE}`,
  );
  // Both at once and whatever the clock says, so that the pending orders before them cannot use up their time.
  const lines = orders.map(async (order) => {
    const done = await refund_if_failed(order, rows.find(({ api_id }) => api_id === order.api_id)!);
    return done ? [`${order.order_id}: ${done}`] : [];
  });
  return (await Promise.all(lines)).flat();
}

async function refund_if_failed(order: Order, row: Provider): Promise<string> {
  try {
    // Five pending orders would take all checks of the minute, in every run.
    const { status, opid, message } = await tzx_status_order(order, row, { may_use_spare: true });
    return status === 'failed' ? await settle_recharge(order, status, opid, message) : '';
  } catch (error) {
    return failure_line(error, `dispute of ${order.order_id}`);
  }
}
