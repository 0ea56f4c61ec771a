import type { UserType } from '../../contract/account.ts';
import { minus, type Paise, paise } from '../../contract/money.ts';
import { fetch_one } from '../database/sql.ts';

/** A row of `loginusers` without its few large columns. */
export type Account = {
  id: number;
  username: string;
  usertype: UserType;
  status: string;
  password: string;
  t_pin: string;
  app_token: string | null;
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
  kyc_status: string;
  state: string;
  psanew_vle_id_status: string;
} & Record<'login_key' | 'is_apiuser' | 'delete_requested' | 'callback' | 'nsdl_callback_url', string> &
  Record<'pan_no' | 'uid_no' | 'state_name' | 'district_name' | 'taluka_name' | 'pin_code', string> &
  Record<'nsdl_active' | 'pancard_active' | 'uti_active' | 'insurance_active', string> &
  Record<'dob' | 'gender' | 'address' | 'insurance_id' | 'psanew_vle_id', string | null> &
  Record<'p_coupon' | 'e_coupon' | 'p_nsdl' | 'p_uti' | 'find_pan' | 'e_pan_rate' | 'nsdl_id_charge', string>;

const COLUMNS = `id, username, usertype, status, password, t_pin, login_key, app_token, is_apiuser, web_url,
  date_time, createby, refer_id, plan_name, balance, backup_balance, p_coupon, e_coupon, p_nsdl, p_uti,
  find_pan, e_pan_rate, nsdl_id_charge, owner_name, shop_name, mobile_no, email_id, pan_no, uid_no, dob,
  gender, address, state, state_name, district_name, taluka_name, pin_code, kyc_status, nsdl_active,
  pancard_active, uti_active, insurance_active, insurance_id, psanew_vle_id, psanew_vle_id_status, callback,
  nsdl_callback_url, delete_requested`;

const account_where =
  (condition: string) =>
  (...values: Array<string | number>) =>
    fetch_one<Account>(`SELECT ${COLUMNS} FROM loginusers WHERE ${condition} LIMIT 1`, values);

export const account_by_id = account_where('id = ?');
export const account_by_username = account_where('username = ?');
export const account_by_session = account_where('app_token = ?');

/** What `may_enter` says of an account, for a statement. */
export const MAY_ENTER = "status IN ('approved', 'paywait')";

const named = account_where(
  `username = ? OR mobile_no = ? ORDER BY ${MAY_ENTER} DESC, mobile_no = ? DESC, id`,
);

/** Beside an older portal several accounts may have one number. Whoever is shut out hides nobody. */
export const account_by_username_or_mobile = (typed: string): Promise<Account | undefined> =>
  named(typed, typed, typed);

/** What the account can spend: its balance without the part on hold. */
export const available_balance = (account: Pick<Account, 'balance' | 'backup_balance'>): Paise =>
  minus(paise(account.balance), paise(account.backup_balance ?? 0));

export const account_active = (account: Pick<Account, 'status'>): boolean =>
  account.status.toLowerCase() === 'approved';

/** Who has not paid his activation fee may come in and look around. */
export const may_enter = (account: Pick<Account, 'status'>): boolean =>
  account_active(account) || account.status.toLowerCase() === 'paywait';

/** The types that have accounts below them. */
export const is_admin_like = (account: Pick<Account, 'usertype'>): boolean =>
  ['mainadmin', 'wluser', 'supdistributor', 'distributor'].includes(account.usertype);

/** Accounts that store reviewers use; they look around and buy nothing. */
export const is_demo_user = (account: Pick<Account, 'usertype' | 'username'>): boolean =>
  account.usertype !== 'mainadmin' && ['DEMO', 'DEMOID', 'DEMIID'].includes(account.username.toUpperCase());
