// Whether Pay2New has approved an outlet's fingerprint.

import { type AtmKyc, BEING_APPROVED } from '../../../contract/banking.ts';
import { execute, fetch_all } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { company_reason } from '../../frame/company-words.ts';
import { failure_line, in_time } from '../../frame/cron.ts';
import { ApiException } from '../../frame/errors.ts';
import { text_in } from '../../frame/json.ts';
import { cut } from '../../frame/text.ts';
import { p2n_call, p2n_msg } from '../../wallet/pay2new/client.ts';
import type { Outlet } from './agents.ts';
import { aadhaar_of } from './applicant.ts';

/** An answer about an outlet says nothing about the one that has taken its place meanwhile. */
export const note_kyc = ({ user_id, outlet_id }: Outlet, set: string, ...values: Array<string | number>) =>
  execute(`UPDATE p2n_agents SET ${set} WHERE user_id = ? AND outlet_id = ?`, [
    ...values,
    user_id,
    outlet_id,
  ]);

/** Asks, and keeps the answer on the agent's row. */
async function p2n_kyc_check(agent: Outlet, who = agent.username) {
  const answer = await p2n_call('/upiAtm/v1/biometricKycStatus', {}, { who, outlet: agent.outlet_id });
  const data = (name: string) => text_in(answer, `data.${name}`);
  const ok = answer.status === 1;
  const approved = ok && data('action') === 'NO-ACTION-REQUIRED' && data('status') === 'APPROVED';
  const checked = 'kyc_msg = ?, kyc_checked_at = NOW()';
  const message = cut(p2n_msg(answer, ''), 190);
  if (ok) {
    const state = [Number(approved), cut(data('status'), 30)];
    await note_kyc(agent, `${checked}, kyc_ok = ?, kyc_state = ?, updated_at = NOW()`, message, ...state);
  } else await note_kyc(agent, checked, message);
  return { ok, approved, data, answer };
}

/** What the screen needs for a scan. */
export async function kyc_status(shop: Account, agent: Outlet): Promise<AtmKyc> {
  const { ok, approved, data, answer } = await p2n_kyc_check(agent);
  if (!ok) {
    const why = p2n_msg(answer, 'Could not check the KYC.');
    if (!/Invalid OutletId/i.test(why)) throw new ApiException(company_reason(why, 'company'), 'FAILED');
    throw new ApiException(
      'Your Pay2New id was just created and is not ready yet. Please wait a minute and press Check again.',
      'WAIT',
    );
  }
  return {
    approved,
    action: data('action'),
    status: data('status'),
    referenceKey: data('referenceKey'),
    pidOptionWadh: data('pidOptionWadh'),
    aadhaar: data('customer_aadhaar_number'),
    default_aadhaar: aadhaar_of(shop),
  };
}

/** Asks about one agent and tells the outcome in a line. */
export async function kyc_line(agent: Outlet, who?: string): Promise<string> {
  const { username } = agent;
  const told = await p2n_kyc_check(agent, who).then(
    ({ ok, approved, data }) => {
      if (!ok) return 'no answer';
      return approved ? 'approved' : data('status').toLowerCase() || '?';
    },
    (error) => failure_line(error, username),
  );
  return `${username}: ${told}`;
}

/** Outlets that are not approved, those first that were asked about longest ago. */
export const waiting_agents = (limit: number, also = 'TRUE'): Promise<Outlet[]> =>
  fetch_all<Outlet>(
    `SELECT * FROM p2n_agents WHERE status = 'success' AND kyc_ok = 0 AND outlet_id <> '' AND ${also}
     ORDER BY kyc_checked_at, id LIMIT ?`,
    [limit],
  );

/** So that an approval shows without anybody pressing a button. Who has not scanned yet is left alone. */
export async function job_upiatm_kyc(limit: number, over: AbortSignal): Promise<string[]> {
  const due = `COALESCE(kyc_state, '') IN ('', '${BEING_APPROVED}')
    AND (kyc_checked_at IS NULL OR kyc_checked_at < NOW() - INTERVAL 120 SECOND)`;
  const lines: string[] = [];
  for (const agent of in_time(await waiting_agents(limit, due), over))
    lines.push(await kyc_line(agent, `cron:${agent.username}`));
  return lines;
}
