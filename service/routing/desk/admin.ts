import type { Actions } from '../../frame/endpoint.ts';
import { tez_add, tez_balance } from '../tez/admin.ts';
import { api_operator_save, api_operators } from './codes.ts';
import {
  recharge_check,
  recharge_dispute,
  recharge_force,
  recharge_resend,
  recharge_resend_options,
} from './decisions.ts';
import { operator_add } from './operator-add.ts';
import {
  operator_amount_type,
  operator_switch,
  operator_toggle,
  operators_bulk,
  operators_full,
} from './operators.ts';
import { recharge_filters, recharges } from './orders.ts';
import { api_add, api_get, api_save } from './provider-form.ts';
import { api_delete, api_toggle, apis } from './providers.ts';
import { recharge_logs } from './story.ts';

/** The console's actions about orders, providers and operators. */
export const routing_admin: Actions = {
  api_add,
  api_delete,
  api_get,
  api_operator_save,
  api_operators,
  api_save,
  api_toggle,
  apis,
  operator_add,
  operator_amount_type,
  operator_switch,
  operator_toggle,
  operators_bulk,
  operators_full,
  recharge_check,
  recharge_dispute,
  recharge_filters,
  recharge_force,
  recharge_logs,
  recharge_resend,
  recharge_resend_options,
  recharges,
  tez_add,
  tez_balance,
};
