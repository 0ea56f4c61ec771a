/*
 * Reads accounts from loginusers for the console, as a filtered page or one by one. The list
 * builds its WHERE from optional conditions, each holding SQL text with its values, which all_of
 * joins. The single view reads the same columns as the list, then adds profile columns, a count of
 * direct children and yes-or-no facts. Nothing here writes.
 */
import { all_of, type Condition } from '../database/conditions.ts';
import { fetch_all, fetch_one, type Row } from '../database/sql.ts';
import { user_not_found } from '../frame/acting.ts';
import { out } from '../frame/answer.ts';
import { found_in, param, param_int, report_page, search_param } from '../frame/input.ts';
import { own } from '../frame/json.ts';

/**
 * Shared by the list and the single view, so an account has the same fields in both.
 */
const LISTED = `id, username, owner_name, shop_name, mobile_no, email_id, pan_no, uid_no, address, state, pin_code,
  usertype, createby, refer_id, status, date_time, plan_name, balance, backup_balance, kyc_status, nsdl_active,
  pancard_active, uti_active, psanew_vle_id, p_coupon, e_coupon, p_nsdl, p_uti, find_pan, e_pan_rate`;

/**
 * Sent under extra by user_get.
 */
const PROFILE = `gender, dob, taluka_name, district_name, state_name, active_date_time, payment_utr, package_name,
  is_otp, delete_requested, remark, is_kyc, insurance_active, ration_active, vle_id, new_vle_id, new_vle_id_status,
  psanew_vle_id_status, insurance_id, bc_id, upi_id, nsdl_id_charge, e_uti, wl_rate, is_apiuser, is_master, web_url,
  callback, nsdl_callback_url, bank_details`;

/** The office has accounts too. */
export const IS_MEMBER = "usertype NOT IN ('mainadmin', 'staff')";

/** What the list can be narrowed to. */
export const ONLY = {
  psa: "psanew_vle_id IS NOT NULL AND psanew_vle_id_status = 'success'",
  insurance: "insurance_active = 'YES' AND insurance_id <> ''",
  nobalance: 'balance = 0',
};

/** Accounts of every level, newest first. */
export async function users() {
  const conditions: Condition[] = [];
  // Column names come from this fixed list; only the values come from the request.
  for (const column of ['status', 'usertype', 'createby'])
    if (param(column)) conditions.push([`${column} = ?`, param(column)]);
  const searched = ['username', 'owner_name', 'shop_name', 'mobile_no'];
  conditions.push(found_in(searched, search_param('search_input')));
  // The request names a key of ONLY, not SQL. An unknown key adds no condition.
  const only = own(ONLY, param('only'));
  if (only) conditions.push([only]);
  const { limit, offset } = report_page(200, 1000);
  // The text comes first, then its values, which must precede limit and offset to match the
  // question marks.
  const [where, ...values] = all_of(conditions);
  const rows = await fetch_all(
    `SELECT ${LISTED} FROM loginusers WHERE ${where} ORDER BY id DESC LIMIT ? OFFSET ?`,
    [...values, limit, offset],
  );
  return out(true, 'Successfully', rows);
}

/** The account as it stands now, and what the list leaves out. */
export async function user_get() {
  const id = param_int('id');
  const account = await fetch_one<Row>(`SELECT ${LISTED} FROM loginusers WHERE id = ?`, [id]);
  const found = await fetch_one<Row>(
    `SELECT ${PROFILE}, (SELECT COUNT(*) FROM loginusers WHERE createby = u.username) AS downline,
       EXISTS(SELECT 1 FROM kyc_users WHERE user_id = u.id) OR u.kyc_data IS NOT NULL AS has_kyc_data,
       COALESCE(u.app_token, '') <> '' AS has_login_key
     FROM loginusers u WHERE id = ?`,
    [id],
  );
  // Both queries ask for the same id, so this check covers the first one too.
  if (!found) throw user_not_found();
  // Taken out so that extra keeps only the profile columns.
  const { downline, has_kyc_data, has_login_key, ...extra } = found;
  return out(true, 'Successfully', {
    account,
    extra,
    downline,
    has_kyc_data: has_kyc_data === 1,
    has_login_key: has_login_key === 1,
  });
}
