/*
 * Builds what the client is told about the signed-in person, from the account, a photo address
 * and, for staff, the stored rights.
 */
import type { SessionUser } from '../../contract/account.ts';
import { rupees } from '../../contract/money.ts';
import { type Account, account_active, available_balance } from './account.ts';
import { photo_url } from './photos.ts';
import { staff_row } from './staff.ts';

/** The signed-in person as the client keeps him. */
export async function user_brief(account: Account): Promise<SessionUser> {
  const staff = account.usertype === 'staff';
  // Spreading `false` adds nothing, so `perms` is absent for everybody but staff. A staff member
  // without a row of rights gets an empty list here, while `staff_gate` refuses him.
  return {
    user_id: account.id,
    username: account.username,
    owner_name: account.owner_name,
    shop_name: account.shop_name,
    mobile_no: account.mobile_no ?? '',
    email_id: account.email_id ?? '',
    usertype: account.usertype,
    plan_name: account.plan_name,
    kyc_status: account.kyc_status,
    activated: account_active(account),
    photo_url: await photo_url(account.id),
    balance: staff ? '0.00' : rupees(available_balance(account)),
    ...(staff && { perms: (await staff_row(account.id))?.perm_list ?? [] }),
  };
}
