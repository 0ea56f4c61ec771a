/*
 * Brings orders their ends through `settle_recharge`, resends and the administrator, often at once
 * or late, and checks the state together with the money. A typical test sells a number, whose last
 * digits choose how the provider behaves, lets contradicting news arrive and compares
 * `state_and_money`. An `Order` in hand is a copy of its row: tests read it again where they need
 * the present state, and keep an old copy on purpose where news is to come late. One world serves
 * all tests, so what a test changes in it can reach the next.
 */
import assert from 'node:assert/strict';
import { beforeEach, test } from 'node:test';
import { recharge_helpers } from '../../test/recharges.ts';
import { somebody_waits, start_world, until } from '../../test/world.ts';
import { connect_apart } from '../database/connection.ts';
import { db_credentials } from '../frame/config.ts';
import { as_request } from '../frame/request.ts';
import { callback_key_for } from '../frame/secrets.ts';
import type { FinalState } from '../money/order-kind.ts';
import type { Order } from './orders.ts';
import { settle_recharge } from './outcome.ts';
import { rsd_send } from './resend.ts';
import { rsd_choices } from './resend-choices.ts';

const world = await start_world();
const { execute, fetch_value } = world.sql;
const { ask_at, cron, force, make_older, order_by_id, report, sent_order, state_and_money, submit } =
  await recharge_helpers(world);

// Runs before each test, so that what one test passes to `ask_at` does not hold for the next.
beforeEach(() => ask_at());

test('an answer, callbacks, scheduled checks and an administrator at once settle an order once', async () => {
  // The first answer of this number takes three seconds: everybody else hears the end before it.
  const answer = submit('9820020097');
  const order = await sent_order('9820020097');
  const { order_id } = order;
  // The provider has to have the order before anybody reports on it. `answer` itself is awaited
  // only after the six others are done.
  await until(async () => (await world.calls(order_id))[0]);
  await make_older(order_id);
  const callback = () => world.control('/callback', { provider: 'one', order: order_id });
  await Promise.all([
    callback(),
    cron(),
    force(order, 'success'),
    callback(),
    cron(),
    force(order, 'success'),
  ]);
  assert.equal((await answer).results.state, 'success');
  assert.deepEqual(await state_and_money(order_id), ['success', '-196.01', '0.60']);
  const credits = "SELECT COUNT(*) FROM paymentreq WHERE reference = ? AND mode = 'COMMISSION'";
  assert.equal(await fetch_value(credits, [`TXN${order_id}`]), 4);
});

test('a plan that changes while an order waits, or after it, changes nobody’s share of it', async () => {
  const waiting = (await submit('9820020193')).results.order_id;
  const refunded = (await submit('9820020291')).results.order_id;
  // The shop was debited at 1.5 percent: 199 less 2.99 is 196.01. With the rate now at 0, a share
  // worked out afresh would change that sum.
  await execute("UPDATE plans SET Airtel_Small = 0 WHERE name = 'Retailer'");
  await make_older(waiting);
  await cron();
  await force((await order_by_id(refunded))!, 'success');
  const told = await fetch_value<string>('SELECT body FROM app_notif WHERE link LIKE ? ORDER BY id DESC', [
    `%${refunded}`,
  ]);
  assert.match(told!, /is done, and was debited again\./);
  // Put back because the tests after this one share the plans and expect the same sums.
  await execute("UPDATE plans SET Airtel_Small = 1.5 WHERE name = 'Retailer'");
  // The distributor's 3.58 less the 2.99 that the shop kept.
  for (const order_id of [waiting, refunded])
    assert.deepEqual(await state_and_money(order_id), ['success', '-196.01', '0.59']);
});

