/*
 * Opens the shop: settings and keys are stored, the sale hook is announced to the simulator, then
 * campaigns and deals are read and switched on. The keys come before the reads that depend on
 * them.
 */
import { randomBytes } from 'node:crypto';
import { CUELINKS_KEY } from '../../../simulators/shop/cuelinks.ts';
import { VCOMMISSION_KEY } from '../../../simulators/shop/vcommission.ts';
import { execute } from '../../database/sql.ts';
import { save_secret } from '../../shop/kept.ts';
import { cl_sync_campaigns } from '../../shop/networks/cuelinks.ts';
import { vc_sync_campaigns } from '../../shop/networks/vcommission.ts';
import { vc_sync_deals } from '../../shop/networks/vcommission-deals.ts';
import { cl_settings_store } from '../../shop/rules.ts';
import { offered } from '../../shop/stores.ts';
import type { DemoPart } from '../part.ts';

declare module '../part.ts' {
  // Merged into the shared interface, so that `fill` can set this fact with its type checked.
  interface DemoFacts {
    /** Where Cuelinks reports a sale, with this home's secret. */
    shop_hook?: string;
  }
}

export const shop_demo: DemoPart = {
  async fill({ url, simulators, facts }) {
    await cl_settings_store({
      on: true,
      roles: ['retailer', 'distributor', 'supdistributor', 'apipartner'],
      pct: 50,
      hold_days: 0,
      up: { distributor: 10, supdistributor: 5 },
    });
    // 24 random bytes become 48 hex digits, which need no encoding in an address. Each fill makes
    // a new secret, so the stored one and the announced address must be renewed together.
    const secret = randomBytes(24).toString('hex');
    await save_secret('hook_secret', secret);
    await save_secret('api_key', CUELINKS_KEY);
    await save_secret('vc_key', VCOMMISSION_KEY);
    facts.shop_hook = `${url}/portal_api/shop_hook.php?secret=${secret}`;
    await simulators.control('/shop-postback', { address: facts.shop_hook });

    // Awaited one by one, so the update below sees all the campaigns.
    for (const read of [cl_sync_campaigns, vc_sync_campaigns, vc_sync_deals]) await read();
    await execute(`UPDATE cl_campaigns SET active = 1 WHERE ${offered('')}`);
  },
};
