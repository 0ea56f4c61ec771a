import { fetch_one } from '../database/sql.ts';
import { after_response } from '../frame/answer.ts';
import { log } from '../frame/log.ts';
import type { FinalState } from '../money/order-kind.ts';
import type { Order } from './orders.ts';
import type { ProviderResult } from './providers.ts';
import { settle_recharge } from './settlement.ts';

type Waiting = {
  order_id: string;
  /** The provider that had no room for it. */
  api_id: number;
  /** What that one answered; nothing else comes of the order when it waits in vain. */
  refusal: ProviderResult;
  turn: NonNullable<ProviderResult['turn']>;
  /** Sends it, unless somebody has ended the order or moved it meanwhile. */
  send: () => Promise<ProviderResult | undefined>;
};

/**
 * Sends an order as soon as its provider has room for it. Its seller reads that it is pending, and later how it ended.
 * Until then its log says that it never left: whatever breaks off the wait, the scheduled check gives the money back.
 */
export function send_in_turn(waiting: Waiting): void {
  const ended = wait_and_send(waiting).catch((error) =>
    log('recharge', error, `${waiting.order_id} is left to the scheduled check:`),
  );
  // The service does not stop before it. What the request itself has to send goes first.
  after_response(() => after_response(() => ended));
}

async function wait_and_send({ order_id, api_id, refusal, turn, send }: Waiting): Promise<void> {
  const order = await fetch_one<Order>("SELECT * FROM recharges WHERE order_id = ? AND status = 'pending'", [
    order_id,
  ]);
  if (!order) return;
  const answer = ((await turn(order)) && (await send())) || refusal;
  const { status, opid, message, txnid: txn_id } = answer;
  if (status === 'Pending') return;
  await settle_recharge({ ...order, api_id, txn_id }, status.toLowerCase() as FinalState, opid, message);
}
