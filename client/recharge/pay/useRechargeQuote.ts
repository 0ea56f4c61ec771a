import { callApi } from '../../frame/api.ts';
import type { Quote } from '../../paying/price.ts';
import { useQuote } from '../../paying/usePrices.ts';
import { isAmountReady } from '../kinds.ts';

/** What the shop would pay and earn. Nothing while it is unknown, and nothing when the service does not say. */
export function useRechargeQuote(operator: string, amount: string): Quote | undefined {
  const question = operator && isAmountReady(amount) ? `${operator} ${amount}` : '';
  return useQuote(question, () => callApi<Quote>('recharge', 'quote', { operator, amount })).data;
}
