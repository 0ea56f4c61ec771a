import type { Actions } from '../frame/endpoint.ts';
import {
  hubble_access_get,
  hubble_access_set,
  hubble_brand_set,
  hubble_brands,
  hubble_bulk,
  hubble_logos,
  hubble_sync,
} from './desk/brands.ts';
import { hubble_run, hubble_save, hubble_state } from './desk/connection.ts';
import { gift_check, gift_force, gift_probe } from './desk/decisions.ts';
import { hubrech_power, hubrech_route, hubrech_setup, hubrech_state } from './desk/google-play.ts';
import { gift_order, gift_order_log, gift_orders, gift_stats } from './desk/orders.ts';
import { gc_rate_clear, gc_rate_copy, gc_rate_save, gc_rates } from './desk/rates.ts';
import { gift_balance, gift_settings, gift_settings_save } from './desk/settings.ts';

/** The console's actions about gift cards and Hubble. */
export const gifts_admin: Actions = {
  gc_rate_clear,
  gc_rate_copy,
  gc_rate_save,
  gc_rates,
  gift_balance,
  gift_check,
  gift_force,
  gift_order,
  gift_order_log,
  gift_orders,
  gift_probe,
  gift_settings,
  gift_settings_save,
  gift_stats,
  hubble_access_get,
  hubble_access_set,
  hubble_brand_set,
  hubble_brands,
  hubble_bulk,
  hubble_logos,
  hubble_run,
  hubble_save,
  hubble_state,
  hubble_sync,
  hubrech_power,
  hubrech_route,
  hubrech_setup,
  hubrech_state,
};
