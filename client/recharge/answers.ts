import type { RechargeResult, Voucher } from '../../contract/recharge.ts';
import { callApi } from '../frame/api.ts';
import type { Paid } from '../paying/purchase.ts';
import type { SoldIn } from '../paying/useLost.ts';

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

/** The shop's history of recharges and bills, by the number that was paid for. */
export const soldAs = (number: string): SoldIn => ({
  module: 'recharge',
  search: number,
  order: async (row) => ({
    ...row,
    account_no: number,
    customer_name: row.customername,
    debited: row.debit_amt,
    cashback: row.margin,
    charge: -row.margin,
    balance: row.closing_balance,
    codes: Number(row.has_code) > 0 ? await codesOf(row.order_id) : [],
  }),
});

const codesOf = async (order_id: string) =>
  (await callApi<OrderStatus>('recharge', 'status', { order_id, _quiet: true })).codes;
