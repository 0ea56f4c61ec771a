// The app's side of an application: what it asks for, what it is answered, and its history.

import { rupees } from '../../../contract/money.ts';
import {
  APPLICATION_MODES,
  APPLICATION_TYPES,
  type ApplicationMode,
  type ApplicationType,
} from '../../../contract/pan.ts';
import { is_contact } from '../../accounts/contact.ts';
import { fetch_all, type Row } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { type Answer, bad_input, out } from '../../frame/answer.ts';
import { asked_rows, asked_status } from '../../frame/asked-rows.ts';
import { company_reason } from '../../frame/company-words.ts';
import { param, report_page } from '../../frame/input.ts';
import { own } from '../../frame/json.ts';
import { attach_balances } from '../../money/balances.ts';
import type { Applicant, Applied } from './apply.ts';
import { is_open } from './orders.ts';

/**
 * Nothing is returned until each check has passed. The mode is upper-cased before its lookup and
 * the type is not, so `ekyc` is accepted while `New_Pan` is refused.
 */
export function asked_application(): Applicant {
  const mode = param('application_mode', 'EKYC').toUpperCase();
  const type = param('application_type', 'new_pan');
  // Empty parts drop out before the join: with a last name only, the result is `Kale`, without
  // leading blanks.
  const name = [param('first_name'), param('middle_name'), param('last_name')].filter(Boolean).join(' ');
  const [dob, gender, mobile, email] = [param('dob'), param('gender'), param('mobile'), param('email')];
  // The casts below rest on this lookup. It has to go by own keys, since a word like `constructor`
  // is found on plain objects by inheritance.
  const known = own(APPLICATION_MODES, mode) && own(APPLICATION_TYPES, type);
  const fits = name.length <= 255 && dob.length <= 30 && gender.length <= 20;
  // The last name is asked for by itself, because the joined name is not empty when only a first
  // name came.
  if (!known || !fits || !param('last_name') || !dob || !gender) throw bad_input('Invalid input');
  if (!is_contact(mobile, email) || email.length > 254) throw bad_input('Invalid mobile number or email.');
  const kind = { mode: mode as ApplicationMode, type: type as ApplicationType };
  return { ...kind, name, dob, gender, mobile, email: email.toLowerCase() };
}

export function application_answer(applied: Applied, return_page: string): Answer {
  const { order_id, state, page, message, balance } = applied;
  if (state === 'failed')
    return out(false, `Authorization Failed, ${company_reason(message)}`, { order_id, state });
  // The app gets either a page to open or the bare state, never both; an empty page counts as
  // none.
  const next = page ? { redirect: page } : { state };
  return out(true, 'Transaction Successful', { order_id, ...next, return_page, balance: rupees(balance) });
}

/**
 * While it waits, its remark is InsPay's word for our programs, or whatever a browser brought back. Later it repeats the
 * acknowledgement.
 */
function told_remark({ status, remark, ack_no }: Row): string {
  if (is_open({ status: String(status) })) return 'Not finished on the Protean page yet';
  // A remark that equals the acknowledgement number would show the same thing twice, so it is left
  // empty.
  return remark === ack_no ? '' : company_reason(String(remark ?? ''));
}

const MODE_WORDS = { EKYC: 'EKYC · Instant PAN', ESIGN: 'ESIGN · Scan based' };

/**
 * Kind and mode are read back out of the stored opening address: `/nsdl/correction?...&mode=EKYC`
 * gives `Correction` and `EKYC · Instant PAN`. The address itself is taken out of the row here and
 * must not be spread back in, or it would reach the app. Without a match both words are empty; an
 * unlisted mode is shown as it was found.
 */
function with_kind_and_mode({ encrypted_data, ...row }: Row) {
  const [, type = ''] = /\/nsdl\/(new_pan|correction)/.exec(String(encrypted_data).toLowerCase()) ?? [];
  const [, mode = ''] = /[?&]MODE=(\w+)/.exec(String(encrypted_data).toUpperCase()) ?? [];
  return {
    ...row,
    remark: told_remark(row),
    application_type: own(APPLICATION_TYPES, type) ?? '',
    application_mode: own(MODE_WORDS, mode) ?? mode,
  };
}

export async function application_history(seller: Account) {
  const searched = ["CONCAT_WS(' ', order_id, name, mobile, ack_no)"];
  const own = ['user_id = ?', seller.id] as const;
  // The values stand in the order of the placeholders in `where`, so limit and offset have to be
  // appended after them.
  const [where, ...values] = asked_rows('date_time', searched, own, asked_status('status'));
  const { limit, offset } = report_page();
  // The id decides between applications of the same second, so that paging neither repeats nor
  // skips one.
  const rows = await fetch_all(
    `SELECT id, order_id, date_time, type, name, dob, gender, mobile, email, amount, old_balance, new_balance,
       ack_no, ref_id, remark, status, is_prime, encrypted_data
     FROM ekycpancard WHERE ${where} ORDER BY date_time DESC, id DESC LIMIT ? OFFSET ?`,
    [...values, limit, offset],
  );
  const balances = { opening: 'old_balance', closing: 'new_balance' };
  return attach_balances(rows.map(with_kind_and_mode), seller.username, 'order_id', balances);
}
