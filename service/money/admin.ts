import type { Actions } from '../frame/endpoint.ts';
import { plan_add, plan_delete, plan_get, plan_save, plans } from './admin-plans.ts';
import { plan_units } from './plan-units.ts';

/** The console's actions about plans and prices. */
export const money_admin: Actions = {
  plan_add,
  plan_delete,
  plan_get,
  plan_units,
  plan_save,
  plans,
};
