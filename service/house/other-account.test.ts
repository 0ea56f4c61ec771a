import assert from 'node:assert/strict';
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { test } from 'node:test';
import { paise } from '../../contract/money.ts';
import { EMPTY_ACCOUNT } from '../../simulators/gateways/keys.ts';
import { wallet_of } from '../../test/money.ts';
import { newcomer } from '../../test/newcomer.ts';
import { start_world } from '../../test/world.ts';
import { connect_apart } from '../database/connection.ts';
import { db_credentials, forget_config } from '../frame/config.ts';
import { write_configured_rows } from './configured-rows.ts';

const world = await start_world();
const { retailer } = world.accounts;

/** How a payment begins at each gateway, and which key names our account there. */
const GATEWAYS = {
  razorpay: ['addmoney', 'razorpay_create', 'razorpay_keyId'],
  upigateway: ['wallet', 'add_money_create', 'upigateway_token'],
  smartupi: ['addmoney', 'gw_create', 'smartupi_token'],
  phonepe: ['addmoney', 'gw_create', 'phonepe_mid'],
  payu: ['addmoney', 'gw_create', 'payu_merchant_key'],
} as const;

/** What a start does with the keys in the configuration. */
async function start_with(payment_gateways: Record<string, string>): Promise<void> {
  const file = join(world.home, 'local.json');
  writeFileSync(file, JSON.stringify({ ...JSON.parse(readFileSync(file, 'utf8')), payment_gateways }));
  forget_config();
  const connection = await connect_apart(db_credentials());
  await write_configured_rows(connection);
  await connection.end();
}

test('who pays on a page that was open when the office moved to another account there gets what he paid for', async () => {
  const open = async ([module, action]: readonly string[], gateway: string) => {
    const { results } = await world.call(module!, action!, { gateway, amount: 500 }, retailer);
    if (results.post_url)
      await fetch(results.post_url, { method: 'POST', body: new URLSearchParams(results.fields) });
    return results.order_id as string;
  };
  const orders: string[] = [];
  for (const [gateway, ways] of Object.entries(GATEWAYS)) orders.push(await open(ways, gateway));
  const at_checkout = await open(GATEWAYS.razorpay, 'razorpay');
  const member = await newcomer({});
  const fee = (await world.call('auth', 'activation_create', {}, member.app_token)).results.order_id;
  const before = await wallet_of(retailer);

  await start_with(Object.fromEntries(Object.values(GATEWAYS).map(([, , key]) => [key, EMPTY_ACCOUNT])));
  const pay = (order: string) => world.control('/pay', { order, report: '0' });
  for (const order_id of orders) {
    await pay(order_id);
    const { results } = await world.call('addmoney', 'order_status', { order_id }, retailer);
    assert.equal(results.state, 'success', order_id);
  }
  for (const [module, action, order_id, who] of [
    ['addmoney', 'razorpay_verify', at_checkout, retailer.app_token],
    ['auth', 'activation_verify', fee, member.app_token],
  ] as const) {
    const { payment_id, signature } = await pay(order_id);
    const answer = await world.call(module, action, { order_id, payment_id, signature }, who);
    assert.equal(answer.status, true, answer.message);
  }
  assert.equal(await wallet_of(retailer), before + paise(6 * 500));
});
