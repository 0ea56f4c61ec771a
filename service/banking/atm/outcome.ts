// Cash over the counter never comes back: only a payment of the same order and the same amount is ever "Success".
// Pay2New has no webhook. Screen, history, job and administrator ask, and the first to hear of it credits the shop.

import type { WithdrawalState } from '../../../contract/banking.ts';
import { NOTHING, type Paise, paise, rupees, short_rupees } from '../../../contract/money.ts';
import { atomic, changes_row, execute, fetch_all } from '../../database/sql.ts';
import { seconds_since } from '../../frame/clock.ts';
import { company_reason } from '../../frame/company-words.ts';
import { by_chance, lines_about } from '../../frame/cron.ts';
import { text_in } from '../../frame/json.ts';
import { credit_all, type Movement, wallet_move } from '../../money/ledger.ts';
import { upline_chain } from '../../money/upline.ts';
import { p2n_pool } from '../../wallet/pay2new/pool.ts';
import { AMOUNT_MISMATCH, p2n_qr_state } from '../../wallet/pay2new/qr.ts';
import { p2n_settings } from '../../wallet/pay2new/settings.ts';
import { p2n_agent } from './agents.ts';
import { job_upiatm_kyc } from './kyc.ts';
import { p2n_distribute } from './pool.ts';
import { fail_withdrawal, type Withdrawal, withdrawal_where } from './withdrawals.ts';

/** The customer has paid: the shop gets the amount, and he and those above him their shares, all or nothing. */
async function p2n_settle({ id, user_id, request_id, customer_mobile, ...row }: Withdrawal): Promise<void> {
  const chain = await upline_chain({ id: user_id }, 5);
  const [shop] = chain;
  if (!shop) return;
  const [amount, settings] = [paise(row.amount), p2n_settings()];
  const pool = p2n_pool(amount, settings);
  const shares = p2n_distribute(chain, pool, settings.shares);
  const commission = shares.find(({ to }) => to.id === shop.id)?.amount ?? NOTHING;
  const credit = (mode: string, sum: Paise, what: string, counterparty?: string): Movement => ({
    type: 'credit',
    amount: sum,
    mode,
    reference: `TXN${request_id}`,
    remark: `Rs.${short_rupees(sum)} UPI ATM ${what}`,
    order_id: request_id,
    counterparty,
  });
  await atomic(async () => {
    const first = await changes_row(
      `UPDATE p2n_withdrawals SET status = 'Success', settled = 1, pool = ?, commission = ?, remark = 'Success',
         updated_at = NOW() WHERE id = ? AND settled = 0 AND status IN ('Pending', 'Failed')`,
      [rupees(pool), rupees(commission), id],
    );
    if (!first) return;
    await wallet_move(
      shop,
      credit('UPIATM', amount, `cash withdrawal (${customer_mobile}) returned to wallet`),
    );
    const earned = `Commission (${request_id})`;
    await credit_all(
      shares.map(({ to, through, amount }) => [to, credit('COMMISSION', amount, earned, through)]),
    );
  });
}

/** `row` is the withdrawal as it stands afterwards. */
type Refreshed = { row: Withdrawal; state: WithdrawalState; message: string; qr_status: string };

const told = (row: Withdrawal, message: string, qr_status = ''): Refreshed => ({
  row,
  state: row.status,
  message,
  qr_status,
});

const WRONG_AMOUNT = 'The confirmed amount does not match. Please contact support.';

const DAY = 86_400;

/** Whose first attempt failed may pay the same QR at the next, so a failed withdrawal is asked about for a day. */
const may_be_paid = ({ status, p2n_order_id, created_at }: Withdrawal): boolean =>
  status === 'Pending' || (status === 'Failed' && Boolean(p2n_order_id) && seconds_since(created_at) < DAY);

/** Asks Pay2New about a withdrawal and settles it. An answer that cannot be read changes nothing. */
export async function p2n_refresh(row: Withdrawal): Promise<Refreshed> {
  if (!may_be_paid(row)) return told(row, row.remark ?? '');
  const outlet = row.outlet_id || (await p2n_agent(row.user_id))?.outlet_id;
  if (!outlet || !row.p2n_order_id) return told(row, 'Waiting');
  const { state, answer } = await p2n_qr_state(
    { who: row.username, outlet },
    row.p2n_order_id,
    paise(row.amount),
  );
  let message = text_in(answer, 'message');
  if (state === 'pending' && row.status === 'Failed') message = row.remark ?? '';
  if (state === 'paid') await p2n_settle(row);
  if (state === 'failed') await fail_withdrawal(row.id, message);
  if (state === 'other amount') {
    message = WRONG_AMOUNT;
    await execute("UPDATE p2n_withdrawals SET remark = ? WHERE id = ? AND status <> 'Success'", [
      AMOUNT_MISMATCH,
      row.id,
    ]);
  }
  return told((await withdrawal_where('id = ?', row.id)) ?? row, message, text_in(answer, 'qrStatus'));
}

/** A remark or message as the shop reads it; the office's names whom to ask. */
export const told_remark = (remark: string | null): string =>
  remark === AMOUNT_MISMATCH ? WRONG_AMOUNT : company_reason(remark ?? '', 'company');

const WITH_QR = "p2n_withdrawals WHERE p2n_order_id <> ''";
const OF_A_DAY = `created_at > NOW() - INTERVAL ${DAY} SECOND`;

/** So that a late payment is credited by opening the history. */
export async function refresh_latest(user_id: number): Promise<void> {
  const rows = await fetch_all<Withdrawal>(
    `SELECT * FROM ${WITH_QR} AND status <> 'Success' AND user_id = ? AND ${OF_A_DAY} ORDER BY id DESC LIMIT 5`,
    [user_id],
  );
  await Promise.allSettled(rows.map(p2n_refresh));
}

/** By chance, since Pay2New may call an unpaid QR pending for ever. */
export async function job_upiatm(limit: number, over: AbortSignal): Promise<string[]> {
  const rows = await fetch_all<Withdrawal & { order_id: string }>(
    `SELECT *, request_id AS order_id FROM ${WITH_QR} AND (status = 'Pending' OR status = 'Failed' AND ${OF_A_DAY})
     ORDER BY ${by_chance('created_at')} LIMIT ?`,
    [limit],
  );
  const lines = await lines_about(rows, over, async (row) => {
    const { state } = await p2n_refresh(row);
    return state === 'Failed' && row.status === state ? undefined : state.toLowerCase();
  });
  return [...lines, ...(await job_upiatm_kyc(10, over))];
}
