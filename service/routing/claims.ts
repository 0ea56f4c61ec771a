import { execute, fetch_all, insert } from '../database/sql.ts';
import { cut } from '../frame/text.ts';
import { backup_mark } from './dispatch.ts';
import type { FinalState } from './moves.ts';
import type { Order } from './orders.ts';
import type { StatusCheckResult } from './providers.ts';

/** What a provider's callback says about an order; `said` holds all its fields. */
export type Claim = { state: FinalState; opid: string; message: string; said: string };

/**
 * An operator's backup may be its main provider with another code. Then a failure can be the old news of the
 * first attempt, unless the callback names the transaction of the second.
 */
export function speaks_of_last_attempt(
  { order_id, api_id, txn_id, request_log }: Order,
  { state, said }: Pick<Claim, 'state' | 'said'>,
): boolean {
  const asked_twice = api_id !== null && request_log.includes(backup_mark(api_id, api_id));
  return state === 'success' || !asked_twice || (txn_id !== order_id && said.includes(`"${txn_id}"`));
}

/** Keeps a proven claim about an order that its own request may still be settling. */
export const keep_claim = (order: Order, { state, opid, message, said }: Claim): Promise<number> =>
  insert(
    `INSERT INTO callback_claims (order_id, api_id, state, opid, message, said, received_at)
     VALUES (?, ?, ?, ?, ?, ?, NOW())`,
    [order.order_id, order.api_id, state, cut(opid, 60), cut(message, 200), cut(said, 1500)],
  );

/** The last word that the order's provider sent about its last attempt. */
export async function claimed_state(order: Order): Promise<StatusCheckResult | null> {
  const claims = await fetch_all<Claim>(
    'SELECT state, opid, message, said FROM callback_claims WHERE order_id = ? AND api_id = ? ORDER BY id DESC',
    [order.order_id, order.api_id],
  );
  const claim = claims.find((one) => speaks_of_last_attempt(order, one));
  return claim ? { status: claim.state, opid: claim.opid, message: claim.message } : null;
}

/** After ten days no order waits for them any more. */
export const forget_old_claims = (): Promise<number> =>
  execute('DELETE FROM callback_claims WHERE received_at < NOW() - INTERVAL 11 DAY');
