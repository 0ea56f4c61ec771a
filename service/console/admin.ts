import type { Actions } from '../frame/endpoint.ts';
import { user_move, user_status, user_update } from './account-changes.ts';
import { user_get, users } from './accounts.ts';
import { audit_log, staff_me } from './audit.ts';
import { user_reset } from './credential-reset.ts';
import { dashboard } from './dashboard.ts';
import { hook_log } from './hook-log.ts';
import { kyc_decide, kyc_detail, kyc_file, kyc_image, kyc_list } from './kyc-review.ts';
import { global_search } from './search.ts';
import { services_get, services_save } from './services.ts';
import { wallet_adjust } from './wallet-adjust.ts';

/** The console's own actions: its first page, the search, accounts and switches. */
export const console_admin: Actions = {
  audit_log,
  dashboard,
  global_search,
  hook_log,
  kyc_decide,
  kyc_detail,
  kyc_file,
  kyc_image,
  kyc_list,
  services_get,
  services_save,
  staff_me,
  user_get,
  user_move,
  user_reset,
  user_status,
  user_update,
  users,
  wallet_adjust,
};
