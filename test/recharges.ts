import { as_request } from '../service/frame/request.ts';
import type { FinalState } from '../service/money/order-kind.ts';
import { admin_force_recharge } from '../service/routing/forced-end.ts';
import type { Order } from '../service/routing/orders.ts';
import { until, type World } from './world.ts';

/** Recharges of ₹199 by the first retailer at the provider "one", and everybody who may end them. */
export async function recharge_helpers(world: World) {
  const { execute, fetch_one, fetch_value } = world.sql;
  const { retailer, distributor } = world.accounts;
  const asked_at = await fetch_value<string>('SELECT status_check_url FROM apis WHERE api_id = 1');

  // Reports that come by themselves would use up answers which a test chooses. These come only when we ask for them.
  await world.control('/settings', {
    provider: 'one',
    callback: '/portal_api/callback.php/1',
    after: '3600',
  });

  const order_by_id = (order_id: string) =>
    fetch_one<Order>('SELECT * FROM recharges WHERE order_id = ?', [order_id]);

  return {
    submit: (number: string) =>
      world.call(
        'recharge',
        'submit',
        { number, operator: '1', amount: 199, t_pin: retailer.t_pin },
        retailer,
      ),

    order_by_id,

    /** The order as soon as a provider has it, while its buyer still waits for the answer. */
    sent_order: (number: string) =>
      until(async () => {
        const order = await fetch_one<Order>('SELECT * FROM recharges WHERE number = ?', [number]);
        return order?.api_id ? order : undefined;
      }),

    async make_older(order_id: string, minutes = 6) {
      const earlier = (column: string) => `SET ${column} = ${column} - INTERVAL ? MINUTE WHERE order_id = ?`;
      await execute(`UPDATE recharges ${earlier('time')}`, [minutes, order_id]);
      await execute(`UPDATE callback_claims ${earlier('received_at')}`, [minutes, order_id]);
    },

    /** Where the provider is asked about its orders; at '' it cannot be. */
    ask_at: (address = asked_at) =>
      execute('UPDATE apis SET status_check_url = ? WHERE api_id = 1', [address!]),

    /** What somebody says in the provider's name, with its key or without. */
    async report(order_id: string, status: FinalState, { key = '', ...more }: Record<string, string> = {}) {
      const fields = new URLSearchParams({ status: status.toUpperCase(), order_id, ...more });
      return (await fetch(`${world.url}/portal_api/callback.php/1/${key}?${fields}`)).json();
    },

    cron: () => world.job('recharge'),

    force: (order: Order, to: FinalState) =>
      as_request(() => admin_force_recharge(order, to, 'trial')).catch((error) => error.message),

    /** The order's state, and what it has moved in the wallets of its buyer and of his distributor. */
    state_and_money: async (order_id: string) => [
      (await order_by_id(order_id))?.status,
      ...(await Promise.all(
        [retailer, distributor].map(({ username }) =>
          fetch_value(
            `SELECT SUM(IF(type = 'credit', amount, -amount)) FROM paymentreq WHERE reference = ? AND user = ?`,
            [`TXN${order_id}`, username],
          ),
        ),
      )),
    ],
  };
}

/** Does the work while all providers take whole rupees only. */
export async function with_whole_rupees<T>({ sql }: World, work: () => Promise<T>): Promise<T> {
  const rewrite = (from: string, to: string) =>
    sql.execute('UPDATE apis SET api_url = REPLACE(api_url, ?, ?), payload = REPLACE(payload, ?, ?)', [
      from,
      to,
      from,
      to,
    ]);
  await rewrite('{AMOUNT}', '{AMOUNT_INT}');
  const done = await work();
  await rewrite('{AMOUNT_INT}', '{AMOUNT}');
  return done;
}
