import { maybe_paise, type Paise, rupees } from '../../contract/money.ts';
import { ApiException } from '../frame/errors.ts';
import { raw_param } from '../frame/input.ts';

/**
 * A screen sends along what it has said would leave the wallet. Less may be taken, but never more: prices change
 * while people look at them. Partners and older apps send nothing.
 */
export function refuse_raised_price(price: Paise): void {
  const confirmed = maybe_paise(raw_param('confirmed_debit'));
  if (confirmed !== null && price > confirmed)
    throw new ApiException(
      `The price has changed: Rs.${rupees(price)} would leave your wallet now, not Rs.${rupees(confirmed)}. Nothing was charged.`,
      'PRICE_CHANGED',
    );
}
