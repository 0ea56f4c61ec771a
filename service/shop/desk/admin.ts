import type { Actions } from '../../frame/endpoint.ts';
import { shop_dashboard } from './figures.ts';
import { shop_txn_set, shop_txns } from './sales.ts';
import {
  shop_ping,
  shop_save_key,
  shop_save_vckey,
  shop_settings_save,
  shop_state,
  shop_sync,
} from './setup.ts';
import { shop_bulk, shop_campaign_set } from './store-changes.ts';
import { shop_campaigns, shop_categories, shop_deals } from './stores.ts';
import { shop_clicks, shop_share_block, shop_shares } from './visitors.ts';

/** The console's actions about the shop. No right of a staff member covers any of them. */
export const shop_admin: Actions = {
  shop_bulk,
  shop_campaign_set,
  shop_campaigns,
  shop_categories,
  shop_clicks,
  shop_dashboard,
  shop_deals,
  shop_ping,
  shop_save_key,
  shop_save_vckey,
  shop_settings_save,
  shop_share_block,
  shop_shares,
  shop_state,
  shop_sync,
  shop_txn_set,
  shop_txns,
};
