// "UPI QR Pay": a QR that Pay2New makes for the company's own outlet. What it pays on that stays with the company.

import { type Paise, paise, plus, rupees } from '../../../contract/money.ts';
import { insertion } from '../../database/insertion.ts';
import { atomic, execute, exists, fetch_one, fetch_value, insert, type Row } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { now, today } from '../../frame/clock.ts';
import { ApiException } from '../../frame/errors.ts';
import { lock_user } from '../../money/ledger.ts';
import { p2n_msg } from '../pay2new/client.ts';
import { p2n_pool } from '../pay2new/pool.ts';
import { AMOUNT_MISMATCH, p2n_make_qr, p2n_qr_state } from '../pay2new/qr.ts';
import { p2n_settings } from '../pay2new/settings.ts';
import { failed, no_order, PENDING, paid, type TopUpCheck } from './gateway.ts';

/**
 * A request marked Success is final: the WHERE clause keeps later changes off it. Column names go
 * into the SQL text itself, so they must be fixed in code; only the values are bound. { status,
 * remark } gives "status = ?,remark = ?", and the id fills the last placeholder.
 */
const change_request = (request_id: string, columns: Row) =>
  execute(
    `UPDATE p2n_topups SET ${Object.keys(columns).map((name) => `${name} = ?`)}, updated_at = NOW()
     WHERE request_id = ? AND status <> 'Success'`,
    [...Object.values(columns), request_id],
  );

/** Under the member's lock, so that two taps cannot both pass the limits. Unpaid codes count too. */
const note_request = (payer: Account, request_id: string, amount: Paise, customer_mobile: string) =>
  atomic(async () => {
    // Must stay ahead of both reads, because the row inserted at the end is what the next tap has
    // to find.
    await lock_user(payer);
    const recent = "p2n_topups WHERE user_id = ? AND status = 'Pending' AND created_at > ?";
    // Only pending requests block for these 75 seconds. One that was marked Failed lets the member
    // try again at once.
    if (await exists(recent, [payer.id, now(Date.now() - 75_000)]))
      throw new ApiException('A QR was just made. Pay it, or wait a minute for a new one.', 'BUSY');
    const asked = await fetch_value(
      "SELECT SUM(amount) FROM p2n_topups WHERE user_id = ? AND status IN ('Pending', 'Success') AND created_at >= ?",
      [payer.id, `${today()} 00:00:00`],
    );
    const { topup_daily } = p2n_settings();
    // Reaching the limit exactly is allowed: with a limit of 5000 and 4500 asked today, 500 more
    // passes and 501 is refused. On the first request of a day the sum is NULL and counts as 0.
    if (plus(paise(asked ?? 0), amount) > paise(topup_daily))
      throw new ApiException(
        `Daily limit of Rs.${Math.trunc(topup_daily)} for this method is reached.`,
        'LIMIT',
      );
    const row = {
      user_id: payer.id,
      username: payer.username,
      request_id,
      customer_mobile,
      created_at: now(),
    };
    await insert(...insertion('p2n_topups', { ...row, amount: rupees(amount) }));
  });

export async function upi_qr_order(
  payer: Account,
  request_id: string,
  amount: Paise,
  customer_mobile: string,
) {
  // The request is noted in a transaction of its own, which ends before the provider is asked, so
  // the member's lock is not held during that call.
  await note_request(payer, request_id, amount, customer_mobile);
  const { topup_outlet, topup_lat, topup_lng } = p2n_settings();
  const { qr, answer } = await p2n_make_qr(
    { who: payer.username, outlet: topup_outlet },
    { amount, latitude: topup_lat, longitude: topup_lng, customer_mobile, request_id },
  );
  if (!qr) {
    const remark = answer.unreachable
      ? 'The payment service did not answer. Please try again.'
      : p2n_msg(answer, 'The QR could not be created.');
    // Marking it Failed before throwing takes the request out of both the short wait and the daily
    // sum.
    await change_request(request_id, { status: 'Failed', remark });
    throw no_order('Pay2New', remark, 'FAILED');
  }
  // Until this order id is stored, a check of the request can only say pending.
  await change_request(request_id, {
    p2n_order_id: qr.order_id,
    expires_at: now(Date.now() + qr.seconds * 1000),
  });
  return { qr_string: qr.text, expires_in: qr.seconds };
}

type Request = { username: string; p2n_order_id: string | null; amount: string };

/** Asks again whatever the request is marked as: a credit may be lost in a crash, and a failed code paid after all. */
export async function p2n_topup_check(request_id: string): Promise<TopUpCheck> {
  const request = await fetch_one<Request>('SELECT * FROM p2n_topups WHERE request_id = ?', [request_id]);
  if (!request?.p2n_order_id) return PENDING;
  // The outlet is the one set now, since the request's row does not keep it.
  const outlet = p2n_settings().topup_outlet;
  if (!outlet) return PENDING;
  const amount = paise(request.amount);
  const { state, answer } = await p2n_qr_state(
    { who: request.username, outlet },
    request.p2n_order_id,
    amount,
  );
  if (state === 'paid') {
    // On a repeated check this update matches no row, yet paid is returned all the same, which
    // lets a lost credit be made good.
    await change_request(request_id, {
      status: 'Success',
      remark: 'Success',
      pool: rupees(p2n_pool(amount)),
    });
    return paid(amount, 'Received from Payment Gateway - UPI QR');
  }
  if (state === 'failed') {
    const remark = p2n_msg(answer, 'Payment failed');
    await change_request(request_id, { status: 'Failed', remark });
    return failed(remark);
  }
  // Only the remark changes here. The status stays as it was, so a pending request goes on
  // counting towards the daily limit.
  if (state === 'other amount') await change_request(request_id, { remark: AMOUNT_MISMATCH });
  return PENDING;
}
