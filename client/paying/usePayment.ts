import { useContext, useEffect, useRef, useState } from 'react';
import { money } from '../../contract/money.ts';
import { ApiError, failedWith } from '../frame/api.ts';
import { LockedContext } from '../frame/locked.ts';
import { rightTime } from '../frame/time.ts';
import { toldOnScreen } from '../inbox/notifications.ts';
import { messageOf } from '../kit/loads.ts';
import { type Confirmed, type Paid, type Problem, type Send, sendPurchase } from './purchase.ts';
import { useBalance } from './useBalance.ts';
import { type Lost, orderIsKnown, type SoldIn, useLost } from './useLost.ts';
import { askPricesAgain } from './usePrices.ts';

interface Options<Order> {
  /** What is bought, for "the recharge may have gone through". */
  thing?: string;
  /** Where the person finds out whether it did. */
  lookIn?: string;
  /** An order that failed is said above the form, which keeps what was typed, and is no result. */
  failedInForm?: boolean;
  /** The screen closes with its result, and a short note says it. */
  closes?: boolean;
  onResult?: (result: Paid<Order>) => void;
  onProblem?: (problem: Problem) => void;
}

/** The wallet's notices would say once more what the screen says. */
function tellNoMore({ returned }: Paid, { confirmed_debit }: Confirmed) {
  const sum = `₹${money(confirmed_debit)}`;
  toldOnScreen('Payment successful', `${sum} debited`);
  if (returned) toldOnScreen('Refund received', `${sum} refunded`);
}

type Step<Order> = {
  asking?: boolean;
  result?: Paid<Order>;
  problem?: Problem;
  lost?: Lost & { confirmed: Confirmed };
};

export type Payment<Order = unknown> = ReturnType<typeof usePayment<Order>>;

/** One screen's purchase: from its button, through the PIN, to a result or a problem. */
export function usePayment<Order = unknown>(options: Options<Order> = {}) {
  const { thing = 'payment', lookIn = 'History', failedInForm, closes, onResult, onProblem } = options;
  const [{ asking = false, result, problem, lost }, setStep] = useState<Step<Order>>({});
  const { balance, reload } = useBalance();

  // Whoever has left the page, or misses the short note, learns it from the inbox.
  const missesNote = useContext(LockedContext) && closes;
  const reads = useRef(false);
  useEffect(() => {
    reads.current = !missesNote;
    return () => {
      reads.current = false;
    };
  }, [missesNote]);

  function tell(problem: Problem, lost?: Step<Order>['lost']) {
    setStep({ problem, lost });
    void reload();
    onProblem?.(problem);
  }

  function end(paid: Paid<Order>, confirmed: Confirmed) {
    if (reads.current && !(closes && document.hidden)) tellNoMore(paid, confirmed);
    orderIsKnown(paid.order);
    if (paid.state === 'failed' && failedInForm)
      return tell({ money: paid.returned ? 'returned' : 'untouched', message: paid.message });
    setStep({ result: paid });
    void reload();
    onResult?.(paid);
  }

  /** Fails with a refusal before any debit, which may be the PIN dialog's to show. */
  async function pay(send: Send, confirmed: Confirmed, soldIn?: SoldIn) {
    const sentAt = rightTime();
    const paid = await sendPurchase<Order>(send, confirmed).catch(async (failure) => {
      // Who reads that the price has changed finds the new one beside it.
      if (failedWith(failure, 'PRICE_CHANGED')) await askPricesAgain();
      throw failure;
    });
    if (paid !== 'unknown') return end(paid, confirmed);
    const next = soldIn ? 'we are finding out' : `look in ${lookIn} first`;
    const message = `No clear answer came, so the ${thing} may have gone through. Do not pay again: ${next}.`;
    tell({ money: 'unknown', message }, soldIn && { soldIn, sentAt, lostAt: rightTime(), confirmed });
  }

  useLost<Order>(lost, (paid) => {
    if (paid !== 'none') return end(paid, lost!.confirmed);
    const message = `The ${thing} did not reach us, and nothing left your wallet. You can pay again.`;
    tell({ money: 'untouched', message, neverMade: true });
  });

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
