/*
 * Keeps the price and the next step of the purchase at hand while the page scrolls. The left side
 * shows the quote, or else the error, or else the brand's name and rate. The button follows the
 * same state: it leads to the amounts while the basket is empty, starts the payment once there is
 * a quote, asks for prices again after an error, and is disabled while a quote is awaited.
 */
import type { GiftBrandDetail } from '../../../contract/gifts.ts';
import { formatMoney } from '../../kit/format.ts';
import { PayButton } from '../../paying/PayButton.tsx';
import type { Payment } from '../../paying/usePayment.ts';
import { askPricesAgain } from '../../paying/usePrices.ts';
import { rateLabel } from '../words.ts';
import type { Basket } from './useBasket.ts';

interface Props {
  brand: GiftBrandDetail;
  basket: Basket;
  payment: Pick<Payment, 'balance' | 'start'>;
  onChoose: () => void;
}

/** Stays in sight above the phone's own bar. */
export function BuyBar({ brand, basket: { lines, quote, error }, payment, onChoose }: Props) {
  // Asked first in the button, because an empty basket has no quote either and would otherwise
  // look like one whose price is still on its way.
  const chosen = lines.length > 0;
  return (
    <div className="sticky bottom-[calc(84px+env(safe-area-inset-bottom))] z-10 flex items-center justify-between gap-3 rounded-card bg-card p-2.5 pl-4 shadow-lift side:bottom-4 max-side:[.kb-open_&]:static">
      {quote ? (
        <p className="min-w-0">
          <span className="block text-sm text-soft">You pay</span>
          <b className="figures font-semibold text-xl">{formatMoney(quote.pay)}</b>
          {quote.effect === 'commission' && (
            <span className="figures block font-medium text-ok text-sm">
              Earn {formatMoney(quote.amount)}
            </span>
          )}
        </p>
      ) : error ? (
        // Here, since this bar would cover it on a phone.
        <p role="alert" className="min-w-0 font-medium text-bad text-sm">
          {error}
        </p>
      ) : (
        <p className="min-w-0">
          <b className="block truncate font-semibold">{brand.title}</b>
          <span className="text-sm text-soft">{rateLabel(brand) || 'Gift card'}</span>
        </p>
      )}
      <div className="shrink-0">
        <PayButton
          payment={payment}
          debit={quote?.pay}
          disabled={chosen && !quote && !error}
          onClick={!chosen ? onChoose : quote ? payment.start : askPricesAgain}
        >
          {!chosen ? 'Choose amount' : quote ? 'Buy now' : error ? 'Try again' : 'Please wait…'}
        </PayButton>
      </div>
    </div>
  );
}
