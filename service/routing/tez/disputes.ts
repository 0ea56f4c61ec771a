import { fetch_all } from '../../database/sql.ts';
import { lines_about } from '../../frame/cron.ts';
import type { Order } from '../orders.ts';
import { settle_recharge } from '../outcome.ts';
import type { Provider } from '../providers.ts';
import { tzx_row_is } from './client.ts';
import { tzx_status_order } from './orders.ts';

const AT_ONCE = 2;

/** The pending orders before them must not use up their time. */
const NEVER_OVER = new AbortController().signal;

/** Applies the refunds that TezExchange gave for complaints, also when its webhook never came. */
export async function settle_tez_disputes(): Promise<string[]> {
  const rows = (await fetch_all<Provider>('SELECT * FROM apis')).filter(tzx_row_is);
  if (rows.length === 0) return [];
  const orders = await fetch_all<Order>(
    `SELECT * FROM recharges WHERE is_dispute = 'Yes' AND status = 'success' AND time >= NOW() - INTERVAL 15 DAY
       AND api_id IN (${rows.map(({ api_id }) => api_id).join()}) ORDER BY RAND() LIMIT ${AT_ONCE}`,
  );
  const refund_if_failed = async (order: Order) => {
    const row = rows.find(({ api_id }) => api_id === order.api_id)!;
    // Five pending orders would take all checks of the minute, in every run.
    const { status, opid, message, doubtful } = await tzx_status_order(order, row, { may_use_spare: true });
    return status === 'failed' && !doubtful ? settle_recharge(order, status, opid, message) : undefined;
  };
  return lines_about(orders, NEVER_OVER, refund_if_failed, AT_ONCE);
}
