import assert from 'node:assert/strict';
import { beforeEach, test } from 'node:test';
import { setTimeout as sleep } from 'node:timers/promises';
import { company_that_says } from '../../test/own-company.ts';
import { recharge_helpers } from '../../test/recharges.ts';
import { start_world } from '../../test/world.ts';
import { connect_apart } from '../database/connection.ts';
import { db_credentials } from '../frame/config.ts';

const world = await start_world();
const { execute } = world.sql;
const { retailer } = world.accounts;
const { ask_at, cron, make_older, order_by_id, report, state_and_money, submit } =
  await recharge_helpers(world);

beforeEach(async () => {
  await ask_at();
  await execute('DELETE FROM api_throttle');
});

test('an order that was asked about for days is still settled', async () => {
  const { order_id } = (await submit('9820025093')).results;
  await make_older(order_id);
  // As long as the column and the server's packets allow.
  await execute("UPDATE recharges SET response_log = REPEAT('x', 16777200) WHERE order_id = ?", [order_id]);
  await cron();
  assert.deepEqual(await state_and_money(order_id), ['success', '-196.01', '0.60']);
});

test('a provider that refuses our question has said nothing about the order', async () => {
  const [waits, done] = [await submit('9820029193'), await submit('9820029100')];
  const overloaded = await company_that_says(() => '{"status":"FAILED"}', 503);
  const { order_id } = done.results;
  // As a real one answers once the key has changed, or the service calls from a new address.
  for (const address of [`${world.simulators}/nsdl_status/?api_key=old`, overloaded.address]) {
    await ask_at(address);
    for (const { results } of [waits, done]) await make_older(results.order_id);
    await report(order_id, 'failed');
    await cron();
    assert.deepEqual(await state_and_money(order_id), ['success', '-196.01', '0.60']);
    assert.deepEqual(await state_and_money(waits.results.order_id), ['pending', '-196.01', null]);
  }
  overloaded.close();
  await ask_at();
  await cron();
  assert.equal((await order_by_id(waits.results.order_id))?.status, 'success');
});

/** Another account of ours at the provider, where nothing was ever bought, or one that says something else. */
const empty_account = (say = () => '{"status":"FAILED","message":"Order not found"}') =>
  company_that_says(say);

test('a provider that has taken an order, and then knows no such order, has been asked from another account', async () => {
  const [taken, lost] = [await submit('9820029293'), await submit('9820029396')];
  const { address, close } = await empty_account();
  await ask_at(address);
  for (const { results } of [taken, lost]) await make_older(results.order_id);
  await cron();
  close();
  await ask_at();
  assert.deepEqual(await state_and_money(taken.results.order_id), ['pending', '-196.01', null]);
  // Of this one we never heard that it has arrived.
  assert.deepEqual(await state_and_money(lost.results.order_id), ['failed', '0.00', null]);
  await cron();
  assert.equal((await order_by_id(taken.results.order_id))?.status, 'success');
});

test('what was delivered fails only by an answer about it, or by that of a provider that never names an order', async () => {
  const sell = async (number: string, days = 0) => {
    const { order_id } = (await submit(number)).results;
    await make_older(order_id, 6 + days * 1440);
    return order_id;
  };
  const state = async (order_id: string) => {
    await execute('DELETE FROM api_throttle');
    await report(order_id, 'failed');
    return (await order_by_id(order_id))?.status;
  };
  const [one, two, old] = [await sell('9820029600'), await sell('9820029700'), await sell('9820029800', 5)];
  // The simulator names the order that waits.
  await sell('9820029593');
  await cron();
  let answer = '{"status":"FAILED","message":"Please come back later"}';
  const { address, close } = await empty_account(() => answer);
  await ask_at(address);
  assert.equal(await state(one), 'success');
  // What waits has its end within an hour all the same, and within a day when something is out of order there.
  for (const [number, http, message, hours] of [
    ['9820029693', 200, 'The recharge has failed', 1],
    ['9820023693', 200, 'Operator down, please try later', 1],
    ['9820021693', 200, 'Please come back later', 24],
    ['9820022693', 400, 'Bad request', 24],
  ] as const) {
    const there = await company_that_says(() => JSON.stringify({ status: 'FAILED', message }), http);
    await ask_at(there.address);
    const waits = await sell(number);
    await make_older(waits, hours * 60 - 10);
    assert.equal(await state(waits), 'pending', message);
    await make_older(waits, 10);
    assert.equal(await state(waits), 'failed', message);
    there.close();
  }
  await ask_at(address);
  // Many repeat what they were asked.
  for (const [message, now] of [
    ['Technical error', 'success'],
    ['Refunded', 'failed'],
  ]) {
    answer = JSON.stringify({ status: 'FAILED', message, order: one });
    assert.equal(await state(one), now, message);
  }

  const [nameless, refunded] = ['{"status":"SUCCESS"}', '{"status":"FAILED","message":"Refunded"}'];
  for (const [names_orders, of_two] of [
    // Somebody's own payment to a number too short to be named unteaches nothing.
    [1, 'success'],
    [null, 'failed'],
  ]) {
    await execute('UPDATE apis SET names_orders = ?', [names_orders!]);
    for (answer of [nameless, '{"status":"FAILED","message":"Technical error"}'])
      assert.equal(await state(two), 'success', answer);
    answer = refunded;
    assert.deepEqual([await state(two), await state(old)], [of_two, 'success']);
  }
  // Its word ends at once what waits, unless it is about something else.
  const waits = await sell('9820024693');
  for (const [message, now] of [
    ['Technical error', 'pending'],
    ['Operator down, please try later', 'failed'],
  ]) {
    answer = JSON.stringify({ status: 'FAILED', message });
    assert.equal(await state(waits), now, message);
  }
  answer = '{"status":"FAILED","message":"Data not found"}';
  assert.equal(await state(await sell('9820029900')), 'success');
  close();
  await execute('UPDATE apis SET names_orders = NULL');
  await execute('DELETE FROM callback_claims');
});

