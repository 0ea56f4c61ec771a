/*
 * Runs shown_caller inside made-up requests and checks whom it names: the account, its other
 * devices together, or nobody. Its answers are remembered for some seconds by address and shown
 * token, so each call here uses a pair that was not asked before.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { at_sign_in, CARRIER, STRANGER } from '../../../test/sign-in.ts';
import { start_world } from '../../../test/world.ts';
import { token_hash } from '../../frame/passwords.ts';
import { as_request } from '../../frame/request.ts';
import { shown_caller } from './shown-token.ts';

const world = await start_world();
const { enter } = at_sign_in(world);
const { apipartner, retailer } = world.accounts;

test('an account has turns on the device that it used last, and others for all the rest together', async () => {
  const whose = ({ device_token }: { device_token: string }) =>
    as_request(shown_caller, { fields: { device_token } });
  const devices: Array<{ device_token: string }> = [];
  for (let at = 0; at < 3; at++) devices.push((await enter(retailer, { trust_device: '1' })).results);
  // Sets the order of use by id: the device with id 1 was used one second ago, that with id 3
  // three seconds ago. The first one entered is thus the one used last.
  await world.sql.execute('UPDATE api_trusted_devices SET last_used = NOW() - INTERVAL id SECOND');
  const [shop, helper, tablet] = await Promise.all(devices.map(whose));
  assert.equal(shop, String(retailer.id));
  assert.notEqual(helper, shop);
  assert.equal(helper, tablet);
});

test('a partner’s program has his turns at his servers, and a copied key none anywhere else', async () => {
  const { id, api_key } = apipartner;
  const whose = (key: string, remote: string) =>
    as_request(shown_caller, { headers: { 'x-api-key': key }, remote });
  const second_server = '192.0.2.40';
  for (const ip of [CARRIER, second_server])
    await world.sql.execute('INSERT INTO api_ip (user_id, ip) VALUES (?, ?)', [id, ip]);
  assert.equal(await whose(api_key!, CARRIER), String(id));
  assert.equal(await whose(api_key!, STRANGER), '');
  // The hash of the key, shown in place of the key, names nobody.
  assert.equal(await whose(token_hash(api_key!), CARRIER), '');
  // An older portal keeps it plain.
  await world.sql.execute('UPDATE loginusers SET api_key = ? WHERE id = ?', [api_key!, id]);
  // Asked at the second server, because the answer for CARRIER may still be remembered and would
  // hide the changed row.
  assert.equal(await whose(api_key!, second_server), String(id));
});
