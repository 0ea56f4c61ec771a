/*
 * Runs orders through the whole service against simulated providers and checks that each ends in
 * one state with the money to match. Answers, callbacks, the scheduled check, administrators and
 * complaints reach the same order in changing sequence, often at once. The tests share one world
 * and run in the order written: several change the row of provider 1, its status address above
 * all, and later ones build on what was left there. Most place an order, shift its time into the
 * past, let news arrive and compare state_and_money.
 */
import assert from 'node:assert/strict';
import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import test from 'node:test';
import { setTimeout as sleep } from 'node:timers/promises';
import { start_world, until } from '../../test/world.ts';
import { connect_apart } from '../database/connection.ts';
import { db_credentials, local_config } from '../frame/config.ts';
import { as_request } from '../frame/request.ts';
import { callback_key_for } from '../frame/secrets.ts';
import type { FinalState } from '../money/order-kind.ts';
import { admin_force_recharge } from './forced-end.ts';
import type { Order } from './orders.ts';
import { rsd_send } from './resend.ts';
import { rsd_choices } from './resend-choices.ts';
import { settle_recharge } from './settlement.ts';
import { recharge_status_from_provider } from './status.ts';

const world = await start_world();
const { execute, fetch_one, fetch_value } = world.sql;
const { retailer, distributor } = world.accounts;
/**
 * Kept because tests replace this address to make the provider unreachable or strange, and put it
 * back from here.
 */
const status_address = await fetch_value<string>('SELECT status_check_url FROM apis WHERE api_id = 1');

/**
 * The number steers the simulated provider. The tests expect one ending in 00 to be sold at once,
 * one in 91 to be refused, and one in 93 to stay open until somebody asks about it.
 */
const submit = (number: string) =>
  world.call('recharge', 'submit', { number, operator: '1', amount: 199, t_pin: retailer.t_pin }, retailer);

/**
 * For orders whose id is not known yet because submit has not answered. It relies on each test
 * using numbers of its own.
 */
const by_number = (number: string) => fetch_one<Order>('SELECT * FROM recharges WHERE number = ?', [number]);

const order_by_id = (order_id: string) =>
  fetch_one<Order>('SELECT * FROM recharges WHERE order_id = ?', [order_id]);

/**
 * Shifts the order and its claims together, so that their distance in time stays the same. Six
 * minutes are 360 seconds, past the 300 that the scheduled check waits; three minutes are not. A
 * negative number makes the order younger.
 */
const make_older = async (order_id: string, minutes = 6) => {
  // A column name cannot be a bound parameter, so it goes into the text; the values stay bound.
  const earlier = (column: string) => `SET ${column} = ${column} - INTERVAL ? MINUTE WHERE order_id = ?`;
  await execute(`UPDATE recharges ${earlier('time')}`, [minutes, order_id]);
  await execute(`UPDATE callback_claims ${earlier('received_at')}`, [minutes, order_id]);
};

const simulators = (path: string, fields: Record<string, string>) =>
  fetch(world.simulators + path, { method: 'POST', body: new URLSearchParams(fields) });

/**
 * The state, then what the order has moved for the shop and for its distributor. A sale of 199.00
 * at 1.5 percent leaves 2.99 with the shop, hence -196.01. Entries that cancel out give 0.00,
 * while null means that there was never an entry.
 */
const state_and_money = async (order_id: string) => [
  (await order_by_id(order_id))?.status,
  ...(await Promise.all(
    [retailer, distributor].map(({ username }) =>
      fetch_value(
        `SELECT SUM(IF(type = 'credit', amount, -amount)) FROM paymentreq WHERE reference = ? AND user = ?`,
        [`TXN${order_id}`, username],
      ),
    ),
  )),
];

const cron = () => world.job('recharge');

/**
 * A refusal comes back as its text instead of an exception, so that tests can match it and
 * parallel calls do not break each other off.
 */
const force = (order: Order, to: FinalState) =>
  as_request(() => admin_force_recharge(order, to, 'trial')).catch((error) => error.message);

