// Applications that the older web portal opened. A status service of their own knows how they ended.

import { fetch_all } from '../../database/sql.ts';
import { outside } from '../../frame/config.ts';
import { AT_ONCE, by_chance, lines_about, MOST_ASKED } from '../../frame/cron.ts';
import { http_post_json } from '../../frame/http.ts';
import { text_in } from '../../frame/json.ts';
import { secret } from '../../frame/secrets.ts';
import { cut } from '../../frame/text.ts';
import { paid_order } from '../../money/order-kind.ts';
import { ALREADY_PROCESSED, fail_order, succeed_order } from '../../money/order-life.ts';
import { state_said } from '../said.ts';
import { APPLICATIONS, type Application, nsdl_shares, OPENED_AT } from './orders.ts';

/** Which setting is missing; nothing when the service can be asked. */
async function not_set_up(): Promise<string | undefined> {
  // The key is tested before the address, so when both are missing only the key is named. Each
  // call looks anew, which lets a setting that was added later take effect on the next try.
  if (!(await secret('nsdl_status_key'))) return 'nsdl_status_key is not set in the local configuration';
  return outside('nsdl_status') ? undefined : 'addresses.nsdl_status is not set in the local configuration';
}

/** Asks about one application and settles it by the answer. Tells what happened; nothing when its seller is gone. */
export async function nsdl_web_check(row: Application): Promise<string | undefined> {
  const missing = await not_set_up();
  if (missing) return missing;
  const question = { api_key: await secret('nsdl_status_key'), order_id: row.order_id };
  const answer = await http_post_json(`${outside('nsdl_status')}/api/nsdl/txn_status`, question, [], 60);
  const said = (path: string) => cut(text_in(answer, path), 200);
  // The outer status says only whether the question was answered; how the application ended stands
  // in data.txn_status. Anything but SUCCESS leaves the row pending, so the job can ask again.
  if (said('status') !== 'SUCCESS') return said('message') || 'no answer';
  const order = await paid_order(APPLICATIONS, row);
  if (!order) return undefined;

  const ack_no = said('data.ack_no');
  const state = state_said(said('data.txn_status'));
  if (state === 'success') {
    const end = { set: { ack_no, remark: said('message') }, shares: await nsdl_shares(order, row.name) };
    // A false result means that the application had already been ended elsewhere, so the shares
    // worked out above are not reported as paid.
    return (await succeed_order(order, end)) ? 'success' : ALREADY_PROCESSED;
  }
  // Only a clear failure may lead to the refund below. An unknown or empty word counts as pending.
  if (state !== 'failed') return 'still pending';
  const remark = said('data.err_msg');
  const end = { set: { ack_no, remark }, refund: `NSDL EKYC PAN REFUND: ${remark}` };
  return (await fail_order(order, end)) ? 'failed, refunded' : ALREADY_PROCESSED;
}

export async function job_pan_nsdl(over: AbortSignal): Promise<string[]> {
  // Tested once here as well, so that a missing setting gives one line and not the same line for
  // each application.
  const missing = await not_set_up();
  if (missing) return [missing];
  // COALESCE is needed for rows without is_prime: in SQL, NULL NOT IN (1, 3) is not true, and they
  // would never be asked about. Applications younger than 20 minutes are left out.
  const due = await fetch_all<Application>(
    `SELECT id, user_id, order_id, name, amount FROM ekycpancard
     WHERE status = 'Pending' AND date_time <= NOW() - INTERVAL 1200 SECOND AND COALESCE(is_prime, 0) NOT IN (?, ?)
     ORDER BY ${by_chance('date_time')} LIMIT ?`,
    [OPENED_AT.rechpay, OPENED_AT.inspay, MOST_ASKED],
  );
  return lines_about(due, over, nsdl_web_check, AT_ONCE);
}
