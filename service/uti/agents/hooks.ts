// rechpay calls here while an agent works on one of its two portals, and his wallet pays.

import { maybe_paise, money, NOTHING, paise } from '../../../contract/money.ts';
import { execute } from '../../database/sql.ts';
import { type Account, account_by_username } from '../../frame/account.ts';
import { type Answer, ApiException, out } from '../../frame/answer.ts';
import { hooklog_finish, hooklog_refused, hooklog_start } from '../../frame/hook-log.ts';
import { input, param, raw_param } from '../../frame/input.ts';
import { is_record, own, read_record, text_in } from '../../frame/json.ts';
import { throttle } from '../../frame/limits.ts';
import { same_text } from '../../frame/passwords.ts';
import { client_network } from '../../frame/request.ts';
import { secret } from '../../frame/secrets.ts';
import { service_on } from '../../frame/switches.ts';
import { cut } from '../../frame/text.ts';
import { agent_called } from './agent.ts';
import { debit_premium, premium_of, share_payout } from './policies.ts';
import {
  card_type,
  uti_agent_charge,
  uti_agent_refund,
  uti_charge_of,
  uti_wallet_rate,
} from './uti-wallet.ts';

type Reply = readonly [ok: boolean, message: string, results?: object];
type Hook = () => Promise<Reply>;

const UNAUTHORISED: Reply = [false, 'Unauthorised Request'];
const LARGEST_PAYOUT = paise(10_000_000);

/** The record that comes along. A form has it as JSON text, or field by field. */
function told_record(): Record<string, unknown> {
  const { results } = input();
  // A field results[appName]=Ravi becomes the pair appName, Ravi; any other field gets an
  // undefined name and is dropped below.
  const fields = Object.entries(input()).map(([name, value]) => [
    /^results\[(\w+)\]$/.exec(name)?.[1],
    value,
  ]);
  const record = is_record(results) ? results : read_record(String(results ?? ''));
  // Where both forms hold the same name, the record under results wins, for it is spread last.
  return { ...Object.fromEntries(fields.filter(([name]) => name)), ...record };
}

const about = (name: string) => text_in(told_record(), name);

/**
 * The amount stands under another name in each call: amount for a debit, payout_amount for a
 * payout. One that cannot be read becomes NOTHING, and both hooks refuse an amount that is not
 * above zero.
 */
const for_policy = (amount: string) => ({
  amount: maybe_paise(param(amount)) ?? NOTHING,
  order_id: param('order_id'),
  ref_id: param('ref_id'),
});

type Words = Record<'done' | 'failed' | 'short_wallet', string>;

/**
 * The provider knows only its own words. `debit` tells whether it took the money: a repeated call is answered like the
 * first. An unexpected error is no answer to it, for the money may have moved.
 */
async function debited({ id }: Account, debit: () => Promise<boolean>, words: Words): Promise<Reply> {
  try {
    // A false from debit means that this charge stood already, so the agent's activity time is
    // left alone while the reply stays the same.
    if (await debit()) await execute('UPDATE loginusers SET active_date_time = NOW() WHERE id = ?', [id]);
    return [true, words.done];
  } catch (error) {
    if (!(error instanceof ApiException)) throw error;
    // A DUPLICATE, such as an order id that belongs to another agent, ends here as the plain
    // failure.
    return [false, error.errorCode === 'LOW_BALANCE' ? words.short_wallet : words.failed];
  }
}

const refund =
  (word: string): Hook =>
  async () => {
    // What is left of the call goes back in the reply and into hooklog_finish, so the two
    // credentials are taken out first.
    const { token: _, secret: __, ...call } = input();
    const order_id = param('order_id');
    const charge = await uti_charge_of(order_id);
    const agent = charge && (await account_by_username(charge.user));
    if (!agent) return [false, `${word} Failed`, call];
    // The false that a repeated refund returns is not looked at: the provider hears success again,
    // while the money goes back once.
    await uti_agent_refund(agent, charge, order_id, cut(about('refund_reason'), 80));
    return [true, 'Agent Wallet Refund Success', call];
  };

