// The desk has put an application on hold, and its member sends it again for a fee.

import type { Paise } from '../../../contract/money.ts';
import { atomic, changes_row, execute, fetch_value } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { now } from '../../frame/clock.ts';
import { ApiException, bad_input } from '../../frame/errors.ts';
import { param } from '../../frame/input.ts';
import { log } from '../../frame/log.ts';
import { cut } from '../../frame/text.ts';
import { wallet_move } from '../../money/ledger.ts';
import { refund_order } from '../../money/once.ts';
import {
  type Application,
  application_by_id,
  type Form,
  OFFLINE_APPLICATIONS,
  own_application,
  stored_form,
} from './applications.ts';
import { all_there, type Files, paam_docs_get, paam_docs_save, uploaded_files } from './files.ts';
import { applicant_name, form_columns, paam_form } from './form.ts';
import { paam_push_update } from './paam/later-calls.ts';

const { mode } = OFFLINE_APPLICATIONS;

/**
 * The search is by owner too, so another member's order gets the same answer as one that is not on
 * hold.
 */
export async function held_application(member: Account, order_id: string): Promise<Application> {
  const application = await own_application(member, order_id);
  if (application?.status !== 'Success' || !application.hold)
    throw new ApiException('This application is not on hold.', 'NOT_ON_HOLD');
  return application;
}

type Correction = { form: Form; files: Files };

/** The request's form and files. A correction stays the same person's, or a small fee would buy another application. */
export async function checked_correction(held: Application): Promise<Correction> {
  // Only the PAN in the request is put into capitals; the stored one is compared as it stands.
  if (held.kind === 'csf' && param('pan_number').toUpperCase() !== held.pan_number)
    throw bad_input('The PAN of a correction cannot be changed.');
  const form = await paam_form(held.kind);
  const { aadhaar_number } = stored_form(held);
  if (aadhaar_number && aadhaar_number !== form.aadhaar_number)
    throw bad_input(
      'The Aadhaar number of an application cannot be changed. Start a new application instead.',
    );
  const stored = await paam_docs_get(held.order_id);
  // The callback offers the stored file of the same name, and the set is judged as a whole
  // afterwards.
  const files = await uploaded_files((which) => stored[which]);
  if (!all_there(files)) throw bad_input('Photo, signature and documents PDF are all needed.');
  return { form, files };
}

/** Lifts the hold, takes the fee and stores what was sent. Gives the fee's reference, which every attempt has anew. */
const pay_for_correction = (
  member: Account,
  { id, order_id }: Application,
  { form, files }: Correction,
  fee: Paise,
) =>
  atomic(async () => {
    const { name, mobile, aadhaar_tail, request_log } = form_columns(order_id, form);
    // The condition hold = 1 decides between two requests sent at once: the second changes no row
    // and stops at DUPLICATE before a fee is taken. Emptying proc and setting prefill_dirty also
    // put the application back into the desk's queue.
    const lifted = await changes_row(
      `UPDATE paam_apps SET hold = 0, hold_count = hold_count + 1, remark = 'Corrected by customer', proc = '',
         prefill_dirty = 1, name = ?, mobile = ?, aadhaar_tail = ?, request_log = ?, updated_at = ?
       WHERE id = ? AND hold = 1`,
      [name, mobile, aadhaar_tail, request_log, now(), id],
    );
    if (!lifted) throw new ApiException('This application was already corrected.', 'DUPLICATE');
    // The count was raised just above in the same transaction, so it belongs to this attempt
    // alone. With hold_count at 0 before, the first correction of order 7 is 7H1 and the next 7H2,
    // which keeps their fees and refunds apart.
    const reference = `${order_id}H${await fetch_value('SELECT hold_count FROM paam_apps WHERE id = ?', [id])}`;
    const remark = `PAN application correction fee: ${name}`;
    if (fee > 0)
      await wallet_move(member, { type: 'debit', amount: fee, mode, reference, order_id: reference, remark });
    // Saved in the same transaction as the fee: if this fails, the fee is not taken and the hold
    // stays.
    await paam_docs_save(order_id, files);
    return reference;
  });

/**
 * Unless PAAM clearly takes it, the hold is back and so is the fee: sending the same data again does no harm.
 * Gives the reason then.
 */
export async function send_correction(
  member: Account,
  held: Application,
  correction: Correction,
  fee: Paise,
): Promise<{ refused?: string }> {
  const reference = await pay_for_correction(member, held, correction, fee);
  try {
    // The row is read again because held still carries the name and form from before the
    // correction.
    await paam_push_update(await application_by_id(held.id));
    return {};
  } catch (error) {
    // An ApiException carries a message fit for the member. Other errors go to the log with the
    // fee's reference, and the member gets a general sentence.
    if (!(error instanceof ApiException)) log('paam', error, `Correction ${reference}:`);
    const why =
      error instanceof ApiException ? error.message : 'The correction could not be sent. Please try again.';
    // Hold and refund go together, so the member is not left with one and not the other. The
    // corrected form and files stay stored, and hold_count is not lowered, so the next attempt
    // gets a new reference.
    await atomic(async () => {
      await execute('UPDATE paam_apps SET hold = 1, remark = ?, updated_at = ? WHERE id = ?', [
        cut(`Correction not accepted: ${why}`, 250),
        now(),
        held.id,
      ]);
      await refund_order(
        member,
        fee,
        reference,
        mode,
        `PAN application correction fee REFUND: ${applicant_name(correction.form)}`,
      );
    });
    return { refused: why };
  }
}