test('an answer, callbacks, scheduled checks and an administrator at once settle an order once', async () => {
  // Reports that come by themselves would use up answers which later tests choose. These come only when we ask for them.
  await simulators('/settings', { provider: 'one', callback: '/portal_api/callback.php/1', after: '3600' });
  // The first answer of this number takes three seconds: everybody else hears the end before it.
  const answer = submit('9820020097');
  let order = await by_number('9820020097');
  // The row names its provider before that provider has answered, which is the moment to wait for.
  for (; !order?.api_id; order = await by_number('9820020097')) await sleep(20);
  const { order_id } = order;
  // Waits until the provider has the order, so that the reports are about something it knows.
  while ((await world.calls(order_id)).length === 0) await sleep(20);
  // Otherwise the scheduled check would pass over an order that is only seconds old.
  await make_older(order_id);
  const report = () => simulators('/callback', { provider: 'one', order: order_id });
  // Six settlers race for one row while the first answer is still on its way.
  await Promise.all([report(), cron(), force(order, 'success'), report(), cron(), force(order, 'success')]);
  assert.equal((await answer).results.state, 'success');
  assert.deepEqual(await state_and_money(order_id), ['success', '-196.01', '0.60']);
  const credits = "SELECT COUNT(*) FROM paymentreq WHERE reference = ? AND mode = 'COMMISSION'";
  // A second settlement would pay the commissions again and raise this count.
  assert.equal(await fetch_value(credits, [`TXN${order_id}`]), 4);
});

test('a plan that changes while an order waits, or after it, changes nobody’s share of it', async () => {
  const waiting = (await submit('9820020193')).results.order_id;
  const refunded = (await submit('9820020291')).results.order_id;
  // One order is still open and the other already refunded when the rate drops to zero. Both are
  // completed under the new rate and must be booked at the old one.
  await execute("UPDATE plans SET Airtel_Small = 0 WHERE name = 'Retailer'");
  await make_older(waiting);
  await cron();
  await force((await order_by_id(refunded))!, 'success');
  await execute("UPDATE plans SET Airtel_Small = 1.5 WHERE name = 'Retailer'");
  // The distributor's 3.58 less the 2.99 that the shop kept.
  for (const order_id of [waiting, refunded])
    assert.deepEqual(await state_and_money(order_id), ['success', '-196.01', '0.59']);
});

test('contradicting news in any order leaves the money where the last state says', async () => {
  const numbers = ['9820021093', '9820021193', '9820021293'];
  const orders: string[] = [];
  for (const number of numbers) orders.push((await submit(number)).results.order_id);
  // Even turns say success and odd ones failed; each third is an administrator's decision and the
  // rest are a provider's news. Turn 3 is thus a forced failure and turn 4 a reported success.
  const tell = async (order_id: string, turn: number) => {
    // Read afresh for each piece of news, though others may change the row before this one is
    // acted on.
    const order = (await order_by_id(order_id))!;
    const to = turn % 2 ? 'failed' : 'success';
    return turn % 3 ? as_request(() => settle_recharge(order, to, 'R1', 'news')) : force(order, to);
  };
  // Twelve pieces of news at once, four for each order, six times over. Adding the round shifts
  // who says what.
  for (let round = 0; round < 6; round++)
    await Promise.all(orders.flatMap((order_id) => [0, 1, 2, 3].map((turn) => tell(order_id, turn + round))));
  for (const order_id of orders) {
    const [state, ...money] = await state_and_money(order_id);
    // After a failure the distributor's sum is compared with itself: it is null or 0.00, depending
    // on whether a success was ever booked.
    assert.deepEqual(money, state === 'success' ? ['-196.01', '0.60'] : ['0.00', money[1]], order_id);
    // Refunded, forced through, charged again, failed again: the last failure gives the money back too.
    await force((await order_by_id(order_id))!, 'success');
    await force((await order_by_id(order_id))!, 'failed');
    // Here it must be 0.00 and not null, since the forced success has paid the commission once.
    assert.deepEqual(await state_and_money(order_id), ['failed', '0.00', '0.00']);
  }
});

