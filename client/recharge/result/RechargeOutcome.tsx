/*
 * Turns a finished recharge into the shared result card: it supplies the words, the facts, the
 * receipt and any voucher codes, and adds the celebration on success. The layout is left to
 * `ResultCard`. It also reports the outcome to the notifications, since the member sees it here
 * already.
 */
import { useEffect } from 'react';
import { toldOnScreen } from '../../inbox/notifications.ts';
import { formatMoney } from '../../kit/format.ts';
import { GroupedNumber } from '../../kit/GroupedNumber.tsx';
import { MoneyText } from '../../kit/MoneyText.tsx';
import { ResultCard, type ResultWords } from '../../paying/ResultCard.tsx';
import type { Recharged } from '../answers.ts';
import type { Kind } from '../kinds.ts';
import { Celebration } from './Celebration.tsx';
import { GooglePlayCodes } from './GooglePlayCodes.tsx';
import { rechargeReceipt } from './rechargeReceipt.ts';

/**
 * The first text is the title, the second an explanation, which success does without. `satisfies`
 * checks the shape and yet keeps the exact entries, so the first text of each state is known to
 * exist.
 */
const WORDS = {
  success: ['Recharge successful'],
  failed: ['Recharge failed', 'The operator could not complete this recharge.'],
  pending: [
    'Recharge pending',
    'The operator is still processing it. The status updates by itself; check the history in a few minutes.',
  ],
} satisfies ResultWords;

interface Props {
  kind: Kind;
  result: Recharged;
  onNew: () => void;
}

export function RechargeOutcome({ kind, result, onNew }: Props) {
  const { state, order } = result;
  const { number, operator, ref_id, order_id } = order;
  // Unless the recharge succeeded and has codes, this is an empty list, for which
  // `GooglePlayCodes` draws nothing.
  const codes = (state === 'success' && order.codes) || [];
  const balance = formatMoney(order.balance);
  // The cashback comes as text. "₹1,250.50" becomes 1250.5 and an empty text 0. What is no number
  // becomes NaN, which also fails `margin > 0` below, so no margin is shown.
  const margin = Number(order.cashback.replace(/[^\d.-]/g, ''));

  const notice = state === 'pending' ? 'Recharge in process' : WORDS[state][0];
  // The arrow hands React whatever `toldOnScreen` returns as the clean-up, so that must be a
  // function or undefined.
  useEffect(() => toldOnScreen(notice, number), [notice, number]);

  return (
    <>
      {state === 'success' && <Celebration />}
      <ResultCard
        result={result}
        words={WORDS}
        amount={order.amount}
        about={
          <>
            {operator} · <GroupedNumber number={number} />
          </>
        }
        facts={[
          ['Order ID', order_id],
          ['Reference', ref_id],
          ['Your margin', state === 'success' && margin > 0 && <MoneyText value={margin} side="credit" />],
          ['Wallet balance', balance],
        ]}
        next={{ label: 'New recharge', onClick: onNew }}
        receipt={rechargeReceipt(kind, result)}
      >
        <GooglePlayCodes codes={codes} />
      </ResultCard>
    </>
  );
}
