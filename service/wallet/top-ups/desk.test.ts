/*
 * Plays the office against a test world: a retailer begins an order, a simulated gateway takes or
 * refuses the payment, and the office checks, explains or settles it. The tests read both the
 * message given to the office and the row left in the database. They share one world, so orders of
 * earlier tests are still in its tables.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { office_helpers } from '../../../test/office.ts';
import { start_world } from '../../../test/world.ts';
import { top_ups_named } from './order.ts';

const world = await start_world();
const { retailer } = world.accounts;

const { admin: office } = office_helpers(world);

/**
 * The pending list is sorted newest first, so its first row is the order just begun. `pay` changes
 * only the gateway's side; the row moves when somebody asks.
 */
async function start(action = 'razorpay_create') {
  const wish = { amount: 1000, gateway: 'phonepe', customer_mobile: '9876543210' };
  const order = (await world.call('addmoney', action, wish, retailer)).results.order_id;
  const [{ id }] = (await office('wallet_pending')).results;
  return {
    pay: (fields = {}) => world.control('/pay', { order, report: '0', method: 'card', ...fields }),
    ask: async (what: string, fields = {}) => (await office(what, { id, ...fields })).message,
    // More than a reading: `order_status` asks the gateway and may credit or close the order.
    told: async () => (await world.call('addmoney', 'order_status', { order_id: order }, retailer)).results,
    row: async () => top_ups_named(order).then(([row]) => `${row?.status} ${row?.amount}`),
  };
}

test('a check does what the gateway says, and asking why does nothing', async () => {
  const { pay, ask, row } = await start();
  assert.match(await ask('wallet_check'), /stays open/);
  await pay();
  assert.match(await ask('wallet_why'), /pay_\w+: captured, Rs.1000.00 by card/);
  // The gateway has already confirmed the payment, yet the row is untouched, since `wallet_why`
  // applies nothing.
  assert.equal(await row(), 'process 1000.00');
  // The card payment of 1000 arrives as 980, with 20 kept as the fee.
  assert.match(await ask('wallet_check'), /Credited Rs.980.00/);
  for (const too_late of ['wallet_settle', 'wallet_why'])
    assert.match(await ask(too_late, { do: 'success' }), /already credited/);
  assert.equal(await row(), 'success 980.00');

  const other = await start('gw_create');
  await other.pay({ result: 'failed' });
  assert.match(await other.ask('wallet_check'), /Closed as failed/);
});

test('by hand the ordered amount is credited once, and a closed order never', async () => {
  const { ask, row } = await start();
  assert.match(await ask('wallet_settle', { do: 'success', t_pin: '' }), /Wrong Transaction PIN/);
  const [{ id }] = (await office('wallet_pending')).results;
  // Both calls may read the order as open. The row lock in `write_credit` lets one through, and
  // the other answers CHANGED. `sort` puts undefined last, so it does not matter which of them
  // won.
  const twice = await Promise.all([1, 2].map(() => office('wallet_settle', { id, do: 'success' })));
  assert.deepEqual(
    [twice.map(({ code }) => code).sort(), await row()],
    [['CHANGED', undefined], 'success 1000.00'],
  );

  const closed = await start();
  await closed.ask('wallet_settle', { do: 'failed' });
  // Money that comes after the office has closed the order does not open it again.
  await closed.pay();
  for (const action of ['wallet_check', 'wallet_settle'])
    assert.match(await closed.ask(action, { do: 'success' }), /already closed/);
  assert.deepEqual([await closed.row(), (await office('wallet_pending')).results], ['failed 1000.00', []]);
});

test('the report of payments by QR goes by what the wallet got, not by what Pay2New has said', async () => {
  // Neither order is paid at the gateway, so the office's verdict alone makes one good and one
  // bad.
  for (const verdict of ['success', 'failed']) {
    const { ask } = await start('atm_create');
    await ask('wallet_settle', { do: verdict });
    await world.sql.execute('UPDATE p2n_topups SET created_at = created_at - INTERVAL 2 MINUTE');
  }
  const { ok, bad, wait, added } = (await office('upiatm_topup_report', { from_date: '2026-01-01' })).results
    .summary;
  assert.deepEqual([ok, bad, wait, added], [1, 1, 0, '1000.00']);
});

test('once a gateway has closed an order, the office credits what that confirms, or closes it for good', async () => {
  for (const action of ['wallet_check', 'wallet_settle']) {
    const { pay, ask, told, row } = await start('gw_create');
    await pay({ result: 'failed' });
    // This question is what closes the row; until then it would still be in process.
    assert.equal((await told()).state, 'failed');
    assert.match(await ask(action, { do: 'success' }), /already closed/);
    // The member pays after all, but 900 of the 1000 ordered. What the gateway confirms is
    // credited, even when the office settles by hand.
    await pay({ method: 'upi', amount: 900 });
    assert.match(await ask(action, { do: 'success' }), /Credited Rs.900.00/);
    assert.equal(await row(), 'success 900.00');
  }
  const { pay, ask, told, row } = await start('gw_create');
  await pay({ result: 'failed' });
  await told();
  // Closing an order that has already failed still counts as a change: it ends the second chance,
  // so the payment below is not credited.
  assert.match(await ask('wallet_settle', { do: 'failed' }), /Closed as failed/);
  await pay();
  assert.equal((await told()).state, 'failed');
  assert.match(await ask('wallet_check'), /already closed/);
  assert.equal(await row(), 'failed 1000.00');
});
