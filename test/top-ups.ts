/*
 * Starts, pays, ages and reads top-ups for tests. Starting one and asking for its status go
 * through the service's API, while rows are aged and settled directly in the database. The order
 * id that start gives is what the other helpers take.
 */
import assert from 'node:assert/strict';
import { top_ups_named } from '../service/wallet/top-ups/order.ts';
import { until, type World } from './world.ts';

/**
 * A gateway that is not listed here starts with gw_create.
 */
const STARTS: Record<string, string> = {
  razorpay: 'razorpay_create',
  tez: 'tez_create',
  upigateway: 'add_money_create',
  upiqr: 'atm_create',
};

/** The first retailer adds money by any of the seven methods. */
export function top_up_helpers(world: World) {
  const { retailer } = world.accounts;
  const { execute } = world.sql;

  const ask = (action: string, fields: Record<string, unknown>) =>
    world.call(action.startsWith('add_money') ? 'wallet' : 'addmoney', action, fields, retailer);

  const create = (gateway: string, amount: number | string) =>
    ask(STARTS[gateway] ?? 'gw_create', { gateway, amount, customer_mobile: '9876543210' });

  const row = async (order: string) => (await top_ups_named(order))[0]!;

  return {
    ask,
    create,

    async start(gateway: string, amount = 500): Promise<string> {
      const { results, message } = await create(gateway, amount);
      assert.ok(results, message);
      // Posts the form as the buyer's browser would.
      if (results.post_url)
        await fetch(results.post_url, { method: 'POST', body: new URLSearchParams(results.fields) });
      return results.order_id;
    },

    /** Pays at the gateway, which tells nobody. */
    pay: (order: string, fields = {}) => world.control('/pay', { order, report: '0', ...fields }),

    status: async (order_id: string) => (await ask('order_status', { order_id })).results,
    row,
    // False would count as an answer for until, so it becomes undefined and the waiting goes on.
    credited: (order: string) => until(async () => (await row(order)).status === 'success' || undefined),

    // Counts back from now, not from the old time, so a second call does not add to the first.
    age: async (order: string, seconds: number) =>
      execute('UPDATE paymentreq SET date_time = NOW() - INTERVAL ? SECOND WHERE id = ?', [
        seconds,
        (await row(order)).id,
      ]),

    // A redirect is given back as it is, not followed.
    visit: (path: string) => fetch(`${world.url}/portal_api/${path}`, { redirect: 'manual' }),

    settle_rest: () => execute("UPDATE paymentreq SET status = 'failed' WHERE status = 'process'"),

    /** QR codes are rationed by the minute and the day. */
    async forget_limits() {
      await execute('DELETE FROM api_throttle');
      // Moves all rows, and one more day with every call.
      await execute('UPDATE p2n_topups SET created_at = created_at - INTERVAL 1 DAY');
    },
  };
}
