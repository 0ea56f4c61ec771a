import type { BillResult } from '../../contract/bills.ts';
import type { LedgerMode } from '../../contract/ledger-modes.ts';
import { type Paise, rupees, short_rupees } from '../../contract/money.ts';
import type { Row } from '../database/sql.ts';
import { type Account, account_by_id, available_balance } from '../frame/account.ts';
import { type Answer, out } from '../frame/answer.ts';
import { now } from '../frame/clock.ts';
import { log } from '../frame/log.ts';
import { cut } from '../frame/text.ts';
import { notify_recharge } from '../messaging/inbox.ts';
import type { Sale } from '../money/commission.ts';
import { new_order_id } from '../money/order-id.ts';
import { change_order } from '../money/order-life.ts';
import { pay_for_order } from '../money/pay-order.ts';
import type { Dispatched } from '../routing/dispatch.ts';
import { fail_pending, succeed_pending } from '../routing/moves.ts';
import { sold_now } from '../routing/order-row.ts';
import { held_by, PAYMENT_PROCESSING, RECHARGES } from '../routing/orders.ts';
import { end_remark, told_state, told_words } from '../routing/told.ts';
import { spend_token } from './bill-token.ts';

/** A bill that has passed its module's checks. */
type BillPayment = {
  token: string;
  /** The order's type and the ledger's mode. */
  type: string;
  biller: string;
  account: string;
  customer: string;
  amount: Paise;
  debit: Paise;
  /** What the wallet's history calls it. */
  words: string;
  /** Further columns of the order. */
  row: Row;
  /** Runs under the member's lock, and throws to refuse. */
  check?: () => Promise<void>;
  /** Null when nobody above the seller earns. */
  sale: Sale | null;
  /** Never throws. */
  send: (order_id: string) => Promise<Dispatched>;
  /** What the shop reads while the provider has not decided. */
  waiting: string;
  told?: Partial<BillResult>;
};

type State = Pick<BillResult, 'state' | 'ref_id'>;

/**
 * From the token to the answer: the bill is paid for, sent and settled by its provider's first word.
 * A refusal before the debit is thrown. After it nothing is, for "try again" would pay the bill twice.
 */
export async function pay_bill_once(user: Account, bill: BillPayment): Promise<Answer> {
  const { order_id, balance } = await take_money(user, bill);
  const date_time = now();
  const answer = await bill.send(order_id);
  const { state, ref_id } = await settle(user, order_id, bill, answer).catch((error): State => {
    log('bills', error, `settlement of ${order_id}:`);
    return { state: 'pending' };
  });
  const order = {
    order_id,
    operator_type: bill.type,
    operator: bill.biller,
    number: bill.account,
    date: date_time.slice(0, 10),
  };
  await notify_recharge(user.id, state, { ...order, amount: rupees(bill.amount) }, ref_id);

  // A refund or a promotion's bonus may have changed the wallet since the debit.
  const fresh = state === 'pending' ? undefined : await account_by_id(user.id).catch(() => undefined);
  const result: BillResult = {
    order_id,
    operator: bill.biller,
    account_no: bill.account,
    customer_name: bill.customer,
    amount: rupees(bill.amount),
    ...bill.told,
    debited: rupees(bill.debit),
    date_time,
    balance: rupees(fresh ? available_balance(fresh) : balance),
    state,
  };
  if (state === 'success') return out(true, 'Payment Successful', { ...result, ref_id });
  if (state === 'pending') return out(true, bill.waiting, result);
  const said = answer.status === 'Failed' ? answer.message : '';
  return out(false, told_words(said, state, { operator_type: bill.type }), result);
}

/** The ledger tells bills apart by their category. */
const take_money = (user: Account, bill: BillPayment) =>
  pay_for_order({ ...RECHARGES, mode: bill.type as LedgerMode, prefix: { debit: '', shares: 'TXN' } }, user, {
    order_id: new_order_id,
    price: bill.debit,
    remark: `Rs.${short_rupees(bill.debit)} Has Been Debit From Wallet for ${bill.words}`,
    async check() {
      await spend_token(bill.token);
      await bill.check?.();
    },
    row: ({ balance }) => ({
      ...sold_now(user, balance),
      username: user.username,
      operator_type: bill.type,
      operator: bill.biller,
      number: bill.account,
      customername: cut(bill.customer, 255),
      amount: rupees(bill.amount),
      remark: PAYMENT_PROCESSING,
      ...bill.row,
    }),
  });

async function settle(
  user: Account,
  order_id: string,
  bill: BillPayment,
  answer: Dispatched,
): Promise<State> {
  const { status, api_id, opid, message, txnid } = answer;
  const pending = { order_id, api_id, debit_amt: rupees(bill.debit) };
  const refund = `Rs.${short_rupees(bill.debit)} has been refunded for ${bill.words}`;
  const remark = end_remark(message, status.toLowerCase(), { operator_type: bill.type });
  if (status === 'Success') await succeed_pending(pending, { ref_id: opid, remark }, user, bill.sale);
  else if (status === 'Failed') await fail_pending(pending, { remark }, user, refund);
  else if (txnid && txnid !== order_id)
    await change_order({ kind: RECHARGES, order_id }, 'pending', {
      set: { remark: txnid },
      only: held_by(api_id),
    });
  // Somebody else may have heard the end first: what holds is the row.
  return (await told_state(order_id)) ?? { state: 'pending' };
}
