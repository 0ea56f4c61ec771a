import { paise } from '../../../contract/money.ts';
import type { IntentState } from '../../../contract/recharge.ts';
import { atomic, changes_row } from '../../database/sql.ts';
import { account_by_id } from '../../frame/account.ts';
import { notify_user } from '../../messaging/inbox.ts';
import { text_credit } from '../../wallet/top-ups/credit.ts';
import type { TopUp } from '../../wallet/top-ups/order.ts';
import { find_intent, type Intent } from './intent.ts';

const WITHOUT_ORDER: IntentState[] = ['short', 'failed', 'expired', 'pay_failed'];

/** In SQL: the recharge will not follow, and its seller has not heard what became of a payment. */
export const UNTOLD = `told = 0 AND state IN ('${WITHOUT_ORDER.join("', '")}')`;

/** Where the money of a recharge stays in the wallet, its seller hears why: of all who see it, one tells him. */
export async function tell_if_kept(
  { id, user_id, number }: Intent,
  { orderid, amount }: TopUp,
): Promise<void> {
  const told = await atomic(async () => {
    const first = await changes_row(`UPDATE recharge_intents SET told = 1 WHERE id = ? AND ${UNTOLD}`, [id]);
    if (!first) return false;
    const why = (await find_intent('id = ?', id))?.message;
    const words = `₹${amount} came for the recharge of ${number}. ${why}`;
    await notify_user(user_id, 'money', 'Recharge not done, money added to wallet', words, '/user/wallet');
    return true;
  });
  const seller = told && (await account_by_id(user_id));
  if (seller) text_credit(orderid ?? '', paise(amount), seller);
}
