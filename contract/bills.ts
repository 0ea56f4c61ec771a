// What the service answers about bills, from both of its lists of billers.

import { flat, NOTHING, type Paise, percent_of, rate } from './money.ts';
import type { RechargeState } from './recharge.ts';

/** A category is also the type of its billers and orders, and the mode of their debits. */
const CATEGORIES = [
  'ELECTRICITY',
  'FASTAG',
  'LPGCYLINDER',
  'POSTPAID',
  'LOANPAY',
  'INSURANCEPAY',
  'BROADBAND',
  'CREDITCARD',
] as const;

export const BBPS_CATEGORIES: string[] = [...CATEGORIES];

/** A text for each category; a table may hold others too. */
export type BillWords = Record<(typeof CATEGORIES)[number], string> & Record<string, string>;

/** Every type under which bills may stand among our operators: older ones of gas companies are still priced. */
export const BILL_TYPES: string[] = [...CATEGORIES, 'GAS'];

/** The same for every biller of the catalogue. */
export const MKBILL_TYPE = 'MKBILL';

/** An order of the catalogue names its biller's id above this number, where no operator stands. */
export const CATALOGUE_OPERATORS = 900_000_000;

export type BbpsCategory = { category: string; operators: number };

export type BbpsBiller = {
  operator_id: string;
  operator_name: string;
  category: string;
  account_label: string;
  extra_fields: Array<{ key: string; label: string }>;
};

/** What is paid on top of a bill's amount. */
export type Charge = { charge_type: string; charge_rate: number };

/** Of the last days, by whatever shop. */
export type EarlierPayment = { amount: string; state: 'pending' | 'success'; at: string };

/** A fetched bill, payable once within ten minutes. */
export type Bill = Charge & {
  bill_token: string;
  account_no: string;
  customer_name: string;
  amount: string;
  due_date: string | null;
  amount_options: Record<string, unknown>;
  amount_fixed: boolean;
  min_amount: number;
  max_amount: number;
  earlier?: EarlierPayment;
};

export type BbpsBill = Bill & { operator_name: string; bill: Record<string, unknown> };

export type CatalogueCategory = { name: string; label: string; sort: number; billers: number };

export type CustomerField = { i: number; label: string; optional: boolean; list: string; hint: string };

/** One value of a list, and the text that stands for it. */
export type ListItem = { v: string; t: string };

export type BillerForm = Charge & {
  id: number;
  name: string;
  category: string;
  fields: CustomerField[];
  fetch: boolean;
  min: number;
  max: number;
  note: string;
};

export type CatalogueBill = Bill & { biller: string; fetched: boolean };

export function charge_on({ charge_type, charge_rate }: Charge, amount: Paise): Paise {
  if (charge_rate <= 0 || charge_type === 'none') return NOTHING;
  return charge_type === 'percent' ? percent_of(amount, rate(charge_rate)) : flat(rate(charge_rate));
}

export type BillResult = {
  order_id: string;
  operator: string;
  account_no: string;
  customer_name: string;
  amount: string;
  /** Of the catalogue only. */
  charge?: string;
  debited: string;
  date_time: string;
  balance: string;
  state: RechargeState;
  ref_id?: string;
};
