// What the desk does with one application: settle it, hold it, have its form made, record its PAN.

import { digits_of } from '../../../../contract/digits.ts';
import { is_pan } from '../../../../contract/numbers.ts';
import { CORRECTED } from '../../../../contract/pan-offline.ts';
import { atomic, changes_row, execute, fetch_value } from '../../../database/sql.ts';
import { acting, confirmed } from '../../../frame/acting.ts';
import { admin_log } from '../../../frame/admin-log.ts';
import { ApiException, bad_input, out, saying } from '../../../frame/answer.ts';
import { now } from '../../../frame/clock.ts';
import { param, param_int } from '../../../frame/input.ts';
import { read_json } from '../../../frame/json.ts';
import { may } from '../../../frame/staff.ts';
import { staff_mask_id } from '../../../frame/staff-mask.ts';
import { cut } from '../../../frame/text.ts';
import { decided_before } from '../../../money/order-life.ts';
import { tell_buyer } from '../../../money/order-news.ts';
import {
  type Application,
  application_by_id,
  first_answer_of,
  OFFLINE_APPLICATIONS,
} from '../applications.ts';
import { confirm_with_paam, paam_settle } from '../outcome.ts';
import { noted_calls, paam_own_ref } from '../paam/call-log.ts';
import { paam_make_prefill, paam_push_update } from '../paam/later-calls.ts';
import { paam_request_view } from '../paam/views.ts';

/** The application that the request names by its row. */
export const named_application = () => application_by_id(param_int('id'));

/**
 * Describes the application as the order functions take it, with its buyer as the owner.
 */
const sold = ({ order_id, user_id }: Application) => ({
  kind: OFFLINE_APPLICATIONS,
  order_id,
  owner: { id: user_id },
});

export async function paam_check() {
  const [by, application] = [await acting(), await named_application()];
  const done = await confirm_with_paam(application);
  await admin_log(by, 'paam_check', application.order_id, { done });
  return saying(done);
}

/**
 * Settles an application by the office's own decision. The ack_no is read only for a success, so
 * one sent along with a failure is ignored. paam_settle gives nothing back when the application
 * could not be settled any more, and then the error from decided_before is thrown and nothing is
 * logged.
 */
export async function paam_resolve() {
  const [admin, application] = [await confirmed(), await named_application()];
  const decision = param('decision');
  if (decision !== 'success' && decision !== 'failed') throw bad_input('Choose success or failed.');
  const news = decision === 'success' ? { ack_no: digits_of(param('ack_no')) } : {};
  const done = await paam_settle(application, decision, news);
  if (!done) throw await decided_before(sold(application));
  await admin_log(admin, 'paam_resolve', application.order_id, { decision, done });
  return saying(done);
}

/** What a colleague has done since the desk's list was loaded is not done again, or over it, unread. */
function as_seen(now: string | number, done: string): void {
  // The request may say in "seen" what its sender had on the screen. If it says 2 and the value is
  // now 3, the action stops with CHANGED. A request without "seen" is compared with the current
  // value itself and so passes.
  if (param('seen', String(now)) !== String(now))
    throw new ApiException(`Nothing was changed: ${done} meanwhile.`, 'CHANGED');
}

/**
 * Completes the sentence in as_seen: "Nothing was changed: a new form was made for this
 * application meanwhile."
 */
const NEW_FORM = 'a new form was made for this application';

export async function paam_hold() {
  const [by, application] = [await acting(), await named_application()];
  const { id, order_id, prefill_gen } = application;
  const reason = cut(param('reason'), 255);
  if (!reason) throw bad_input('Write the reason for the hold.');
  as_seen(prefill_gen, NEW_FORM);
  // The condition is tested in the UPDATE and not on the row read earlier, so of two requests at
  // the same moment only one puts the hold on. The log entry and the message to the buyer follow
  // only for that one.
  const held = await changes_row(
    "UPDATE paam_apps SET hold = 1, hold_reason = ?, updated_at = ? WHERE id = ? AND status = 'Success' AND hold = 0",
    [reason, now(), id],
  );
  if (!held) throw bad_input('Only a successful application that is not on hold can be put on hold.');
  await admin_log(by, 'paam_hold', order_id, { reason });
  await tell_buyer(sold(application), 'on hold', reason);
  return out(true, 'Put on hold.');
}

/**
 * Takes off the hold flag and leaves proc and hold_reason alone. A successful application whose
 * proc is 'Done' therefore returns to the done bucket, and one with an empty proc to those still
 * to do.
 */
export async function paam_unhold() {
  const [by, { id, order_id }] = [await acting(), await named_application()];
  if (
    !(await changes_row('UPDATE paam_apps SET hold = 0, updated_at = ? WHERE id = ? AND hold = 1', [
      now(),
      id,
    ]))
  )
    throw new ApiException('This application is not on hold.', 'NOT_ON_HOLD');
  await admin_log(by, 'paam_unhold', order_id);
  return out(true, 'Hold removed.');
}

