// The console's work on account requests and onboardings that wait.

import { fetch_all, fetch_one } from '../../database/sql.ts';
import { acting, confirmed } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { ApiException, bad_input, out, saying } from '../../frame/answer.ts';
import type { Actions } from '../../frame/endpoint.ts';
import { param, param_int } from '../../frame/input.ts';
import { decided_before } from '../../money/order-life.ts';
import { agent_onboarded, agent_refused, BANK_AGENTS, type BankAgent, imb_agent } from './agents.ts';
import { imb_check, imb_settle, type Verdict } from './outcome.ts';
import { ACCOUNT_REQUESTS, request_where } from './requests.ts';

/**
 * Throws when the id finds nothing, so callers can use the row without a test.
 */
async function named_request() {
  const row = await request_where('id = ?', param_int('id'));
  if (!row) throw new ApiException('Application not found.', 'NOT_FOUND');
  return row;
}

/**
 * A missing or misspelt decision is refused instead of counting as failed, since failed gives
 * money back.
 */
function decided_success(): boolean {
  if (!['success', 'failed'].includes(param('decision'))) throw bad_input('Choose success or failed.');
  return param('decision') === 'success';
}

/**
 * Returns the exception for the caller to throw. The agent is read again because the row in hand
 * may be out of date; with status success the text reads "Nothing was changed: this user is a bank
 * agent by now." A status that is not listed reads as having no request.
 */
async function ended_before({ user_id }: BankAgent): Promise<ApiException> {
  const now: Record<string, string> = {
    pending: 'has asked anew',
    success: 'is a bank agent by now',
    failed: 'was refused by now, and has the fee back',
  };
  const status = (await imb_agent(user_id))?.status ?? '';
  return new ApiException(`Nothing was changed: this user ${now[status] ?? 'has no request'}.`, 'CHANGED');
}

/**
 * Neither verdict carries a `detail`, so `imb_settle` stores an empty object as the response.
 * Neither has an `only` condition, so a request that already has its link can be closed too.
 */
const OPENED: Verdict = { status: 'Success', message: 'Account created' };
const CLOSED: Verdict = { status: 'Failure', message: 'Closed by the administrator.' };

/**
 * The table name becomes part of the SQL text, so it must be a fixed name from the code, as in
 * `bank_debug`, and never input.
 */
const last_answers = (table: string) =>
  fetch_all(
    `SELECT username, order_id, status, updated_at, remark, response FROM ${table} ORDER BY id DESC LIMIT 10`,
  );

export const bank_desk: Actions = {
  bank_pending: async () =>
    out(true, 'Successfully', {
      accounts: await fetch_all(
        `SELECT id, order_id, CONCAT_WS(' ', first_name, last_name) AS name, username, price AS amount, date_time, request_id
         FROM imb_accounts WHERE status = 'Pending' ORDER BY date_time DESC, id DESC`,
      ),
      agents: await fetch_all(
        `SELECT id, username, order_id, fee, created_at AS date_time, remark FROM imb_agents
         WHERE status = 'pending' ORDER BY created_at DESC`,
      ),
    }),

  // IMB's answer decides here, not the administrator. The check is logged even when the request is
  // still pending.
  async bank_check() {
    const row = await named_request();
    const told = await imb_check(row);
    await admin_log(await acting(), 'bank_check', row.order_id, { told });
    return saying(told);
  },

  async bank_resolve() {
    const admin = await confirmed();
    const verdict = decided_success() ? OPENED : CLOSED;
    const row = await named_request();
    const told = await imb_settle(row, verdict);
    // Null means the request had ended before this decision came. The throw skips the log entry,
    // so the log holds only decisions that took effect.
    if (!told) throw await decided_before({ kind: ACCOUNT_REQUESTS, order_id: row.order_id });
    await admin_log(admin, 'bank_resolve', row.order_id, { told });
    return saying(told);
  },

  async bank_agent_resolve() {
    const admin = await confirmed();
    const [success, agent_id] = [decided_success(), param('agent_id')];
    // The agent id is needed only for a success; a refusal goes through without one.
    if (success && (!agent_id || agent_id.length > 120)) throw bad_input('Enter the IMB agent id.');
    const agent = await fetch_one<BankAgent>(`SELECT ${BANK_AGENTS} WHERE id = ?`, [param_int('id')]);
    if (!agent) throw new ApiException('Onboarding not found.', 'NOT_FOUND');
    // The member's next attempt has the same row: a list that is some minutes old must not decide it.
    const attempt = { ...agent, order_id: param('order_id') || agent.order_id };
    // Both calls get the attempt with the order id from the administrator's list, not merely the
    // row found by id. Without an order id in the request, the row's current one is used.
    const moved = success
      ? await agent_onboarded(attempt, { agent_id, remark: 'Onboarded' })
      : await agent_refused(attempt, { remark: 'Closed by the administrator' });
    // Nothing moved, so the reason is looked up and thrown before anything is logged.
    if (!moved) throw await ended_before(agent);
    await admin_log(admin, 'bank_agent_resolve', agent.username, { decision: param('decision'), agent_id });
    return out(true, success ? 'Onboarded.' : 'Failed and refunded.');
  },

  // Shows the stored `response` of the ten newest rows in each table, a column that `REQUEST_ROWS`
  // leaves out.
  bank_debug: async () =>
    out(true, 'Successfully', {
      agents: await last_answers('imb_agents'),
      accounts: await last_answers('imb_accounts'),
    }),
};
