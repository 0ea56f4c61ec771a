/*
 * Keeps the amount, the plan and the open state of one purchase beside its payment. `proceed` and
 * `pick` open the confirmation, and `pay` closes it and starts the payment.
 */
import { useState } from 'react';
import type { Operator, Recharged } from '../answers.ts';
import { isAmountReady, planAmount } from '../kinds.ts';
import type { PlanOfferItem } from '../plans/offerFetch.ts';
import { useRechargePayment } from './useRechargePayment.ts';

type Purchase = { amount: string; item?: PlanOfferItem; confirming: boolean };

const NOTHING: Purchase = { amount: '', item: undefined, confirming: false };

/** What is being bought for a number. Another number starts anew. */
export function usePurchase(
  number: string,
  operator: Operator | undefined,
  onDone: (result: Recharged) => void,
) {
  const payment = useRechargePayment(operator, onDone);
  const [purchase, setPurchase] = useState({ number, ...NOTHING });
  // Setting state while rendering makes React render again before children see the old amount with
  // the new number; the condition ends the loop.
  if (purchase.number !== number) {
    setPurchase({ number, ...NOTHING });
    payment.reset();
  }
  const change = (part: Partial<Purchase>) => setPurchase((before) => ({ ...before, ...part }));

  function confirm(amount: string, item?: PlanOfferItem) {
    payment.reset();
    // Money may have come since the last look.
    void payment.reloadBalance();
    // An amount that is not ready is stored, but the sheet stays closed.
    change({ amount, item, confirming: isAmountReady(amount) });
  }

  return {
    ...purchase,
    payment,
    // A typed amount no longer belongs to the picked plan, so the plan is dropped.
    setAmount: (amount: string) => change({ amount, item: undefined }),
    proceed: () => confirm(purchase.amount),
    pick: (item: PlanOfferItem) => confirm(planAmount(item.rs), item),
    close: () => change({ confirming: false }),
    pay() {
      change({ confirming: false });
      payment.start();
    },
  };
}
