import type { UserType } from '../../contract/account.ts';
import { minus, type Paise, paise } from '../../contract/money.ts';
import { fetch_all, fetch_one, type Row } from '../database/sql.ts';

/** A row of `loginusers` without its few large columns. */
export type Account = Row & {
  id: number;
  username: string;
  usertype: UserType;
  status: string;
  password: string;
  t_pin: string;
  app_token: string | null;
  /** A digest of the password that it was opened with; empty where an earlier release opened it. */
  session_password: string;
  web_url: string;
  date_time: string;
  createby: string;
  refer_id: number;
  plan_name: string;
  balance: string;
  backup_balance: string;
  owner_name: string;
  shop_name: string;
  mobile_no: string | null;
  email_id: string | null;
  /** Where the owner has read a code that was mailed to him. Another `email_id` is not proved by it. */
  proved_email: string;
  /** Since when he is asked whether he still does. */
  email_asked_on: string | null;
  kyc_status: string;
  state: string;
  sign_outs: number;
};

const COLUMNS = `id, username, usertype, status, password, t_pin, login_key, app_token, is_apiuser, web_url,
  date_time, createby, refer_id, plan_name, balance, backup_balance, p_coupon, e_coupon, p_nsdl, p_uti,
  find_pan, e_pan_rate, nsdl_id_charge, owner_name, shop_name, mobile_no, email_id, pan_no, uid_no, dob,
  gender, address, state, state_name, district_name, taluka_name, pin_code, kyc_status, nsdl_active,
  pancard_active, uti_active, insurance_active, insurance_id, psanew_vle_id, psanew_vle_id_status, callback,
  nsdl_callback_url, delete_requested, sign_outs, proved_email, email_asked_on, session_password`;

const account_where =
  (condition: string) =>
  (...values: Array<string | number>) =>
    fetch_one<Account>(`SELECT ${COLUMNS} FROM loginusers WHERE ${condition} LIMIT 1`, values);

export const account_by_id = account_where('id = ?');
export const account_by_username = account_where('username = ?');
export const account_by_session = account_where('app_token = ?');

/** What `may_enter` says of an account, for a statement. */
export const MAY_ENTER = "status IN ('approved', 'paywait')";

/**
 * An older portal on the same database gives several accounts one number, or one account another's number for a name. Whoever
 * is shut out hides nobody, and a code for a new password goes to the phone that has the number.
 */
export const accounts_by_username_or_mobile = (typed: string): Promise<Account[]> =>
  fetch_all<Account>(
    `SELECT ${COLUMNS} FROM loginusers WHERE username = ? OR mobile_no = ?
     ORDER BY ${MAY_ENTER} DESC, mobile_no = ? DESC, id LIMIT 3`,
    [typed, typed, typed],
  );

/** What the account can spend: its balance without the part on hold. */
export const available_balance = (account: Pick<Account, 'balance' | 'backup_balance'>): Paise =>
  minus(paise(account.balance), paise(account.backup_balance ?? 0));

export const account_active = (account: Pick<Account, 'status'>): boolean =>
  account.status.toLowerCase() === 'approved';

/** Who has not paid his activation fee may come in and look around. */
export const may_enter = (account: Pick<Account, 'status'>): boolean =>
  account_active(account) || account.status.toLowerCase() === 'paywait';

/** Whether the owner reads what is mailed to him: anybody may have typed his address. */
export const has_proved_email = ({
  email_id,
  proved_email,
}: Partial<Pick<Account, 'email_id' | 'proved_email'>>): boolean =>
  Boolean(email_id) && email_id === proved_email;

export const should_prove_email = (account: Account): boolean =>
  !has_proved_email(account) || Boolean(account.email_asked_on);

/** The types that have accounts below them. */
export const is_admin_like = (account: Pick<Account, 'usertype'>): boolean =>
  ['mainadmin', 'wluser', 'supdistributor', 'distributor'].includes(account.usertype);

/** Accounts that store reviewers use; they look around and buy nothing. */
export const is_demo_user = (account: Pick<Account, 'usertype' | 'username'>): boolean =>
  account.usertype !== 'mainadmin' && ['DEMO', 'DEMOID', 'DEMIID'].includes(account.username.toUpperCase());
