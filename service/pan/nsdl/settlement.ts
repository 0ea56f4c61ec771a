import { fetch_all } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { seconds_since } from '../../frame/clock.ts';
import { AT_ONCE, by_chance, lines_about, MOST_ASKED } from '../../frame/cron.ts';
import { log } from '../../frame/log.ts';
import { cut } from '../../frame/text.ts';
import { partner_notify_order } from '../../messaging/partner-callback.ts';
import { type FinalState, order_state, paid_order } from '../../money/order-kind.ts';
import {
  ALREADY_PROCESSED,
  change_order,
  fail_order,
  succeed_order,
  was_sent,
} from '../../money/order-life.ts';
import { type NsdlStatus, nsdl_provider_status } from './inspay.ts';
import { APPLICATIONS, type Application, nsdl_shares, OPENED_AT, opened_at } from './orders.ts';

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
export async function nsdl_settle(row: Application, status: NsdlStatus, opid: string): Promise<string> {
  const order = await paid_order(APPLICATIONS, row);
  if (!order) return 'user not found';
  if (status === 'Pending' || status === 'Unknown') return 'still pending';
  const remark = cut(opid, 200);
  if (status === 'Success') {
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
  opened_at(row) === 'inspay' && was_sent(row.response, String(row.date_time));

/** The service stopped before it could send it, so that its customer never had a page. An older portal's are its own. */
const was_lost = ({ ours, response, date_time }: Application): boolean =>
  Boolean(ours) && !response && seconds_since(String(date_time)) >= 1800;

/** Asks InsPay about one of its applications, and settles it by the answer. */
export async function nsdl_check(row: Application): Promise<string> {
  const { status, opid } = await nsdl_provider_status(row.order_id);
  if (status === 'Unknown' && was_lost(row))
    return nsdl_settle(row, 'Failure', 'The application was not sent');
  return nsdl_settle(row, status, opid);
}

/** The customer can finish his page also after the office has ended the application. No money moves; its number is kept. */
async function keep_late_number({ order_id }: Application, ended: FinalState): Promise<void> {
  const { status, opid } = await nsdl_provider_status(order_id);
  if (status !== 'Success' || !opid) return;
  const ack_no = cut(opid, 200);
  const remark = ended === 'failed' ? cut(`Finished after its refund, number ${ack_no}`, 200) : undefined;
  await change_order({ kind: APPLICATIONS, order_id }, ended, { set: { ack_no, remark } });
}

/**
 * A browser or a webhook has named the application; what it says about it counts for nothing. Never fails: what goes
 * wrong here is left to the job.
 */
export async function nsdl_look(row: Application, tag: string): Promise<void> {
  const state = order_state(APPLICATIONS, row.status);
  if (!state || !inspay_knows(row) || (state !== 'pending' && row.ack_no)) return;
  const news = state === 'pending' ? nsdl_check(row) : keep_late_number(row, state);
  await news.catch((error: unknown) => log(tag, error, `${row.order_id}:`));
}

/** Applications of which no news came for half an hour. Many are never finished by their customers. */
export async function job_pan_nsdl3(over: AbortSignal): Promise<string[]> {
  const due = await fetch_all<Application>(
    `SELECT id, user_id, order_id, name, mobile, amount, ours, response, date_time FROM ekycpancard
     WHERE status = 'Pending' AND date_time <= NOW() - INTERVAL 1800 SECOND AND is_prime = ?
     ORDER BY ${by_chance('date_time')} LIMIT ?`,
    [OPENED_AT.inspay, MOST_ASKED],
  );
  return lines_about(due, over, nsdl_check, AT_ONCE);
}