test('strangers bring about few questions, and what they deny is asked about in its turn', async () => {
  const orders: string[] = [];
  for (let at = 0; at < 12; at++) orders.push((await submit(`98200400${at + 10}`)).results.order_id);
  const questions = async () =>
    (await Promise.all(orders.map((order_id) => world.calls(order_id))))
      .flat()
      .filter(({ url }) => url.includes('status')).length;
  for (const order_id of orders) {
    await make_older(order_id);
    for (let call = 0; call < 3; call++) await report(order_id, 'failed');
  }
  assert.equal(await questions(), 3);
  await cron();
  assert.equal(await questions(), 3 + 10);
  await cron();
  assert.equal(await questions(), 3 + 12);
});

test('the office hears of each order that was refunded and delivered after all, however many come at once', async (t) => {
  const { mock } = t.mock.method(console, 'error', () => {});
  const { address, close } = await empty_account(() => '{"status":"SUCCESS"}');
  await ask_at(address);
  const orders: string[] = [];
  for (let at = 0; at < 5; at++) orders.push((await submit(`9820042${at}91`)).results.order_id);
  for (const order_id of orders) {
    await execute('UPDATE recharges SET api_id = 1 WHERE order_id = ?', [order_id]);
    await make_older(order_id);
    await report(order_id, 'success');
  }
  await cron();
  close();
  const told = mock.calls.map(({ arguments: [line] }) => String(line));
  for (const order_id of orders)
    assert.ok(
      told.some((line) => line.includes(`${order_id} was refunded, but`)),
      order_id,
    );
  assert.deepEqual(await state_and_money(orders[0]!), ['failed', '0.00', null]);
});

test('an order whose answer got lost waits when the office has changed to an account that does not know it', async () => {
  await world.next('one', 'rubbish');
  const { order_id } = (await submit('9820029400')).results;
  await make_older(order_id);
  const { address, close } = await empty_account();
  const change = { id: 1, values: { status_check_url: address } };
  assert.equal((await world.call('admin', 'api_save', change, world.accounts.mainadmin)).status, true);
  await cron();
  close();
  assert.deepEqual(await state_and_money(order_id), ['pending', '-196.01', null]);
  await execute('UPDATE apis SET account_since = NULL');
  await ask_at();
  await cron();
  assert.equal((await order_by_id(order_id))?.status, 'success');
});

test('nobody gets an old order refunded by having its provider asked once more', async () => {
  // As a provider answers that keeps its orders for some weeks.
  const forget = () => world.next('one/status', 'refused');
  const denied = async (order_id: string) => {
    await forget();
    return (await report(order_id, 'failed')).results.state;
  };
  const { order_id } = (await submit('9820025200')).results;
  await make_older(order_id, 11 * 24 * 60);
  assert.equal(await denied(order_id), 'ignored');
  // Nor by complaining about it first.
  const { id } = (await order_by_id(order_id))!;
  assert.equal((await world.call('recharge', 'dispute', { id }, retailer)).status, true);
  assert.equal(await denied(order_id), 'ignored');
  // Whether to believe a provider that may have forgotten the order is for somebody to decide.
  await forget();
  const { message } = await world.call('admin', 'recharge_check', { id }, world.accounts.mainadmin);
  assert.match(message, /may have forgotten/);
  assert.deepEqual(await state_and_money(order_id), ['success', '-196.01', '0.60']);
  // Nor by waiting, where the provider has delivered and its answer could not be read.
  const waiting = (await submit('9820025296')).results.order_id;
  await make_older(waiting, 11 * 24 * 60);
  assert.equal(await denied(waiting), 'ignored');
  assert.deepEqual(await state_and_money(waiting), ['pending', '-196.01', null]);
  // A sale that turns out to have failed within days is given back.
  await make_older(order_id, -9 * 24 * 60);
  assert.equal(await denied(order_id), 'failed');
  assert.deepEqual(await state_and_money(order_id), ['failed', '0.00', '0.00']);
});

test('a provider that takes its word back while we act on it is heard', async () => {
  const { order_id } = (await submit('9820029093')).results;
  await make_older(order_id);
  const other = await connect_apart(db_credentials());
  await other.beginTransaction();
  await other.query('SELECT id FROM recharges WHERE order_id = ? FOR UPDATE', [order_id]);
  const checked = cron();
  while ((await world.calls(order_id)).every(({ url }) => !url.includes('status'))) await sleep(20);
  const denied = world.control('/callback', { provider: 'one', order: order_id, status: 'failed' });
  const heard = () => other.query('SELECT id FROM callback_claims WHERE order_id = ?', [order_id]);
  while ((await heard()).length === 0) await sleep(20);
  await other.end();
  await Promise.all([checked, denied]);
  await cron();
  const [state, money] = await state_and_money(order_id);
  assert.deepEqual([state, money], ['failed', '0.00']);
});
