/*
 * Applies the general operator lookup to mobile numbers and prepares the circle for display.
 */
import { is_mobile } from '../../../contract/numbers.ts';
import type { Operator } from '../answers.ts';
import { useOperatorOf } from '../number/useOperatorOf.ts';

/**
 * Raises the first letter of each word and leaves the others alone: "tamil nadu" becomes "Tamil
 * Nadu". A missing circle gives an empty text.
 */
export const capitalised = (text = '') => text.replace(/(^|\s)\S/g, (start) => start.toUpperCase());

/** Whose customer a mobile number is, and where. */
export function useMobileCustomer(number: string, operators: readonly Operator[]) {
  const customer = useOperatorOf({ number, type: 'MOBILE', complete: is_mobile(number), operators });
  return { ...customer, circle: capitalised(customer.circle) };
}
