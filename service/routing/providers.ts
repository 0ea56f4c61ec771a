import type { Paise } from '../../contract/money.ts';
import type { RechargeState } from '../../contract/recharge.ts';
import { fetch_one } from '../database/sql.ts';

/** A row of `apis`: an outside provider, described by templates. */
export type Provider = {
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

/** The names by which two rows are known: one refuses every order, the other keeps it for an administrator. */
export const SENDS_NOWHERE = ['Disable', 'ManualApi'];

export const api_definition = (api_id: number | null): Promise<Provider | undefined> =>
  fetch_one<Provider>('SELECT * FROM apis WHERE api_id = ?', [api_id]);

/** A provider and its own code for an operator; an empty text is a code, null is none. */
export async function provider_and_code(
  api_id: number,
  code_row: number | null,
): Promise<{ provider: Provider | undefined; code: string | null }> {
  const row = await fetch_one<Provider & { code: string | null }>(
    `SELECT a.*, c.operator_id AS code FROM api_operator c LEFT JOIN apis a ON a.api_id = c.api_id
     WHERE c.api_operator_id = ? AND c.api_id = ?`,
    [code_row, api_id],
  );
  return { provider: row?.api_id ? row : undefined, code: row?.code ?? null };
}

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
  /** The bill names just this amount. */
  as_billed?: boolean;
};

/** What came of one order call. Failed means that nothing was bought; whatever is unclear is Pending. */
export type ProviderResult = {
  status: 'Success' | 'Failed' | 'Pending';
  message: string;
  /** The operator's reference. */
  opid: string;
  /** The provider's id of the order; ours when it gave none. */
  txnid: string;
  /** It failed because nothing was sent there: whoever had the order before may still carry it out. */
  unsent?: true;
};

/** Stands for the message of a provider that sent none. */
export const NO_MESSAGE = 'No message';

/** Nobody knows whether the order arrived. */
export const NO_ANSWER: ProviderResult = {
  status: 'Pending',
  message: 'Provider did not answer',
  opid: '',
  txnid: '',
};

/** What a provider says about an order when it is asked. */
export type StatusCheckResult = {
  status: RechargeState;
  opid: string;
  message: string;
  /** Its "failed" may be about our key or their trouble, and not about the order. */
  doubtful?: boolean;
  /** It says "failed", which does not count. */
  uncounted?: true;
  /** The provider has decided about the complaint itself, and not only said once more how the order stands. */
  complaint_over?: boolean;
};

export const still_open = (message: string): StatusCheckResult => ({ status: 'pending', opid: '', message });

/** Why the provider did not take a complaint; nothing when it did. */
export type Untaken = string | undefined;
