import { user_move, user_status, user_update } from './console/account-changes.ts';
import { user_get, users } from './console/accounts.ts';
import { audit_log, staff_me } from './console/audit.ts';
import { user_reset } from './console/credential-reset.ts';
import { dashboard } from './console/dashboard.ts';
import { global_search } from './console/search.ts';
import { services_get, services_save } from './console/services.ts';
import { wallet_adjust } from './console/wallet-adjust.ts';
import type { Actions } from './frame/endpoint.ts';
import { plan_add, plan_delete, plan_get, plan_save, plans } from './money/admin-plans.ts';
import { api_operator_save, api_operators } from './routing/admin-codes.ts';
import {
  recharge_check,
  recharge_dispute,
  recharge_force,
  recharge_resend,
  recharge_resend_options,
} from './routing/admin-decisions.ts';
import { operator_add } from './routing/admin-operator-add.ts';
import {
  operator_amount_type,
  operator_switch,
  operator_toggle,
  operators_bulk,
  operators_full,
} from './routing/admin-operators.ts';
import { recharge_filters, recharges } from './routing/admin-orders.ts';
import { api_add, api_get, api_save } from './routing/admin-provider-form.ts';
import { api_delete, api_toggle, apis } from './routing/admin-providers.ts';
import { recharge_logs } from './routing/admin-story.ts';

/** Every action of the console and the room that answers it. */
export const admin_actions: Actions = {
  api_add,
  api_delete,
  api_get,
  api_operator_save,
  api_operators,
  api_save,
  api_toggle,
  apis,
  audit_log,
  dashboard,
  global_search,
  operator_add,
  operator_amount_type,
  operator_switch,
  operator_toggle,
  operators_bulk,
  operators_full,
  plan_add,
  plan_delete,
  plan_get,
  plan_save,
  plans,
  recharge_check,
  recharge_dispute,
  recharge_filters,
  recharge_force,
  recharge_logs,
  recharge_resend,
  recharge_resend_options,
  recharges,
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
