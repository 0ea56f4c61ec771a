// What the service answers about recharges. Amounts are rupees with two decimals, as text.

export type Operator = { operator_id: string; operator_name: string; operator_type: string; logo: string };

/** `operator` is empty when nobody knows whose customer the number is. */
export type DetectedOperator = { operator: string; circle: string; circle_code: string };

export type Quote = { amount: string; pay: string; commission: string; charge: string };

/** A Google Play code. */
export type Voucher = {
  cardPin: string;
  cardNumber: string;
  validTill: string;
  cardType?: string;
  amount?: string;
};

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
  /** Why it failed. */
  message?: string;
};

export type OrderStatus = {
  order_id: string;
  status: string;
  ref_id: string;
  remark: string;
  codes?: Voucher[];
};

export type RecentNumber = {
  number: string;
  last_id: number;
  date_time: string;
  operator: string;
  amount: string;
};
