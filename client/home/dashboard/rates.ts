/*
 * Turns the ATM rates into the texts of the UPI ATM card.
 */
import type { AtmRate } from '../../../contract/banking.ts';

/** "5,000" or "0.40", never "0.4". */
const figure = (value: number) =>
  Number(value).toLocaleString('en-IN', { minimumFractionDigits: Number(value) % 1 ? 2 : 0 });

export function topEarning(rates: readonly AtmRate[]) {
  // The 0 keeps an empty list from giving -Infinity, and `|| 0` keeps one unreadable `max` from
  // making the whole result NaN.
  const top = Math.max(0, ...rates.map(({ max }) => Number(max) || 0));
  return top > 0 ? `₹${figure(top)}` : 'Commission';
}

/**
 * From 100 to 2999 reads "₹100–2,999"; an end that isn't above the start leaves "₹100".
 */
export const slabText = ({ from, to }: AtmRate) =>
  Number(to) > Number(from) ? `₹${figure(from)}–${figure(to)}` : `₹${figure(from)}`;

/**
 * Equal ends give one figure: 5 and 5 read "₹5", while 0.4 and 5 read "₹0.40–5".
 */
export const earningText = ({ min, max }: AtmRate) =>
  Number(min) === Number(max) ? `₹${figure(min)}` : `₹${figure(min)}–${figure(max)}`;
