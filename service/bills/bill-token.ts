// A fetched bill waits here for its payment, which spends it: one bill, one debit.

import { randomBytes } from 'node:crypto';
import { changes_row, execute, fetch_value } from '../database/sql.ts';
import { in_steps } from '../database/steps.ts';
import { company_reason } from '../frame/company-words.ts';
import { ApiException } from '../frame/errors.ts';
import { read_record, write_json } from '../frame/json.ts';
import { log } from '../frame/log.ts';
import { is_token } from '../frame/passwords.ts';
import type { Owner } from '../money/ledger.ts';

const SECONDS = 600;

/** A bill as its provider describes it. */
export type BillRecord = Record<string, unknown>;

export type BillFetchResult =
  { status: 1; message: string; bill: BillRecord } | { status: 0; message: string };

export const no_bill = (message: string): BillFetchResult => ({ status: 0, message });

/** A provider that shows no bill, with its reason. Where that is about our account there, the office reads it in the log. */
export function refused_bill(said: string): BillFetchResult {
  const told = company_reason(said);
  if (told !== said) log('bills', `no bill: ${said}`);
  return no_bill(told);
}

export const found_bill = (bill: BillRecord, message = ''): BillFetchResult => ({
  status: 1,
  message: message || 'Bill fetched successfully.',
  bill,
});

export function required_bill(result: BillFetchResult): { message: string; bill: BillRecord } {
  if (result.status === 1) return result;
  throw new ApiException(result.message || 'No Bill Found', 'NO_BILL');
}

export async function keep_bill(user: Owner, payload: object): Promise<string> {
  const token = randomBytes(20).toString('hex');
  await execute(
    `INSERT INTO api_bill_cache (token, user_id, payload, expires_at) VALUES (?, ?, ?, NOW() + INTERVAL ${SECONDS} SECOND)`,
    [token, user.id, write_json(payload)],
  );
  return token;
}

/** Not with each new one: it would wait for every payment that has just taken its own. */
export const forget_bills = (): Promise<number> =>
  in_steps('DELETE FROM api_bill_cache WHERE expires_at < NOW()');

export const bill_expired = () =>
  new ApiException('Bill expired. Please fetch the bill again.', 'BILL_EXPIRED');

/** What was kept under the token, by either module. */
export async function kept_bill<Payload>(user: Owner, token: string): Promise<Partial<Payload>> {
  const payload =
    is_token(token) &&
    (await fetch_value<string>(
      'SELECT payload FROM api_bill_cache WHERE token = ? AND user_id = ? AND expires_at >= NOW()',
      [token, user.id],
    ));
  if (!payload) throw bill_expired();
  return read_record(payload) as Partial<Payload>;
}

/** In the transaction of the debit: of several payments at once, one finds the row. */
export async function spend_token(token: string): Promise<void> {
  if (!(await changes_row('DELETE FROM api_bill_cache WHERE token = ?', [token])))
    throw new ApiException('Bill already used.', 'BILL_USED');
}