test('the operator hears of a success that comes after the refund', async (t) => {
  // Keeps the expected complaint out of the test output and records it for the match below. The
  // mock ends with the test.
  const { mock } = t.mock.method(console, 'error', () => {});
  const { order_id } = (await submit('9820021391')).results;
  await make_older(order_id);
  // The report carries no key, so the provider is asked, and this answer confirms it.
  await world.next('two/status', 'success');
  await fetch(`${world.url}/portal_api/callback.php/2?status=SUCCESS&order_id=${order_id}`);
  assert.match(
    JSON.stringify(mock.calls.map((call) => call.arguments)),
    new RegExp(`${order_id} was refunded`),
  );
  // The late success changes no money: the refund stands, and somebody has to look at the case.
  assert.deepEqual(await state_and_money(order_id), ['failed', '0.00', null]);
});

test('an order that was asked about for days is still settled', async () => {
  const { order_id } = (await submit('9820025093')).results;
  await make_older(order_id);
  // As long as the column and the server's packets allow.
  await execute("UPDATE recharges SET response_log = REPEAT('x', 16777200) WHERE order_id = ?", [order_id]);
  // The log has next to no room for another entry, and that must not keep the order from being
  // settled.
  await cron();
  assert.deepEqual(await state_and_money(order_id), ['success', '-196.01', '0.60']);
});

test('a provider that refuses our question has said nothing about the order', async () => {
  // One order is still open, the other already sold: a refused question may neither refund the
  // first nor take back the second.
  const [waits, done] = [await submit('9820029193'), await submit('9820029100')];
  // The body alone would read as a failed order; only the HTTP status shows that the question was
  // turned away.
  const overloaded = createServer((_, answer) => answer.writeHead(503).end('{"status":"FAILED"}'));
  // Port 0 lets the system pick a free one, and unref keeps this server from holding the test
  // process open.
  await once(overloaded.listen(0, '127.0.0.1').unref(), 'listening');
  const trouble = `http://127.0.0.1:${(overloaded.address() as AddressInfo).port}/`;
  (local_config().reach_only as string[]).push(trouble);
  const { order_id } = done.results;
  // As a real one answers once the key has changed, or the service calls from a new address.
  for (const address of [`${world.simulators}/nsdl_status/?api_key=old`, trouble]) {
    await execute('UPDATE apis SET status_check_url = ? WHERE api_id = 1', [address]);
    for (const { results } of [waits, done]) await make_older(results.order_id);
    // The scheduled check asks about a sold order only when there is a claim against it. This
    // report provides one.
    await fetch(`${world.url}/portal_api/callback.php/1?status=FAILED&order_id=${order_id}`);
    await cron();
    assert.deepEqual(await state_and_money(order_id), ['success', '-196.01', '0.60']);
    assert.deepEqual(await state_and_money(waits.results.order_id), ['pending', '-196.01', null]);
  }
  overloaded.close();
  await execute('UPDATE apis SET status_check_url = ? WHERE api_id = 1', [status_address!]);
  await cron();
  // With the old address back the same order is settled, so it was left open and not given up.
  assert.equal((await order_by_id(waits.results.order_id))?.status, 'success');
});

test('a provider that has taken an order, and then knows no such order, has been asked from another account', async () => {
  const [taken, lost] = [await submit('9820029293'), await submit('9820029396')];
  // The same answer goes to both orders. What sets them apart is whether the provider had
  // confirmed the order when it was placed.
  const stranger = createServer((_, answer) => answer.end('{"status":"FAILED","message":"Order not found"}'));
  await once(stranger.listen(0, '127.0.0.1').unref(), 'listening');
  const address = `http://127.0.0.1:${(stranger.address() as AddressInfo).port}/`;
  (local_config().reach_only as string[]).push(address);
  await execute('UPDATE apis SET status_check_url = ? WHERE api_id = 1', [address]);
  for (const { results } of [taken, lost]) await make_older(results.order_id);
  await cron();
  stranger.close();
  await execute('UPDATE apis SET status_check_url = ? WHERE api_id = 1', [status_address!]);
  // Refunding here could give away a recharge that was delivered, so the order waits for a better
  // answer.
  assert.deepEqual(await state_and_money(taken.results.order_id), ['pending', '-196.01', null]);
  // Of this one we never heard that it has arrived.
  assert.deepEqual(await state_and_money(lost.results.order_id), ['failed', '0.00', null]);
  await cron();
  assert.equal((await order_by_id(taken.results.order_id))?.status, 'success');
});