/** Only an approved agent can be charged. Money that comes back, or in, finds whoever was. */
const HOOKS: Record<string, Hook> = {
  async insurance_balance() {
    const agent = await agent_called(param('agent_id'));
    const balance = Number(money(agent?.balance));
    return [
      agent !== undefined,
      agent ? 'Balance Fetch Successful' : 'Balance Fetch Unsuccessful',
      { balance },
    ];
  },

  async insurance_debit() {
    const [agent, premium] = [await agent_called(param('agent_id')), for_policy('amount')];
    if (!agent || !premium.order_id || !premium.ref_id || premium.amount <= 0) return UNAUTHORISED;
    const remark = cut(`${about('name')} (${about('mobile')}) By Agent ${agent.insurance_id}`, 200);
    return debited(agent, () => debit_premium(agent, premium, remark), {
      done: 'Transaction Successful',
      failed: 'Transaction Unsuccessful',
      short_wallet: 'Insufficient Balance',
    });
  },

  async insurance_payout() {
    const payout = for_policy('payout_amount');
    if (payout.amount <= 0 || payout.amount > LARGEST_PAYOUT) return [false, 'Transaction Unsuccessful'];
    // Both ids must match one premium debit. The agent is the one who paid it, not one named in
    // the call.
    const premium = await premium_of(payout);
    const agent = premium && (await account_by_username(premium.user));
    if (!agent) return [false, 'OrderID Not Found'];
    // Unlike a debit, a repeated payout is answered as unsuccessful, since share_payout is true
    // only the first time.
    const shared = await share_payout(agent, premium.id, payout, told_record());
    return [shared, shared ? 'Transaction Successful' : 'Payout Unsuccessful'];
  },

  async uti_debit() {
    const [agent, order_id] = [await agent_called(param('agent_id')), param('order_id')];
    if (!agent || !order_id || !service_on('utiagent')) return UNAUTHORISED;
    // Only E or e means an e-PAN; anything else, even a missing field, is priced as P.
    const type = card_type(about('PANCardType'));
    // The price comes from the agent's plan, not from the call, and a plan without one ends the
    // call before any debit.
    const price = await uti_wallet_rate(agent, type);
    if (price <= 0) return [false, 'Service rate not set'];
    const applicant = cut(about('appName'), 60);
    const applied = { order_id, type, applicant, application_no: about('applicationNo') };
    return debited(agent, () => uti_agent_charge(agent, price, applied), {
      done: 'Agent Wallet Debit Success',
      failed: 'Agent Wallet Debit Failed',
      short_wallet: 'Insufficient Wallet Balance',
    });
  },

  uti_refund: refund('Refund'),
  // The provider's spelling.
  uti_revarsal: refund('Revarsal'),
};

/**
 * Events that start with uti_ use rechpayHookToken when there is one and fall back to
 * rechpayToken; the others use rechpayToken at once. With no token stored, no call passes.
 */
async function is_genuine(event: string): Promise<boolean> {
  const uti = event.startsWith('uti_');
  const token = (uti && (await secret('rechpayHookToken'))) || (await secret('rechpayToken'));
  const second = uti ? await secret('rechpayHookSecret') : '';
  return (
    token !== '' &&
    same_text(raw_param('token'), token) &&
    (!second || same_text(raw_param('secret'), second))
  );
}

const hook_reply = ([ok, message, results]: Reply): Answer =>
  out(ok, message, results ?? null, { status: ok ? 'Success' : 'Failed', response_code: Number(ok) });

export async function hooks(): Promise<Answer> {
  if (Object.keys(input()).length === 0) return hook_reply([false, 'Request Data Not Found']);
  const event = param('e');
  const genuine = await is_genuine(event);
  if (genuine) await throttle(`hook:ok:${client_network()}`, 600, 60);
  // The row is opened before the hook runs, so a call whose hook throws still has one, though
  // hooklog_finish is not reached then.
  const row = await (genuine ? hooklog_start : hooklog_refused)(event, input());
  const hook: Hook = own(HOOKS, event) ?? (async () => [false, 'Unknown hook']);
  // The hook was only looked up so far: a call that is not genuine gets UNAUTHORISED even for an
  // unknown event, and its row is finished as well.
  const reply = genuine ? await hook() : UNAUTHORISED;
  await hooklog_finish(row, ...reply);
  return hook_reply(reply);
}
