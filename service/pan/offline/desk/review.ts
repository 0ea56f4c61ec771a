// The office reads an application field by field, and corrects what the shop typed wrong.

import { FIXED_FIELDS, type Review } from '../../../../contract/pan-offline.ts';
import { insertion } from '../../../database/insertion.ts';
import { atomic, changes_row, insert } from '../../../database/sql.ts';
import type { Account } from '../../../frame/account.ts';
import { acting, confirmed } from '../../../frame/acting.ts';
import { admin_log } from '../../../frame/admin-log.ts';
import { ApiException, bad_input, out } from '../../../frame/answer.ts';
import { now } from '../../../frame/clock.ts';
import { input } from '../../../frame/input.ts';
import { text_in, value_in } from '../../../frame/json.ts';
import { may } from '../../../frame/staff.ts';
import { staff_mask_id } from '../../../frame/staff-mask.ts';
import { without_markup } from '../../../frame/text.ts';
import { type Application, stored_form } from '../applications.ts';
import { form_choices, form_columns, paam_form } from '../form.ts';
import { paam_proofs, proofs_in } from '../paam/proofs.ts';
import { named_application } from './work.ts';

/**
 * Staff without the kyc_full right see these fields masked. A field that is not named here is
 * shown in full to whoever may open the form.
 */
const ID_NUMBERS = ['aadhaar_number', 'ra_aadhaar', 'pan_number', 'ra_pan'];

function paam_review_form(application: Application, full: boolean): Review['form'] {
  const form = stored_form(application);
  const shown = (field: string) =>
    full || !ID_NUMBERS.includes(field) ? text_in(form, field) : staff_mask_id(text_in(form, field));
  return Object.fromEntries(Object.keys(form).map((field) => [field, shown(field)]));
}

/**
 * The list of proofs is a help and not a condition: if it cannot be had, the review still opens
 * with what proofs_in makes of an empty answer. can_edit tests the same status that
 * paam_review_save insists on.
 */
export async function paam_form_get() {
  const [by, application] = [await acting(), await named_application()];
  const review: Review = {
    form: paam_review_form(application, await may(by, 'kyc_full')),
    ...form_choices(),
    proofs: await paam_proofs().catch(() => proofs_in({})),
    can_edit: application.status === 'Success' && (await may(by, 'nsdl_edit')),
  };
  return out(true, 'OK', review);
}

/** Gives the names of the fields that differ now. The old form is kept. */
export async function paam_review_save(
  application: Application,
  changes: unknown,
  by: Pick<Account, 'id'>,
): Promise<string[]> {
  // The saved text is kept exactly as it was read, because it serves twice below: as the test that
  // nobody saved in between, and as the old form in the history.
  const { id, order_id, kind, status, request_log: before } = application;
  if (status !== 'Success') throw bad_input('Only a successful (submitted) application can be corrected.');
  const stored = stored_form(application);
  if (Object.keys(stored).length === 0)
    throw new ApiException('The saved form of this application is not readable.', 'NOT_FOUND');
  // A field counts only if the stored form has it, it is not fixed, and its new value is a string
  // or a number. Anything else is passed over without an error: a mobile sent as null keeps the
  // stored mobile.
  const is_changed = (field: string) =>
    field in stored &&
    !FIXED_FIELDS.includes(field) &&
    ['string', 'number'].includes(typeof value_in(changes, field));
  // The form is built anew as a whole, with the stored value wherever no change was accepted, so a
  // partial set of changes still gives a complete form.
  const form = await paam_form(kind, (field) =>
    without_markup(text_in(is_changed(field) ? changes : stored, field)),
  );
  // The comparison is with the finished form, so a value that paam_form or without_markup altered
  // counts as changed even if the office did not send it.
  const changed = Object.keys(form).filter((field) => text_in(form, field) !== text_in(stored, field));
  if (changed.length === 0) return [];

  const { name, mobile, request_log } = form_columns(order_id, form);
  // The new form and the history row are written together or not at all. If two people opened the
  // same form, the second save no longer finds the old request_log and ends in BUSY. BINARY makes
  // that test exact, where a collation might take "Ravi" and "RAVI" for equal. The emptied proc
  // puts an application that is not on hold back among those to do.
  await atomic(async () => {
    const written = await changes_row(
      `UPDATE paam_apps SET name = ?, mobile = ?, request_log = ?, proc = '', prefill_dirty = 1,
         remark = 'Corrected by office', updated_at = ? WHERE id = ? AND request_log = BINARY ?`,
      [name, mobile, request_log, now(), id, before],
    );
    if (!written) throw new ApiException('This application changed just now. Open it again.', 'BUSY');
    await insert(
      ...insertion('paam_form_history', { order_id, form: before, changed_by: by.id, changed_at: now() }),
    );
  });
  return changed;
}

export async function paam_form_save() {
  const [by, application] = [await confirmed(), await named_application()];
  const fields = await paam_review_save(application, input().changes, by);
  if (fields.length === 0) return out(true, 'Nothing changed.');
  // The log gets the names of the changed fields and not their values.
  await admin_log(by, 'paam_form_save', application.order_id, { fields });
  // For the message only: ra_aadhaar becomes "guardian aadhaar", while the answer's changed list
  // keeps the real field names.
  const named = fields.map((field) => field.replace(/^ra_/, 'guardian ').replaceAll('_', ' '));
  return out(true, `Saved: ${named.join(', ')}. Press Process to send it to PAAM.`, { changed: fields });
}