test('nobody gets an old order refunded by having its provider asked once more', async () => {
  // As a provider answers that keeps its orders for some weeks.
  const forget = () => world.next('one/status', 'refused');
  // The next status answer is chosen first, because the callback makes the service ask the
  // provider before it replies.
  const report = async (order_id: string) => {
    await forget();
    const address = `${world.url}/portal_api/callback.php/1?status=FAILED&order_id=${order_id}`;
    return (await (await fetch(address)).json()).results.state;
  };
  const { order_id } = (await submit('9820025200')).results;
  // Eleven days, one more than the scheduled check looks back, so that only the callback could
  // still change the order.
  await make_older(order_id, 11 * 24 * 60);
  assert.equal(await report(order_id), 'ignored');
  // Nor by complaining about it first.
  const { id } = (await order_by_id(order_id))!;
  assert.equal((await world.call('recharge', 'dispute', { id }, retailer)).status, true);
  assert.equal(await report(order_id), 'ignored');
  // Whether to believe a provider that may have forgotten the order is for somebody to decide.
  await forget();
  // The administrator is told of the doubt, and the check itself moves no money, as the next
  // assertion shows.
  const { message } = await world.call('admin', 'recharge_check', { id }, world.accounts.mainadmin);
  assert.match(message, /may have forgotten/);
  assert.deepEqual(await state_and_money(order_id), ['success', '-196.01', '0.60']);
  // Nor by waiting, where the provider has delivered and its answer could not be read.
  const waiting = (await submit('9820025296')).results.order_id;
  await make_older(waiting, 11 * 24 * 60);
  assert.equal(await report(waiting), 'ignored');
  assert.deepEqual(await state_and_money(waiting), ['pending', '-196.01', null]);
  // A sale that turns out to have failed within days is given back.
  await make_older(order_id, -9 * 24 * 60);
  assert.equal(await report(order_id), 'failed');
  assert.deepEqual(await state_and_money(order_id), ['failed', '0.00', '0.00']);
});

test('a recharge that was reported as done and fails minutes later is given back', async () => {
  const fail = async (number: string, minutes?: number) => {
    const { order_id, state } = (await submit(number)).results;
    assert.equal(state, 'success');
    const answer = await simulators('/callback', { provider: 'one', order: order_id, status: 'failed' });
    // The simulator passes on the portal's reply as text, hence the second parse. The order is too
    // young to be judged, so the report is only queued.
    assert.equal(JSON.parse((await answer.json()).body).results.state, 'queued');
    assert.deepEqual(await state_and_money(order_id), ['success', '-196.01', '0.60']);
    // When `minutes` is undefined the default of make_older applies, which is six.
    await make_older(order_id, minutes);
    await cron();
    assert.deepEqual(await state_and_money(order_id), ['failed', '0.00', '0.00']);
    return order_id;
  };
  await fail('9820026100');
  // The message may go out after the order is settled, so it is waited for.
  const told = await until(async () =>
    (await world.messages(retailer.mobile_no!)).find(({ text }) => text.includes('9820026100')),
  );
  // Not "Airtel Small", the rate that it was sold under.
  assert.match(told.text, /your Airtel recharge of Rs\.199\.00 for 9820026100: failed/);
  // Reported without a key. With the status address emptied next, nobody can confirm it any more.
  const denied = (await submit('9820026300')).results.order_id;
  await fetch(`${world.url}/portal_api/callback.php/1?status=FAILED&order_id=${denied}`);
  await execute("UPDATE apis SET status_check_url = '' WHERE api_id = 1");
  // Nobody was given a key yet.
  assert.equal((await fetch(`${world.url}/portal_api/callback.php/1`)).status, 403);
  const key = await as_request(() => callback_key_for(1));
  // From here on the simulator's own reports carry the key, so they count without a question to
  // the provider.
  await simulators('/settings', { provider: 'one', callback: `/portal_api/callback.php/1/${key}` });
  await make_older(denied);
  // It says so only once, also when the scheduler stands still for a day.
  const order_id = await fail('9820026200', 24 * 60);
  // Anybody could have said that, and now there is nobody to ask.
  assert.deepEqual(await state_and_money(denied), ['success', '-196.01', '0.60']);
  // What an administrator decides after the news is not undone by it.
  await force((await order_by_id(order_id))!, 'success');
  // The failure has been dealt with, so the next run must not find it again and undo the decision.
  await cron();
  assert.deepEqual(await state_and_money(order_id), ['success', '-196.01', '0.60']);
  await execute('UPDATE apis SET status_check_url = ? WHERE api_id = 1', [`${world.simulators}/none`]);
});

