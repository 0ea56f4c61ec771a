import { createHash } from 'node:crypto';
import { type Paise, rupees } from '../../contract/money.ts';
import { is_duplicate } from '../database/connection.ts';
import { insertion } from '../database/insertion.ts';
import { with_lock } from '../database/locks.ts';
import { atomic, exists, insert } from '../database/sql.ts';
import { type Account, available_balance } from '../frame/account.ts';
import { ApiException } from '../frame/answer.ts';
import { long_time, now, today } from '../frame/clock.ts';
import { log } from '../frame/log.ts';
import { server_host } from '../frame/site.ts';
import { low_balance, wallet_move } from '../money/ledger.ts';
import { new_order_id } from '../money/order-id.ts';
import { sale_words } from '../money/sale-words.ts';
import { dispatch_recharge } from '../routing/dispatch.ts';
import { UNDER_PROCESS } from '../routing/orders.ts';
import type { ValidatedRecharge } from './check.ts';
import { type EngineAnswer, settle_first_answer } from './first-answer.ts';

const SAME_NUMBER_SECONDS = 600;

/** True when the number was recharged a moment ago, or still is being recharged, whoever did it. */
export const recharge_duplicate = (number: string): Promise<boolean> =>
  exists("recharges WHERE number = ? AND time >= ? AND status IN ('success', 'pending')", [
    number,
    now(Date.now() - SAME_NUMBER_SECONDS * 1000),
  ]);

/**
 * Sells a checked recharge: the order is paid for, sent to a provider and settled by the first answer.
 * A refusal before the payment is thrown. After it nothing is, for the order may be alive.
 */
export async function recharge_execute(
  user: Account,
  recharge: ValidatedRecharge,
  preset_id?: string,
): Promise<EngineAnswer> {
  if (available_balance(user) < recharge.total) throw low_balance();
  const number_lock = `kavro_rech_${createHash('md5').update(recharge.number).digest('hex')}`;
  const { order_id, balance } = await with_lock(
    number_lock,
    5,
    async () => {
      if (await recharge_duplicate(recharge.number))
        throw new ApiException('Frequent transactions not allowed within 10 minutes.', 'DUPLICATE');
      return pay(user, recharge, preset_id);
    },
    () => {
      throw new ApiException(
        'Another recharge for this number is being processed. Please wait a moment.',
        'BUSY',
      );
    },
  );
  const { operator, number, amount } = recharge;
  const answer = await dispatch_recharge(operator, { order_id, number, amount, optional: [number] });
  return settle_first_answer(user, { ...recharge, order_id, balance }, answer);
}

type Paid = { order_id: string; balance: Paise };

const TRIES = 5;

/** Takes the money and writes the order, both or neither. An order id that is taken is drawn again. */
async function pay(user: Account, recharge: ValidatedRecharge, preset_id?: string): Promise<Paid> {
  for (let tried = 1; ; tried++) {
    const order_id = preset_id ?? new_order_id();
    try {
      return await atomic(async () => {
        const balance = await debit(user, recharge, order_id);
        await write_order(user, recharge, order_id, balance);
        return { order_id, balance };
      });
    } catch (error) {
      if (error instanceof ApiException) throw error;
      if (is_duplicate(error) && !preset_id && tried < TRIES) continue;
      log('recharge', error, `order row failed, debit rolled back ${order_id}:`);
      throw new ApiException(
        'Could not start the recharge. Your money was not charged. Please try again.',
        'SERVER_ERROR',
        500,
      );
    }
  }
}

const debit = (user: Account, { number, amount, total, operator }: ValidatedRecharge, order_id: string) =>
  wallet_move(user, {
    type: 'debit',
    amount: total,
    mode: 'RECHARGE',
    reference: `TXN${order_id}`,
    remark: sale_words(number, operator.plan_operator_name, amount),
    order_id,
  });

/** Twelve digits from the clock; the operator's reference replaces them. */
function filler(): string {
  const [year = '', month, day, hour, minute, second] = now().split(/\D/);
  const hour12 = String(Number(hour) % 12 || 12).padStart(2, '0');
  return `${hour12}${minute}${second}${month}${day}${year.slice(2)}`;
}

const write_order = (user: Account, recharge: ValidatedRecharge, order_id: string, balance: Paise) =>
  insert(
    ...insertion('recharges', {
      web_url: server_host() || 'cron',
      order_id,
      number: recharge.number,
      operator: recharge.name,
      operator_id: recharge.operator.operator_id,
      operator_type: recharge.type,
      amount: rupees(recharge.amount),
      debit_amt: rupees(recharge.total),
      balance: rupees(balance),
      user_id: user.id,
      state: user.state,
      date_time: long_time(),
      date: today(),
      time: now(),
      ref_id: filler(),
      remark: UNDER_PROCESS,
      status: 'pending',
    }),
  );
