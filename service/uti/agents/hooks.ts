// rechpay calls here while an agent works on one of its two portals, and his wallet pays.

import { maybe_paise, money, NOTHING, paise } from '../../../contract/money.ts';
import { atomic, execute } from '../../database/sql.ts';
import type { Account } from '../../frame/account.ts';
import { type Answer, ApiException, out } from '../../frame/answer.ts';
import { hooklog_finish, hooklog_refused, hooklog_start } from '../../frame/hook-log.ts';
import { input, param, raw_param } from '../../frame/input.ts';
import { own, text_in } from '../../frame/json.ts';
import { throttle } from '../../frame/limits.ts';
import { log } from '../../frame/log.ts';
import { same_text } from '../../frame/passwords.ts';
import { client_network } from '../../frame/request.ts';
import { secret } from '../../frame/secrets.ts';
import { service_on } from '../../frame/switches.ts';
import { cut } from '../../frame/text.ts';
import { lock_user } from '../../money/ledger.ts';
import { agent_called } from './agent.ts';
import { debit_premium, policy_row, premium_stands, share_payout } from './policies.ts';
import {
  card_type,
  uti_agent_charge,
  uti_agent_refund,
  uti_charge_of,
  uti_charge_to_refund,
  uti_wallet_rate,
} from './uti-wallet.ts';

type Reply = readonly [ok: boolean, message: string, results?: object];
type Hook = (agent: Account | undefined) => Promise<Reply>;

const UNAUTHORISED: Reply = [false, 'Unauthorised Request'];
const LARGEST_PAYOUT = paise(10_000_000);

const about = (name: string) => text_in(input(), `results.${name}`);

const for_policy = (amount: string) => ({
  amount: maybe_paise(param(amount)) ?? NOTHING,
  order_id: param('order_id'),
  ref_id: param('ref_id'),
});

/** The provider knows only its own words: what goes wrong is told in those. */
const or_failed = (work: () => Promise<Reply>, failed: Reply): Promise<Reply> =>
  work().catch((error) => {
    if (!(error instanceof ApiException)) log('hooks', error, param('e'));
    return failed;
  });

/** After the money has moved, so it must not turn the reply into a failure. */
const note_work = ({ id }: Account) =>
  execute('UPDATE loginusers SET active_date_time = NOW() WHERE id = ?', [id]).catch((error) =>
    log('hooks', error),
  );

/** A call may overtake another one about the same order, which still waits for the wallet. */
const once_settled = <T>({ id }: Account, read: () => Promise<T>): Promise<T> =>
  atomic(async () => {
    await lock_user({ id });
    return read();
  });

type Debit = {
  /** False when it stands already: the provider repeats a call whose reply it did not get. */
  make: () => Promise<boolean>;
  stands: () => Promise<boolean>;
  words: Record<'done' | 'failed' | 'short_wallet', string>;
};

async function debited(agent: Account, { make, stands, words }: Debit): Promise<Reply> {
  try {
    if (await make()) await note_work(agent);
  } catch (error) {
    if (error instanceof ApiException)
      return [false, error.errorCode === 'LOW_BALANCE' ? words.short_wallet : words.failed];
    log('hooks', error, param('e'));
    // The error may have hidden a commit. Where the ledger cannot tell either, no word goes out, and he asks again.
    if (!(await once_settled(agent, stands))) return [false, words.failed];
  }
  return [true, words.done];
}

const refund =
  (word: string): Hook =>
  async (agent) => {
    const { token: _, secret: __, ...call } = input();
    const [order_id, failed] = [param('order_id'), [false, `${word} Failed`, call] as const];
    return or_failed(async () => {
      const charge = agent && order_id && (await uti_charge_to_refund(agent, order_id));
      if (!charge) return failed;
      await uti_agent_refund(agent, charge, order_id, cut(about('refund_reason'), 80));
      return [true, 'Agent Wallet Refund Success', call];
    }, failed);
  };

const HOOKS: Record<string, Hook> = {
  insurance_balance: async (agent) => [
    agent !== undefined,
    agent ? 'Balance Fetch Successful' : 'Balance Fetch Unsuccessful',
    { balance: Number(money(agent?.balance)) },
  ],

  async insurance_debit(agent) {
    const premium = for_policy('amount');
    if (!agent || !premium.order_id || !premium.ref_id || premium.amount <= 0) return UNAUTHORISED;
    const remark = `${about('name')} (${about('mobile')}) By Agent ${agent.insurance_id}`;
    return debited(agent, {
      make: () => debit_premium(agent, premium, cut(remark, 200)),
      stands: () => premium_stands(agent, premium),
      words: {
        done: 'Transaction Successful',
        failed: 'Transaction Unsuccessful',
        short_wallet: 'Insufficient Balance',
      },
    });
  },

  async insurance_payout(agent) {
    const payout = for_policy('payout_amount');
    if (!agent || payout.amount <= 0 || payout.amount > LARGEST_PAYOUT)
      return [false, 'Transaction Unsuccessful'];
    const row = await once_settled(agent, () => policy_row(agent, payout));
    if (!row) return [false, 'OrderID Not Found'];
    const failed: Reply = [false, 'Payout Unsuccessful'];
    return or_failed(
      async () =>
        (await share_payout(agent, row, payout, input().results)) ? [true, 'Transaction Successful'] : failed,
      failed,
    );
  },

  async uti_debit(agent) {
    const [order_id, type] = [param('order_id'), card_type(about('PANCardType'))];
    if (!agent || !order_id) return UNAUTHORISED;
    const stands = async () => (await uti_charge_of(agent, order_id))?.refunded === 0;
    const price = await uti_wallet_rate(agent, type);
    // What was switched off or lost its price since is no reason to deny a charge.
    if (!(await stands())) {
      if (!service_on('utiagent')) return UNAUTHORISED;
      if (price <= 0) return [false, 'Service rate not set'];
    }
    const applied = {
      order_id,
      type,
      applicant: cut(about('appName'), 60),
      application_no: about('applicationNo'),
    };
    return debited(agent, {
      make: () => uti_agent_charge(agent, price, applied),
      stands,
      words: {
        done: 'Agent Wallet Debit Success',
        failed: 'Agent Wallet Debit Failed',
        short_wallet: 'Insufficient Wallet Balance',
      },
    });
  },

  uti_refund: refund('Refund'),
  // The provider's spelling.
  uti_revarsal: refund('Revarsal'),
};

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
  const row = await (genuine ? hooklog_start : hooklog_refused)(event, input());
  const hook: Hook = own(HOOKS, event) ?? (async () => [false, 'Unknown hook']);
  const reply = genuine ? await hook(await agent_called(param('agent_id'), param('order_id'))) : UNAUTHORISED;
  await hooklog_finish(row, ...reply);
  return hook_reply(reply);
}