/** Nobody else changes the application between a look at it and what follows from that. */
const while_locked = (id: number, work: () => Promise<void>) =>
  atomic(async () => {
    // The row lock lasts until the transaction of atomic ends. It has to come before the work, so
    // that what the work reads from this row still holds when it writes.
    await fetch_value('SELECT id FROM paam_apps WHERE id = ? FOR UPDATE', [id]);
    await work();
  });

/** What PAAM gets with an update, in a few letters. */
const contents = async (id: number) =>
  fetch_value<string>(
    `SELECT MD5(CONCAT_WS(',', request_log, photo, signature, documents))
     FROM paam_apps LEFT JOIN paam_docs USING (order_id) WHERE id = ?`,
    [id],
  );

/**
 * Sends the application's present contents to PAAM, has a new form made, and marks the row as
 * processed only if those contents are still the same. The calls to PAAM run outside the lock, so
 * the row is not blocked while they last. If either call throws, proc stays as it was.
 */
export async function paam_process() {
  const by = await confirmed();
  // Taken before the application is loaded. In the other order, a correction between the two reads
  // would be in this value but not in what is sent, and the comparison at the end would not notice
  // it.
  const sent = await contents(param_int('id'));
  const application = await named_application();
  as_seen(application.prefill_gen, NEW_FORM);
  const { id, order_id, status, hold } = application;
  if (status !== 'Success' || hold)
    throw bad_input('Only a successful application that is not on hold can be processed.');
  await paam_push_update(application);
  // Read again, so that the form is made from the row as it stands after the update. With a
  // prefill_gen of 0 the second argument below is false, from 1 on it is true.
  const updated = await application_by_id(id);
  const ticked = CORRECTED.filter((field) => ['true', '1'].includes(param(`${field}_checked`)));
  const url = await paam_make_prefill(updated, updated.prefill_gen > 0, ticked);
  await admin_log(by, 'paam_process', order_id, ticked.length > 0 ? { ticked } : null);
  // PAAM takes its time. Had somebody corrected the application meanwhile, it would leave the queue with the old form.
  await while_locked(id, async () => {
    // By now PAAM has the update and the form has been made; this throw only keeps the row from
    // being marked, so it stays in its queue and can be processed again.
    if ((await contents(id)) !== sent)
      throw new ApiException('This application changed just now. Process it again.', 'BUSY');
    // A row that is already 'Ready' keeps that state, so making another form does not send an
    // application with a recorded PAN back to 'Done'.
    await execute(
      "UPDATE paam_apps SET proc = IF(proc = 'Ready', proc, 'Done'), processed_at = ? WHERE id = ?",
      [now(), id],
    );
  });
  return out(true, 'Updated, and a new form was made.', { url });
}

export async function paam_prefill_link() {
  const { prefill_url: url } = await named_application();
  if (!url) throw new ApiException('No form was made for this application yet.', 'NOT_READY');
  return out(true, 'OK', { url });
}

/**
 * Records the issued PAN, or replaces one recorded before, since 'Ready' is accepted as well as
 * 'Done'. The checks and the write share one lock, so two colleagues cannot both pass the checks
 * on the same old state.
 */
export async function paam_pan_ready() {
  const [by, application] = [await confirmed(), await named_application()];
  const { id, order_id } = application;
  const full = await may(by, 'kyc_full');
  await while_locked(id, async () => {
    // The row loaded at the start may be out of date by the time the lock is held, so everything
    // that decides is read again here.
    const { status, hold, proc, issued_pan } = await application_by_id(id);
    // The comparison uses the PAN in the form this person may see, full or masked, because "seen"
    // can only hold what was shown. The error message repeats that same form, so it reveals no
    // more.
    const shown = full ? issued_pan : staff_mask_id(issued_pan);
    as_seen(shown, `the PAN ${shown} was recorded`);
    if (status !== 'Success' || hold || !['Done', 'Ready'].includes(proc))
      throw bad_input('The PAN can be recorded only on a processed application that is not on hold.');
    const pan = param('pan').toUpperCase();
    if (!is_pan(pan)) throw bad_input('Enter a valid PAN: 5 letters, 4 digits and 1 letter.');
    await execute(
      "UPDATE paam_apps SET proc = 'Ready', issued_pan = ?, issued_at = ?, issued_by = ?, updated_at = ? WHERE id = ?",
      [pan, now(), cut(by.username, 40), now(), id],
    );
  });
  // Both steps wait until the lock is released and the PAN is stored; an error above means no log
  // entry and no message to the buyer.
  await admin_log(by, 'paam_pan_ready', order_id);
  await tell_buyer(sold(application), 'ready');
  return saying('PAN saved. The application is complete.');
}

/** Everything that PAAM has said about an application. */
export async function paam_log() {
  // Brings together the saved first answer and those noted calls that carry this order_id. PAAM's
  // own reference is taken from the first answer.
  const application = await named_application();
  const { order_id } = application;
  const submit = read_json((await first_answer_of(application)).response_log);
  const calls = noted_calls().filter((call) => call.order_id === order_id);
  return out(
    true,
    'OK',
    paam_request_view({ order_id, paam_reference: paam_own_ref(submit), submit, calls }),
  );
}
