import { atomic, changes_row, fetch_all, fetch_value } from '../../database/sql.ts';
import { account_by_id } from '../../frame/account.ts';
import { lines_about } from '../../frame/cron.ts';
import type { OrderState } from '../../money/order-kind.ts';
import { type PanMitraAnswer, panmitra_configured } from '../tokens/panmitra.ts';
import { store_code } from './codes.ts';
import { psa_mail_details } from './login.ts';
import { vle_status } from './provider.ts';

/** In SQL, the accounts whose request waits. */
export const WAITING_PSA = "loginusers WHERE psanew_vle_id_status = 'pending' AND psanew_vle_id <> ''";

type Checked = { state: OrderState; message: string; psa_id: string };

/** Asks the provider about one request. One that it refused stays as it is, with its fee, for the office to clear. */
export async function psa_check_one(mobile: string, sent_id: string): Promise<Checked> {
  if (!sent_id || !(await panmitra_configured()))
    return { state: 'failed', message: 'Missing VLE id or provider key', psa_id: '' };
  const { state, psa_id, answer } = await vle_status(sent_id);
  if (state === 'success') await approve(mobile, sent_id, psa_id, answer);
  const word = answer.said('vle_status').toUpperCase();
  const messages = {
    success: 'PSA approved',
    failed: answer.message || 'Rejected by the provider',
    pending: answer.json
      ? answer.message || (word ? `VLE status: ${word}` : 'still pending')
      : answer.error || 'no answer',
  };
  return { state, message: messages[state], psa_id };
}

const approve = (mobile: string, sent_id: string, psa_id: string, answer: PanMitraAnswer) =>
  atomic(async () => {
    const id = await fetch_value<number>('SELECT id FROM loginusers WHERE mobile_no = ?', [mobile]);
    const account = await account_by_id(id ?? 0);
    const approved = await changes_row(
      `UPDATE loginusers SET psanew_vle_id = ?, psanew_vle_id_status = 'SUCCESS'
       WHERE id = ? AND psanew_vle_id = ? AND psanew_vle_id_status = 'pending'`,
      [psa_id, id ?? 0, sent_id],
    );
    if (!account || !approved) return;
    const code = answer.said('registration_code');
    if (code) await store_code(account.id, code, answer.json);
    psa_mail_details(account, psa_id);
  });

/** By chance, so that the refused ones hold up nobody. */
export async function job_psa(limit: number, over: AbortSignal): Promise<string[]> {
  const due = await fetch_all<Record<'order_id' | 'sent_id', string>>(
    `SELECT mobile_no AS order_id, psanew_vle_id AS sent_id FROM ${WAITING_PSA} ORDER BY RAND() LIMIT ?`,
    [limit],
  );
  return lines_about(due, over, async ({ order_id: mobile, sent_id }) => {
    const { state, psa_id, message } = await psa_check_one(mobile, sent_id);
    return state === 'success' ? `${state} ${psa_id}` : `${state} - ${message}`;
  });
}
