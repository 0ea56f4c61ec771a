import { fetch_all, fetch_one } from '../database/sql.ts';
import { lines_by_company } from '../frame/cron.ts';
import { is_with_nobody } from './attempts.ts';
import { forget_claims, last_claim } from './claims.ts';
import { is_theirs, type Order } from './orders.ts';
import { settle_recharge } from './outcome.ts';
import { recharge_status_from_provider } from './status.ts';
import { WAITS } from './times.ts';

type Due = Pick<Order, 'id' | 'order_id' | 'status' | 'api_id'>;

/** Younger orders may still be in the hands of the request that placed them. */
const OLD_ENOUGH = `o.time BETWEEN NOW() - INTERVAL 10 DAY AND NOW() - INTERVAL ${WAITS.settlement} SECOND`;

const COLUMNS = 'o.id, o.order_id, o.status, o.api_id';

/**
 * Orders that wait for their end, and delivered ones whose code is still to come or whose provider has said otherwise.
 * What is only a doubt (claims.ts) is asked about for two hours.
 */
const DUE = `
  SELECT ${COLUMNS} FROM recharges o WHERE o.status = 'pending' AND ${OLD_ENOUGH}
  UNION
  SELECT ${COLUMNS} FROM callback_claims c JOIN recharges o ON o.order_id = c.order_id AND o.api_id = c.api_id
  WHERE o.status = 'success' AND ${OLD_ENOUGH} AND (
    c.state = 'pending' OR (c.state = 'failed' AND (c.said <> '' OR c.received_at > NOW() - INTERVAL 2 HOUR)))`;

/** Asks the providers what became of their orders, in another order each time. */
export async function settle_pending_orders(over: AbortSignal): Promise<string[]> {
  const due = await fetch_all<Due>(`SELECT * FROM (${DUE}) due ORDER BY RAND()`);
  return lines_by_company(due, ({ api_id }) => api_id, over, settle_due_order);
}

/** Tells what happened; nothing when there is no news, or when somebody else settled the order meanwhile. */
async function settle_due_order({ id, status: known }: Due): Promise<string | undefined> {
  const order = await fetch_one<Order>('SELECT * FROM recharges WHERE id = ? AND status = ?', [id, known]);
  if (!order) return undefined;
  if (is_theirs(order)) return 'left to the older portal';
  // The provider's number is written before anything is sent to it.
  if (order.api_id === null || (known === 'pending' && (await is_with_nobody(order))))
    return settle_recharge(order, 'failed', '', '');
  // The provider may take back its answer while we act on it.
  const last = await last_claim(order);
  const { status, opid, message, ...of_complaint } = await recharge_status_from_provider(order);
  if (status === 'pending') return known === 'pending' ? 'still pending' : undefined;
  const done = await settle_recharge(order, status, opid, message, of_complaint);
  await forget_claims(order, last);
  return done;
}
