import { type ComponentProps, useRef } from 'react';
import { usePromo } from '../../paying/usePromo.ts';
import { ConfirmSheet } from './ConfirmSheet.tsx';
import { RechargePin } from './RechargePin.tsx';
import { useRechargeQuote } from './useRechargeQuote.ts';

/** From a chosen amount to the result: one look, one tap, the PIN. */
export function Checkout(props: Omit<ComponentProps<typeof ConfirmSheet>, 'quote' | 'promo'>) {
  const { kind, operator, number } = props;
  const { amount, confirming, payment } = props.purchase;
  const quote = useQuoteWhile(confirming || payment.asking, operator.operator_id, amount, number);
  const promo = usePromo({
    service: kind.toLowerCase(),
    amount: Number(amount),
    operator: operator.operator_id,
    number,
  });
  return (
    <>
      <ConfirmSheet {...props} quote={quote} promo={promo} />
      <RechargePin title="Enter PIN to recharge" {...{ payment, kind, operator, number, amount, quote }} />
    </>
  );
}

/** Asked only while it is shown, and kept for the moment in which the sheet goes away. */
function useQuoteWhile(open: boolean, operator: string, amount: string, number: string) {
  const quote = useRechargeQuote(open ? operator : '', amount, number);
  const shown = useRef(quote);
  if (open) shown.current = quote;
  return shown.current;
}
