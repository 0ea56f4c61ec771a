import { digits_of } from '../../contract/digits.ts';
import { mobile_in } from '../../contract/numbers.ts';

/** Where other numbers are typed too, only a "+" tells that the 91 before it is the country. */
export const mobileAfterPlus = (text: string) => (text.trim().startsWith('+') ? mobile_in(text) : '');

/** A number that is pasted may bring its country along. */
export const typedMobile = (typed: string, before: string) =>
  (typed.length > before.length + 1 && mobile_in(typed)) || digits_of(typed, 10);
