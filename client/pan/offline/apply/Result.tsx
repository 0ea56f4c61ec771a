/*
 * Shows how the sending of an application or a correction ended, and leads on to History. The
 * words are chosen here, and ResultCard picks from them by the result.
 */
import type { Paid } from '../../../paying/purchase.ts';
import { ResultCard } from '../../../paying/ResultCard.tsx';

/** An application has an amount, a correction a fee. */
export type Sent = { order_id: string; ack_no?: string; amount?: string; fee?: string };

export function Result({ result, onHistory }: { result: Paid<Sent>; onHistory: () => void }) {
  // The fee tells the two apart: undefined means a new application, while a fee of '0' or an empty
  // one still means a correction. The sum shown is the amount, or the fee where there is no
  // amount.
  const { order_id, ack_no, amount, fee } = result.order;
  return (
    <ResultCard
      result={result}
      words={{
        success:
          fee === undefined
            ? ['Application submitted', `Acknowledgement ${ack_no || 'ready'}. Download it from History.`]
            : ['Correction sent', 'Your corrected application was sent. We will prepare the form again.'],
        pending: [
          'Application is being processed',
          'The amount is on hold. Do not submit again: it will show in History.',
        ],
      }}
      amount={amount ?? fee}
      facts={[['Order', order_id]]}
      next={{ label: 'Open History', onClick: onHistory }}
    />
  );
}
