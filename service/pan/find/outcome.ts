import { fetch_all } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { lines_about } from '../../frame/cron.ts';
import { read_record, text_in } from '../../frame/json.ts';
import { partner_notify_order } from '../../messaging/partner-callback.ts';
import { type FinalState, type PaidOrder, paid_order } from '../../money/order-kind.ts';
import {
  ALREADY_PROCESSED,
  type Change,
  change_order,
  fail_order,
  succeed_order,
  was_sent,
} from '../../money/order-life.ts';
import { tell_buyer } from '../../money/order-news.ts';
import { later_state_in, rechpay, why_it_waits } from '../rechpay.ts';
import { find_shares, is_whole_pan, person_words, SEARCHES, type Search } from './orders.ts';

/** The provider tells no reason later. */
const FAILED = 'Request failed';

/** Calls a partner back about his search. The office may end one without a PAN, and says so in its own words. */
export const search_ended = (
  owner: Account,
  order_id: string,
  status: FinalState,
  pan = '',
  msg = status === 'success' ? 'PAN Found' : FAILED,
): void =>
  partner_notify_order(
    owner,
    'findpan',
    order_id,
    status === 'success' ? { status, opid: pan, msg, pan_no: pan } : { status, opid: '', msg },
  );

/** Tells whether this call brought the PAN. The office may have made the search a success without knowing it. */
export async function pan_found(order: PaidOrder, pan: string): Promise<boolean> {
  if (await succeed_order(order, { set: { remark: 'Accepted', pan }, shares: await find_shares(order) }))
    return true;
  const missing = { set: { pan }, only: ["COALESCE(pan, '') = ''"] } satisfies Change;
  if (!(await change_order(order, 'success', missing))) return false;
  await tell_buyer(order, 'successful');
  return true;
}

/** The service stopped, or gave up waiting, before there was an answer. An older portal's are its own. */
const is_unheard = ({ ours, logs, date_time }: Search): boolean =>
  Boolean(ours) && !read_record(String(logs ?? '')).status && was_sent('', date_time);

/** Asks the provider about one search, settles it by the answer and tells what happened. */
export async function find_pan_check(row: Search): Promise<string> {
  const answer = await rechpay('status', { txn_id: row.order_id });
  const order = await paid_order(SEARCHES, row);
  const state = later_state_in(answer, is_unheard(row));
  const pan = text_in(answer, 'results.ref_id');
  if (order && state === 'success' && is_whole_pan(pan)) {
    if (!(await pan_found(order, pan))) return ALREADY_PROCESSED;
    search_ended(order.owner, row.order_id, 'success', pan);
    return 'success';
  }
  if (!order || state !== 'failed') return why_it_waits(answer);
  const refund = `Find PAN REFUND : ${person_words(row)}`;
  if (!(await fail_order(order, { set: { remark: FAILED }, refund }))) return ALREADY_PROCESSED;
  search_ended(order.owner, row.order_id, 'failed');
  return 'failed, refunded';
}

/**
 * Searches that wait, however old, and those that the office made a success: their customers still wait for the PAN.
 * By chance, so that one that never ends holds up no other.
 */
export async function job_pan_find(limit: number, over: AbortSignal): Promise<string[]> {
  const due = await fetch_all<Search>(
    `SELECT user_id, order_id, amount, name, uid, dob, date_time, logs, ours FROM findpan
     WHERE status = 'Pending' OR (status = 'Success' AND date_time > NOW() - INTERVAL 10 DAY AND COALESCE(pan, '') = '')
     ORDER BY RAND() LIMIT ?`,
    [limit],
  );
  return lines_about(due, over, find_pan_check);
}
