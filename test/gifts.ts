import { createHmac, randomUUID } from 'node:crypto';
import type { ReadyAccount } from './template.ts';
import type { World } from './world.ts';

/** What the tests of gift cards do again and again. */
export function gift_counter(world: World) {
  const { retailer, mainadmin } = world.accounts;
  const { execute, fetch_value } = world.sql;
  return {
    /** One card of Demo Store, unless the fields say otherwise. */
    async buy(denomination: number, fields: object = {}, who: ReadyAccount = retailer) {
      await execute('DELETE FROM api_throttle');
      const order = { brand_id: 'DEMOSTORE', lines: [{ denomination, quantity: 1 }], req_id: randomUUID() };
      return world.call('gift', 'buy', { ...order, t_pin: who.t_pin, ...fields }, who);
    },
    admin: (action: string, fields: object = {}) =>
      world.call('admin', action, { t_pin: mainadmin.t_pin, ...fields }, mainadmin),
    state_of: (order_id: string) =>
      fetch_value('SELECT status FROM gift_orders WHERE order_id = ?', [order_id]),
    /** As if nothing had happened to the order for so many seconds. */
    age: (order_id: string, seconds: number) =>
      execute(
        'UPDATE gift_orders SET created_at = NOW() - INTERVAL ? SECOND, updated_at = NULL, asked_at = NULL WHERE order_id = ?',
        [seconds, order_id],
      ),
    /** Calls the webhook, and gives the HTTP status with what the log says of the call. */
    async hook(event: object | string, secret = 'demo-hook') {
      const body = typeof event === 'string' ? event : JSON.stringify(event);
      const headers = {
        'content-type': 'application/json',
        'x-verify': secret && createHmac('sha256', secret).update(body).digest('base64'),
      };
      const { status } = await fetch(`${world.url}/portal_api/hubble_hook.php`, {
        method: 'POST',
        headers,
        body,
      });
      return `${status} ${await fetch_value('SELECT message FROM api_hook_log ORDER BY id DESC LIMIT 1')}`;
    },
    /** The order as Hubble has it. */
    at_hubble: async (order_id: string) => (await world.look(`/hubble-orders?about=${order_id}`))[0],
  };
}
