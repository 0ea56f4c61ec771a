// An insurance fee is debited before the provider is asked. When the service stops in between, nobody ends it.

import { paise } from '../../../contract/money.ts';
import { atomic, exists, fetch_all } from '../../database/sql.ts';
import { account_by_username } from '../../frame/account.ts';
import { lines_about } from '../../frame/cron.ts';
import { lock_user } from '../../money/ledger.ts';
import { refund_order } from '../../money/once.ts';
import type { Fee } from '../fees.ts';
import { agent_id_of } from './agent.ts';

/** Not one that the site's owner has earned: an activation can be kept although the answer to its commit was lost. */
export const return_insurance_fee = ({ buyer, amount, order_id }: Fee): Promise<boolean> =>
  atomic(async () => {
    await lock_user(buyer);
    if (await exists("paymentreq WHERE reference = ? AND mode = 'COMMISSION'", [`TXN${order_id}`]))
      return false;
    return refund_order(
      buyer,
      amount,
      order_id,
      'INSURANCE',
      `Insurance activation failed, refund ${order_id}`,
    );
  });

/** In SQL, of the ledger row that has this name. */
const is_fee = (row: string) =>
  `${row}.mode = 'INSURANCE' AND ${row}.type = 'debit' AND ${row}.status = 'success' AND ${row}.reference LIKE 'INS%'`;

/** The credits that end a fee: its refund, or the site owner's income. */
const ends_of = (row: string) =>
  `SELECT 1 FROM paymentreq e WHERE e.reference = CONCAT('TXN', SUBSTRING(${row}.reference, 4)) AND e.type = 'credit'`;

/** So much earlier than a fee that bought nothing, the other of two taps may have paid the one that counts. */
const LONGEST_ATTEMPT = 'INTERVAL 10 MINUTE';

type Unended = Record<'user' | 'amount' | 'order_id', string> & { paid_twice: number };

/**
 * Returns the fees that bought nothing. An agent's only fee stays, even where no owner was credited with it, and so does
 * an older portal's, which ends otherwise.
 */
export async function job_insurance_fees(over: AbortSignal): Promise<string[]> {
  const due = await fetch_all<Unended>(
    `SELECT p.user, p.amount, SUBSTRING(p.reference, 4) AS order_id,
       EXISTS(SELECT 1 FROM paymentreq q WHERE ${is_fee('q')} AND q.user = p.user
         AND q.date_time >= p.date_time - ${LONGEST_ATTEMPT} AND EXISTS(${ends_of('q')} AND e.mode = 'COMMISSION')) AS paid_twice
     FROM paymentreq p WHERE ${is_fee('p')} AND p.ours = 1 AND NOT EXISTS(${ends_of('p')})
       AND p.date_time BETWEEN NOW() - INTERVAL 14 DAY AND NOW() - ${LONGEST_ATTEMPT}`,
  );
  return lines_about(due, over, async ({ user, amount, order_id, paid_twice }) => {
    const buyer = await account_by_username(user);
    if (!buyer || (agent_id_of(buyer) && !paid_twice)) return undefined;
    return (await return_insurance_fee({ buyer, amount: paise(amount), order_id })) ? 'refunded' : undefined;
  });
}
