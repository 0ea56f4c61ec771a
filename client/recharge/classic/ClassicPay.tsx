import { Button } from '../../kit/Button.tsx';
import { cx } from '../../kit/cx.ts';
import { formatMoney } from '../../kit/format.ts';
import type { Quote } from '../answers.ts';
import { QuoteLine } from '../pay/QuoteLine.tsx';
import { Shortage } from '../pay/Shortage.tsx';

/** On a phone the button and the price wait at the thumb, wherever the form is scrolled to. */
const IN_REACH =
  'max-side:sticky max-side:bottom-[calc(84px+env(safe-area-inset-bottom))] max-side:z-10 max-side:rounded-card max-side:bg-card max-side:p-2 max-side:shadow-lift [.kb-open_&]:bottom-2';

interface Props {
  /** Number, operator and amount are known. */
  ready: boolean;
  amount: string;
  quote: Quote | undefined;
  balance: string | undefined;
  onPay: () => void;
}

/** The price, and the button that the form leads to. */
export const ClassicPay = ({ ready, amount, quote, balance, onPay }: Props) => (
  <div className={cx('grid gap-1 text-center', ready && IN_REACH)}>
    {(ready || quote) && <QuoteLine quote={quote} />}
    <Shortage quote={quote} balance={balance} />
    <Button size="large" full disabled={!ready} onClick={onPay}>
      {ready ? `Recharge ${formatMoney(amount)}` : 'Proceed'}
    </Button>
  </div>
);
