import type { Actions } from '../frame/endpoint.ts';
import { user_status, user_update } from './account-changes.ts';
import { user_move } from './account-move.ts';
import { user_get, users } from './accounts.ts';
import { audit_log, staff_me } from './audit.ts';
import { user_reset } from './credential-reset.ts';
import { dashboard } from './dashboard.ts';
import { hook_log } from './hook-log.ts';
import { kyc_decide, kyc_detail, kyc_file, kyc_image, kyc_list } from './kyc-review.ts';
import { report_actions } from './reports/admin.ts';
import { global_search } from './search.ts';
import { services_get, services_save } from './services.ts';
import { charges_get, charges_save } from './settings/charges.ts';
import { cron_info, secret_set, secrets_state } from './settings/keys.ts';
import { mail_test } from './settings/mail-test.ts';
import { settings_get, settings_save } from './settings/site-settings.ts';
import { staff_create, staff_list, staff_log, staff_reset, staff_update } from './staff/employees.ts';
import { wallet_adjust } from './wallet-adjust.ts';
import { wl_create } from './white-label/new-site.ts';
import { wl_delete, wl_get, wl_list, wl_logo, wl_save } from './white-label/sites.ts';

/** The console's own actions: its first page, the search, reports, accounts, employees, sites and settings. */
export const console_admin: Actions = {
  ...report_actions,
  audit_log,
  charges_get,
  charges_save,
  cron_info,
  dashboard,
  global_search,
  hook_log,
  kyc_decide,
  kyc_detail,
  kyc_file,
  kyc_image,
  kyc_list,
  mail_test,
  secret_set,
  secrets_state,
  services_get,
  services_save,
  settings_get,
  settings_save,
  staff_create,
  staff_list,
  staff_log,
  staff_me,
  staff_reset,
  staff_update,
  user_get,
  user_move,
  user_reset,
  user_status,
  user_update,
  users,
  wallet_adjust,
  wl_create,
  wl_delete,
  wl_get,
  wl_list,
  wl_logo,
  wl_save,
};
