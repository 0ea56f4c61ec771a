import { digits_of } from '../../contract/digits.ts';
import { is_mobile } from '../../contract/numbers.ts';

const PREFIXES: ReadonlyArray<readonly [length: number, prefix: string]> = [
  [14, '0091'],
  [13, '091'],
  [12, '91'],
  [11, '0'],
];

/** Ten digits as they are dialled in India, or nothing. */
export function normaliseMobileNumber(text: string): string {
  const digits = digits_of(text);
  const prefix = PREFIXES.find(
    ([length, start]) => digits.length === length && digits.startsWith(start),
  )?.[1];
  const number = digits.slice(prefix?.length ?? 0);
  return is_mobile(number) ? number : '';
}

/** Where other numbers are typed too, only a "+" tells that the 91 before it is the country. */
export const mobileAfterPlus = (text: string) =>
  text.trim().startsWith('+') ? normaliseMobileNumber(text) : '';

/** A number that is pasted may bring its country along. */
export const typedMobile = (typed: string, before: string) =>
  (typed.length > before.length + 1 && normaliseMobileNumber(typed)) || digits_of(typed, 10);
