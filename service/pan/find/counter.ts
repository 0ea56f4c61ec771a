// The app's side of a search: what it asks for, what it is answered, and its history.

import { rupees } from '../../../contract/money.ts';
import { fetch_all } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { type Answer, bad_input, out } from '../../frame/answer.ts';
import { company_reason } from '../../frame/company-words.ts';
import { param, report_days, report_page } from '../../frame/input.ts';
import { attach_balances } from '../../money/balances.ts';
import { masked_aadhaar, type Person, type Search } from './orders.ts';
import type { Searched } from './search.ts';

/**
 * Refuses with one message whichever field is wrong. The Aadhaar number must be 12 digits with
 * nothing between them, so 80001111220 fails with its 11. The date of birth is held only to 1 to
 * 30 characters, in whatever form it is typed.
 */
export function asked_person(): Person {
  const [name, uid, dob] = [param('name'), param('uid'), param('dob')];
  if (!name || name.length > 255 || !dob || dob.length > 30 || !/^\d{12}$/.test(uid))
    throw bad_input('Enter name, date of birth and a valid 12 digit Aadhaar number.');
  return { name, uid, dob };
}

export function search_answer({ order_id, state, pan, message, unclear, ...searched }: Searched): Answer {
  const balance = rupees(searched.balance);
  if (state === 'success') return out(true, 'Successfully!', { order_id, state, pan_no: pan, balance });
  // `balance` was taken right after the debit, so a refunded search leaves it out.
  if (state === 'failed') return out(false, `Failed! ${company_reason(message)}`, { order_id, state });
  // Still pending although the status is false: the debit stands, and the job goes on asking.
  if (unclear) return out(false, `Error! ${company_reason(message)}`, { order_id, state });
  return out(true, 'Request accepted. Result will be shown in history.', { order_id, state, balance });
}

/** A search that was refunded keeps its PAN to itself. */
export async function search_history(seller: Account) {
  const { from, to } = report_days();
  const { limit, offset } = report_page();
  // The `id` settles the order of rows with equal times, so that a row does not move between
  // pages.
  const rows = await fetch_all<Search>(
    `SELECT order_id, date_time, name, uid, dob, IF(status = 'Success', pan, '') AS pan, amount, remark, status
     FROM findpan WHERE user_id = ? AND date_time BETWEEN ? AND ? ORDER BY date_time DESC, id DESC LIMIT ? OFFSET ?`,
    [seller.id, `${from} 00:00:00`, `${to} 23:59:59`, limit, offset],
  );
  // The remark may hold the provider's own words, so it passes through `company_reason`; a null
  // one becomes empty text.
  const masked = rows.map((row) => ({
    ...row,
    uid: masked_aadhaar(row.uid),
    remark: company_reason(String(row.remark ?? '')),
  }));
  return attach_balances(masked, seller.username);
}
