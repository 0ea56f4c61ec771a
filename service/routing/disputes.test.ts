/*
 * Follows a seller's complaint about a delivered recharge from the moment it is raised until the
 * office, the provider or a forced status closes it. Each test sells an order, sets its time back,
 * raises the dispute and then reads status and dispute mark together. The tests share one world
 * with simulated providers, so a provider setting changed for one case has to be put back before
 * the next.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import type { DeskOrder } from '../../contract/order-desk.ts';
import { start_world, until } from '../../test/world.ts';

const world = await start_world();
const { execute, exists, fetch_value } = world.sql;
const { retailer, mainadmin, staff } = world.accounts;

/**
 * The main admin's PIN goes along even when somebody else calls; a t_pin among the fields would
 * replace it.
 */
const admin = (action: string, fields: object, who = mainadmin) =>
  world.call('admin', action, { t_pin: mainadmin.t_pin, ...fields }, who);

/**
 * The early from_date keeps orders whose time was set back within the range of the search.
 */
const listed = async (order_id: string): Promise<DeskOrder> =>
  (await admin('recharges', { from_date: '2000-01-01', search_input: order_id })).results[0];

/** Until its provider has heard of it. */
async function raise({ id }: DeskOrder) {
  // The seller is answered before the provider is told, so the answer alone does not show that the
  // complaint has gone out. Waiting for the log entry keeps a test from changing the provider's
  // settings while the complaint is still under way.
  const answer = await world.call('recharge', 'dispute', { id }, retailer);
  const told = "recharges WHERE id = ? AND request_log LIKE '% Dispute Request - %'";
  await until(async () => (await exists(told, [id])) || undefined);
  return answer;
}

/** A recharge that succeeded some minutes ago. */
async function sold(number: string): Promise<DeskOrder> {
  const fields = { number, operator: '1', amount: 199, t_pin: retailer.t_pin };
  const { order_id } = (await world.call('recharge', 'submit', fields, retailer)).results;
  // The order is read again after its time is changed, so the caller gets the row as it now
  // stands.
  await execute('UPDATE recharges SET time = time - INTERVAL 6 MINUTE WHERE order_id = ?', [order_id]);
  return listed(order_id);
}

/**
 * Read afresh at each call and joined, for example "success Yes" for a delivered order with an
 * open dispute.
 */
const state = async (order: DeskOrder) => {
  const { status, is_dispute } = await listed(order.order_id);
  return `${status} ${is_dispute}`;
};

test('a dispute ends by what the provider says to the office, and by no report of its success', async () => {
  const order = await sold('9820071000');
  assert.equal((await raise(order)).status, true);
  // The 200 only says that the report was received, not that it was believed.
  const report = async (word: string) => {
    const address = `${world.url}/portal_api/callback.php/1?status=${word}&order_id=${order.order_id}`;
    assert.equal((await fetch(address)).status, 200);
  };
  // Neither report closes the dispute, nor does the scheduled job after them: the order is still
  // "success Yes" further down.
  await report('SUCCESS');
  await report('FAILED');
  await world.job('recharge');
  // With check_status alone, a staff member learns what the provider says but leaves the dispute
  // open. The same check by the main admin rejects it, which is why the two are called in this
  // order.
  await execute(`UPDATE staff_perms SET perms = '["check_status"]' WHERE user_id = ?`, [staff.id]);
  const check = async (who = mainadmin) => (await admin('recharge_check', { id: order.id }, who)).message;
  assert.equal(await check(staff), 'The provider says success.');
  assert.equal(await state(order), 'success Yes');
  assert.match(await check(), /^The provider says success: dispute rejected/);
  assert.equal(await state(order), 'success Rejected');
  // That it was successful he had read before.
  const newest = "SELECT title FROM app_notif WHERE link LIKE CONCAT('%', ?) ORDER BY id DESC LIMIT 1";
  assert.equal(await fetch_value(newest, [order.order_id]), 'Dispute rejected');
});

test('a dispute that no provider takes reaches the office all the same', async () => {
  // Kept because the first case empties it. It is written back in each round, so that the next
  // complaint, and the one that is taken at the end, have somewhere to go.
  const address = await fetch_value<string>('SELECT dispute_url FROM apis WHERE api_id = 1');
  // No address at all, a connection that breaks off, and a provider that refuses: three causes,
  // with one result for the seller and for the office.
  const untaken = [
    ['9820072000', () => execute("UPDATE apis SET dispute_url = '' WHERE api_id = 1")],
    ['9820072100', () => world.next('one/dispute', 'cut-off')],
    ['9820072200', () => world.next('one/dispute', 'refused')],
  ] as const;
  for (const [number, prepare] of untaken) {
    const order = await sold(number);
    // Only after the sale, so that the order itself is delivered normally and just the complaint
    // meets the obstacle.
    await prepare();
    assert.equal((await raise(order)).message, 'Dispute raised. We will look into it.');
    // This has to follow raise, which waits for the logged outcome; restored earlier, the address
    // could still be found by the complaint in flight.
    await execute('UPDATE apis SET dispute_url = ? WHERE api_id = 1', [address!]);
    const { is_dispute, dispute_untaken } = await listed(order.order_id);
    assert.deepEqual([is_dispute, dispute_untaken], ['Yes', 1], number);
    const { events } = (await admin('recharge_logs', { id: order.id })).results;
    assert.ok(events.some(({ word }: { word?: string }) => word === 'not taken'));
  }
  // The counterpart: a complaint that the provider accepts leaves the mark at 0.
  const taken = await sold('9820072300');
  await raise(taken);
  assert.equal((await listed(taken.order_id)).dispute_untaken, 0);
});

test('an order can be disputed as an older portal writes it', async () => {
  const order = await sold('9820072400');
  // A capital letter in the status and "0" for "no dispute" must neither block the complaint nor
  // show in what the office reads afterwards.
  await execute("UPDATE recharges SET status = 'Success', is_dispute = '0' WHERE id = ?", [order.id]);
  assert.equal((await raise(order)).status, true);
  assert.equal(await state(order), 'success Yes');
});

test('a closed dispute says what the money says', async () => {
  const order = await sold('9820073000');
  await raise(order);
  await admin('recharge_dispute', { id: order.id, decision: 'accept' });
  const seen = [await state(order)];
  // The mark follows each later change of the status. Accepting gives "failed Success", forcing
  // the order to success turns that into "success Rejected", and forcing it to failed brings
  // "failed Success" back.
  for (const status of ['success', 'failed']) {
    assert.equal((await admin('recharge_force', { id: order.id, status })).status, true);
    seen.push(await state(order));
  }
  assert.deepEqual(seen, ['failed Success', 'success Rejected', 'failed Success']);

  const late = await sold('9820073100');
  await raise(late);
  await admin('recharge_dispute', { id: late.id, decision: 'reject' });
  // The simulator is handed the failure as well as the portal. In the first test only the portal
  // received a FAILED report, and the order stayed successful; here the order fails and its
  // rejected dispute turns into Success.
  const control = { provider: 'one', order: late.order_id, status: 'failed' };
  await fetch(`${world.simulators}/callback`, { method: 'POST', body: new URLSearchParams(control) });
  await fetch(`${world.url}/portal_api/callback.php/1?status=FAILED&order_id=${late.order_id}`);
  assert.equal(await state(late), 'failed Success');
});
