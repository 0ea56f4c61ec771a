import { useState } from 'react';
import { isAmountReady, wholeRupees } from '../kinds.ts';
import type { PlanOfferItem } from '../plans/offerFetch.ts';
import type { CheckoutStep } from './Checkout.tsx';

type Purchase = { amount: string; item?: PlanOfferItem | undefined; step: CheckoutStep; error: string };

const NOTHING: Purchase = { amount: '', item: undefined, step: '', error: '' };

/** What is being bought for a number. Another number starts anew. */
export function usePurchase(number: string) {
  const [purchase, setPurchase] = useState({ number, ...NOTHING });
  if (purchase.number !== number) setPurchase({ number, ...NOTHING });
  const change = (part: Partial<Purchase>) => setPurchase((before) => ({ ...before, ...part }));

  return {
    ...purchase,
    setAmount: (amount: string) => change({ amount, item: undefined }),
    proceed: () => change({ item: undefined, error: '', step: 'confirm' }),
    pick(item: PlanOfferItem) {
      const amount = wholeRupees(item.rs);
      change({ amount, item, error: '', step: isAmountReady(amount) ? 'confirm' : '' });
    },
    setStep: (step: CheckoutStep) => change({ step }),
    fail: (error: string) => change({ error, step: '' }),
  };
}
