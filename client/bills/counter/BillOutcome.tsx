/*
 * Shows how a bill payment ended and lets later news of the order change the picture. The result
 * handed in starts a local state, and `useOrderNews` gets the setter for it. Words, facts, notice
 * and receipt are all read from that state, so they change together.
 */
import { useEffect, useState } from 'react';
import type { BillResult } from '../../../contract/bills.ts';
import { toldOnScreen } from '../../inbox/notifications.ts';
import { dotted } from '../../kit/dotted.ts';
import { formatMoney } from '../../kit/format.ts';
import type { Paid } from '../../paying/purchase.ts';
import { ResultCard, type ResultWords } from '../../paying/ResultCard.tsx';
import { useOrderNews } from '../../recharge/result/useOrderNews.ts';
import { billReceipt } from './billReceipt.ts';

const WORDS: ResultWords = {
  success: ['Bill paid'],
  failed: ['Payment failed', 'The biller could not accept this payment.'],
  pending: [
    'Payment processing',
    'The biller is processing the payment. It can take a few hours; the status updates by itself.',
  ],
};

/**
 * Keyed by state like `WORDS`, so a further state needs an entry in both.
 */
const NOTICES = {
  success: 'Bill payment successful',
  failed: 'Bill payment failed',
  pending: 'Bill payment in process',
};

export function BillOutcome({ result: paid, onNext }: { result: Paid<BillResult>; onNext: () => void }) {
  // `paid` is only the first value; a later change of the prop would not reach this state.
  const [result, setResult] = useState(paid);
  useOrderNews(result, setResult);
  const { operator, customer_name, account_no, order_id, ref_id, charge, amount, balance } = result.order;
  const notice = NOTICES[result.state];
  // Runs again when the notice or the account changes, as when pending turns into success. What
  // `toldOnScreen` returns serves as the cleanup of the effect.
  useEffect(() => toldOnScreen(notice, account_no), [notice, account_no]);
  return (
    <ResultCard
      result={result}
      words={WORDS}
      amount={amount}
      about={dotted(operator, customer_name)}
      facts={[
        ['Account', account_no],
        ['Order ID', order_id],
        ['Reference', ref_id],
        ['Service charge', Number(charge) > 0 && formatMoney(charge)],
        ['Wallet balance', formatMoney(balance)],
      ]}
      next={{ label: 'Pay another bill', onClick: onNext }}
      receipt={billReceipt(result.order)}
    />
  );
}
