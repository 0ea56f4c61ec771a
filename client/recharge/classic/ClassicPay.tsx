import { cx } from '../../kit/cx.ts';
import { formatMoney } from '../../kit/format.ts';
import { PayButton } from '../../paying/PayButton.tsx';
import { shortage } from '../../paying/price.ts';
import { QuoteLine } from '../../paying/QuoteLine.tsx';
import type { Payment } from '../../paying/usePayment.ts';
import { GatewayButton } from '../at-gateway/GatewayButton.tsx';
import type { Sale } from '../at-gateway/intent.ts';
import { PayWithChooser } from '../at-gateway/PayWithChooser.tsx';
import { usePayMethods } from '../at-gateway/usePayMethods.ts';
import { RepeatNote } from '../pay/RepeatNote.tsx';
import type { RechargeQuote } from '../pay/useRechargeQuote.ts';

/** On a phone the button and the price wait at the thumb, wherever the form is scrolled to. */
const IN_REACH =
  'max-side:sticky max-side:bottom-[calc(84px+env(safe-area-inset-bottom))] max-side:z-10 max-side:rounded-card max-side:bg-card max-side:p-2 max-side:shadow-lift [.kb-open_&]:bottom-2';

/** With "Add money" or a warning it is so high that it would cover the amount that is being typed. */
const OUT_OF_THE_WAY = '[.kb-open_&]:static';

interface Props {
  /** Once number, operator and amount are known. */
  sale: Sale | undefined;
  quote: RechargeQuote | undefined;
  payment: Payment;
}

/** The way to pay, the price, and the button that the form leads to. */
export function ClassicPay({ sale, quote, payment }: Props) {
  const ways = usePayMethods(sale?.operator.operator_id ?? '', sale?.amount ?? '', sale !== undefined);
  const { gateway } = ways;
  return (
    <>
      <PayWithChooser of={ways} balance={payment.balance} />
      <div
        className={cx(
          'grid gap-1 text-center',
          sale && IN_REACH,
          (shortage(quote?.pay, payment.balance) > 0 || quote?.repeated || quote?.waiting) && OUT_OF_THE_WAY,
        )}
      >
        {/* Above the button, or on a phone it would stand behind it. */}
        <RepeatNote quote={quote} />
        {sale && gateway ? (
          <>
            <QuoteLine quote={quote && { ...quote, pay: sale.amount }} />
            <GatewayButton {...{ gateway, sale, payment }} disabled={quote?.repeated} />
          </>
        ) : (
          <>
            {(sale || quote) && <QuoteLine quote={quote} />}
            <PayButton payment={payment} debit={quote?.pay} disabled={!sale || quote?.repeated}>
              {sale ? `Recharge ${formatMoney(sale.amount)}` : 'Proceed'}
            </PayButton>
          </>
        )}
      </div>
    </>
  );
}
