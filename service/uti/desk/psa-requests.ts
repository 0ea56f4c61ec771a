// What the office does to one request to be a PSA agent.

import { acting, confirmed, named_account } from '../../frame/acting.ts';
import { admin_log } from '../../frame/admin-log.ts';
import { ApiException, found, out } from '../../frame/answer.ts';
import { now } from '../../frame/clock.ts';
import { param, param_int } from '../../frame/input.ts';
import { by_now } from '../../money/order-life.ts';
import { psa_check_one } from '../psa/check.ts';
import { code_answer, is_approved, psa_fetch_code, psa_id_of } from '../psa/login.ts';
import { AGENTS, type Agent, partner_psa_check, partner_psa_settle } from '../psa/partner-agents.ts';
import { psa_clear } from '../psa/register.ts';
import { order_of } from './services.ts';

/** A member's own wish to be a PSA agent is named by his account. A partner's, for an agent of his, has a number. */
async function named_request() {
  // Both branches give the same five members, so the check and the reset need not know whose
  // request it is.
  if (param('of_partner') === '1') {
    const agent = await order_of<Agent>({ kind: AGENTS }, param_int('id'));
    return {
      about: agent.order_id,
      by_now: () => by_now({ kind: AGENTS, order_id: agent.order_id }),
      vle_id: agent.vle_id,
      check: () => partner_psa_check(agent),
      clear: () => partner_psa_settle(agent, 'failed', '', 'Cleared by the office'),
    };
  }
  const account = await named_account();
  return {
    about: account.username,
    // Reads the account again, since the one read above dates from before the change that has to
    // be told.
    by_now: async () => (is_approved(await named_account()) ? 'is approved by now' : 'was cleared already'),
    vle_id: psa_id_of(account),
    check: () => psa_check_one(account),
    clear: () => psa_clear(account),
  };
}

const request_over = async ({ by_now: end }: Awaited<ReturnType<typeof named_request>>) =>
  new ApiException(`Nothing was changed: this request ${await end()}.`, 'CHANGED');

export async function psa_check() {
  const [by, request] = [await acting(), await named_request()];
  // Without an id there is nothing to ask about: the request has already ended.
  if (!request.vle_id) throw await request_over(request);
  const checked = await request.check();
  await admin_log(by, 'psa_check', request.about, { state: checked.state });
  return found(checked);
}

export async function psa_reset() {
  // The time is taken once the administrator is confirmed and before anything is cleared, so the
  // log carries the moment of the decision.
  const [admin, decided_at] = [await confirmed(), now()];
  const request = await named_request();
  // `vle_id` was read before the clearing, so the log can still name it afterwards.
  const { about, vle_id, clear } = request;
  // A false answer means that nothing was cleared, so no log entry is written either.
  if (!(await clear())) throw await request_over(request);
  await admin_log(admin, 'psa_reset', about, { vle_id }, decided_at);
  return out(true, 'Cleared.');
}

export async function psa_code() {
  const [by, account] = [await acting(), await named_account()];
  const code = await psa_fetch_code(account);
  // The log notes whether a code came, not the code itself.
  await admin_log(by, 'psa_code', account.username, { received: code !== '' });
  return code_answer(code);
}
