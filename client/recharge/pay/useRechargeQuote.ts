import { useEffect } from 'react';
import { callApi } from '../../frame/api.ts';
import type { Quote } from '../../paying/price.ts';
import { askPricesAgain, useQuote } from '../../paying/usePrices.ts';
import { isAmountReady } from '../kinds.ts';

export type RechargeQuote = Quote & {
  /** The number was recharged a moment ago, and the service sells it no second one yet. */
  repeated?: true;
  /** An earlier recharge of the number whose end nobody knows yet. */
  waiting?: { amount: string; at: string };
};

/** What the shop would pay and earn. Nothing while it is unknown, and nothing when the service does not say. */
export function useRechargeQuote(
  operator: string,
  amount: string,
  number: string,
): RechargeQuote | undefined {
  const question = operator && isAmountReady(amount) ? `${operator} ${amount} ${number}` : '';
  const ask = () => callApi<RechargeQuote>('recharge', 'quote', { operator, amount, number });
  const quote = useQuote(question, ask).data;
  useEffect(() => {
    if (!quote?.repeated) return;
    // The customer may wait here until his number can have the next one.
    const timer = setTimeout(askPricesAgain, 60_000);
    return () => clearTimeout(timer);
  }, [quote]);
  return quote;
}
