import { bad_input } from './errors.ts';

const LARGEST = 1_000_000;
const AMOUNT = /^(\d+(\.\d{0,2})?|\.\d{1,2})$/;

/** Rupees that an administrator typed for a price, fee or limit. A third decimal is a slip, and is not rounded away. */
export function typed_rupees(text: string | undefined, what: string): number {
  const typed = text?.trim() ?? '';
  if (!AMOUNT.test(typed) || Number(typed) > LARGEST)
    throw bad_input(`${what} must be an amount from 0 to ${LARGEST}, with at most two decimals.`);
  return Number(typed);
}
