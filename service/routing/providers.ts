import type { Paise } from '../../contract/money.ts';
import { fetch_one, fetch_value, type Row } from '../database/sql.ts';

/** A row of `apis`: an outside provider, described by templates. */
export type Provider = Row & {
  api_id: number;
  api_name: string;
  status: string;
  api_url: string;
  api_method: string;
  api_format: string;
  headers: string;
  payload: string;
  api_username: string;
  api_key: string;
  api_password: string;
  status_value: string;
  operator_id_value: string;
  apiref_id_value: string;
  remark_value: string;
  success_value: string;
  failed_value: string;
  status_check_url: string;
  status_method: string;
  status_headers: string;
  status_payload: string;
  dispute_url: string;
  dispute_method: string;
  dispute_headers: string;
  dispute_payload: string;
  dispute_status_key: string;
  dispute_success_values: string;
  callback_status_value: string;
  callback_order_id_value: string;
  callback_operator_id_value: string;
  callback_remark: string;
  callback_success_value: string;
  callback_failed_value: string;
};

export const api_definition = (api_id: number | null): Promise<Provider | undefined> =>
  fetch_one<Provider>('SELECT * FROM apis WHERE api_id = ?', [api_id]);

/** The provider's own code for an operator; an empty text is a code, null is none. */
export const api_operator_code = async (api_id: number, code_row: number | null): Promise<string | null> =>
  (await fetch_value<string | null>(
    'SELECT operator_id FROM api_operator WHERE api_operator_id = ? AND api_id = ?',
    [code_row, api_id],
  )) ?? null;

/** What one provider is asked to buy. */
export type Errand = {
  order_id: string;
  number: string;
  /** Our operator, and what the provider calls it. */
  operator_id: string;
  code: string;
  amount: Paise;
  /** Up to four further fields of a biller; a recharge repeats the number in the first. */
  optional?: string[];
  /** The fetched bill, as the provider wants to see it again. */
  bill?: string;
};

/** What came of one order call. Failed means that nothing was bought; whatever is unclear is Pending. */
export type ProviderResult = {
  status: 'Success' | 'Failed' | 'Pending';
  message: string;
  /** The operator's reference. */
  opid: string;
  /** The provider's id of the order; ours when it gave none. */
  txnid: string;
};

/** What a provider says about an order when it is asked. */
export type StatusCheckResult = {
  status: 'success' | 'failed' | 'pending';
  opid: string;
  message: string;
};

export type DisputeResult = { status: 'Success' | 'Failed' | 'Pending'; message: string };
