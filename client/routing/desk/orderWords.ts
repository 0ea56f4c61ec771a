import type { DeskOrder } from '../../../contract/order-desk.ts';
import { formatMoney } from '../../kit/format.ts';
import { personName } from '../../kit/people.ts';

export const DISPUTES: Record<string, string> = {
  Yes: 'Dispute',
  Success: 'Dispute accepted',
  Rejected: 'Dispute rejected',
};

/** Of a code that was delivered, when its order is about to fail. */
export const CODE_STAYS = 'The code was delivered. The user would keep it together with the money.';

/** What the two final states would do to whose money. */
export function decisionEffects({ status, debit_amt, owner_name, username }: DeskOrder): string {
  const [amount, owner] = [formatMoney(debit_amt), personName(owner_name) || username || 'the user'];
  if (status === 'failed') return `Make success charges ${owner} ${amount} again and pays the commissions.`;
  return status === 'success'
    ? `Make failed gives ${amount} back to ${owner} and takes the commissions back.`
    : `Make failed gives ${amount} back to ${owner}. No commission was paid yet.`;
}
