// The console's work on outlets and single withdrawals.

import { type AgentStage, BEING_APPROVED, MOST_KYC_CHECKS } from '../../../contract/banking.ts';
import { fetch_all, type Row } from '../../database/sql.ts';
import { account_by_username } from '../../frame/account.ts';
import { acting, confirmed, user_not_found } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { ApiException, bad_input, out } from '../../frame/answer.ts';
import type { Actions } from '../../frame/endpoint.ts';
import { found_in, like, param, search_param } from '../../frame/input.ts';
import { is_outlet_id, link_outlet, p2n_ready_agent, remove_outlet } from './agents.ts';
import { kyc_line, waiting_agents } from './kyc.ts';
import { p2n_refresh } from './outcome.ts';
import { withdrawal_where } from './withdrawals.ts';

/**
 * The tests follow a shop's way to its first withdrawal, and each relies on the one before. A row
 * with status `success`, `kyc_ok` 1 and three paid withdrawals is `active`, with none it is
 * `ready`. `Number` covers a count that arrives as text.
 */
function stage_of({ status, kyc_ok, kyc_state, w_ok }: Row): AgentStage {
  if (status !== 'success') return status === 'failed' ? 'onboard_failed' : 'onboarding';
  if (kyc_ok === 1) return Number(w_ok) > 0 ? 'active' : 'ready';
  return kyc_state === BEING_APPROVED ? 'approval' : 'scan';
}

async function named_shop() {
  const shop = await account_by_username(search_param('username'));
  if (!shop) throw user_not_found();
  return shop;
}

export const atm_desk: Actions = {
  async upiatm_pipeline() {
    // The withdrawals are summed per shop before the join, so each outlet gives one row. Joined
    // directly, an outlet would appear once for each withdrawal. The left joins keep outlets
    // without a paid withdrawal, whose sums become 0, and those whose user is gone.
    const rows = await fetch_all(
      `SELECT a.user_id, a.username, u.owner_name, u.mobile_no, u.usertype, a.outlet_id, a.status, a.kyc_ok, a.kyc_state,
         a.kyc_msg, a.remark, a.created_at, a.updated_at, a.kyc_submitted_at, a.kyc_checked_at,
         COALESCE(w.paid, 0) AS w_ok, COALESCE(w.cash, 0) AS w_sum
       FROM p2n_agents a LEFT JOIN loginusers u ON u.id = a.user_id LEFT JOIN (
         SELECT user_id, COUNT(*) AS paid, SUM(amount) AS cash FROM p2n_withdrawals WHERE status = 'Success' GROUP BY user_id
       ) w ON w.user_id = a.user_id ORDER BY a.id DESC`,
    );
    return out(
      true,
      'Successfully',
      rows.map((row) => ({ ...row, stage: stage_of(row) })),
    );
  },

  async upiatm_list() {
    const searched = ['w.username', 'u.owner_name', 'w.customer_mobile', 'w.request_id'];
    // The condition comes first and its values after it, in the order of its placeholders.
    const [where, ...values] = found_in(searched, search_param('search_input'));
    // The search narrows only the withdrawals, while the agents come in full. `outlet_id <> ''`
    // also drops rows where it is NULL, because a comparison with NULL is not true in SQL.
    return out(true, 'Successfully', {
      withdrawals: await fetch_all(
        `SELECT w.*, u.owner_name FROM p2n_withdrawals w LEFT JOIN loginusers u ON u.id = w.user_id
         WHERE ${where} ORDER BY w.id DESC LIMIT 100`,
        values,
      ),
      agents: await fetch_all(
        "SELECT id, username, outlet_id, status, kyc_ok, updated_at FROM p2n_agents WHERE outlet_id <> '' ORDER BY id DESC",
      ),
    });
  },

  async upiatm_kyc_check() {
    const username = search_param('username');
    // A named shop must have an outlet, or `p2n_ready_agent` throws. Without a name, those who
    // wait are taken, with `MOST_KYC_CHECKS` as the limit passed on.
    const agents = username
      ? [await p2n_ready_agent(await named_shop())]
      : await waiting_agents(MOST_KYC_CHECKS);
    // The checks run side by side and the lines keep the order of the agents. If one of them
    // threw, the whole action would fail and no log entry be written.
    const lines = await Promise.all(agents.map((agent) => kyc_line(agent)));
    await admin_log(await acting(), 'upiatm_kyc_check', username);
    return out(true, 'Successfully', { message: lines.join('\n') || 'Nobody is waiting.' });
  },

  async upiatm_check() {
    // The request id alone is enough here. The app's own `qr_status` also demands that the
    // withdrawal belongs to the user.
    const row = await withdrawal_where('request_id = ?', param('request_id'));
    if (!row) throw new ApiException('Withdrawal not found.', 'NOT_FOUND', 404);
    const { state, message, qr_status } = await p2n_refresh(row);
    await admin_log(await acting(), 'upiatm_check', row.request_id, { state });
    return out(true, 'Successfully', { state, message, qr_status });
  },

  async upiatm_outlet_set() {
    // The confirmation comes before the shop is even looked up, so nothing is changed or told
    // without it.
    const admin = await confirmed();
    const shop = await named_shop();
    const [removed, outlet_id, kyc_ok] = [
      param('clear') === '1',
      param('outlet_id'),
      param('kyc_ok') === '1',
    ];
    // `clear` wins even if an id was sent along. When linking, a `kyc_ok` that was not sent counts
    // as not done and is stored as 0, also for a shop that had 1 before.
    if (removed) await remove_outlet(shop);
    else if (is_outlet_id(outlet_id)) await link_outlet(shop, outlet_id, kyc_ok);
    else throw bad_input('The Pay2New id has 1 to 20 digits.');
    await admin_log(admin, 'upiatm_outlet_set', shop.username, removed ? { removed } : { outlet_id, kyc_ok });
    return out(true, removed ? 'Removed.' : 'Saved.');
  },

  async upiatm_logs() {
    // One pattern serves both columns, so a single field finds entries by user or by path, the
    // newest 200 of them.
    const text = like(param('search_input'));
    const rows = await fetch_all(
      'SELECT * FROM p2n_log WHERE username LIKE ? OR path LIKE ? ORDER BY id DESC LIMIT 200',
      [text, text],
    );
    return out(true, 'Successfully', rows);
  },
};
