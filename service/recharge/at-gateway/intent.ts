// An intent is a recharge that waits for a top-up. No money moves on its own account: the credit belongs to the
// top-up, the debit and any refund to the recharge order.

import type { IntentState } from '../../../contract/recharge.ts';
import type { Condition } from '../../database/conditions.ts';
import { atomic, changes_row, execute, fetch_one, fetch_value } from '../../database/sql.ts';
import { cut } from '../../frame/text.ts';
import { find_top_up } from '../../wallet/top-ups/order.ts';

/** Seconds to pay. */
export const RPAY_TTL = 900;

export type Intent = {
  id: number;
  intent_id: string;
  user_id: number;
  username: string;
  gateway: string;
  /** Our id of the top-up. */
  pay_order: string;
  number: string;
  operator: string;
  /** The face value, which the customer pays. */
  amount: string;
  /** The wallet's price when the intent was made. */
  total: string;
  state: IntentState;
  recharge_order: string | null;
  message: string;
  created_at: string;
  expires_at: string;
};

export const find_intent = (...[where, ...values]: Condition): Promise<Intent | undefined> =>
  fetch_one<Intent>(`SELECT * FROM recharge_intents WHERE ${where} LIMIT 1`, values);

export const top_up_of = ({ pay_order, username }: Intent) =>
  find_top_up('orderid = ? AND user = ?', pay_order, username);

/**
 * Every move is guarded by the state that it leaves; true for the one caller who made it.
 * A transaction of its own, so that a deadlock with the sweep is tried again.
 */
export const rpay_set = (
  { id }: Intent,
  [from, to]: [IntentState, IntentState],
  message: string,
  order_id: string | null = null,
): Promise<boolean> =>
  atomic(() =>
    changes_row(
      `UPDATE recharge_intents SET state = ?, message = ?, recharge_order = COALESCE(?, recharge_order),
         updated_at = NOW() WHERE id = ? AND state = ?`,
      [to, cut(message, 250), order_id, id, from],
    ),
  );

export const rpay_expire_old = (): Promise<number> =>
  atomic(() =>
    execute(
      `UPDATE recharge_intents SET state = 'expired', updated_at = NOW(),
         message = 'The payment was not confirmed in time, so the recharge was cancelled.'
       WHERE state = 'awaiting' AND expires_at < NOW()`,
    ),
  );

/** The order of a run that did not get to write it down. One that another intent has is not this one's. */
export const order_made_for = ({ user_id, number, amount, created_at }: Intent) =>
  fetch_value<string>(
    `SELECT order_id FROM recharges r WHERE number = ? AND time >= ? AND user_id = ? AND amount = ?
       AND NOT EXISTS (SELECT 1 FROM recharge_intents i WHERE i.user_id = r.user_id AND i.recharge_order = r.order_id)
     ORDER BY id DESC LIMIT 1`,
    [number, created_at, user_id, amount],
  );
