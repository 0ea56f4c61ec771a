/*
 * Asks the provider about waiting PSA requests and ends each by the answer: an approval stores the
 * new id and a refusal clears the request. The job draws waiting accounts at random and passes
 * them through the same single check, whose state and message become its log line. Approval is
 * bound to the id that was asked about, so a request that changed in the meantime is left alone.
 */
import { atomic, changes_row, fetch_all } from '../../database/sql.ts';
import { type Account, account_by_id } from '../../frame/account.ts';
import { lines_about } from '../../frame/cron.ts';
import { read_record } from '../../frame/json.ts';
import type { OrderState } from '../../money/order-kind.ts';
import { was_sent } from '../../money/order-life.ts';
import { type PanMitraAnswer, panmitra_configured } from '../tokens/panmitra.ts';
import { store_code, stored_answers } from './codes.ts';
import { psa_id_of, psa_mail_details } from './login.ts';
import { vle_status } from './provider.ts';
import { psa_clear } from './register.ts';

/** In SQL, the accounts whose request waits. */
export const WAITING_PSA = "loginusers WHERE psanew_vle_id_status = 'pending' AND psanew_vle_id <> ''";

type Checked = { state: OrderState; message: string; psa_id: string };

/** Asks the provider about one request, and ends it by the answer. */
export async function psa_check_one(account: Account): Promise<Checked> {
  const sent_id = psa_id_of(account);
  // Reported as failed, but nothing is cleared and no fee moves, because the provider was not
  // asked.
  if (!sent_id || !(await panmitra_configured()))
    return { state: 'failed', message: 'Missing VLE id or provider key', psa_id: '' };
  const { http, time, response_status } = read_record(await stored_answers(account.id));
  // The approval belongs to the answer that is on its way: with that the fee goes to the platform's owner.
  if (time && !was_sent(http, String(time)))
    return { state: 'pending', message: 'The first answer is still awaited', psa_id: '' };
  // The second argument is true when a first call is on record without a response status, that is,
  // when its outcome is unknown.
  const { state, psa_id, answer } = await vle_status(sent_id, Boolean(time && !response_status));
  if (state === 'success') await approve(account, sent_id, psa_id, answer);
  // Clearing runs for a refusal only, and its result decides whether the message says that the fee
  // went back.
  const returned = state === 'failed' && (await psa_clear(account, 'failed'));
  const word = answer.said('vle_status').toUpperCase();
  const messages = {
    success: 'PSA approved',
    failed: `${answer.message || 'Rejected by the provider'}${returned ? '. The fee went back.' : ''}`,
    pending: answer.json
      ? answer.message || (word ? `VLE status: ${word}` : 'still pending')
      : answer.error || 'no answer',
  };
  return { state, message: messages[state], psa_id };
}

const approve = (account: Account, sent_id: string, psa_id: string, answer: PanMitraAnswer) =>
  atomic(async () => {
    // The request must still be pending under the id that was sent. Of two checks running at once,
    // one changes the row and the other finds nothing to change.
    const approved = await changes_row(
      `UPDATE loginusers SET psanew_vle_id = ?, psanew_vle_id_status = 'SUCCESS'
       WHERE id = ? AND psanew_vle_id = ? AND psanew_vle_id_status = 'pending'`,
      [psa_id, account.id, sent_id],
    );
    // Leaving here keeps the second check from storing the code again or mailing the details
    // twice.
    if (!approved) return;
    const code = answer.said('registration_code');
    if (code) await store_code(account.id, code, answer.json);
    psa_mail_details(account, psa_id);
  });

/** By chance, so that a request that never ends holds up no other. */
export async function job_psa(limit: number, over: AbortSignal): Promise<string[]> {
  // The mobile number takes the place of an order id for lines_about, since a request has no order
  // of its own.
  const due = await fetch_all<{ id: number; order_id: string }>(
    `SELECT id, mobile_no AS order_id FROM ${WAITING_PSA} ORDER BY RAND() LIMIT ?`,
    [limit],
  );
  return lines_about(due, over, async ({ id }) => {
    // The list holds just an id and a number, so the whole account is read right before its check,
    // with its current state.
    const { state, psa_id, message } = await psa_check_one((await account_by_id(id))!);
    return state === 'success' ? `${state} ${psa_id}` : `${state} - ${message}`;
  });
}