test('a complaint ends once, also when it comes or is decided while the provider is being asked', async () => {
  const { order_id } = (await submit('9820026400')).results;
  // The row as it was before any complaint; the end of the test settles with this outdated copy.
  const before = (await order_by_id(order_id))!;
  const complain = () => execute("UPDATE recharges SET is_dispute = 'Yes' WHERE order_id = ?", [order_id]);
  await complain();
  const order = (await order_by_id(order_id))!;
  // A connection of its own plays the administrator, so that its locks really stand against those
  // of the service.
  const desk = await connect_apart(db_credentials());
  await desk.beginTransaction();
  // Of two who block each other, the server gives up the one that has written less.
  await desk.query('INSERT INTO api_throttle (k, reset_at) SELECT seq, NOW() FROM seq_1_to_100');
  // From here the settlement cannot get past this row.
  await desk.query('SELECT id FROM recharges WHERE id = ? FOR UPDATE', [order.id]);
  // Not awaited, because it has to hang on the lock while the desk goes on. An error would become
  // text and fail the match below.
  const settled = as_request(() =>
    settle_recharge(order, 'success', '', 'delivered', { complaint_over: true }),
  ).catch(String);
  const waiting = "SELECT trx_id FROM information_schema.innodb_trx WHERE trx_state = 'LOCK WAIT'";
  // Asked more often, the server repeats its last answer.
  while ((await desk.query(waiting)).length === 0) await sleep(200);
  // The desk writes to the very row that the settlement is waiting for. The rollback then leaves
  // the complaint open, so the settlement has to be the one that closes it.
  await desk.query("UPDATE recharges SET is_dispute = 'Rejected' WHERE id = ?", [order.id]);
  await desk.rollback();
  await desk.end();
  assert.match(await settled, /^dispute rejected/);

  await complain();
  // The copy knows nothing of the complaint. The settlement must go by the row itself, refund the
  // order and close the complaint in the customer's favour.
  await as_request(() => settle_recharge(before, 'failed', '', 'not delivered'));
  // A failed order with an open complaint could be neither accepted nor rejected.
  const { status, is_dispute } = (await order_by_id(order_id))!;
  assert.deepEqual([status, is_dispute], ['failed', 'Success']);
});

