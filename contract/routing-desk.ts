// What the console tells about providers and operators.

import type { BillWords } from './bills.ts';

export const PROVIDER_TYPES = ['recharge', 'billpay', 'pan', 'others'] as const;

/** The name in the plans that an operator gets unless another is chosen: "Airtel_Postpaid". */
export const plan_name_of = (operator_name: string): string =>
  operator_name
    .trim()
    .replace(/\W+/g, '_')
    .replace(/^[\d_]+|_+$/g, '');

/** A provider of the list, with its use and its load of the last 30 days. */
export type DeskProvider = {
  api_id: number;
  api_name: string;
  api_type: string;
  api_url: string;
  status: string;
  balance_status: string;
  /** How many operators use it first, and how many when their first one refuses. */
  main_for: number;
  backup_for: number;
  orders_30d: number;
  success_30d: number;
  failed_30d: number;
  pending_now: number;
  /** The two providers with a language and a panel of their own. */
  tez: boolean;
  mk: boolean;
  callback_url: string;
  /** It can be asked, so that nobody has to believe its callbacks. */
  callback_verified: boolean;
  callback_status_value: string;
  callback_order_id_value: string;
  callback_operator_id_value: string;
  callback_remark: string;
  callback_success_value: string;
  callback_failed_value: string;
};

/** In rupees; null for what TezExchange did not tell. */
export type TezBalance = Record<'balance' | 'available' | 'hold' | 'escrow', number | null> & {
  active: boolean;
};

/** One call to MobiKwik as the console shows it, never with a token or secret. */
export type MobikwikCall = Record<
  'call' | 'time' | 'url' | 'request' | 'encrypted' | 'response' | 'error',
  string
> & {
  http: number;
};

export type MobikwikBalance = {
  ok: boolean;
  balance: number | null;
  message: string;
  host: string;
  /** It is the test host. */
  uat: boolean;
  member_set: boolean;
  logs: MobikwikCall[];
};

export type ProviderForm = {
  api: Record<string, string | number>;
  /** By the column of a secret: whether one is saved. Secrets themselves are never told. */
  secret_set: Record<string, boolean>;
  locked: string[];
};

/** What one provider calls one of our operators. */
export type ProviderCode = {
  api_operator_id: number;
  operator_name: string;
  operator_type: string;
  operator_id: string;
};

/** In the order in which they are offered. */
export const OPERATOR_TYPES: Readonly<BillWords> = {
  MOBILE: 'Mobile',
  DTH: 'DTH',
  GOOGLEPLAY: 'Google Play',
  ELECTRICITY: 'Electricity',
  FASTAG: 'FASTag',
  LPGCYLINDER: 'LPG',
  POSTPAID: 'Postpaid',
  LOANPAY: 'Loan EMI',
  INSURANCEPAY: 'Insurance',
  BROADBAND: 'Broadband',
  CREDITCARD: 'Credit card',
};

/** The type on an order. Old recharges have none, and a bill of the catalogue has one of its own. */
export const order_type_words = (type: unknown): string => OPERATOR_TYPES[String(type || 'MOBILE')] ?? 'Bill';

export const AMOUNT_TYPES: Readonly<Record<string, string>> = {
  commission_percent: 'Commission %',
  commission_flat: 'Commission flat',
  charge_percent: 'Charge %',
  charge_flat: 'Charge flat',
};

/** The operators whose rate is a column of its own in the plans; the others share their type's. */
export const has_own_rate = (operator_type: string): boolean =>
  operator_type === 'MOBILE' || operator_type === 'DTH';

export type DeskOperator = {
  id: number;
  operator_id: string;
  operator_name: string;
  operator_type: string;
  is_active: string;
  api_id: number | null;
  api_name: string | null;
  backup_api_id: number | null;
  backup_api_name: string | null;
  amount_type: string;
  orders_30d: number;
  success_30d: number;
  failed_30d: number;
};
