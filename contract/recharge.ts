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

export type SaleHistory = 'recharge' | 'dth' | 'googleplay' | 'bills';

const RECHARGES: Partial<Record<string, SaleHistory>> = {
  // Very old ones have no type.
  '': 'recharge',
  MOBILE: 'recharge',
  PREPAID: 'recharge',
  DTH: 'dth',
  GOOGLEPLAY: 'googleplay',
};

/** The member's history in which a recharge or bill stands, by its order's type. */
export const sale_history = (operator_type: string): SaleHistory =>
  RECHARGES[operator_type.toUpperCase()] ?? 'bills';

/** The page of the app that shows one order of a history. */
export const order_page = (history: string, order_id: string, day: string): string =>
  `/user/reports?${new URLSearchParams({ tab: history, day, find: order_id })}`;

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
