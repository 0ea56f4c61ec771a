import type { BillResult } from '../../contract/bills.ts';
import { minus, NOTHING, paise, rupees } from '../../contract/money.ts';
import type { RechargeResult, RechargeState } from '../../contract/recharge.ts';
import { begin_report } from '../database/reports.ts';
import { fetch_one } from '../database/sql.ts';
import { type Account, available_balance } from '../frame/account.ts';
import { type Answer, ApiException, bad_input, out } from '../frame/answer.ts';
import { now } from '../frame/clock.ts';
import { hrc_codes } from '../routing/hubble/recharge.ts';
import type { Order } from '../routing/orders.ts';
import { told_order } from '../routing/told.ts';

const A_DAY = 86_400;

/**
 * Tells a shop that lost the line while it paid for a recharge or bill how its newest order for the number stands, as
 * the payment itself would have. The phone says how long ago it paid, not when: its clock may be wrong.
 */
export async function lost_answer(user: Account, number: string, seconds_ago: number): Promise<Answer> {
  if (seconds_ago > A_DAY) throw bad_input('Please look for it in History.');
  // Others may have had thousands refused for this number.
  begin_report();
  const row = await fetch_one<Order>(
    'SELECT * FROM recharges WHERE number = ? AND time >= ? AND user_id = ? ORDER BY time DESC, id DESC LIMIT 1',
    [number, now(Date.now() - seconds_ago * 1000), user.id],
  );
  if (!row) throw new ApiException('No order has come in.', 'NOT_FOUND');
  const { order_id, operator, amount, debit_amt, time, status, ref_id, remark } = told_order(row);
  const state = status.toLowerCase() as RechargeState;
  const margin = minus(paise(amount), paise(debit_amt));
  const order: RechargeResult & BillResult = {
    order_id,
    number,
    account_no: number,
    customer_name: String(row.customername ?? ''),
    operator,
    amount,
    debited: debit_amt,
    cashback: rupees(margin),
    ...(margin < 0 && { charge: rupees(minus(NOTHING, margin)) }),
    balance: rupees(available_balance(user)),
    date_time: time,
    state,
    ref_id,
    codes: state === 'success' ? await hrc_codes(order_id, user.id) : [],
  };
  return out(true, remark, order);
}
