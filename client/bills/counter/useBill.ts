import { useRef, useState } from 'react';
import type { Bill, BillResult } from '../../../contract/bills.ts';
import { messageOf } from '../../kit/loads.ts';
import { usePayment } from '../../paying/usePayment.ts';

type Fetched<Kind> = { bill?: Kind; error?: string; fetching?: boolean };

export type BillState = Omit<ReturnType<typeof useBill<Bill>>, 'fetch'>;

/** One customer's bill, from its fetch to its payment. `lookIn` is where a shop finds one that got no answer. */
export function useBill<Kind extends Bill>(lookIn: string) {
  const [{ bill, error = '', fetching = false }, setFetched] = useState<Fetched<Kind>>({});
  const [amount, setAmount] = useState('');
  const [unanswered, setUnanswered] = useState(false);
  // A bill that comes after its account was typed anew is somebody else's.
  const turn = useRef(0);

  const payment = usePayment<BillResult>({
    lookIn,
    onResult() {
      setFetched({});
      setUnanswered(false);
    },
    onProblem({ code, money, neverMade }) {
      if (money === 'unknown' || neverMade) setUnanswered(!neverMade);
      // A bill brings its price along, so a new price comes with the next fetch.
      if (code === 'BILL_EXPIRED' || code === 'BILL_USED' || code === 'PRICE_CHANGED') setFetched({});
    },
  });

  function begin(state: Fetched<Kind>) {
    setFetched(state);
    payment.reset();
    return ++turn.current;
  }

  async function fetch(load: () => Promise<Kind>) {
    const mine = begin({ fetching: true });
    try {
      const found = await load();
      if (mine !== turn.current) return;
      setFetched({ bill: found });
      // Paid in full, a bill takes its largest amount and no other.
      const first = found.amount_fixed ? found.max_amount : Number(found.amount);
      setAmount(first > 0 ? String(first) : '');
    } catch (failure) {
      if (mine === turn.current) setFetched({ error: messageOf(failure) });
    }
  }

  return {
    bill,
    error,
    fetching,
    amount,
    setAmount,
    payment,
    /** Set from a payment without an answer on: "fetch the bill again" must not lead to a second one. */
    doubt: unanswered && payment.problem?.money !== 'unknown' ? lookIn : '',
    fetch,
    /** For another account. */
    drop() {
      begin({});
      setUnanswered(false);
    },
  };
}
