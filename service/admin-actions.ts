import { user_move, user_reset, user_status, user_update, wallet_adjust } from './console/account-changes.ts';
import { user_get, users } from './console/accounts.ts';
import { audit_log, staff_me } from './console/audit.ts';
import { dashboard } from './console/dashboard.ts';
import { services_get, services_save } from './console/services.ts';
import type { Actions } from './frame/endpoint.ts';

/** Every action of the console and the room that answers it. */
export const admin_actions: Actions = {
  audit_log,
  dashboard,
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
