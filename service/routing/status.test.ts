/*
 * Plays whole orders through a started world with simulated providers and a real SQL database, and
 * checks what later questions and reports do to an order's state and money. The tests share that
 * world and its tables, so each submits numbers of its own. An order is submitted, aged in its
 * row, then touched by the cron or a report, and read back. Ageing has to come before the
 * question, because recharge_status_from_provider answers for a young pending order without asking
 * anybody.
 */
import assert from 'node:assert/strict';
import { beforeEach, test } from 'node:test';
import { company_that_says } from '../../test/own-company.ts';
import { recharge_helpers } from '../../test/recharges.ts';
import { start_world, until } from '../../test/world.ts';
import { connect_apart } from '../database/connection.ts';
import { db_credentials } from '../frame/config.ts';

const world = await start_world();
const { execute } = world.sql;
const { retailer } = world.accounts;
const { ask_at, cron, make_older, order_by_id, report, state_and_money, submit } =
  await recharge_helpers(world);

// The tests change the provider's address and use up the hourly limit. Without this reset a later
// test would ask at a closed server, or hit RATE_LIMIT too early.
beforeEach(async () => {
  await ask_at();
  await execute('DELETE FROM api_throttle');
});

test('an order that was asked about for days is still settled', async () => {
  const { order_id } = (await submit('9820025093')).results;
  await make_older(order_id);
  // As long as the column and the server's packets allow.
  await execute("UPDATE recharges SET response_log = REPEAT('x', 16777200) WHERE order_id = ?", [order_id]);
  // With the log this full, an answer that had to be appended whole could not be stored. Settling
  // the order must not depend on that.
  await cron();
  assert.deepEqual(await state_and_money(order_id), ['success', '-196.01', '0.60']);
});

test('a provider that refuses our question has said nothing about the order', async () => {
  // Believing a false refusal would do different harm to each: the pending order would be
  // refunded, the delivered one taken back.
  const [waits, done] = [await submit('9820029193'), await submit('9820029100')];
  // The body says FAILED, but under a 503 it is no word about the order.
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
  // The refusals must have left the order open, so a proper answer still settles it.
  await ask_at();
  await cron();
  assert.equal((await order_by_id(waits.results.order_id))?.status, 'success');
});

test('each report has the provider asked at once, thirty times an hour', async () => {
  const { order_id } = (await submit('9820040010')).results;
  await make_older(order_id);
  const reports = [];
  for (let call = 0; call < 31; call++) reports.push((await report(order_id, 'failed')).code);
  // Indexes start at 0, so 30 is the 31st report: thirty were let through and the next was
  // refused.
  assert.deepEqual([reports.indexOf('RATE_LIMIT'), reports.length], [30, 31]);
  // The purchase itself is among the calls too. The refused report must not have led to a
  // question.
  const questions = (await world.calls(order_id)).filter(({ url }) => url.includes('status'));
  assert.equal(questions.length, 30);
});

test('the office hears of each order that was refunded and delivered after all, however many come at once', async (t) => {
  const { mock } = t.mock.method(console, 'error', () => {});
  const { address, close } = await company_that_says(() => '{"status":"SUCCESS"}');
  await ask_at(address);
  const orders: string[] = [];
  for (let at = 0; at < 5; at++) orders.push((await submit(`9820042${at}91`)).results.order_id);
  for (const order_id of orders) {
    // The provider to ask is looked up by api_id, so this row decides who gets the question.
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
  // Telling the office is all that happens: the late success neither changes the state nor charges
  // the retailer again.
  assert.deepEqual(await state_and_money(orders[0]!), ['failed', '0.00', null]);
});

test('nobody gets an old order refunded by having its provider asked once more', async () => {
  // As a provider answers that keeps its orders for some weeks.
  const forget = () => world.next('one/status', 'refused');
  const denied = async (order_id: string) => {
    await forget();
    return (await report(order_id, 'failed')).results.state;
  };
  const { order_id } = (await submit('9820025200')).results;
  // Eleven days lie beyond the ten of REMEMBERED_SECONDS, so this delivered order counts as done
  // for good.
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
  // A sale that turns out to have failed within days is given back.
  await make_older(order_id, -9 * 24 * 60);
  // The negative age moved the order forward again: 11 - 9 = 2 days, within the ten, so the same
  // refusal now counts.
  assert.equal(await denied(order_id), 'failed');
  assert.deepEqual(await state_and_money(order_id), ['failed', '0.00', '0.00']);
});

test('a provider that takes its word back while we act on it is heard', async () => {
  const { order_id } = (await submit('9820029093')).results;
  await make_older(order_id);
  // A second connection holds the order's row, so the cron can ask the provider but cannot yet
  // write what it heard.
  const other = await connect_apart(db_credentials());
  await other.beginTransaction();
  await other.query('SELECT id FROM recharges WHERE order_id = ? FOR UPDATE', [order_id]);
  const checked = cron();
  await until(async () => (await world.calls(order_id)).find(({ url }) => url.includes('status')));
  // Not awaited, because the callback may need the locked row as well. Its claim showing up in
  // callback_claims tells that it has arrived.
  const denied = world.control('/callback', { provider: 'one', order: order_id, status: 'failed' });
  const heard = () => other.query('SELECT id FROM callback_claims WHERE order_id = ?', [order_id]);
  await until(async () => (await heard())[0]);
  // Ending the connection without a commit rolls back its transaction and frees the row for both.
  await other.end();
  await Promise.all([checked, denied]);
  // Either of the two may get the row first, so the outcome is checked only after one more run.
  await cron();
  const [state, money] = await state_and_money(order_id);
  assert.deepEqual([state, money], ['failed', '0.00']);
});
