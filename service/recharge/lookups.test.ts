/*
 * Asks the look-up actions of the recharge service as a shop would and compares the answers with
 * what the test world's providers are set to give. Several tests first make a provider refuse, to
 * see that a second way of asking takes over. The last one fills the shop's allowance of paid
 * look-ups and then tries two different addresses. The tests share one world, so refusals and
 * throttle counts carry over from one step to the next.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { start_world } from '../../test/world.ts';
import { look_throttle } from './check.ts';

const world = await start_world();
const { retailer } = world.accounts;

const ask = (action: string, fields: object) => world.call('recharge', action, { ...fields }, retailer);

/**
 * Refusals are used up as they occur: with the usual single one, the first question fails and the
 * next is answered.
 */
const refuse_next = (provider: string, times = 1) => world.next(provider, 'refused', times);

test('a number leads to its operator, whatever the service calls it', async () => {
  for (const [number, type, operator, circle_code] of [
    ['8912345678', 'MOBILE', '4', '06'],
    ['9512345678', 'MOBILE', '3', '06'], // answered with a code and no name
    ['1234567890', 'DTH', '10', ''],
    ['12', 'DTH', '', ''],
  ] as const) {
    const { status, results } = await ask('detect_operator', { number, type });
    // The status has to follow the operator: the number '12' leads to none, so a false status with
    // empty texts is expected.
    assert.deepEqual(
      [status, results.operator, results.circle_code],
      [operator !== '', operator, circle_code],
    );
  }
});

test('plans and offers come in one form, from the older list when the newer one fails', async () => {
  const packs = (await ask('dth_plans', { operator: '7' })).results;
  assert.deepEqual(packs.Hindi[2], {
    ...{ rs: '1457.3', plan_name: 'Hindi Value Lite', desc: 'SD · Hindi', validity: '6 Months' },
  });
  assert.equal(packs['Hindi Add-on'].length, 1);
  await refuse_next('mplan');
  const older = (await ask('dth_plans', { operator: '7' })).results;
  assert.deepEqual(older[1], {
    ...{ rs: '1457', plan_name: 'HINDI VALUE LITE', desc: 'SD HINDI', validity: '6 Months' },
  });
  const offers = await ask('dth_offers', { number: '3012345671', operator: '7' });
  assert.deepEqual(offers.results[1], {
    ...{ rs: '1482', plan_name: 'Flexi Recharge', desc: 'Get 15 days recharge', validity: '6 Months' },
  });
  assert.equal((await ask('plans', { number: '9820011100', operator: '9' })).code, 'BAD_INPUT');
});

test("a customer is found by his registered mobile or his id; the first try's refusal is reported", async () => {
  const by_mobile = await ask('dth_info', { number: '9812345671', operator: '10' });
  assert.equal(by_mobile.results.customer_id, '3012345671');
  // The same mobile number as before, but now the first try fails, so the customer must be found
  // in the second way.
  await refuse_next('mplan');
  const by_id = await ask('dth_info', { number: '9812345671', operator: '10' });
  assert.equal(by_id.results.customer_name, 'Sunita Devi');
  const unknown = await ask('dth_info', { number: '9812345600', operator: '10' });
  assert.equal(unknown.message, 'DTH customer info: Customer not found.');
  await refuse_next('mplan');
  const refreshed = await ask('dth_refresh', { number: '3012345671', operator: '10' });
  assert.match(refreshed.results.desc, /^Balance Rs\.21\.35, next recharge [\d-]+\.$/);
});

test('paid look-ups have one limit, whichever address is asked', async () => {
  const path = '/api/Mobile/RofferCheck';
  const question = { path, mobile_no: '9820011100', operator_code: '2' };
  const look_up = () => world.call('offers', 'planapi', question, retailer);
  // Earlier look-ups in this file may have been counted already, and the sum below has to start
  // from nothing.
  await world.sql.execute('DELETE FROM api_throttle');
  assert.equal((await look_up()).status, true);
  // One look-up above and 119 turns here make 120, which uses up the limit without asking the
  // provider each time. Both questions that follow are then one too many.
  for (let more = 1; more < 120; more++) await look_throttle(retailer);
  for (const answer of [await look_up(), await ask('roffer', { number: '9820011100', operator: '1' })])
    assert.equal(answer.code, 'RATE_LIMIT');
});