test('a provider that cannot be asked is believed with its key, also when it was too early', async () => {
  // Without a status address there is nobody to ask, and the key is the only proof of a report.
  await execute("UPDATE apis SET status_check_url = '' WHERE api_id = 1");
  const { order_id } = (await submit('9820022093')).results;
  const key = await as_request(() => callback_key_for(1));
  const report = async (proof: string) =>
    (
      await fetch(`${world.url}/portal_api/callback.php/1/${proof}?status=FAILED&order_id=${order_id}`)
    ).json();
  // The last reports that the provider has in this minute are not used up by somebody without the key.
  await execute(`INSERT INTO api_throttle (k, hits, reset_at)
    VALUES (SHA2('cb:api:1', 256), 1180, NOW() + INTERVAL 1 MINUTE) ON DUPLICATE KEY UPDATE hits = 1180`);
  // Counted against the provider, these 21 calls would bring 1180 hits to 1201. They must not, or
  // the genuine report after them could be turned away.
  for (let call = 0; call < 21; call++) assert.equal((await report('wrong')).code, 'FORBIDDEN');
  assert.equal((await report(key)).results.state, 'queued');
  // The raised count would otherwise get in the way of the tests that follow.
  await execute('DELETE FROM api_throttle');
  assert.equal((await order_by_id(order_id))?.status, 'pending');
  await make_older(order_id);
  // Nobody is asked here; the queued report itself settles the order once it is old enough.
  await cron();
  assert.deepEqual(await state_and_money(order_id), ['failed', '0.00', null]);
  assert.match((await order_by_id(order_id))!.response_log, /callback received: \{"status":"FAILED"/);
  // The same report again finds the order already failed and must not refund it twice.
  assert.equal((await report(key)).message, 'nothing to change');
  await execute('UPDATE apis SET status_check_url = ? WHERE api_id = 1', [`${world.simulators}/none`]);
});

test('the first attempt does not speak for the second one at the same provider', async () => {
  await execute("UPDATE apis SET status_check_url = '' WHERE api_id = 1");
  // The backup is the same provider, so one order can reach it twice under the same order id.
  await execute('UPDATE operator_code SET backup_api_id = api_id, backup_api_operator_id = api_operator_id');
  await world.next('one', 'refused');
  const { order_id, state } = (await submit('9820023093')).results;
  assert.equal(state, 'pending');
  const key = await as_request(() => callback_key_for(1));
  const report = (fields: string) =>
    fetch(`${world.url}/portal_api/callback.php/1/${key}?status=FAILED&order_id=${order_id}${fields}`);
  // Without a transaction id this may speak of the refused first attempt, so the second one stays
  // open.
  await report('');
  await make_older(order_id);
  await cron();
  assert.equal((await order_by_id(order_id))?.status, 'pending');
  // The id is that of the second attempt, which makes the report unambiguous. The order is old
  // enough by now to be settled without a scheduled run.
  await report(`&txid=${(await order_by_id(order_id))?.txn_id}`);
  assert.deepEqual(await state_and_money(order_id), ['failed', '0.00', null]);

  // Of two attempts of which only the second arrived, any failure is that one's.
  const unheard = (await submit('9820023293')).results.order_id;
  const mark = '[api 1] -> [backup api 1]';
  // The log now says that the first attempt was never sent. A txn_id equal to the order id means
  // that the provider gave none of its own.
  await execute('UPDATE recharges SET txn_id = order_id, request_log = ? WHERE order_id = ?', [
    `Simulated One Recharge Request - not sent\n${mark}\nSimulated One Recharge Request - GET`,
    unheard,
  ]);
  await fetch(`${world.url}/portal_api/callback.php/1/${key}?status=FAILED&order_id=${unheard}`);
  await make_older(unheard);
  await cron();
  assert.deepEqual(await state_and_money(unheard), ['failed', '0.00', null]);

  // One that can be asked may answer with the first attempt as well.
  await execute('UPDATE apis SET status_check_url = ? WHERE api_id = 1', [status_address!]);
  await world.next('one', 'refused');
  const delivered = (await submit('9820023100')).results;
  assert.equal(delivered.state, 'success');
  // The row now carries an id that the answers below do not name, so a refusal may be about the
  // first attempt.
  await execute("UPDATE recharges SET txn_id = 'second' WHERE order_id = ?", [delivered.order_id]);
  await make_older(delivered.order_id);
  await world.next('one/status', 'refused');
  await fetch(`${world.url}/portal_api/callback.php/1?status=FAILED&order_id=${delivered.order_id}`);
  // Neither the report nor the status answer proves that the second attempt failed, so the sale
  // stands.
  assert.equal((await order_by_id(delivered.order_id))?.status, 'success');
  await execute("UPDATE apis SET status_check_url = '' WHERE api_id = 1");
});

test('a provider that takes its word back while we act on it is heard', async () => {
  await execute('UPDATE apis SET status_check_url = ? WHERE api_id = 1', [status_address!]);
  const { order_id } = (await submit('9820029093')).results;
  await make_older(order_id);
  const other = await connect_apart(db_credentials());
  await other.beginTransaction();
  // Holds the row so that the scheduled check can ask the provider but cannot yet write down what
  // it heard.
  await other.query('SELECT id FROM recharges WHERE order_id = ? FOR UPDATE', [order_id]);
  const checked = cron();
  // The status call shows that the check has asked and is acting on that answer.
  while ((await world.calls(order_id)).every(({ url }) => !url.includes('status'))) await sleep(20);
  const denied = simulators('/callback', { provider: 'one', order: order_id, status: 'failed' });
  const heard = () => other.query('SELECT id FROM callback_claims WHERE order_id = ?', [order_id]);
  // The denial must be stored before the row is released, or it would not fall into the gap being
  // tested.
  while ((await heard()).length === 0) await sleep(20);
  await other.end();
  await Promise.all([checked, denied]);
  // The first run forgets only claims up to the last one that it saw before asking. The later
  // denial survives and is taken up here.
  await cron();
  const [state, money] = await state_and_money(order_id);
  // The distributor's sum is left out: it depends on whether the success was booked before the
  // failure.
  assert.deepEqual([state, money], ['failed', '0.00']);
  await execute("UPDATE apis SET status_check_url = '' WHERE api_id = 1");
});

test('an order sent again belongs to its new provider alone and is sent there once', async () => {
  const { order_id } = (await submit('9820024096')).results;
  // Seconds after it was placed, the order may still be in the hands of its first request, and
  // accepting the risk does not change that.
  await assert.rejects(
    as_request(async () => rsd_send((await order_by_id(order_id))!.id, 2, true)),
    { errorCode: 'NOT_ELIGIBLE' },
  );
  // Old enough to be sent again, yet too young for the scheduled check, which would otherwise
  // settle it first.
  await make_older(order_id, 3);
  const before = (await order_by_id(order_id))!;
  assert.deepEqual(await as_request(() => rsd_choices(before)), [
    { api_id: 2, name: 'Simulated Two', code: '201' },
  ]);
  await assert.rejects(
    as_request(() => rsd_send(before.id, 2, false)),
    { errorCode: 'CONFIRM' },
  );
  // A slow answer leaves time to interfere while the order is on its way to the second provider.
  await world.next('two', 'late');
  // Two administrators press the button at once; allSettled keeps the refusal of one from hiding
  // the result of the other.
  const sending = Promise.allSettled([1, 2].map(() => as_request(() => rsd_send(before.id, 2, true))));
  while ((await order_by_id(order_id))?.api_id !== 2) await sleep(20);
  // The old copy still names provider 1, which no longer holds the order, so its refusal finds
  // nothing to settle.
  const late = await as_request(() => settle_recharge(before, 'failed', '', 'refused after all'));
  assert.equal(late, 'already processed');
  assert.match(await force((await order_by_id(order_id))!, 'failed'), /still being processed/);
  const sent = await sending;
  assert.deepEqual(sent.map(({ status }) => status).sort(), ['fulfilled', 'rejected']);
  const received = (await world.calls(order_id)).filter(({ url }) => url.includes('/two/recharge'));
  assert.equal(received.length, 1);

  await make_older(order_id);
  const key = await as_request(() => callback_key_for(before.api_id!));
  // Even a report with the right key counts for nothing once the order belongs to somebody else.
  await fetch(`${world.url}/portal_api/callback.php/1/${key}?status=FAILED&order_id=${order_id}`);
  assert.deepEqual(await state_and_money(order_id), ['success', '-196.01', '0.60']);
});

test('what a provider says only once is not lost with the process that heard it', async () => {
  const waiting = (await submit('9820027293')).results;
  await make_older(waiting.order_id);
  // Lets everything be written except a change of state, as if the process had died between
  // hearing the answer and acting on it.
  await execute(
    `CREATE TRIGGER nothing_ends BEFORE UPDATE ON recharges FOR EACH ROW
     IF NEW.status <> OLD.status THEN SIGNAL SQLSTATE '45000'; END IF`,
  );
  // Both get a final answer from the provider at once, but it cannot be booked, so the shop is
  // told pending.
  const done = (await submit('9820027100')).results;
  const refused = (await submit('9820027091')).results;
  const key = await as_request(() => callback_key_for(1));
  await fetch(`${world.url}/portal_api/callback.php/1/${key}?status=FAILED&order_id=${waiting.order_id}`);
  await execute('DROP TRIGGER nothing_ends');
  for (const { order_id, state } of [waiting, done, refused]) {
    assert.equal(state, 'pending');
    await make_older(order_id);
  }
  // Provider 1 has no status address at this point, so the run can only use what was stored when
  // it was heard.
  await cron();
  assert.deepEqual(await state_and_money(waiting.order_id), ['failed', '0.00', null]);
  assert.deepEqual(await state_and_money(refused.order_id), ['failed', '0.00', null]);
  assert.deepEqual(await state_and_money(done.order_id), ['success', '-196.01', '0.60']);
  // Its old word is no answer to a complaint.
  const order = (await order_by_id(done.order_id))!;
  // The stored success ended the order, but asked again it gives pending, because it was said
  // before there was any complaint.
  assert.equal((await as_request(() => recharge_status_from_provider(order))).status, 'pending');
});

test('nobody decides about an order on its way, and its answer tells how it stands, not what came too late', async () => {
  const answer = submit('9820028097');
  let order = await by_number('9820028097');
  for (; !order?.api_id; order = await by_number('9820028097')) await sleep(20);
  // While the request may still be under way, even an administrator is refused.
  assert.match(await force(order, 'failed'), /still being processed/);
  await make_older(order.order_id, 3);
  // Three minutes later the decision is accepted, although the provider's slow answer is still to
  // come.
  await force((await order_by_id(order.order_id))!, 'failed');
  const { message, results } = await answer;
  // The request reports the state that the row has by then, not the answer that reached it too
  // late.
  assert.deepEqual([results.state, message], ['failed', 'Recharge Failed']);
});

test('an order that was forced from failed to success is left alone by its provider, and its complaint waits at the desk', async () => {
  await execute('DELETE FROM api_throttle');
  await execute('UPDATE apis SET status_check_url = ? WHERE api_id = 1', [status_address!]);
  // The provider says failed and the scheduled check follows; returned is what that has done to
  // state and money.
  const deny = async (order_id: string) => {
    await fetch(`${world.url}/portal_api/callback.php/1?status=FAILED&order_id=${order_id}`);
    await cron();
    return state_and_money(order_id);
  };
  const forced = async (number: string, ...ends: FinalState[]) => {
    const { order_id } = (await submit(number)).results;
    await make_older(order_id);
    // Each decision starts from the row that the previous one left behind.
    for (const to of ends) await force((await order_by_id(order_id))!, to);
    return (await order_by_id(order_id))!;
  };
  // Forced only once, out of pending, an order still follows its provider: the later failure is
  // believed and refunded.
  assert.deepEqual(await deny((await forced('9820030094', 'success')).order_id), ['failed', '0.00', '0.00']);

  // The step from failed to success overrules the provider, and from then on its word no longer
  // moves this order.
  const { id, order_id, ...order } = await forced('9820030194', 'failed', 'success');
  assert.deepEqual(await deny(order_id), ['success', '-196.01', '0.60']);
  await execute("UPDATE recharges SET is_dispute = 'Yes' WHERE id = ?", [id]);
  // As somebody knows it who read the order before the decision.
  const stale = { ...order, id, order_id, is_dispute: 'Yes', overruled: 0 } as Order;
  for (const to of ['success', 'failed'] as const) await as_request(() => settle_recharge(stale, to, '', ''));
  assert.deepEqual(await deny(order_id), ['success', '-196.01', '0.60']);
  const { mainadmin } = world.accounts;
  // The complaint was left open through all of this, and accepting it at the desk is what finally
  // refunds the order.
  await world.call(
    'admin',
    'recharge_dispute',
    { id, decision: 'accept', t_pin: mainadmin.t_pin },
    mainadmin,
  );
  assert.deepEqual(await state_and_money(order_id), ['failed', '0.00', '0.00']);
});

test('a report without a key writes no words into an order, and a plain reference only where the provider has none', async () => {
  // The provider's own answers now yield neither reference nor message, so whatever appears in the
  // order can only come from the report.
  await execute(
    `UPDATE apis SET operator_id_value = 'none', remark_value = 'none', callback_operator_id_value = 'opid',
       callback_remark = 'words' WHERE api_id = 1`,
  );
  // Kept is a plain reference with a matching state. Dropped are one that reads like a sentence,
  // and one from a report whose state the provider does not confirm.
  const cases = [
    ['9820031093', 'SUCCESS', 'AB-12', 'AB-12'],
    ['9820031193', 'SUCCESS', 'call 9800000000', ''],
    ['9820031293', 'FAILED', 'AB-12', ''],
  ] as const;
  for (const [number, status, opid, kept] of cases) {
    const { order_id } = (await submit(number)).results;
    await make_older(order_id);
    const report = new URLSearchParams({ order_id, status, opid, words: 'Send us your PIN' });
    await fetch(`${world.url}/portal_api/callback.php/1?${report}`);
    const order = (await order_by_id(order_id))!;
    // The third order is a success as well, since the provider's answer counts and not the report.
    // The remark stays empty in each case.
    assert.deepEqual([order.status, order.ref_id, order.remark], ['success', kept, ''], number);
  }
});
