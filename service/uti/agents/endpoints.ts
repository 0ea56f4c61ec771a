/*
 * Lets a member become an agent, open the UTI or the insurance portal, and list what he sold
 * there. Both activations check the wish in confirmed_onboarding, get an agent id from onboard,
 * and leave it to make_agent to decide which of several simultaneous calls wins. Insurance also
 * takes a fee before it asks the provider, so each later failure has to go through its return.
 * Both services read the agent id from the same account columns, so activating one makes the
 * member an agent in the other too. The two histories share one ledger query.
 */
import { money, rupees } from '../../../contract/money.ts';
import type { InsuranceStatus, UtiAgentStatus } from '../../../contract/uti.ts';
import { atomic, fetch_all } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { ApiException, found, listed, out } from '../../frame/answer.ts';
import { asked_rows } from '../../frame/asked-rows.ts';
import { endpoint } from '../../frame/endpoint.ts';
import { raw_param, report_page } from '../../frame/input.ts';
import { throttle } from '../../frame/limits.ts';
import { verify_pin } from '../../frame/pin.ts';
import { auth_user } from '../../frame/session.ts';
import { home_site } from '../../frame/site.ts';
import { require_service } from '../../frame/switches.ts';
import { ledger_balances } from '../../money/balances.ts';
import { new_order_id } from '../../money/order-id.ts';
import { ledger_by_mode, own_ledger } from '../../money/own-ledger.ts';
import { require_rechpay } from '../../pan/rechpay.ts';
import { fee_of, pass_fee_on, purchase_words, take_fee } from '../fees.ts';
import {
  agent_id_of,
  asked_onboarding,
  make_agent,
  missing_profile,
  onboard,
  portal_login,
} from './agent.ts';
import { return_insurance_fee } from './lost-fees.ts';
import { IS_POLICY, shown_policy } from './policies.ts';
import { CHARGE, CHARGE_STATUS, uti_wallet_rate } from './uti-wallet.ts';

function member(service: 'utiagent' | 'insurance', kyc = true) {
  require_service(service);
  return auth_user({ kyc });
}

/** Checks and confirms a member's wish to become an agent; gives what the provider is to be told. */
async function confirmed_onboarding(user: Account, limit: string, already: ApiException) {
  // The caller makes the error, because it throws the same one again when make_agent finds that
  // another call was faster.
  if (agent_id_of(user)) throw already;
  const person = asked_onboarding(user);
  await require_rechpay();
  await verify_pin(user, raw_param('t_pin'));
  // Comes last, so that an incomplete profile or a missing location does not use up one of the
  // member's tries.
  await throttle(`${limit}:${user.id}`, 5, 3600);
  return person;
}

/** A member's debits of one kind; the administrator sees everybody's. */
async function debits(which: string, columns: string) {
  // Both arguments of debits become part of the SQL text, so they must be constants of the program
  // and not input. What the request asks for travels in values.
  const user = await auth_user({ kyc: false });
  const sees_all = user.usertype === 'mainadmin';
  // For the administrator the last argument is false, which adds no condition on the user.
  const [where, ...values] = asked_rows(
    'p.date_time',
    ['p.user', 'p.orderid', 'p.reference', 'p.remark'],
    [which],
    !sees_all && ['p.user = ?', user.username],
  );
  const { limit, offset } = report_page();
  // The id settles the order of rows with the same time; without it, a row could show up on two
  // pages or on none.
  const rows = await fetch_all(
    `SELECT p.date_time, p.user, p.reference, p.amount, p.remark, p.type, p.balance, ${columns}
     FROM ${await (sees_all ? ledger_by_mode : own_ledger)()}
     WHERE ${where} ORDER BY p.date_time DESC, p.id DESC LIMIT ? OFFSET ?`,
    [...values, limit, offset],
  );
  return ledger_balances(rows);
}

export const utiagent = endpoint({
  async status() {
    const user = await member('utiagent', false);
    return found({
      active: agent_id_of(user) !== '',
      agent_id: agent_id_of(user),
      rate: rupees(await uti_wallet_rate(user, 'P')),
      rate_e: rupees(await uti_wallet_rate(user, 'E')),
      missing_profile: missing_profile(user),
    } satisfies UtiAgentStatus);
  },

  async activate() {
    const user = await member('utiagent');
    const already = new ApiException('You are already an agent.', 'ALREADY');
    // The inner call is finished before onboard starts, so the provider hears nothing of a wish
    // that failed a check.
    const agent_id = await onboard(user, await confirmed_onboarding(user, 'utiactivate', already));
    if (!(await make_agent(user, agent_id))) throw already;
    return out(true, 'UTI E-Wallet PAN activated.', { state: 'success', agent_id });
  },

  async login() {
    const user = await member('utiagent');
    if (!agent_id_of(user))
      throw new ApiException('Activate the UTI E-Wallet PAN service first.', 'NOT_ACTIVE');
    await throttle(`utilogin:${user.id}`, 20, 3600);
    return found(await portal_login('agent_authorization', user, 'Could not open the UTI portal.'));
  },

  history: async () =>
    listed(await debits(CHARGE.is, `${CHARGE.order_id} AS order_id, ${CHARGE_STATUS} AS status`)),
});

export const insurance = endpoint({
  async status() {
    const user = await member('insurance', false);
    return found({
      active: agent_id_of(user) !== '',
      activation_fee: money((await home_site(user)).insurance_charge),
      missing_profile: missing_profile(user),
    } satisfies InsuranceStatus);
  },

  async activate() {
    const buyer = await member('insurance');
    const already = new ApiException('Agent already onboarded.', 'ALREADY');
    const person = await confirmed_onboarding(buyer, 'insactivate', already);
    // The site is read once, so the fee taken and the fee passed on go by the same settings.
    const [here, order_id] = [await home_site(buyer), new_order_id()];
    const fee = { buyer, amount: fee_of(here.insurance_charge), order_id };
    const balance = await take_fee(fee, 'INSURANCE', purchase_words('Insurance Service', buyer));
    // The member has paid by now. Whatever fails from here on, the provider's refusal included,
    // must lead to the return of the fee.
    try {
      const agent_id = await onboard(buyer, person, ' Your money was returned.');
      // The agent id and the commission are stored together or not at all. Throwing inside undoes
      // both, so a call that lost the race passes on no fee.
      await atomic(async () => {
        if (!(await make_agent(buyer, agent_id))) throw already;
        await pass_fee_on(
          fee,
          here,
          `Insurance Service Activation Commission: ${buyer.username} - ${order_id}`,
        );
      });
    } catch (error) {
      // The error may also have come after the commit. Calling this is still right then, because a
      // fee whose commission is booked stays where it is.
      await return_insurance_fee(fee);
      throw error;
    }
    // When take_fee gives no balance, the one read with the account at the start is shown.
    const left = balance === undefined ? money(buyer.balance) : rupees(balance);
    return out(true, 'Insurance service activated.', { state: 'success', order_id, balance: left });
  },

  async login() {
    const user = await member('insurance');
    if (!agent_id_of(user)) throw new ApiException('Activate the insurance service first.', 'NOT_ACTIVE');
    await throttle(`inslogin:${user.id}`, 20, 3600);
    return found(await portal_login('insurance_authorization', user, 'Could not open the insurance portal.'));
  },

  async history() {
    const rows = await debits(IS_POLICY, 'p.orderid AS order_id, p.status, p.is_payout, p.policy_data');
    return listed(rows.map(shown_policy));
  },
});
