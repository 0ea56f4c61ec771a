import type { RechargeResult as SoldRecharge, Voucher } from '../../contract/recharge.ts';

export type { RechargeState, Voucher } from '../../contract/recharge.ts';

// What the service answers about recharges. Amounts are rupees with two decimals, as text.

export type Operator = { operator_id: string; operator_name: string; operator_type: string; logo: string };

/** `operator` is empty when nobody knows whose customer the number is. */
export type DetectedOperator = { operator: string; circle: string; circle_code: string };

export type Quote = { amount: string; pay: string; commission: string; charge: string };

/** A sale's answer, or the refusal's reason beside what is known of it. */
export type RechargeResult = SoldRecharge & {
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
