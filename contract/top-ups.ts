// What the wallet's screen and the service say to each other about adding money.

import { type Paise, percent_of, type Rate, rate } from './money.ts';

/** What arrives of a payment of which so many percent are kept back. */
export const less_fee = (payment: Paise, percent: unknown): Paise =>
  percent_of(payment, (rate(100) - rate(percent)) as Rate);

/** What a gateway keeps of a payment that is made in one of its ways, such as "Cards". */
type PaymentFee = {
  by: string;
  percent: number;
  /** What is left of it would not pay for the recharge in question. */
  too_much?: boolean;
};

/** One way to pay; its limits are whole rupees. */
export type AddMoneyMethod = {
  id: string;
  name: string;
  desc: string;
  min: number;
  max: number;
  /** For each way in which it takes a payment, where one of them may cost something. */
  fees?: PaymentFee[];
};

export const costlyWays = ({ fees = [] }: AddMoneyMethod): PaymentFee[] =>
  fees.filter(({ percent }) => percent > 0);

export type TopUpState = 'success' | 'failed' | 'pending';

/** Where members know a gateway by another name than its orders do. */
const GATEWAY_NAMES: Readonly<Record<string, string>> = {
  UPIGATEWAY: 'UPI QR',
  SmartUPI: 'Smart UPI',
  PhonePE: 'PhonePe',
  TezGateway: 'UPI Apps',
};

export const gateway_name = (label: string): string => GATEWAY_NAMES[label] ?? label;

/** An order that waits for its gateway. */
export type OpenTopUp = {
  date_time: string;
  gateway: string;
  amount: string;
  reference: string;
  orderid: string | null;
  age_sec: number;
};

/** What Razorpay's checkout needs to open. */
export type CheckoutOrder = {
  key_id: string;
  order_id: string;
  amount_paise: number;
  currency: string;
  name: string;
  prefill: { name?: string; email?: string; contact?: string };
};

/** The links that open UPI apps on a payment. */
export const UPI_APP_LINKS = [
  'phonepe_link',
  'gpay_link',
  'paytm_link',
  'bhim_link',
  'amazonpay_link',
  'cred_link',
] as const;

export type UpiAppLink = (typeof UPI_APP_LINKS)[number];

export type UpiAppOrder = Record<UpiAppLink | 'int_permit' | 'qr_image' | 'payment_url', string | null>;
