// The numbers by which people and places are known in India.

import { digits_of } from './digits.ts';

export const is_mobile = (text: string): boolean => /^[6-9]\d{9}$/.test(text);

const PREFIXES: ReadonlyArray<readonly [length: number, prefix: string]> = [
  [14, '0091'],
  [13, '091'],
  [13, '910'],
  [12, '91'],
  [11, '0'],
];

/** Ten digits as they are dialled in India, or nothing. */
export function mobile_in(text: string): string {
  const digits = digits_of(text);
  const prefix = PREFIXES.find(
    ([length, start]) => digits.length === length && digits.startsWith(start),
  )?.[1];
  const number = digits.slice(prefix?.length ?? 0);
  return is_mobile(number) ? number : '';
}

/** "98XXXXXX10" */
export const masked_mobile = (mobile: string): string => `${mobile.slice(0, 2)}XXXXXX${mobile.slice(-2)}`;

/** The tax number, such as ABCDE1234F. */
export const is_pan = (text: string): boolean => /^[A-Z]{5}\d{4}[A-Z]$/.test(text);

export const is_pin_code = (text: string): boolean => /^\d{6}$/.test(text);

/** A PAN that can exist: its fourth letter says what kind of holder it has. */
export const valid_pan = (text: string): boolean => is_pan(text) && 'ABCFGHLJPT'.includes(text.charAt(3));

// Verhoeff's tables: the products of the dihedral group of five, and how each place permutes its digit.
const PRODUCTS = `0123456789 1234067895 2340178956 3401289567 4012395678
  5987604321 6598710432 7659821043 8765932104 9876543210`.split(/\s+/);
const PERMUTATIONS = `0123456789 1576283094 5803796142 8916043527
  9453126870 4286573901 2793806415 7046913258`.split(/\s+/);

/** An Aadhaar number that can exist: its last digit finds any wrong digit and any two swapped neighbours. */
export function valid_aadhaar(text: string): boolean {
  if (!/^[2-9]\d{11}$/.test(text)) return false;
  let check = 0;
  for (const [place, digit] of [...text].reverse().entries())
    check = Number(PRODUCTS[check]![Number(PERMUTATIONS[place % 8]![Number(digit)])]);
  return check === 0;
}
