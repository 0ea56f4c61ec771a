import type { RechargeResult, Voucher } from '../../contract/recharge.ts';
import { callApiEnvelope } from '../frame/api.ts';
import type { Paid } from '../paying/purchase.ts';
import type { LookUp } from '../paying/useLost.ts';

// What the service answers about recharges. Amounts are rupees with two decimals, as text.

export type Operator = { operator_id: string; operator_name: string; operator_type: string; logo: string };

/** `operator` is empty when nobody knows whose customer the number is. */
export type DetectedOperator = { operator: string; circle: string; circle_code: string };

/** A recharge that was made, however it ended. */
export type Recharged = Paid<RechargeResult>;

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

/** For a recharge or bill of this number whose answer never came. */
export const lostAnswer =
  (number: string): LookUp =>
  (seconds_ago) =>
    callApiEnvelope('recharge', 'lost_answer', { number, seconds_ago, _quiet: true });
