/*
 * Settles pending applications by asking the provider how they stand. The job draws a random batch
 * and runs the check on each row; the check ends the order with shares or a refund, or leaves it
 * waiting, and returns words for the log. An order may be settled elsewhere during the call, so
 * the result of each settling call decides what is reported.
 */
import { fetch_all } from '../../database/sql.ts';
import { lines_about } from '../../frame/cron.ts';
import { paid_order } from '../../money/order-kind.ts';
import { ALREADY_PROCESSED, fail_order, succeed_order } from '../../money/order-life.ts';
import { later_state_in, rechpay, why_it_waits } from '../../pan/rechpay.ts';
import { numbers_in, PAN2, type Pan2, refund_words } from './orders.ts';
import { pancard_shares } from './prices.ts';

/** Asks the provider about one application, settles it by the answer and tells what happened. */
export async function pan2_check(row: Pan2): Promise<string> {
  if (!row.txn_id) return 'no provider order id, waiting for admin';
  const answer = await rechpay('pancard_status', { order_id: row.txn_id });
  const order = await paid_order(PAN2, row);
  const state = later_state_in(answer);
  if (!order || state === 'pending') return why_it_waits(answer);

  // Without a usable number in the answer, the stored application number is kept, so it is not
  // lost when the order ends.
  const { pay_ref_no, application_no = row.application_no } = numbers_in(answer);
  if (state === 'success') {
    const shares = await pancard_shares(order, { ...row, application_no });
    const moved = await succeed_order(order, { set: { pay_ref_no, application_no }, shares });
    return moved ? 'success' : ALREADY_PROCESSED;
  }
  const end = { set: { application_no }, refund: refund_words(row.amount, row.name) };
  return (await fail_order(order, end)) ? 'failed, refunded' : ALREADY_PROCESSED;
}

/** PAN 2.0 has no webhook. By chance, so that an application that never ends holds up no other. */
export async function job_pan_uti(limit: number, over: AbortSignal): Promise<string[]> {
  // pan2_check gets just these columns, so a field it newly needs must be selected here as well.
  const due = await fetch_all<Pan2>(
    `SELECT user_id, order_id, txn_id, application_no, mode, name, amount FROM pancard
     WHERE status = 'Pending' ORDER BY RAND() LIMIT ?`,
    [limit],
  );
  return lines_about(due, over, pan2_check);
}
