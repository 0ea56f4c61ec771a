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

test('an account has the same turns on all its devices, and whoever it trusts no longer takes none of them', async () => {
  const whose = (shown: Record<string, string>) => as_request(shown_caller, { fields: shown });
  const shop = (await enter(retailer, { trust_device: '1' })).results;
  const helper = (await enter(retailer, { trust_device: '1' })).results;
  const owner = await whose({ device_token: shop.device_token });
  assert.equal(owner, String(retailer.id));
  assert.equal(await whose({ device_token: helper.device_token }), owner);

  await world.sql.execute("UPDATE loginusers SET password = 'another one' WHERE id = ?", [retailer.id]);
  const others = await whose({ device_token: helper.device_token });
  assert.notEqual(others, owner);
  assert.equal(await whose({ device_token: shop.device_token }), others);
});

test('a partner’s program has turns of its own at its server, and leaves them to it wherever its key was copied to', async () => {
  const { id, api_key } = apipartner;
  const whose = (key: string, remote: string) =>
    as_request(shown_caller, { headers: { 'x-api-key': key }, remote });
  const program = await whose(api_key!, CARRIER);
  assert.notEqual(program, '');
  assert.notEqual(await whose(api_key!, STRANGER), program);
  assert.equal(await whose(token_hash(api_key!), CARRIER), '');
  // An older portal keeps it plain.
  await world.sql.execute('UPDATE loginusers SET api_key = ? WHERE id = ?', [api_key!, id]);
  assert.equal(await whose(api_key!, CARRIER), program);
});
