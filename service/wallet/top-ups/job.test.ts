/*
 * Runs the wallet job against simulated gateways and judges it by the rows and lines it leaves.
 * Orders are begun, paid or left unpaid, and then given an age in the database, because the job
 * picks by age and state. All tests share one database, so each starts with `settle_rest`, lest
 * older orders take part in its run.
 */
import assert from 'node:assert/strict';
import { beforeEach, test } from 'node:test';
import { paise } from '../../../contract/money.ts';
import { top_up_helpers } from '../../../test/top-ups.ts';
import { start_world } from '../../../test/world.ts';

const world = await start_world();
const { retailer } = world.accounts;
const { execute, fetch_value } = world.sql;
const { age, ask, forget_limits, pay, row, settle_rest, start, status } = top_up_helpers(world);

beforeEach(forget_limits);

test('after four days without a run the paid are credited today, and the others are closed', async () => {
  await settle_rest();
  // UPI Gateway finds an order only under its day, which has not been four days ago.
  const gateways = ['razorpay', 'smartupi', 'phonepe', 'payu', 'tez', 'upiqr', 'upigateway'];
  // Each expectation is the beginning of status and remark together: "success" accepts any remark,
  // while the failed ones must also show their reason.
  const orders: Array<[order: string, expected: string]> = [];
  for (const gateway of gateways) {
    orders.push([await start(gateway), 'failed Payment not completed']);
    if (gateway === 'upigateway') continue;
    await execute('UPDATE p2n_topups SET created_at = created_at - INTERVAL 80 SECOND');
    const paid = await start(gateway);
    await pay(paid);
    orders.push([paid, 'success']);
  }
  const older = await start('smartupi');
  // No gateway goes by this name. The order must still be closed once its three days are over.
  await execute("UPDATE paymentreq SET bank = 'OldGate' WHERE id = ?", [(await row(older)).id]);
  orders.push([older, 'failed Payment not completed']);
  // Both are paid and differ only in age: at 100 seconds the first is under the 180 that the job
  // waits, at 200 the second is over it.
  const [young, due] = [await start('smartupi'), await start('smartupi')];
  for (const order of [young, due]) await pay(order);
  orders.push([young, 'process'], [due, 'success']);
  for (const [order] of orders) await age(order, 4 * 86_400);
  // `age` sets the time anew and does not add to it, or this order would keep its four days and be
  // settled.
  await age(young, 100);
  await age(due, 200);

  // The database's own clock, as the credit is dated by it too.
  const begun = await fetch_value<string>('SELECT NOW()');
  await world.job('wallet');
  for (const [order, expected] of orders) {
    const { status, remark, date_time } = await row(order);
    assert.match(`${status} ${remark}`, new RegExp(`^${expected}`), order);
    // A credit moves the order's date to today; closed and waiting orders keep theirs.
    assert.equal(date_time >= begun!, status === 'success', `${order} ${date_time}`);
  }
  const { results, total_added } = await ask('history', { status: 'Pending', search_input: 'SmartUPI' });
  assert.deepEqual(
    results.map(({ orderid, status }: never) => [orderid, status]),
    [[young, 'Pending']],
  );
  assert.ok(paise(total_added) > paise(500));
});

test('a gateway without an answer ends no order before its time', async () => {
  await settle_rest();
  const [paid, late] = [await start('razorpay'), await start('razorpay')];
  await pay(paid);
  await age(paid, 200);
  await age(late, 4 * 86_400);
  // Spoils the answers to both orders. The error leaves the one of 200 seconds open for the next
  // run, while the one past three days is closed without an answer.
  await world.next('razorpay', 'html', 2);
  await world.job('wallet');
  assert.deepEqual([(await row(paid)).status, (await row(late)).status], ['process', 'failed']);
  await world.job('wallet');
  assert.equal((await row(paid)).status, 'success');
});

test('who pays does not wait behind hundreds of pages that nobody paid', async () => {
  await settle_rest();
  // 70 orders up to 70 hours old and 401 of about 17 to 23 hours: all are under three days, so
  // none is closed and all 471 compete for places with the three paid ones.
  await execute(
    `INSERT INTO paymentreq (user, bank, mode, type, status, amount, date_time, orderid, reference)
     SELECT ?, 'SmartUPI', 'ONLINE', 'credit', 'process', 500, NOW() - INTERVAL seq HOUR, CONCAT('LEFT', seq), ''
     FROM seq_1_to_70 UNION ALL
     SELECT ?, 'SmartUPI', 'ONLINE', 'credit', 'process', 500, NOW() - INTERVAL seq MINUTE, CONCAT('PAGE', seq), ''
     FROM seq_1000_to_1400`,
    [retailer.username, retailer.username],
  );
  const orders = [await start('smartupi'), await start('smartupi'), await start('smartupi')];
  for (const order of orders) {
    await pay(order);
    await age(order, 200);
  }
  const lines: string[] = (await world.job('wallet')).results.wallet;
  // A plain draw of 300 from 474 would hold all three only about one time in four, so fresh orders
  // must be favoured.
  for (const order of orders) assert.ok(lines.includes(`${order}: credited 500`));
  // The run stops at 300 orders of the gateway and asks about none of them twice.
  assert.deepEqual([lines.length, new Set(lines).size], [300, 300]);
  await settle_rest();
});

test('a run finds everybody who paid after his gateway had said "failed"', async () => {
  await settle_rest();
  // Twelve are fewer than the 40 failed orders that a run takes from one gateway, so chance leaves
  // none out.
  const orders = await Promise.all(Array.from({ length: 12 }, () => start('smartupi')));
  for (const order of orders) {
    await pay(order, { result: 'failed' });
    // Writes the failure to the row before the second payment. Still in process, so young an order
    // would not be picked at all.
    await status(order);
    await pay(order);
  }
  await world.job('wallet');
  for (const order of orders) assert.equal((await row(order)).status, 'success', order);
});
