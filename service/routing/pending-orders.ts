import { fetch_all, fetch_one } from '../database/sql.ts';
import { lines_by_company } from '../frame/cron.ts';
import { forget_claims, last_claim } from './claims.ts';
import { never_left } from './order-log.ts';
import { is_theirs, type Order, thing_sold } from './orders.ts';
import { settle_recharge } from './settlement.ts';
import { recharge_status_from_provider } from './status.ts';

type Due = Pick<Order, 'id' | 'order_id' | 'status' | 'api_id'>;

/** Younger orders may still be in the hands of the request that placed them. */
const OLD_ENOUGH = 'o.time BETWEEN NOW() - INTERVAL 10 DAY AND NOW() - INTERVAL 300 SECOND';

const COLUMNS = 'o.id, o.order_id, o.status, o.api_id';

const CLAIMED = `callback_claims c JOIN recharges o ON o.order_id = c.order_id AND o.api_id = c.api_id
  WHERE ${OLD_ENOUGH}`;

/**
 * Orders that wait for their end or their code, and those that had ended until their provider said otherwise. What is
 * only a doubt (claims.ts) is asked about for two hours, ten at a time for each seller: anybody can doubt all his orders.
 */
const DUE = `
  SELECT ${COLUMNS} FROM recharges o WHERE o.status = 'pending' AND ${OLD_ENOUGH}
  UNION
  SELECT ${COLUMNS} FROM ${CLAIMED} AND o.status = 'success' AND (c.state = 'pending' OR (c.state = 'failed' AND c.said <> ''))
  UNION
  SELECT id, order_id, status, api_id FROM (
    SELECT ${COLUMNS}, ROW_NUMBER() OVER (PARTITION BY o.user_id ORDER BY RAND()) AS turn FROM ${CLAIMED}
      AND ((o.status = 'success' AND c.state = 'failed') OR (o.status = 'failed' AND c.state = 'success'))
      AND c.said = '' AND c.received_at > NOW() - INTERVAL 2 HOUR GROUP BY o.id
  ) doubted WHERE turn <= 10`;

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
  // The provider's number is written before anything is sent to it. Or he was not reached, and then we broke off.
  if (order.api_id === null || (known === 'pending' && never_left(order)))
    return settle_recharge(order, 'failed', '', `${thing_sold(order)} Failed`);
  // The provider may take back its answer while we act on it.
  const last = await last_claim(order);
  const { status, opid, message, ...of_complaint } = await recharge_status_from_provider(order);
  if (status === 'pending') return known === 'pending' ? 'still pending' : undefined;
  const done = await settle_recharge(order, status, opid, message, of_complaint);
  await forget_claims(order, last);
  return done;
}
