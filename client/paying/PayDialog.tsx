import { type ComponentProps, useRef, useState } from 'react';
import { formatMoney } from '../kit/format.ts';
import { PinDialog } from './PinDialog.tsx';
import type { Rupees } from './price.ts';
import type { Send } from './purchase.ts';
import type { SoldIn } from './useLost.ts';
import type { Payment } from './usePayment.ts';

export type PinWords = Pick<ComponentProps<typeof PinDialog>, 'title' | 'lines' | 'busyTitle' | 'busyNote'>;

interface Props extends PinWords {
  payment: Pick<Payment, 'asking' | 'pay' | 'refuse' | 'reset'>;
  send: Send;
  /** Where the order is looked for when the answer gets lost. */
  soldIn?: SoldIn;
  amount?: Rupees;
  /** What leaves the wallet; said where it is not the amount. Nothing leaves it where neither is given. */
  debit?: Rupees;
  /** Takes the place of the busy note when the answer is late. */
  slowNote?: string;
}

/** Most providers have answered long before. */
const SLOW_MS = 10_000;

/** The PIN dialog of a payment: there from its start until it has ended. */
export const PayDialog = (props: Props) => props.payment.asking && <Asking {...props} />;

function Asking({ payment, send, soldIn, amount, debit, slowNote, busyNote, ...words }: Props) {
  const paying = useRef(false);
  const [slow, setSlow] = useState(false);
  const shown = amount === undefined ? undefined : formatMoney(amount);
  const leaves = debit === undefined ? shown : formatMoney(debit);
  return (
    <PinDialog
      {...words}
      amount={shown}
      debit={leaves === shown ? undefined : leaves}
      busyNote={(slow && slowNote) || busyNote}
      onSubmit={async (credentials) => {
        paying.current = true;
        const waiting = setTimeout(() => setSlow(true), SLOW_MS);
        try {
          await payment.pay(send, { ...credentials, confirmed_debit: debit ?? amount ?? 0 }, soldIn);
        } finally {
          clearTimeout(waiting);
          setSlow(false);
          paying.current = false;
        }
      }}
      onFail={payment.refuse}
      // Who closes it while the money moves would never learn how it ended.
      onClose={() => paying.current || payment.reset()}
    />
  );
}
