// The office's look at one PAN 2.0 application.

import { fetch_one } from '../../database/sql.ts';
import { acting } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { found, out } from '../../frame/answer.ts';
import { param, param_int } from '../../frame/input.ts';
import { read_json } from '../../frame/json.ts';
import {
  confirmed_application,
  no_application,
  pan2_receipt,
  pan2_track,
  set_objection,
} from '../pan2/follow.ts';

const named = () => confirmed_application(param_int('id'));

/**
 * A log that does not read as JSON is shown as its stored text, and an absent one as empty text.
 */
const as_stored = (text: unknown) => read_json(String(text ?? '')) ?? text ?? '';

export async function uti_detail() {
  // The LEFT JOIN keeps an application in view when its user's row is gone; owner_name and
  // mobile_no are then null.
  const row = await fetch_one(
    `SELECT o.name, o.order_id, o.status, o.amount, o.mode, o.dob, o.txn_id AS provider_order, o.pay_ref_no,
       o.application_no, o.created_at, o.request_log, o.response_log, o.username, u.owner_name, u.mobile_no
     FROM pancard o LEFT JOIN loginusers u ON u.id = o.user_id WHERE o.id = ?`,
    [param_int('id')],
  );
  if (!row) throw no_application();
  const { username, owner_name, mobile_no, request_log, response_log, ...application } = row;
  const user = { username, owner_name, mobile_no };
  return found({ ...application, user, request: as_stored(request_log), response: as_stored(response_log) });
}

export async function uti_track() {
  const row = await named();
  const [, tracked] = await pan2_track(row);
  // The row was read before tracking, so its status is the earlier one: an objection that tracking
  // finds is logged when it is new, not when the row already had it.
  if (tracked.objection && row.status !== 'Objection')
    await admin_log(await acting(), 'uti_objection', row.order_id, { on: true, by: 'tracking' });
  return found(tracked);
}

export async function uti_receipt() {
  const [, { pan_from_pdf }] = await pan2_receipt(await named());
  // An absent pan_from_pdf becomes an empty url.
  return found({ url: pan_from_pdf ?? '' });
}

export async function uti_objection() {
  // Any value but 1, even a missing one, clears the objection.
  const [row, on] = [await named(), param('on') === '1'];
  if (!(await set_objection(row, on))) throw no_application();
  await admin_log(await acting(), 'uti_objection', row.order_id, { on });
  return out(true, on ? 'Marked as objection.' : 'Objection cleared.');
}
