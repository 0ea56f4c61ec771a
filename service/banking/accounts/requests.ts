/*
 * Describes a bank account request to the rest of the program: its table and status words for the
 * shared order code, its row types, and the column list its readers select. `request_where` finds
 * one request, and two helpers write the customer's name.
 */
import { fetch_one } from '../../database/sql.ts';
import type { OrderKind } from '../../money/order-kind.ts';

/**
 * `words` ties the shared states to what the status column holds; a new status word has to be
 * added here or `order_state` will not know it.
 */
export const ACCOUNT_REQUESTS: OrderKind = {
  table: 'imb_accounts',
  owner: 'user_id',
  price: 'price',
  mode: 'BANKACC',
  prefix: { debit: '', shares: 'TXN' },
  words: { pending: ['Pending'], success: ['Success'], failed: ['Failed'] },
};

/** For whom which account is opened, in the names of both our table and IMB. */
export type Customer = Record<
  'account_type' | 'first_name' | 'middle_name' | 'last_name' | 'email' | 'phone' | 'pancard' | 'pincode',
  string
>;

/** A row of `imb_accounts`. */
export type AccountRequest = Customer &
  Record<'order_id' | 'price' | 'status', string> &
  Record<'request_id' | 'redirect_url' | 'remark', string | null> & { id: number };

/** Without the stored calls, which only the administrator reads. */
export const REQUEST_ROWS = `id, user_id, username, order_id, request_id, account_type, first_name, middle_name,
  last_name, email, phone, pancard, pincode, price, old_balance, new_balance, status, remark, redirect_url,
  account_no, ifsc, cif, bank_name, branch, date_time FROM imb_accounts`;

/**
 * The condition becomes SQL text as it stands, so it must be fixed code with a question mark for
 * each value.
 */
export const request_where = (condition: string, ...values: Array<string | number>) =>
  fetch_one<AccountRequest>(`SELECT ${REQUEST_ROWS} WHERE ${condition}`, values);

export const short_name = ({ first_name, last_name }: Customer): string => `${first_name} ${last_name}`;

/**
 * Empty parts are dropped, so "A", "" and "B" give "A B" with a single space.
 */
export const full_name = ({ first_name, middle_name, last_name }: Customer): string =>
  [first_name, middle_name, last_name].filter(Boolean).join(' ');