test('contradicting news in any order leaves the money where the last state says', async () => {
  const numbers = ['9820021093', '9820021193', '9820021293'];
  const orders: string[] = [];
  for (const number of numbers) orders.push((await submit(number)).results.order_id);
  const tell = async (order_id: string, turn: number) => {
    const order = (await order_by_id(order_id))!;
    const to = turn % 2 ? 'failed' : 'success';
    // Turns that divide by three are the administrator's, the others come as news: 0 forces
    // success, 1 reports failed, 2 reports success, 3 forces failed.
    return turn % 3 ? as_request(() => settle_recharge(order, to, 'R1', 'news')) : force(order, to);
  };
  for (let round = 0; round < 6; round++)
    await Promise.all(orders.flatMap((order_id) => [0, 1, 2, 3].map((turn) => tell(order_id, turn + round))));
  for (const order_id of orders) {
    const [state, ...money] = await state_and_money(order_id);
    // An order that never succeeded has null for its commission and one taken back has 0.00, so
    // outside success that part is compared with itself.
    assert.deepEqual(money, state === 'success' ? ['-196.01', '0.60'] : ['0.00', money[1]], order_id);
    // Refunded, forced through, charged again, failed again: the last failure gives the money back too.
    await force((await order_by_id(order_id))!, 'success');
    await force((await order_by_id(order_id))!, 'failed');
    assert.deepEqual(await state_and_money(order_id), ['failed', '0.00', '0.00']);
  }
});

test('the operator hears of a success that comes after the refund', async (t) => {
  // Catches the line that `settle_recharge` logs for a refunded order, and keeps it off the
  // console.
  const { mock } = t.mock.method(console, 'error', () => {});
  const { order_id } = (await submit('9820021391')).results;
  await make_older(order_id);
  await world.next('two/status', 'success');
  await fetch(`${world.url}/portal_api/callback.php/2?status=SUCCESS&order_id=${order_id}`);
  assert.match(
    JSON.stringify(mock.calls.map((call) => call.arguments)),
    new RegExp(`${order_id} was refunded`),
  );
  // Null and not 0.00: the order never succeeded, so no commission was booked.
  assert.deepEqual(await state_and_money(order_id), ['failed', '0.00', null]);
});

test('a complaint ends once, also when it comes or is decided while the provider is being asked', async () => {
  const { order_id } = (await submit('9820026400')).results;
  const before = (await order_by_id(order_id))!;
  const complain = () => execute("UPDATE recharges SET is_dispute = 'Yes' WHERE order_id = ?", [order_id]);
  await complain();
  const order = (await order_by_id(order_id))!;
  const desk = await connect_apart(db_credentials());
  await desk.beginTransaction();
  // Of two who block each other, the server gives up the one that has written less.
  await desk.query('INSERT INTO api_throttle (k, reset_at) SELECT seq, NOW() FROM seq_1_to_100');
  await desk.query('SELECT id FROM recharges WHERE id = ? FOR UPDATE', [order.id]);
  // Has to wait for the row that `desk` holds. `catch` turns a failure into text, so that the
  // match below shows it.
  const settled = as_request(() =>
    settle_recharge(order, 'success', '', 'delivered', { complaint_over: true }),
  ).catch(String);
  // The desk's update has to come while the settlement waits, or the two would not block each
  // other.
  await somebody_waits(world, 'UPDATE recharges%');
  await desk.query("UPDATE recharges SET is_dispute = 'Rejected' WHERE id = ?", [order.id]);
  // Undoes the decision and the hundred rows. The complaint is open again, and the settlement,
  // tried again by `atomic`, is the one that rejects it.
  await desk.rollback();
  await desk.end();
  assert.match(await settled, /^dispute rejected/);

  await complain();
  // `before` was read when there was no complaint, yet the row has one now: closing it must not
  // depend on what the copy says.
  await as_request(() => settle_recharge(before, 'failed', '', 'not delivered'));
  // A failed order with an open complaint could be neither accepted nor rejected.
  const { status, is_dispute } = (await order_by_id(order_id))!;
  assert.deepEqual([status, is_dispute], ['failed', 'Success']);
});

