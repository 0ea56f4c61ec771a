import { maybe_paise, rupees } from '../../contract/money.ts';
import { bad_input } from '../frame/errors.ts';

const LARGEST = 1_000_000;

/** Rupees that an administrator typed for a price, fee or limit. */
export function typed_rupees(text: string | undefined, what: string): number {
  const amount = maybe_paise(text);
  if (amount === null || amount < 0 || amount > LARGEST * 100)
    throw bad_input(`${what} must be an amount from 0 to ${LARGEST}.`);
  return Number(rupees(amount));
}
