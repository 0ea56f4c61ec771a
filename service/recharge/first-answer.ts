import { minus, type Paise, rupees } from '../../contract/money.ts';
import type { RechargeResult, RechargeState } from '../../contract/recharge.ts';
import { type Account, account_by_id, available_balance } from '../frame/account.ts';
import { log } from '../frame/log.ts';
import { notify_recharge, recharge_notice } from '../messaging/inbox.ts';
import { GOOGLE_PLAY_OPERATOR } from '../money/operators.ts';
import { change_order } from '../money/order-life.ts';
import { sale_words } from '../money/sale-words.ts';
import type { Dispatched } from '../routing/dispatch.ts';
import { hrc_codes } from '../routing/hubble/recharge.ts';
import { fail_pending, type Moved, succeed_pending } from '../routing/moves.ts';
import { held_by, RECHARGES } from '../routing/orders.ts';
import { end_remark, told_state, told_words } from '../routing/told.ts';
import type { ValidatedRecharge } from './check.ts';

export type EngineAnswer = { ok: boolean; message: string; data: RechargeResult };

/** A recharge that was paid for. `balance` is what was left to spend after the debit. */
type PaidRecharge = ValidatedRecharge & { order_id: string; balance: Paise; date_time: string };

const noticed = ({ order_id, type, name, number, amount, date_time }: PaidRecharge) => ({
  ...{ order_id, number, date: date_time.slice(0, 10) },
  operator_type: type,
  operator: name,
  amount: rupees(amount),
});

type State = Pick<RechargeResult, 'state'> & {
  ref_id: string;
  /** The notice was written with the settlement. */
  told?: boolean;
  /** The settlement gave the seller nothing. */
  same_wallet?: boolean;
};

/** Settles an order by what its provider answered at once, and tells the shop where it stands. */
export async function settle_first_answer(
  user: Account,
  order: PaidRecharge,
  answer: Dispatched,
): Promise<EngineAnswer> {
  const { order_id, number, name, amount, total, date_time } = order;
  const { state, ref_id, told, same_wallet } = await settle(user, order, answer).catch((error): State => {
    // "Try again" would sell it twice: the provider has the order.
    log('recharge', error, `settlement of ${order_id}:`);
    return { state: 'pending', ref_id: '' };
  });
  if (!told) await notify_recharge(user.id, state, noticed(order), ref_id);

  const fresh = same_wallet ? undefined : await account_by_id(user.id).catch(() => undefined);
  const data: RechargeResult = {
    order_id,
    number,
    operator: name,
    amount: rupees(amount),
    debited: rupees(total),
    cashback: rupees(minus(amount, total)),
    balance: rupees(fresh ? available_balance(fresh) : order.balance),
    date_time,
    state,
  };
  switch (state) {
    case 'success': {
      const codes = await bought_codes(user, order);
      const message = ref_id ? `Success! RefID: ${ref_id}` : 'Recharge Success';
      return { ok: true, message, data: { ...data, ref_id, codes } };
    }
    case 'failed':
      return { ok: false, message: told_words(reason(answer), state, { operator_type: order.type }), data };
    case 'pending':
      return { ok: true, message: 'Recharge is Pending!', data };
  }
}

/** Codes that cannot be read now are in the history later: the sale itself went well. */
async function bought_codes(user: Account, { order_id, operator }: PaidRecharge) {
  if (operator.operator_id !== GOOGLE_PLAY_OPERATOR) return [];
  return hrc_codes(order_id, user.id).catch((error) => {
    log('recharge', error, `codes of ${order_id}:`);
    return [];
  });
}

/** Why it failed, in the provider's words; when somebody else made it fail, they are about something else. */
const reason = ({ status, message }: Dispatched): string => (status === 'Failed' ? message : '');

async function settle(user: Account, order: PaidRecharge, answer: Dispatched): Promise<State> {
  const { order_id, number, name, amount, total, column, operator } = order;
  const pending = { order_id, api_id: answer.api_id, debit_amt: rupees(total) };
  let moved: boolean | Moved;
  switch (answer.status) {
    case 'Success': {
      const end = { ref_id: answer.opid, remark: 'Recharge Success' };
      const sale = { number, operator: name, amount, column, type: operator.amount_type };
      const notice = recharge_notice(user.id, 'success', noticed(order), answer.opid);
      moved = await succeed_pending(pending, end, user, sale, notice);
      break;
    }
    case 'Failed': {
      const words = `Recharge Failed, Refund ${sale_words(number, name, amount)}`;
      const remark = end_remark(answer.message, 'failed', { operator_type: order.type });
      moved = await fail_pending(pending, { remark }, user, words);
      break;
    }
    case 'Pending':
      moved = await wait_for_provider(pending, answer.txnid || 'No Response');
  }
  const state = answer.status.toLowerCase() as RechargeState;
  const same_wallet = state === 'pending' || moved === 'moved';
  if (moved) return { state, ref_id: answer.opid, told: state === 'success', same_wallet };
  // Somebody else heard the end of the order first, or sent it elsewhere: what holds is its row.
  return (await told_state(order_id)) ?? { state: 'pending', ref_id: '' };
}

const wait_for_provider = (
  { order_id, api_id }: { order_id: string; api_id: number | null },
  ref_id: string,
): Promise<boolean> =>
  change_order({ kind: RECHARGES, order_id }, 'pending', {
    set: { ref_id, remark: 'Recharge Pending' },
    only: held_by(api_id),
  });
