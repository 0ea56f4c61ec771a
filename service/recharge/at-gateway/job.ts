import { fetch_all } from '../../database/sql.ts';
import { lines_about } from '../../frame/cron.ts';
import { type Intent, order_made_for, rpay_expire_old, rpay_set } from './intent.ts';
import { rpay_run } from './run.ts';

/** A run that died has either made its order or left the money in the wallet. */
async function repair(intent: Intent): Promise<string> {
  const order_id = await order_made_for(intent);
  if (order_id) {
    await rpay_set(intent, ['running', 'done'], 'Recharge started.', order_id);
    return `linked to ${order_id}`;
  }
  const words = 'The recharge was interrupted. Your payment is in your wallet, please recharge again.';
  await rpay_set(intent, ['running', 'failed'], words);
  return 'interrupted';
}

const intents_where = (which: string) =>
  fetch_all<Intent & { order_id: string }>(
    `SELECT i.*, intent_id AS order_id FROM recharge_intents i WHERE ${which} ORDER BY id LIMIT 20`,
  );

/** Repairs dead runs, runs the intents that were paid while nobody looked, and expires the overdue. */
export async function job_recharge_intents(over: AbortSignal): Promise<string[]> {
  const dead = await intents_where(
    "state = 'running' AND recharge_order IS NULL AND updated_at < NOW() - INTERVAL 600 SECOND",
  );
  const repaired = await lines_about(dead, over, repair);
  const paid = await intents_where(`state = 'awaiting' AND EXISTS (
    SELECT 1 FROM paymentreq p WHERE p.orderid = i.pay_order AND p.mode = 'ONLINE' AND p.status = 'success')`);
  const run = await lines_about(paid, over, (intent) => rpay_run(intent).then(() => 'run'));
  await rpay_expire_old();
  return [...repaired, ...run];
}
