/*
 * Answers the member's calls about bank accounts: his standing as an agent, onboarding, a new
 * request, its progress and the history. The member comes from the session, and requests are
 * looked up by his id as well as the order id. Actions that take money go through the service
 * switch, session, configuration, input, PIN and throttle in that order, before any debit.
 * Following a request and reading the history do not ask for the switch, so both work while the
 * service is off. The work and the shape of the answers come from the neighbouring modules.
 */
import type { BankStatus } from '../../../contract/banking.ts';
import { money, rupees } from '../../../contract/money.ts';
import type { Account } from '../../frame/account.ts';
import { ApiException, listed, out } from '../../frame/answer.ts';
import { company_reason } from '../../frame/company-words.ts';
import { endpoint } from '../../frame/endpoint.ts';
import { param, raw_param } from '../../frame/input.ts';
import { throttle } from '../../frame/limits.ts';
import { log } from '../../frame/log.ts';
import { verify_pin } from '../../frame/pin.ts';
import { auth_user } from '../../frame/session.ts';
import { require_service, service_on } from '../../frame/switches.ts';
import { order_state } from '../../money/order-kind.ts';
import { profile_words } from '../profile.ts';
import { agent_register, imb_agent, imb_profile_missing } from './agents.ts';
import { apply_for_account } from './apply.ts';
import { agent_answer, asked_customer, bank_row_out, request_answer, request_history } from './counter.ts';
import { imb_configured, require_imb } from './imb.ts';
import { imb_check } from './outcome.ts';
import { ACCOUNT_REQUESTS, request_where } from './requests.ts';
import { imb_price_for, imb_settings } from './settings.ts';

/**
 * The owner is part of the condition, so another member's order id looks the same as one that does
 * not exist.
 */
const own_request = (member: Account) =>
  request_where('order_id = ? AND user_id = ?', param('order_id'), member.id);

export const bankacc = endpoint({
  async status() {
    require_service('bankacc');
    const user = await auth_user({ kyc: false });
    const [agent, settings] = [await imb_agent(user.id), imb_settings()];
    return out(true, 'Successfully', {
      service_on: service_on('bankacc'),
      configured: await imb_configured(),
      agent: agent
        ? { status: agent.status, agent_id: agent.agent_id, remark: company_reason(agent.remark) }
        : null,
      agent_fee: money(settings.agent_fee),
      price: rupees(await imb_price_for(user, settings)),
      account_types: settings.account_types,
      missing_profile: imb_profile_missing(user),
      email: user.email_id ?? '',
    } satisfies BankStatus);
  },

  async agent_register() {
    require_service('bankacc');
    const user = await auth_user();
    await require_imb();
    // An incomplete profile is refused before the PIN is checked and before an attempt is counted.
    const missing = imb_profile_missing(user);
    if (missing.length > 0) throw new ApiException(profile_words(missing), 'PROFILE_INCOMPLETE');
    await verify_pin(user, raw_param('t_pin'));
    // Counted after the PIN check, so a wrong PIN does not use up one of the three attempts.
    await throttle(`imbagent:${user.id}`, 3, 3600);
    return agent_answer(await agent_register(user));
  },

  async apply() {
    require_service('bankacc');
    const user = await auth_user();
    await require_imb();
    const customer = asked_customer();
    const agent = await imb_agent(user.id);
    // The status alone is not enough: the agent id itself is sent to IMB with the request.
    if (agent?.status !== 'success' || !agent.agent_id)
      throw new ApiException('Please become a bank agent first (one time onboarding).', 'NO_AGENT');
    const price = await imb_price_for(user);
    // A price of zero means none is set, and going on would open the account without a charge.
    if (price <= 0)
      throw new ApiException(
        'The price of this service is not set for your account. Please contact support.',
        'NO_RATE',
      );
    await verify_pin(user, raw_param('t_pin'));
    await throttle(`bankapply:${user.id}`, 10, 3600);
    return request_answer(await apply_for_account(user, agent.agent_id, customer, price));
  },

  async order_status() {
    const user = await auth_user({ kyc: false });
    let row = await own_request(user);
    if (!row) throw new ApiException('Application not found.', 'NOT_FOUND');
    // Only a pending request is worth a call to IMB. A decided one is answered from the table and
    // does not count towards the throttle.
    if (row.status === 'Pending') {
      await throttle(`bankstat:${user.id}`, 60, 120);
      // A failed check is logged and swallowed, so the member still gets the state as it is
      // stored.
      await imb_check(row).catch((error) => log('bank order_status', error, `${param('order_id')}:`));
      // Read again because the check may have settled the request; the row in hand would still say
      // Pending.
      row = (await own_request(user)) ?? row;
    }
    // A status word that `ACCOUNT_REQUESTS` does not know is told as pending, not as an end.
    const state = order_state(ACCOUNT_REQUESTS, row.status) ?? 'pending';
    return out(true, 'Successfully', { ...bank_row_out(row), state });
  },

  async resume() {
    require_service('bankacc');
    const row = await own_request(await auth_user());
    // An unknown order id ends here too, since the status of a missing row is undefined.
    if (row?.status !== 'Pending' || !row.redirect_url)
      throw new ApiException('This request is not waiting for the customer any more.', 'NOT_PENDING');
    return out(true, 'OK', { redirect: row.redirect_url });
  },

  async history() {
    const rows = await request_history(await auth_user({ kyc: false }));
    return listed(rows);
  },
});
