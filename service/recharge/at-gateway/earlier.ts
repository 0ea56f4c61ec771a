// A seller begins a payment for a number anew: the window of the one before may have been closed, or paid in.

import { fetch_all } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { ApiException } from '../../frame/errors.ts';
import { error_text } from '../../frame/log.ts';
import { no_order } from '../../wallet/gateways/gateway.ts';
import { is_open } from '../../wallet/top-ups/order.ts';
import { settle_top_up } from '../../wallet/top-ups/settle.ts';
import { rpay_after_credit } from '../after-credit.ts';
import { find_intent, type Intent, rpay_set, top_up_of } from './intent.ts';
import { UNTOLD } from './kept.ts';

const paid_before = () =>
  new ApiException(
    'The payment that was begun for this number before has arrived, so nobody has to pay again. History shows the recharge; if it is not there, the money is in your wallet.',
    'DUPLICATE',
  );

async function is_paid(intent: Intent): Promise<boolean> {
  const top_up = await top_up_of(intent);
  if (!top_up || !is_open(top_up)) return top_up?.status === 'success';
  const settled = await settle_top_up(top_up, rpay_after_credit).catch((error) => {
    // Without the gateway's word the customer might pay twice.
    throw no_order(intent.gateway, error_text(error));
  });
  return settled.top_up.status === 'success';
}

/**
 * Gives the seller's earlier payments for the number that nobody has paid, also those that he has just cancelled. One
 * that is paid goes its way, and refuses.
 */
export async function unpaid_before({ id }: Account, number: string): Promise<Intent[]> {
  const earlier = await fetch_all<Intent>(
    `SELECT * FROM recharge_intents WHERE user_id = ? AND number = ?
       AND (state IN ('awaiting', 'running') OR (expires_at > NOW() AND ${UNTOLD}))`,
    [id, number],
  );
  for (const intent of earlier) if (await is_paid(intent)) throw paid_before();
  return earlier;
}

/** What is paid on it after all comes into the wallet. */
export async function replace(intent: Intent): Promise<void> {
  const words = 'You began a new payment for this number, so this one no longer starts a recharge.';
  if (await rpay_set(intent, ['awaiting', 'expired'], words)) return;
  const now = await find_intent('id = ?', intent.id);
  if (now?.state !== 'expired' && now?.state !== 'pay_failed') throw paid_before();
}
