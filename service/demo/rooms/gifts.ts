/*
 * Connects a demo to the Hubble simulator: it stores the credentials, reads the brands, shares the
 * discount among four plans and routes Google Play there. Brands can be enabled only once the sync
 * has written them.
 */
import { EVERYWHERE } from '../../../contract/gift-rules.ts';
import { HOOK_SECRET } from '../../../simulators/hubble/company.ts';
import { KEYS } from '../../../simulators/hubble/server.ts';
import { execute } from '../../database/sql.ts';
import { hbl_sync_brands } from '../../gifts/catalogue/sync.ts';
import { hrc_setup, hubble_provider, route_to_hubble } from '../../gifts/google-play.ts';
import { gc_save } from '../../gifts/rules/saving.ts';
import { hbl_k, hbl_put } from '../../routing/hubble/store.ts';
import type { DemoPart } from '../part.ts';

/** Each plan's share of Hubble's discount, in percent. */
const SHARES = { Retailer: '40', Distributor: '50', 'Super Distributor': '60', 'White Label': '70' };

/** Set up as an administrator would: keys, the catalogue, the rules, then Google Play. */
export const gifts_demo: DemoPart = {
  services: ['giftcards'],
  settings: { no_reply_mail: 'no-reply@kavro.example' },
  async fill() {
    for (const env of ['test', 'live'] as const) {
      await hbl_put(hbl_k('client_id', env), KEYS[env].clientId);
      await hbl_put(hbl_k('client_secret', env), KEYS[env].clientSecret);
    }
    await hbl_put('live_hook_secret', HOOK_SECRET);
    await hbl_sync_brands();
    await execute('UPDATE hubble_brands SET enabled = 1');
    // Turns each share into a rule, such as `{ plan: 'Retailer', rtype: 'share_pct', val: '40' }`.
    // Plans that are not in `SHARES` get none here.
    const rules = Object.entries(SHARES).map(([plan, val]) => ({ plan, rtype: 'share_pct', val }));
    await gc_save([EVERYWHERE], rules, false);

    // `hrc_setup` is awaited inside the argument list, so it finishes before the update and
    // supplies the id of the row to switch on.
    await execute("UPDATE apis SET status = '1' WHERE api_id = ?", [await hrc_setup()]);
    await route_to_hubble(await hubble_provider());
  },
};
