import { createHash } from 'node:crypto';
import { type Paise, rupees } from '../../contract/money.ts';
import { lost_connection } from '../database/connection.ts';
import { with_lock } from '../database/locks.ts';
import { exists, fetch_one, type Row } from '../database/sql.ts';
import type { Account } from '../frame/account.ts';
import { ApiException } from '../frame/answer.ts';
import { now } from '../frame/clock.ts';
import { log } from '../frame/log.ts';
import { require_funds } from '../money/ledger.ts';
import { new_order_id } from '../money/order-id.ts';
import { type NewOrder, pay_for_order } from '../money/pay-order.ts';
import { sale_words } from '../money/sale-words.ts';
import { dispatch_recharge } from '../routing/dispatch.ts';
import { sold_now } from '../routing/order-row.ts';
import { RECHARGES, UNDER_PROCESS } from '../routing/orders.ts';
import type { ValidatedRecharge } from './check.ts';
import { type EngineAnswer, settle_first_answer } from './first-answer.ts';

const SAME_NUMBER_SECONDS = 600;

/** True when the number was recharged a moment ago, or still is being recharged, whoever did it. */
export const recharge_duplicate = (number: string): Promise<boolean> =>
  exists("recharges WHERE number = ? AND time >= ? AND status IN ('success', 'pending')", [
    number,
    now(Date.now() - SAME_NUMBER_SECONDS * 1000),
  ]);

/** A recharge of the number whose end nobody knows, though another one may be sold by now: the customer could get both. */
export const recharge_waiting = (number: string) =>
  fetch_one<{ amount: string; at: string }>(
    `SELECT amount, time AS at FROM recharges
     WHERE number = ? AND time >= NOW() - INTERVAL 3 DAY AND time < ? AND status = 'pending'
     ORDER BY time DESC, id DESC LIMIT 1`,
    [number, now(Date.now() - SAME_NUMBER_SECONDS * 1000)],
  );

export async function refuse_repeat(number: string): Promise<void> {
  if (await recharge_duplicate(number))
    throw new ApiException('Frequent transactions not allowed within 10 minutes.', 'DUPLICATE');
}

/**
 * Sells a checked recharge: the order is paid for, sent to a provider and settled by the first answer.
 * A refusal before the payment is thrown. After it nothing is, for the order may be alive.
 */
export async function recharge_execute(
  user: Account,
  recharge: ValidatedRecharge,
  preset_id?: string,
): Promise<EngineAnswer> {
  require_funds(user, recharge.total);
  const number_lock = `kavro_rech_${createHash('md5').update(recharge.number).digest('hex')}`;
  const { order_id, balance } = await with_lock(
    number_lock,
    5,
    async () => {
      await refuse_repeat(recharge.number);
      return pay(user, recharge, preset_id);
    },
    () => {
      throw new ApiException(
        'Another recharge for this number is being processed. Please wait a moment.',
        'BUSY',
      );
    },
  );
  const date_time = now();
  const { operator, number, amount } = recharge;
  const answer = await dispatch_recharge(operator, { order_id, number, amount, optional: [number] });
  return settle_first_answer(user, { ...recharge, order_id, balance, date_time }, answer);
}

async function pay(user: Account, recharge: ValidatedRecharge, preset_id?: string): Promise<NewOrder> {
  const { number, amount, total, operator } = recharge;
  try {
    return await pay_for_order(RECHARGES, user, {
      order_id: preset_id ?? new_order_id,
      price: total,
      remark: sale_words(number, operator.plan_operator_name, amount),
      row: ({ balance }) => order_row(user, recharge, balance),
    });
  } catch (error) {
    if (error instanceof ApiException) throw error;
    log('recharge', error, `payment by ${user.username} broke off:`);
    // An order whose payment was kept all the same is never sent, and the scheduled check gives its money back.
    const money = lost_connection(error)
      ? 'If your wallet was charged, the amount comes back within a few minutes. Look in History before you try again.'
      : 'Your money was not charged. Please try again.';
    throw new ApiException(`Could not start the recharge. ${money}`, 'SERVER_ERROR', 500);
  }
}

const order_row = (user: Account, recharge: ValidatedRecharge, balance: Paise): Row => ({
  ...sold_now(user, balance),
  number: recharge.number,
  operator: recharge.name,
  operator_id: recharge.operator.operator_id,
  operator_type: recharge.type,
  amount: rupees(recharge.amount),
  remark: UNDER_PROCESS,
});
