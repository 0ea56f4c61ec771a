/*
 * Sells an offline PAN application: turns away a repeat, takes the price, stores the order with
 * its papers, sends it and tells the member how it stands. The row is read again after sending,
 * because the reply is built from its status and remark. An error in sending or reading is logged
 * and leaves the order as it is.
 */
import { type Paise, rupees } from '../../../contract/money.ts';
import type { PaamKind } from '../../../contract/pan-offline.ts';
import { exists } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { type Answer, ApiException, out } from '../../frame/answer.ts';
import { now } from '../../frame/clock.ts';
import { log } from '../../frame/log.ts';
import { new_order_id } from '../../money/order-id.ts';
import { type NewOrder, pay_for_order } from '../../money/pay-order.ts';
import { type Application, application_by_id, type Form, OFFLINE_APPLICATIONS } from './applications.ts';
import { type Files, paam_docs_save } from './files.ts';
import { BEING_PROCESSED, send_application } from './first-answer.ts';
import { applicant_name, form_columns } from './form.ts';

type Filled = { kind: PaamKind; form: Form; files: Files; price: Paise };

/** Whichever shop filed the first one. */
export async function refuse_repeat({ kind, form }: Pick<Filled, 'kind' | 'form'>): Promise<void> {
  const aadhaar = form.aadhaar_number ?? '';
  // The last four digits are compared first, then the whole number inside the stored request. A
  // success blocks for 24 hours and a pending one for 6. A failed one blocks nothing, so the form
  // can be filed again after a refund.
  const repeated = await exists(
    `paam_apps WHERE kind = ? AND aadhaar_tail = ? AND JSON_VALUE(request_log, '$.aadhaar_number') = ?
       AND (status = 'Success' AND date_time >= ? - INTERVAL 24 HOUR
         OR status = 'Pending' AND date_time >= ? - INTERVAL 6 HOUR)`,
    [kind, aadhaar.slice(-4), aadhaar, now(), now()],
  );
  if (repeated)
    throw new ApiException(
      'An application for this Aadhaar was already submitted in the last 24 hours. Check History before trying again.',
      'DUPLICATE',
    );
}

/** Takes the price and sends the application. Once it is paid nothing is thrown: the member is told where it stands. */
export async function submit_application(
  member: Account,
  { kind, form, files, price }: Filled,
): Promise<Answer> {
  const order = await pay_for_order(OFFLINE_APPLICATIONS, member, {
    // PAAM takes no more than 20 characters.
    order_id: () => new_order_id(kind === 'csf' ? 'PC' : 'PN').slice(0, 18),
    price,
    remark: `PAN ${kind === 'csf' ? 'correction' : 'application'}: ${applicant_name(form)}`,
    // Handed to the payment instead of being awaited beforehand, since two taps at the same moment
    // could both pass an earlier look.
    check: () => refuse_repeat({ kind, form }),
    row: ({ order_id, old_balance, balance }) => ({
      ...form_columns(order_id, form),
      username: member.username,
      kind,
      pan_number: form.pan_number ?? null,
      old_balance: rupees(old_balance),
      new_balance: rupees(balance),
      date_time: now(),
    }),
    also: ({ order_id }) => paam_docs_save(order_id, files),
  });
  try {
    await send_application(await application_by_id(order.id));
    return told(order, await application_by_id(order.id));
  } catch (error) {
    log('paam', error, `${order.order_id} stays as it is:`);
    // Without a status the reply falls through to pending, so the member is not told of a failure
    // that nobody has established.
    return told(order, {});
  }
}

function told(
  { order_id, price, balance }: NewOrder,
  { status, remark, ack_no }: Partial<Application>,
): Answer {
  const paid = { amount: rupees(price), balance: rupees(balance) };
  if (status === 'Success')
    return out(true, 'Application submitted successfully', { order_id, state: 'success', ack_no, ...paid });
  if (status === 'Failed')
    return out(false, `Application failed. ${remark}`, { order_id, state: 'failed', refunded: true });
  // Both sentences go with the state pending. The remark tells an application known to be in work
  // from one still in doubt.
  const words =
    remark === BEING_PROCESSED
      ? 'Your application is received and being processed. Do not submit it again.'
      : 'Your application is being confirmed. The amount is on hold. Do NOT submit it again, check History in a few minutes.';
  return out(true, words, { order_id, state: 'pending', ...paid });
}
