/*
 * Calls the `pan` endpoint as one retailer and compares the codes, states and messages that come
 * back. The tests share one world, its database and the local config, and what they change stays
 * changed: the switches turned off in the third test are still off in the last. That one can run
 * all the same, because `nsdl_track` reads no switch.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { start_world } from '../../test/world.ts';
import { local_config } from '../frame/config.ts';
import { as_request } from '../frame/request.ts';
import { services_store } from '../frame/switches.ts';

const world = await start_world();
const ask = (action: string, fields = {}) => world.call('pan', action, fields, world.accounts.retailer);

test('tracking tells a PAN, or that nothing was found', async () => {
  for (const [action, company] of [
    ['nsdl_track', 'rechpay'],
    ['religare_track', 'religare'],
  ] as const) {
    assert.equal((await ask(action, { ack_no: '881200' })).results.status, 'PAN ALLOTTED');
    assert.equal((await ask(action, { ack_no: '881291' })).code, 'NOT_FOUND');
    assert.equal((await ask(action)).code, 'MISSING_PARAM');
    await world.next(company, 'html');
    assert.equal((await ask(action, { ack_no: '881200' })).code, 'NOT_FOUND');
  }
});

test('the e-PAN portal signs nobody in without our key', async () => {
  local_config().religare_token = 'wrong';
  assert.equal((await ask('religare_login')).message, 'Authentication Failed: Invalid token');
  local_config().religare_token = '';
  assert.equal((await ask('religare_login')).code, 'CONFIG');
});

test('a switch stops selling, and leaves open what was sold', async () => {
  await as_request(() => services_store({ nsdl: false, findpan: false, epan: false }));
  // Sent without any fields: each of these actions reads its switch first, so SERVICE_OFF comes
  // before any complaint about input.
  const closed = 'nsdl_rate nsdl_apply nsdl_activate nsdl_resume find_pan religare_login religare_track';
  for (const action of closed.split(' ')) assert.equal((await ask(action)).code, 'SERVICE_OFF', action);
  for (const action of ['nsdl_history', 'nsdl_track', 'find_rate', 'find_pan_history'])
    assert.equal((await ask(action, { ack_no: '1' })).status, true, action);
});

test('nobody reads the PANs of others by counting through the numbers', async () => {
  // The tracking calls of the tests above were counted under the same account.
  await world.sql.execute('DELETE FROM api_throttle');
  const track = (_: unknown, at: number) => ask('nsdl_track', { ack_no: String(881_200 + at) });
  const refused = async () =>
    (await Promise.all(Array.from({ length: 30 }, track))).filter(({ code }) => code === 'RATE_LIMIT').length;
  // The limit is 60 an hour: two rounds of 30 use it up, and the third is refused whole.
  assert.deepEqual([await refused(), await refused(), await refused()], [0, 0, 30]);
});
