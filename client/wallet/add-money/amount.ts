/*
 * Holds the rules for a typed top-up amount, and the words and quick picks shown beside the field.
 * The limits come from the chosen method. An empty field is no fault, but neither is it payable.
 */
import type { AddMoneyMethod } from '../../../contract/top-ups.ts';
import { wholeRupees } from '../../kit/format.ts';

const within = (amount: number, { min, max }: AddMoneyMethod) => amount >= min && amount <= max;

export function amountFault(typed: string, method: AddMoneyMethod): string | undefined {
  if (!typed) return undefined;
  // Number('250') % 100 is 50, so 250 stops here, while 300 goes on to the limits.
  if (method.id === 'upiqr' && Number(typed) % 100) return 'This method takes amounts in multiples of ₹100.';
  // Text that is no number becomes NaN, fails both comparisons and gets the range message.
  if (within(Number(typed), method)) return undefined;
  return `Enter an amount between ${wholeRupees(method.min)} and ${wholeRupees(method.max)} for ${method.name}.`;
}

export const amountHint = ({ min, max }: AddMoneyMethod) =>
  `You can add ${wholeRupees(min)} to ${wholeRupees(max)} at a time`;

export const isPayable = (typed: string, method: AddMoneyMethod) =>
  Number(typed) > 0 && !amountFault(typed, method);

const QUICK = [100, 500, 1000, 2000, 5000];

export function quickAmounts(method: AddMoneyMethod): number[] {
  // Limits of 200 to 1000 leave 500 and 1000.
  const allowed = QUICK.filter((amount) => within(amount, method));
  return allowed.length > 0 ? allowed : QUICK;
}