test('an order sent again belongs to its new provider alone and is sent there once', async () => {
  await ask_at('');
  const { order_id } = (await submit('9820024096')).results;
  await assert.rejects(
    as_request(async () => rsd_send((await order_by_id(order_id))!.id, 2, true)),
    { errorCode: 'NOT_ELIGIBLE' },
  );
  await make_older(order_id, 3);
  const before = (await order_by_id(order_id))!;
  assert.deepEqual(await as_request(() => rsd_choices(before)), [
    { api_id: 2, name: 'Simulated Two', code: '201' },
  ]);
  await assert.rejects(
    as_request(() => rsd_send(before.id, 2, false)),
    { errorCode: 'CONFIRM' },
  );
  await world.next('two', 'late');
  const sending = Promise.allSettled([1, 2].map(() => as_request(() => rsd_send(before.id, 2, true))));
  await until(async () => (await order_by_id(order_id))?.api_id === 2 || undefined);
  // The old copy still names the former provider, whose refusal must not end what the new one now
  // holds.
  const late = await as_request(() => settle_recharge(before, 'failed', '', 'refused after all'));
  assert.equal(late, 'already processed');
  assert.match(await force((await order_by_id(order_id))!, 'failed'), /still being processed/);
  const sent = await sending;
  assert.deepEqual(sent.map(({ status }) => status).sort(), ['fulfilled', 'rejected']);
  const received = (await world.calls(order_id)).filter(({ url }) => url.includes('/two/recharge'));
  assert.equal(received.length, 1);

  await make_older(order_id);
  // Even with its own key the former provider can no longer undo the sale.
  const key = await as_request(() => callback_key_for(before.api_id!));
  await report(order_id, 'failed', { key });
  assert.deepEqual(await state_and_money(order_id), ['success', '-196.01', '0.60']);
});

test('nobody decides about an order on its way, and its answer tells how it stands, not what came too late', async () => {
  const answer = submit('9820028097');
  const order = await sent_order('9820028097');
  assert.match(await force(order, 'failed'), /still being processed/);
  await make_older(order.order_id, 3);
  await force((await order_by_id(order.order_id))!, 'failed');
  // `submit` tells the state that the row has by now, set by the administrator while the
  // provider's answer was awaited.
  const { message, results } = await answer;
  assert.deepEqual([results.state, message], ['failed', 'Recharge Failed']);
});

test('an order that was forced from failed to success is left alone by its provider, and its complaint waits at the desk', async () => {
  const deny = async (order_id: string) => {
    await report(order_id, 'failed');
    await cron();
    return state_and_money(order_id);
  };
  const forced = async (number: string, ...ends: FinalState[]) => {
    const { order_id } = (await submit(number)).results;
    await make_older(order_id);
    // Read anew each time, so that the second step starts from the state that the first one left.
    for (const to of ends) await force((await order_by_id(order_id))!, to);
    return (await order_by_id(order_id))!;
  };
  // Making a pending order successful overrules no failure, so the provider may still take it
  // back.
  assert.deepEqual(await deny((await forced('9820030094', 'success')).order_id), ['failed', '0.00', '0.00']);

  const { id, order_id, ...order } = await forced('9820030194', 'failed', 'success');
  assert.deepEqual(await deny(order_id), ['success', '-196.01', '0.60']);
  await execute("UPDATE recharges SET is_dispute = 'Yes' WHERE id = ?", [id]);
  // As somebody knows it who read the order before the decision.
  const stale = { ...order, id, order_id, is_dispute: 'Yes', overruled: 0 } as Order;
  // The old copy gets past the first check of `overruled`. Success then changes nothing, as nobody
  // says that the complaint is over; failed goes on to the database, where `NOT overruled` in the
  // condition stops it.
  for (const to of ['success', 'failed'] as const) await as_request(() => settle_recharge(stale, to, '', ''));
  assert.deepEqual(await deny(order_id), ['success', '-196.01', '0.60']);
  const { mainadmin } = world.accounts;
  await world.call(
    'admin',
    'recharge_dispute',
    { id, decision: 'accept', t_pin: mainadmin.t_pin },
    mainadmin,
  );
  assert.deepEqual(await state_and_money(order_id), ['failed', '0.00', '0.00']);
});
