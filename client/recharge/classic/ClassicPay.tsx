import { cx } from '../../kit/cx.ts';
import { formatMoney } from '../../kit/format.ts';
import { PayButton } from '../../paying/PayButton.tsx';
import { type Quote, shortage } from '../../paying/price.ts';
import { QuoteLine } from '../../paying/QuoteLine.tsx';
import type { Payment } from '../../paying/usePayment.ts';

/** On a phone the button and the price wait at the thumb, wherever the form is scrolled to. */
const IN_REACH =
  'max-side:sticky max-side:bottom-[calc(84px+env(safe-area-inset-bottom))] max-side:z-10 max-side:rounded-card max-side:bg-card max-side:p-2 max-side:shadow-lift [.kb-open_&]:bottom-2';

/** With "Add money" it is so high that it would cover the amount that is being typed. */
const OUT_OF_THE_WAY = '[.kb-open_&]:static';

interface Props {
  /** Number, operator and amount are known. */
  ready: boolean;
  amount: string;
  quote: Quote | undefined;
  payment: Payment;
}

/** The price, and the button that the form leads to. */
export const ClassicPay = ({ ready, amount, quote, payment }: Props) => (
  <div
    className={cx(
      'grid gap-1 text-center',
      ready && IN_REACH,
      shortage(quote?.pay, payment.balance) > 0 && OUT_OF_THE_WAY,
    )}
  >
    {(ready || quote) && <QuoteLine quote={quote} />}
    <PayButton payment={payment} debit={quote?.pay} disabled={!ready}>
      {ready ? `Recharge ${formatMoney(amount)}` : 'Proceed'}
    </PayButton>
  </div>
);
