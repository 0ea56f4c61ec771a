// What a shop does with an application after it has paid: come back from its page, open it again, track it.

import { fetch_one } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { company_reason } from '../../frame/company-words.ts';
import { ApiException } from '../../frame/errors.ts';
import { text_in } from '../../frame/json.ts';
import { cut } from '../../frame/text.ts';
import { change_order, state_now } from '../../money/order-life.ts';
import { agreed, rechpay, rechpay_found } from '../rechpay.ts';
import { inspay_resume, require_inspay } from './inspay.ts';
import { APPLICATIONS, type Application, is_open, opened_at } from './orders.ts';
import { nsdl_look } from './outcome.ts';

/**
 * The column goes into the SQL as text, which its two-name type allows; the value is bound. A row
 * of another shop comes back as no row at all, so callers cannot tell it from a missing one.
 */
const own_application = ({ id }: Account, column: 'id' | 'order_id', value: number | string) =>
  fetch_one<Application>(`SELECT * FROM ekycpancard WHERE ${column} = ? AND user_id = ?`, [value, id]);

/** `opid` is what the browser brought along: it is noted, and settles nothing. */
export async function nsdl_return(seller: Account, order_id: string, opid: string) {
  const row = await own_application(seller, 'order_id', order_id);
  if (!row) throw new ApiException('Record not found', 'NOT_FOUND');
  // The look comes first, so that an application which has ended is settled before the remark is
  // noted. The note is then asked for in the state `pending` only.
  await nsdl_look(row, 'nsdl_return');
  await change_order({ kind: APPLICATIONS, order_id }, 'pending', { set: { remark: cut(opid, 200) } });
  // `row` was read before the look and may be out of date, so the answer is read anew.
  return fetch_one(
    `SELECT order_id, name, dob, mobile, email, amount, ack_no, ref_id, remark, status, date_time
     FROM ekycpancard WHERE id = ?`,
    [row.id],
  );
}

/**
 * Whoever opened the application has to reopen it; `opened_at` tells which. A refusal by the
 * provider comes back as an empty page with its message, which `nsdl_resume` turns into TIMEOUT.
 * Only an application from the web throws here.
 */
async function fresh_page(row: Application): Promise<{ page: string; message: string }> {
  const opener = opened_at(row);
  if (opener === 'inspay') return inspay_resume(await require_inspay(), row.order_id);
  if (opener === 'web')
    throw new ApiException('This application type must be resumed from the web portal.', 'WEB_ONLY');
  const answer = await rechpay('nsdl_incomplete', { txn_id: row.order_id });
  const page = text_in(answer, 'results.protean_redirect');
  const opened = agreed(answer) && /^https?:\/\//i.test(page);
  return { page: opened ? page : '', message: text_in(answer, 'message') };
}

/**
 * A function, so that each throw gets an error of its own. It serves both before and after the
 * provider is asked.
 */
const not_pending = () => new ApiException('Application Not Pending!', 'NOT_PENDING');

/** The Protean page on which the customer goes on. */
export async function nsdl_resume(seller: Account, id: number): Promise<string> {
  // Another shop's application and one that has ended get the same refusal, which does not reveal
  // that the id exists.
  const row = await own_application(seller, 'id', id);
  if (!row || !is_open(row)) throw not_pending();
  const { page, message } = await fresh_page(row);
  if (!page) throw new ApiException(`Application edit time out. ${company_reason(message)}`, 'TIMEOUT');
  // Refunded while the provider was asked, it would be finished for nothing.
  if ((await state_now({ kind: APPLICATIONS, order_id: row.order_id })) !== 'pending') throw not_pending();
  return page;
}

/**
 * This goes by the acknowledgement number alone and reads no row of ours. While the provider names
 * no PAN yet, the app is given the word `Processing`.
 */
export async function nsdl_track(ack_no: string) {
  const answer = await rechpay('nsdl_track', { ack: ack_no });
  if (!rechpay_found(answer))
    throw new ApiException(company_reason(text_in(answer, 'message')) || 'Not found', 'NOT_FOUND');
  return {
    ack_no,
    status: text_in(answer, 'results.status').toUpperCase(),
    pan: text_in(answer, 'results.pan').toUpperCase() || 'Processing',
  };
}
