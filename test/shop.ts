// What the shop's tests do again and again.

import assert from 'node:assert/strict';
import { cl_settings_store } from '../service/shop/rules.ts';
import { office_helpers } from './office.ts';
import type { World } from './world.ts';

export const DEMOMART = 101;
/** vCommission's, which pays more than its twin at Cuelinks. */
export const SHOEBOX = 1_000_001;

export function shop_helpers(world: World) {
  const { retailer } = world.accounts;
  const { admin: office } = office_helpers(world);
  const member = (action: string, fields = {}, who = retailer) => world.call('shop', action, fields, who);
  const sub_id_in = (link: string) => /RC\d+/.exec(link)![0];
  return {
    office,
    member,
    sub_id_in,
    rules: cl_settings_store,

    /** A visit to the store; gives its sub id. */
    async visit(id = DEMOMART, who = retailer): Promise<string> {
      await world.sql.execute('DELETE FROM api_throttle');
      const { results, message } = await member('go', { id }, who);
      assert.ok(results, message);
      return sub_id_in(results.url);
    },

    /** A sale at the network, or a change of one. The service does not know of it yet. */
    sale: async (fields: object): Promise<number> =>
      (await world.control('/shop-sale', { store: DEMOMART, ...fields })).id,

    /** Who was paid what for a sale, in the order of the ledger. */
    credits: async (sale: number): Promise<string[]> =>
      (
        await world.sql.fetch_all(
          "SELECT user, amount FROM paymentreq WHERE reference = ? AND mode = 'SHOP' ORDER BY id",
          [`CL${sale}`],
        )
      ).map(({ user, amount }) => `${user} ${amount}`),
  };
}
