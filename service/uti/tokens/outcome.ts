import { short_rupees } from '../../../contract/money.ts';
import { fitting } from '../../database/columns.ts';
import { execute, fetch_all } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { now, seconds_since } from '../../frame/clock.ts';
import { company_reason } from '../../frame/company-words.ts';
import { lines_about } from '../../frame/cron.ts';
import { write_json } from '../../frame/json.ts';
import { cut } from '../../frame/text.ts';
import { partner_notify_order } from '../../messaging/partner-callback.ts';
import { type FinalState, type OrderState, order_with_buyer } from '../../money/order-kind.ts';
import { ALREADY_PROCESSED, fail_order, succeed_order } from '../../money/order-life.ts';
import { later_state } from '../../pan/said.ts';
import { NO_ANSWER } from '../answers.ts';
import { COUPONS, type Coupons, coupon_commission } from './orders.ts';
import { panmitra_configured, panmitra_get } from './panmitra.ts';

/** Calls a partner back about his tokens. */
export const coupons_ended = (
  owner: Account,
  { order_id, qty }: Coupons,
  status: FinalState,
  message: string,
): void => {
  const msg =
    company_reason(message) || (status === 'success' ? 'Coupon purchased' : 'Coupon purchase failed');
  partner_notify_order(owner, 'coupon', order_id, { status, opid: '', msg, qty: String(qty) });
};

/** Ends a pending order and tells what happened; null when it had ended before. */
export async function settle_coupon(
  row: Coupons,
  decision: FinalState,
  message: string,
  refund?: string,
): Promise<string | null> {
  const order = await order_with_buyer(COUPONS, row);
  const set = { remark: cut(message, 200) };
  const moved =
    decision === 'success'
      ? await succeed_order(order, { set, shares: await coupon_commission(order, row) })
      : await fail_order(order, {
          set,
          refund: refund ?? `Token failed, refund Rs.${short_rupees(order.price)}`,
        });
  if (!moved) return null;
  coupons_ended(order.owner, row, decision, message);
  return decision === 'success' ? 'pending -> success' : 'pending -> failed, refunded';
}

type Status = { status: OrderState; message: string };

async function coupon_status_from_provider({ order_id, ref_id }: Coupons): Promise<Status> {
  const waits = (message: string): Status => ({ status: 'pending', message });
  if (!ref_id) return waits('no provider reference yet');
  if (!(await panmitra_configured())) return waits('token provider is not configured');
  const answer = await panmitra_get('coupon_status.php', { order_id: ref_id });
  const { json, message } = answer;
  if (!json) return waits(answer.error || 'no answer');
  const line = `\n${now()} status check: ${cut(write_json(json), 600)}`;
  await execute(
    "UPDATE couponreq SET coupon_buy_log = CONCAT(COALESCE(coupon_buy_log, ''), ?) WHERE order_id = ?",
    [fitting('couponreq.coupon_buy_log', line), order_id],
  );
  // A refused key is answered "FAILED" too, but names no order.
  const names_it = answer.said('order_id') !== '';
  const said = { ...answer, word: answer.status, reason: message, names_it };
  return { status: later_state(said), message };
}

/** Asks the provider about one order, settles it by the answer and tells what happened. */
export async function coupon_check(row: Coupons): Promise<string> {
  const { status, message } = await coupon_status_from_provider(row);
  if (status === 'pending') return 'still pending';
  return (await settle_coupon(row, status, message)) ?? ALREADY_PROCESSED;
}

/** Of what may have been delivered, the office has a day to find out. */
const given_up_after = ({ remark }: Coupons): number => (remark === NO_ANSWER ? 86_400 : 3600);

/** The same, and an order without a number there is given up in the end. An older portal's are left to it. */
export async function coupon_look(row: Coupons): Promise<string> {
  if (row.ref_id) return coupon_check(row);
  if (!row.ours) return 'left to the older portal';
  if (seconds_since(row.date_time) <= given_up_after(row)) return 'waiting for a reference';
  return (await settle_coupon(row, 'failed', 'No provider reference')) ?? ALREADY_PROCESSED;
}

/** By chance, so that an order that never ends holds up no other. */
export async function job_coupons(limit: number, over: AbortSignal): Promise<string[]> {
  const due = await fetch_all<Coupons>(
    `SELECT order_id, user, qty, rate, amount, date_time, remark, ref_id, ours FROM couponreq WHERE status = 'pending'
       AND date_time BETWEEN NOW() - INTERVAL 14 DAY AND NOW() - INTERVAL 10 MINUTE ORDER BY RAND() LIMIT ?`,
    [limit],
  );
  return lines_about(due, over, coupon_look);
}
