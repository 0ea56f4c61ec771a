/*
 * Sends a customer to a store, reports a sale under the sub_id from his link and has it confirmed
 * or rejected. The audit joins our transactions to the shop's book by that same sub_id, and a
 * confirmed sale needs a credited transaction.
 */
import { fetch_all } from '../../service/database/sql.ts';
import type { Sale } from '../../simulators/shop/market.ts';
import { DEMOMART, SHOEBOX } from '../../test/shop.ts';
import type { Order, Roads } from './road.ts';

/** Each network's word for a sale that it pays for. */
const CONFIRMED = new Map([
  [DEMOMART, 'payable'],
  [SHOEBOX, 'approved'],
]);

export const cashback: Roads = ({ ask, control, outside }) => [
  {
    name: 'shop cashback',
    async drive({ shop, pick, one_in }) {
      const [store, confirmed] = pick([...CONFIRMED]);
      const { url } = await ask(shop, 'shop', 'go', { id: store });
      const { id } = await control('/shop-sale', { store, sub_id: /RC\d+/.exec(url)![0] });
      await control('/shop-decide', { id, status: one_in(4) ? 'rejected' : confirmed });
    },
    // Only the store's own word makes a sale a success: 'approved' at DEMOMART would count as
    // failed, like a sale still undecided.
    audit: async () => ({
      orders: await fetch_all<Order>(
        `SELECT sub_id AS id, IF(credited = 1, 'success', IF(status = 'pending', 'pending', 'failed')) AS state
         FROM cl_txn`,
      ),
      sales: outside.book<{ sales: Sale[] }>('shop').sales.map(({ sub_id, store, status }) => ({
        key: sub_id,
        state: status === CONFIRMED.get(store) ? 'success' : 'failed',
        times: 1,
      })),
      money_comes_in: true,
    }),
  },
];
