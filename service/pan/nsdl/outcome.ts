import { fetch_all } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { AT_ONCE, by_chance, lines_about, MOST_ASKED } from '../../frame/cron.ts';
import { log } from '../../frame/log.ts';
import { cut } from '../../frame/text.ts';
import { partner_notify_order } from '../../messaging/partner-callback.ts';
import { type FinalState, type OrderState, paid_order } from '../../money/order-kind.ts';
import { ALREADY_PROCESSED, fail_order, succeed_order, was_sent } from '../../money/order-life.ts';
import { nsdl_provider_status } from './inspay.ts';
import { APPLICATIONS, type Application, is_open, nsdl_shares, OPENED_AT, opened_at } from './orders.ts';

type Ended = Pick<Application, 'order_id' | 'mobile'>;

/** Calls a partner back about his application. */
export const application_ended = (
  owner: Account,
  { order_id, mobile: number }: Ended,
  status: FinalState,
  opid: string,
  msg = status === 'success' ? 'Application successful' : 'Application failed',
): void => partner_notify_order(owner, 'nsdl', order_id, { status, opid, msg, number });

/** Ends an application as InsPay's status answer says, and tells what happened. */
export async function nsdl_settle(row: Application, status: OrderState, opid: string): Promise<string> {
  const order = await paid_order(APPLICATIONS, row);
  if (!order) return 'user not found';
  if (status === 'pending') return 'still pending';
  const remark = cut(opid, 200);
  if (status === 'success') {
    const shares = await nsdl_shares(order, row.name);
    if (!(await succeed_order(order, { set: { ack_no: remark, remark }, shares }))) return ALREADY_PROCESSED;
    application_ended(order.owner, row, 'success', remark);
    return 'pending -> success, commissions paid';
  }
  if (!(await fail_order(order, { set: { remark }, refund: `NSDL EKYC PAN REFUND: ${remark}` })))
    return ALREADY_PROCESSED;
  application_ended(order.owner, row, 'failed', '', remark || undefined);
  return 'pending -> failed, refunded';
}

export const inspay_knows = (row: Application): boolean =>
  opened_at(row) === 'inspay' && was_sent(row.response, row.date_time);

/** Asks InsPay about one of its applications, and settles it by the answer. */
export async function nsdl_check(row: Application): Promise<string> {
  const { order_id, date_time, response, ours } = row;
  // The service stopped before there was an answer. An older portal's are its own.
  const unheard = Boolean(ours) && !response && was_sent(response, date_time);
  const { status, opid } = await nsdl_provider_status(order_id, unheard);
  return nsdl_settle(row, status, opid);
}

/**
 * A browser or a webhook has named the application; what it says about it counts for nothing. Never fails: what goes
 * wrong here is left to the job.
 */
export async function nsdl_look(row: Application, tag: string): Promise<void> {
  if (!is_open(row) || !inspay_knows(row)) return;
  await nsdl_check(row).catch((error: unknown) => log(tag, error, `${row.order_id}:`));
}

/** Applications of which no news came for half an hour. Many are never finished by their customers. */
export async function job_pan_nsdl3(over: AbortSignal): Promise<string[]> {
  const due = await fetch_all<Application>(
    `SELECT id, user_id, order_id, name, mobile, amount, response, date_time, ours FROM ekycpancard
     WHERE status = 'Pending' AND date_time <= NOW() - INTERVAL 1800 SECOND AND is_prime = ?
     ORDER BY ${by_chance('date_time')} LIMIT ?`,
    [OPENED_AT.inspay, MOST_ASKED],
  );
  return lines_about(due, over, nsdl_check, AT_ONCE);
}
