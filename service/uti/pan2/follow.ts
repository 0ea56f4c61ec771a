// What shop and office do with an application that the provider has confirmed.

import { AO_FIELDS, type Pan2Receipt, type Pan2Tracked, PLACE_FIELDS } from '../../../contract/uti.ts';
import { fetch_one } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { ApiException } from '../../frame/errors.ts';
import { is_yes, read_record, text_in, value_in } from '../../frame/json.ts';
import { change_order } from '../../money/order-life.ts';
import { tell_buyer } from '../../money/order-news.ts';
import { agreed, rechpay } from '../../pan/rechpay.ts';
import { page_in, refusal_of } from '../answers.ts';
import { PAN2, type Pan2 } from './orders.ts';

export const no_application = () => new ApiException('Application Not Found!', 'NOT_FOUND');

/** One of this account's, or without an account anybody's. */
export async function confirmed_application(id: number, of?: Account): Promise<Pan2> {
  // Pending and failed applications are filtered out here, so to the caller they look the same as
  // an id that does not exist.
  const row = await fetch_one<Pan2>(
    "SELECT * FROM pancard WHERE id = ? AND status IN ('Success', 'Objection')",
    [id],
  );
  // A foreign application gets the same refusal as a missing one, so the answer does not tell a
  // shop that the id exists. A mainadmin passes for any row, as does a call without an account.
  if (!row || (of && of.usertype !== 'mainadmin' && of.id !== row.user_id)) throw no_application();
  return row;
}

/** False when it stood so already, or was refunded meanwhile. */
export async function set_objection({ order_id, user_id }: Pan2, on: boolean): Promise<boolean> {
  const order = { kind: PAN2, order_id, owner: { id: user_id } };
  // PAN2 counts both 'Success' and 'Objection' as the success state, so this switches the word
  // within that state and moves no money.
  if (!(await change_order(order, 'success', { set: { status: on ? 'Objection' : 'Success' } })))
    return false;
  // Reached after a real change only, so tracking the same objection again sends the buyer no
  // second notice.
  if (on) await tell_buyer(order, 'has an objection');
  return true;
}

/**
 * Returns only when the provider agreed; otherwise it throws, with `usual` handed over as the
 * wording for a refusal. Callers can therefore read the results without testing the answer again.
 */
async function ask(call: string, payload: Record<string, unknown>, usual = 'Not available') {
  const answer = await rechpay(call, payload);
  if (!agreed(answer)) throw refusal_of(answer, usual, 'NOT_AVAILABLE');
  return { answer, message: text_in(answer, 'message') };
}

const not_ready = (words: string) => new ApiException(`${words} Try again in a few minutes.`, 'NOT_READY');

/**
 * The provider's own id goes out under the name order_id; our order_id is not sent. While txn_id
 * is empty there is nothing to ask about, so this throws instead of calling.
 */
function at_provider({ txn_id }: Pan2) {
  if (!txn_id) throw not_ready('The application is still being created at the provider.');
  return { order_id: txn_id };
}

export async function pan2_receipt(row: Pan2): Promise<[message: string, Pan2Receipt]> {
  const { answer, message } = await ask('pancard_receipt', at_provider(row), 'Receipt not available');
  // Only a web address or inline PDF data is passed on as a link. Any other text, an empty one
  // included, becomes null.
  const pdf = text_in(answer, 'results.pan_from_pdf');
  const receipt = {
    txn_id: row.pay_ref_no,
    ref_id: row.application_no,
    pan_from_pdf: /^(https?:\/\/|data:application\/pdf[;,])/i.test(pdf) ? pdf : null,
    pan_receipt_html: text_in(answer, 'results.pan_receipt_html') || null,
  };
  return [message, receipt];
}

/** An objection that the provider tells of is noted on the application. */
export async function pan2_track(row: Pan2): Promise<[message: string, Pan2Tracked]> {
  if (!row.txn_id || !row.application_no)
    throw not_ready('The reference number is not ready yet. The application is still being processed.');
  const { answer, message } = await ask('pancard_track', { ref_id: row.application_no });
  const said = (name: string) => text_in(answer, `results.${name}`);
  const objection = is_yes(value_in(answer, 'results.objection_status'));
  // Tracking can set the objection but does not clear it: when the provider reports none, the
  // stored status stays as it is.
  if (objection) await set_objection(row, true);
  const tracked = {
    application_no: said('application_no'),
    applicant_name: said('applicant_name'),
    application_status: said('application_status'),
    objection_reason: said('objection_reason'),
    objection,
  };
  return [message, tracked];
}

async function page_of(call: string, payload: Record<string, unknown>) {
  const { answer, message } = await ask(call, payload);
  return [message, { redirect_url: page_in(answer, 'results.redirect_url') }] as const;
}

export const documents_page = (row: Pan2) => page_of('pancard_docsupload', at_provider(row));

const names_of = (whose: string) => ['last', 'first', 'middle'].map((part) => `${whose}${part}_name`);

/**
 * The stored fields that may go back to the provider for a correction. The applicant's
 * aadhaar_number is not among them, and dob travels separately, from the row.
 */
const CORRECTABLE = [
  ...['', 'father_', 'ra_'].flatMap(names_of),
  ...PLACE_FIELDS.flatMap((field) => [field, `ra_${field}`]),
  ...AO_FIELDS,
  ...['aadhaar_name', 'mobile', 'email', 'identity_proof', 'address_proof', 'dob_proof'],
  ...['income_source', 'capacity', 'verifier_name', 'verification_place'],
];

export function objection_page(row: Pan2) {
  // request_log holds the form as it was written at the sale, so the field names there must keep
  // matching CORRECTABLE, or a field silently drops out.
  const stored = Object.entries(read_record(row.request_log));
  const form_data = Object.fromEntries(stored.filter(([field]) => CORRECTABLE.includes(field)));
  return page_of('pancard_objection', { ...at_provider(row), dob: row.dob, form_data });
}
