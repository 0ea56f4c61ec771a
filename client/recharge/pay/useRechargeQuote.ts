import { callApi } from '../../frame/api.ts';
import { useAnswer } from '../../kit/useAnswer.ts';
import type { Quote } from '../../paying/price.ts';
import { isAmountReady } from '../kinds.ts';

const TYPING_PAUSE_MS = 350;

/** What the shop would pay and earn. Nothing while it is unknown, and nothing when the service does not say. */
export function useRechargeQuote(operator: string, amount: string): Quote | undefined {
  const question = operator && isAmountReady(amount) ? `${operator} ${amount}` : '';
  return useAnswer(question, () => callApi<Quote>('recharge', 'quote', { operator, amount }), TYPING_PAUSE_MS)
    .data;
}
