import { latin_digits } from '../../contract/digits.ts';

/** What can be part of a number with a decimal point; the rest is dropped while it is typed. */
export const typedDecimal = (typed: string) => latin_digits(typed).replace(/[^\d.]/g, '');
