/*
 * Opens a cash withdrawal: a Pending row is written first, then the partner is asked for a QR. The
 * row's request id goes to the partner, and the partner's order id comes back into the row.
 * Without a QR the row turns Failed and the shop gets the reason as an error. Nothing here credits
 * money.
 */
import { randomInt } from 'node:crypto';
import type { AtmQr, WithdrawalState } from '../../../contract/banking.ts';
import { type Paise, rupees } from '../../../contract/money.ts';
import { is_duplicate } from '../../database/connection.ts';
import { insertion } from '../../database/insertion.ts';
import { atomic, changes_row, execute, exists, fetch_one, insert } from '../../database/sql.ts';
import { now, unix_time } from '../../frame/clock.ts';
import { company_reason } from '../../frame/company-words.ts';
import { ApiException } from '../../frame/errors.ts';
import { cut } from '../../frame/text.ts';
import { lock_user } from '../../money/ledger.ts';
import { p2n_msg } from '../../wallet/pay2new/client.ts';
import { p2n_make_qr } from '../../wallet/pay2new/qr.ts';
import type { Outlet } from './agents.ts';

/** A row of `p2n_withdrawals`. */
export type Withdrawal = {
  id: number;
  user_id: number;
  username: string;
  request_id: string;
  outlet_id: string | null;
  /**
   * Written by `create_qr` once a QR has come back; a row without one never gets it there.
   */
  p2n_order_id: string | null;
  amount: string;
  customer_mobile: string;
  commission: string;
  status: WithdrawalState;
  remark: string | null;
  created_at: string;
};

/**
 * The condition goes into the SQL as it stands and may carry an ORDER BY; values from a request
 * belong in `values`, behind question marks.
 */
export const withdrawal_where = (condition: string, ...values: Array<string | number>) =>
  fetch_one<Withdrawal>(`SELECT * FROM p2n_withdrawals WHERE ${condition}`, values);

/** No money has moved, so there is nothing to undo. */
export const fail_withdrawal = (id: number, why: string): Promise<boolean> =>
  changes_row(
    "UPDATE p2n_withdrawals SET status = 'Failed', remark = ?, updated_at = NOW() WHERE id = ? AND status = 'Pending'",
    [cut(why, 250), id],
  );

/**
 * The position is passed on to the partner and is not stored in the row.
 */
type Wanted = { amount: Paise; customer_mobile: string; latitude: string; longitude: string };

/** One open QR for a shop. Two shops may draw the same request id in one second; the second draws again. */
async function open_row(
  agent: Outlet,
  wanted: Wanted,
  tries = 5,
): Promise<{ id: number; request_id: string }> {
  const { user_id, username, outlet_id } = agent;
  // The upper bound of `randomInt` is excluded, so four digits from 1000 to 9999 follow the
  // second.
  const request_id = `ATM${unix_time()}${randomInt(1000, 10_000)}`;
  try {
    return await atomic(async () => {
      // The lock comes before the check. Otherwise two taps could both find nothing running and
      // both insert.
      await lock_user({ id: user_id });
      const running =
        "p2n_withdrawals WHERE user_id = ? AND status = 'Pending' AND created_at > NOW() - INTERVAL 90 SECOND";
      if (await exists(running, [user_id]))
        throw new ApiException(
          'Finish or wait for the running withdrawal first (a QR is valid for about a minute).',
          'BUSY',
        );
      const { amount, customer_mobile } = wanted;
      const row = { user_id, username, outlet_id, request_id, amount: rupees(amount), customer_mobile };
      const id = await insert(
        ...insertion('p2n_withdrawals', { ...row, created_at: now(), updated_at: now() }),
      );
      return { id, request_id };
    });
  } catch (error) {
    // The retry starts a new `atomic`, with its own lock and check. After the fifth duplicate the
    // error itself goes out, as BUSY does at once.
    if (is_duplicate(error) && tries > 1) return open_row(agent, wanted, tries - 1);
    throw error;
  }
}

/** A QR that never reached the shop cannot be paid, so silence fails the withdrawal. */
export async function create_qr(agent: Outlet, wanted: Wanted): Promise<AtmQr> {
  const { id, request_id } = await open_row(agent, wanted);
  const { answer, qr } = await p2n_make_qr(
    { who: agent.username, outlet: agent.outlet_id },
    { ...wanted, request_id },
  );
  if (!qr) {
    const why = answer.unreachable
      ? 'Pay2New did not answer. Please try again.'
      : p2n_msg(answer, 'The QR could not be created.');
    await fail_withdrawal(id, why);
    // The remark keeps the partner's own words, while the shop reads them through
    // `company_reason`.
    throw new ApiException(company_reason(why, 'company'), 'FAILED');
  }
  await execute(
    'UPDATE p2n_withdrawals SET p2n_order_id = ?, expires_at = NOW() + INTERVAL ? SECOND, updated_at = NOW() WHERE id = ?',
    [qr.order_id, qr.seconds, id],
  );
  return { id, qr_string: qr.text, expires_in: qr.seconds, amount: rupees(wanted.amount) };
}
