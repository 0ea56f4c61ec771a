import { execute, fetch_all, fetch_value, insert } from '../database/sql.ts';
import { throttle } from '../frame/limits.ts';
import { cut } from '../frame/text.ts';
import type { FinalState, OrderState } from '../money/order-kind.ts';
import { is_about_last } from './attempts.ts';
import { log_report } from './order-log.ts';
import type { Order } from './orders.ts';
import type { Provider, StatusCheckResult } from './providers.ts';

/**
 * What a provider says about the end of an order. `said` holds all fields of a report as a JSON object, and of
 * an answer, which the order's log has already, only the transaction.
 */
export type Claim = { state: FinalState; opid: string; message: string; said: string };

/**
 * Counts a report about an order that exists, once its proof holds where one is asked for. What strangers make up
 * counts by their address alone, or they could silence a provider.
 */
export async function count_report({ order_id }: Pick<Order, 'order_id'>, api_id: number): Promise<void> {
  await throttle(`cb:order:${api_id}:${order_id}`, 30, 3600);
  await throttle(`cb:api:${api_id}`, 1200, 60);
}

/** Keeps a proven claim for the scheduled check, whatever becomes of who hears it now. */
export const keep_claim = (
  { order_id, api_id }: Pick<Order, 'order_id' | 'api_id'>,
  { state, opid, message, said }: Omit<Claim, 'state'> & { state: OrderState },
): Promise<number> =>
  insert(
    `INSERT INTO callback_claims (order_id, api_id, state, opid, message, said, received_at)
     VALUES (?, ?, ?, ?, ?, ?, NOW())`,
    [order_id, api_id, state, cut(opid, 60), cut(message, 200), cut(said, 1500)],
  );

/** Notes that somebody denies a success. Anybody could: it is a reason to ask the provider, and nothing else. */
export const keep_doubt = (order: Pick<Order, 'order_id' | 'api_id'>): Promise<number> =>
  keep_claim(order, { state: 'failed', opid: '', message: '', said: '' });

/** Notes that a successful order has something to come from its provider, so that the scheduled check goes on asking. */
export const keep_asking = (order: Pick<Order, 'order_id' | 'api_id'>): Promise<number> =>
  keep_claim(order, { state: 'pending', opid: '', message: '', said: '' });

/** The last word that the order's provider sent about its last attempt; nothing when the order says the same. */
export async function claimed_state(order: Order, provider: Provider): Promise<StatusCheckResult | null> {
  const claims = await fetch_all<Claim & { received_at: string }>(
    `SELECT state, opid, message, said, received_at FROM callback_claims
     WHERE order_id = ? AND api_id = ? AND said <> '' ORDER BY id DESC`,
    [order.order_id, order.api_id],
  );
  for (const { state, opid, message, said, received_at } of claims) {
    if (!(await is_about_last(order, { state, said }))) continue;
    if (state === order.status.toLowerCase()) return null;
    if (said.startsWith('{')) await log_report(order, provider, said, received_at);
    return { status: state, opid, message };
  }
  return null;
}

/** The latest claim about the order, in whatever words; 0 when there is none. */
export const last_claim = async ({ order_id }: Pick<Order, 'order_id'>): Promise<number> =>
  (await fetch_value<number | null>('SELECT MAX(id) FROM callback_claims WHERE order_id = ?', [order_id])) ??
  0;

/** Once somebody has decided about the order, earlier claims must not undo it; `last` is the latest that he knew. */
export const forget_claims = (
  { order_id }: Pick<Order, 'order_id'>,
  last = Number.MAX_SAFE_INTEGER,
): Promise<number> => execute('DELETE FROM callback_claims WHERE order_id = ? AND id <= ?', [order_id, last]);

/** After ten days no order waits for them any more. */
export const forget_old_claims = (): Promise<number> =>
  execute('DELETE FROM callback_claims WHERE received_at < NOW() - INTERVAL 11 DAY');
