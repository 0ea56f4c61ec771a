import { useState } from 'react';
import type { AddMoneyMethod } from '../../../contract/top-ups.ts';
import { callApi } from '../../frame/api.ts';
import { useAnswer } from '../../kit/useAnswer.ts';
import { isAmountReady } from '../kinds.ts';

export const WALLET = 'wallet';

type Offer = { methods?: AddMoneyMethod[]; ttl_minutes?: number } | null;

const TYPING_PAUSE_MS = 350;

export type PayMethods = ReturnType<typeof usePayMethods>;

/** The gateways at which this recharge can be paid, and the chosen one. Another recharge starts with the wallet. */
export function usePayMethods(operator: string, amount: string, ready: boolean) {
  const question = ready && operator && isAmountReady(amount) ? `${operator} ${amount}` : '';
  const ask = () => callApi<Offer>('recharge', 'pay_methods', { operator, amount });
  const offer = useAnswer(question, ask, TYPING_PAUSE_MS).data;
  const [choice, setChoice] = useState({ question, id: WALLET });
  if (choice.question !== question) setChoice({ question, id: WALLET });
  const methods = offer?.methods ?? [];
  return {
    methods,
    minutes: offer?.ttl_minutes || 15,
    /** Nothing while the wallet pays. */
    gateway: methods.find(({ id }) => id === choice.id),
    choose: (id: string) => setChoice({ question, id }),
  };
}
