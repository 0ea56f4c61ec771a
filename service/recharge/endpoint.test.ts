/*
 * Drives the recharge actions through a started test world: what is refused, who may see an order,
 * and how a dispute goes. The tests share that world and build on one another in the order
 * written. The first needs an empty history, the second places the order, and the third disputes
 * it.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { start_world, until } from '../../test/world.ts';

const world = await start_world();
const { execute } = world.sql;
const { retailer, second_retailer, distributor, supdistributor } = world.accounts;

const ask = (action: string, fields: object, who = retailer) =>
  world.call('recharge', action, { ...fields }, who);

const GOOD = { number: '9820031100', operator: '1', amount: 199, t_pin: retailer.t_pin };

test('what cannot be sold is refused before the PIN, and nothing is charged', async () => {
  await execute("UPDATE operator_code SET is_active = '0' WHERE operator_id = '5'");
  // The PIN is wrong unless a case replaces it, so a code other than BAD_PIN shows that the
  // refusal came before the PIN check. 100,000 is the highest amount accepted and 100,000.01 is
  // one paisa over. The last case brings the right PIN to get past it and fail on the balance.
  for (const [change, code] of [
    [{ amount: 0 }, 'BAD_INPUT'],
    [{ amount: 'many' }, 'BAD_INPUT'],
    [{ amount: 100_000.01 }, 'BAD_INPUT'],
    [{ operator: '5' }, 'BAD_OPERATOR'],
    [{ number: '982003110' }, 'BAD_INPUT'],
    [{ operator: '12', number: '3012345678901' }, 'BAD_INPUT'],
    [{ operator: '7', number: '1'.repeat(31) }, 'BAD_INPUT'],
    [{ operator: '7', number: '3000000001&amount=5000' }, 'BAD_INPUT'],
    [{ amount: 100_000, t_pin: retailer.t_pin }, 'LOW_BALANCE'],
  ] as const)
    assert.equal((await ask('submit', { ...GOOD, t_pin: '0000', ...change })).code, code);
  // With nothing else wrong, the PIN is what stops the order. The empty history then shows that no
  // refusal left an order behind.
  assert.equal((await ask('submit', { ...GOOD, t_pin: '0000' })).code, 'BAD_PIN');
  assert.deepEqual((await ask('history', {})).results, []);
});

test('the shop sees its orders with balances, those above it without, and strangers nothing', async () => {
  const { order_id, debited } = (await ask('submit', GOOD)).results;
  assert.equal(debited, '196.01');
  const [own] = (await ask('history', { search_input: order_id })).results;
  // 25000.00 less the 196.01 debited leaves 24803.99, and 199 less 196.01 is the margin of 2.99.
  assert.deepEqual([own.opening_balance, own.closing_balance, own.margin], ['25000.00', '24803.99', '2.99']);
  const member = retailer.username;
  for (const who of [distributor, supdistributor]) {
    const { results } = await ask('history', { member }, who);
    assert.deepEqual([results[0].order_id, results[0].balance], [order_id, undefined]);
  }
  assert.equal((await ask('history', { member: supdistributor.username }, distributor)).code, 'FORBIDDEN');
  assert.deepEqual((await ask('history', { member }, second_retailer)).results, []);
  assert.equal((await ask('status', { order_id }, second_retailer)).code, 'NOT_FOUND');
  const [newest] = (await ask('recent_numbers', {})).results;
  assert.deepEqual([newest.number, newest.last_id], [GOOD.number, own.id]);
});

test('a recharge that did not arrive is disputed once, and not at once', async () => {
  const [{ id, order_id }] = (await ask('history', {})).results;
  assert.equal((await ask('dispute', { id })).code, 'NOT_ELIGIBLE');
  // Moves the order into the past instead of waiting until a dispute is allowed.
  await execute('UPDATE recharges SET time = time - INTERVAL 4 MINUTE WHERE id = ?', [id]);
  assert.equal((await ask('dispute', { id }, second_retailer)).code, 'NOT_FOUND');
  // Three taps at the same moment, to show that they lead to a single complaint, which the count
  // at the end checks.
  const taps = await Promise.all([1, 2, 3].map(() => ask('dispute', { id })));
  const taken = taps.filter(({ status }) => status).map(({ results }) => results);
  assert.deepEqual(taken[0], { status: 'Pending', message: 'Dispute raised. We will look into it.' });
  assert.equal((await ask('dispute', { id })).code, 'NOT_ELIGIBLE');
  const complaints = async () =>
    (await world.calls(order_id)).filter(({ url }) => url.includes('/dispute')).length;
  // A count of zero is turned into undefined so that until goes on waiting; the complaint may go
  // out after the answer.
  assert.equal(await until(async () => (await complaints()) || undefined), 1);
});
