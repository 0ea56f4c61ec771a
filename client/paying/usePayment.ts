import { useState } from 'react';
import { money } from '../../contract/money.ts';
import { ApiError, failedWith } from '../frame/api.ts';
import { toldOnScreen } from '../inbox/notifications.ts';
import { messageOf } from '../kit/loads.ts';
import { type Confirmed, type Paid, type Problem, type Send, sendPurchase } from './purchase.ts';
import { useBalance } from './useBalance.ts';
import { askPricesAgain } from './usePrices.ts';

interface Options<Order> {
  /** What is bought, for "the recharge may have gone through". */
  thing?: string;
  /** Where the person finds out whether it did. */
  lookIn?: string;
  /** An order that failed is said above the form, which keeps what was typed, and is no result. */
  failedInForm?: boolean;
  onResult?: (result: Paid<Order>) => void;
  onProblem?: (problem: Problem) => void;
}

/** The wallet's notices would say once more what the screen says. */
function tellNoMore({ returned }: Paid, { confirmed_debit }: Confirmed) {
  const sum = `₹${money(confirmed_debit)}`;
  toldOnScreen('Payment successful', `${sum} debited`);
  if (returned) toldOnScreen('Refund received', `${sum} refunded`);
}

type Step<Order> = { asking?: boolean; result?: Paid<Order>; problem?: Problem };

export type Payment<Order = unknown> = ReturnType<typeof usePayment<Order>>;

/** One screen's purchase: from its button, through the PIN, to a result or a problem. */
export function usePayment<Order = unknown>(options: Options<Order> = {}) {
  const { thing = 'payment', lookIn = 'History', failedInForm, onResult, onProblem } = options;
  const [{ asking = false, result, problem }, setStep] = useState<Step<Order>>({});
  const { balance, reload } = useBalance();

  function tell(problem: Problem) {
    setStep({ problem });
    void reload();
    onProblem?.(problem);
  }

  /** Fails with a refusal before any debit, which may be the PIN dialog's to show. */
  async function pay(send: Send, confirmed: Confirmed) {
    const end = await sendPurchase<Order>(send, confirmed).catch(async (failure) => {
      // Who reads that the price has changed finds the new one beside it.
      if (failedWith(failure, 'PRICE_CHANGED')) await askPricesAgain();
      throw failure;
    });
    if (end === 'unknown') {
      const message = `No clear answer came, so the ${thing} may have gone through. Do not pay again: look in ${lookIn} first.`;
      return tell({ money: 'unknown', message });
    }
    tellNoMore(end, confirmed);
    if (end.state === 'failed' && failedInForm)
      return tell({ money: end.returned ? 'returned' : 'untouched', message: end.message });
    setStep({ result: end });
    void reload();
    onResult?.(end);
  }

  return {
    balance,
    reloadBalance: reload,
    /** The PIN dialog is open. */
    asking,
    result,
    problem,
    start: () => setStep({ asking: true }),
    /** Back to the form, without result or problem. */
    reset: () => setStep({}),
    pay,
    refuse: (failure: unknown) =>
      tell({
        money: 'untouched',
        message: messageOf(failure),
        code: failure instanceof ApiError ? failure.code : undefined,
      }),
  };
}
