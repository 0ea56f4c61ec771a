// What the service answers about recharges. Amounts are rupees with two decimals, as text.

import type { CheckoutOrder } from './top-ups.ts';

/** A gift card or Google Play code. */
export type Voucher = {
  cardPin: string;
  cardNumber: string;
  validTill: string;
  cardType?: string;
  amount?: number | null;
};

/** The operator as people know it: orders carry the rate that they were sold under, such as "JIO_small". */
export const operator_words = (sold_as: string): string =>
  sold_as.replace(/_small$/i, '').replaceAll('_', ' ');

export type RechargeState = 'success' | 'failed' | 'pending';

export type RechargeResult = {
  order_id: string;
  number: string;
  operator: string;
  amount: string;
  debited: string;
  cashback: string;
  balance: string;
  date_time: string;
  state: RechargeState;
  ref_id?: string;
  codes?: Voucher[];
};

/** Of a recharge that is paid at a gateway. It goes on only from the first two. */
export type IntentState = 'awaiting' | 'running' | 'done' | 'failed' | 'short' | 'expired' | 'pay_failed';

export type IntentStatus = Record<
  'intent_id' | 'message' | 'number' | 'amount' | 'pay' | 'gateway',
  string
> & {
  state: IntentState;
  seconds_left: number;
  /** Leads back to the payment while it can still be made. */
  checkout?: CheckoutOrder;
  /** Once it has an order, however that ended. */
  recharge?: RechargeResult & { message: string };
};
