// The customer of a cash withdrawal. The last two digits of his mobile say what he does with the QR.

import type { Payment, Till } from '../gateways/till.ts';

export const CUSTOMER_GUIDE = [
  ['withdrawal, mobile … 91', 'gets no QR'],
  ['… 93', 'is pending when first asked about, then paid'],
  ['… 94', 'has failed when it is asked about'],
  ['… 95, 96', 'gets no answer, or an unreadable one'],
  ['… 97', 'gets its QR after three seconds'],
  ['… 98', 'is confirmed with ₹10 less'],
  ['… 99', 'is not paid, unless by the buttons here'],
  ['others', 'are paid when they are asked about'],
] as const;

/** Somebody asks about the QR. That of a top-up has no customer, and waits for its buttons. */
export function let_customer_act(till: Till, payment: Payment): void {
  const { notes = {}, attempts, paise } = payment;
  const ending = notes.customer?.slice(-2);
  if (!ending || ending === '99' || attempts.length > 0) return;
  if (ending === '93' && !notes.asked) notes.asked = 'once';
  else if (ending === '94') till.pay_by_hand(payment, { result: 'failed' });
  else till.pay_by_hand(payment, ending === '98' ? { amount: String(paise / 100 - 10) } : {});
}
