/*
 * Checks what a slab pays and what a share leaves of it, how odd settings are brought into order,
 * and what the call log hides. The second test writes p2n.json and does not restore it, so the
 * rates, which rest on the default chart and shares, are checked before it.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { paise, rupees } from '../../../contract/money.ts';
import { start_world } from '../../../test/world.ts';
import { change_settings } from '../../frame/data-files.ts';
import { p2n_log } from './call-log.ts';
import { p2n_pool, p2n_user_rates } from './pool.ts';
import { p2n_settings, p2n_topup_ready } from './settings.ts';

const world = await start_world();

test('the pool is cut down to the paisa, and a type of account sees only what it earns', () => {
  const pools = [100, 200, 250, 3000, 3100].map((amount) => rupees(p2n_pool(paise(amount))));
  assert.deepEqual(pools, ['0.00', '0.66', '0.82', '9.90', '10.00']);
  // Half of 0.66 and of 9.90. The slab from 3000.01 starts at 3100 here, because bounds are
  // rounded inwards to whole hundreds.
  assert.deepEqual(p2n_user_rates('retailer'), [
    { from: 200, to: 3000, min: 0.33, max: 4.95 },
    { from: 3100, to: 5000, min: 5, max: 5 },
  ]);
  assert.deepEqual(p2n_user_rates('staff'), []);
});

test('what makes no sense in the settings file is left out or brought within its limits', async () => {
  const odd = {
    shares: { retailer: 120, wluser: -1 },
    chart: [{ from: 1, to: 9 }],
    product_code: '6',
    max: 9,
  };
  // The slab without a value is dropped and the chart stays empty: the default chart stands in for
  // a missing or empty list, not for one whose entries were all unfit.
  await change_settings('p2n.json', (file) => ({ ...file, ...odd, topup_lat: 'north', topup_min: -5 }));
  const { shares, chart, product_code, max, topup_min } = p2n_settings();
  assert.deepEqual([shares.retailer, shares.wluser, shares.distributor], [95, 0, 60]);
  assert.deepEqual([chart, product_code, max, topup_min], [[], '6001', 5000, 100]);
  assert.equal(p2n_topup_ready(), false);
});

test('the log keeps no fingerprint and no identity number, wherever they stand', async () => {
  const sent = {
    aadhaar_number: '999941057058',
    pan_number: 'ABCPE1234F',
    biometricData: { ridge: 'secret' },
  };
  const answer = JSON.stringify({
    order_id: '777700001111',
    data: { customer_aadhaar_number: 999941057058, list: [{ pan: 'ABCPE1234F' }] },
    errors: { aadhaar_number: ['9999 4105 7058 belongs to ABCPE1234F'] },
  });
  // Without its first three characters the answer is no JSON, so it is masked as plain text, and
  // there the order id is masked too.
  for (const text of [answer, answer.slice(3)]) await p2n_log('RT1', '/onboard', sent, 200, text);
  const [whole, broken] = await world.sql.fetch_all('SELECT request, response FROM p2n_log ORDER BY id');
  assert.doesNotMatch(JSON.stringify([whole, broken]), /9999|CPE|secret/);
  assert.match(String(whole?.request), /XXXXXXXX7058.*ABXXXXX34F/);
  assert.match(String(whole?.response), /777700001111/);
});
