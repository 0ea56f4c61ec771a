import { digits_of } from '../../contract/digits.ts';
import { mobile_in } from '../../contract/numbers.ts';

/** Where other numbers are typed too, only a "+" tells that the 91 before it is the country. */
export const mobileAfterPlus = (text: string) => (text.trim().startsWith('+') ? mobile_in(text) : '');

/** A number may bring its country along, pasted or key by key: cut after ten digits it would be somebody else's. */
export function typedMobile(typed: string, before: string): string {
  const digits = digits_of(typed);
  const isWhole = typed.length > before.length + 1 || digits.length > 10;
  const [country = ''] = /^910?(?=[6-9])/.exec(digits) ?? [];
  return (isWhole && mobile_in(typed)) || digits.slice(0, 10 + country.length);
}
