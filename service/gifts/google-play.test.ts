/*
 * Runs recharges with Hubble as the main provider and a simulated one as the backup, and checks
 * who got each order, what code came back and how open orders end. The amount picks how the
 * simulated Hubble behaves: 100 succeeds, 191 is refused, 192 leaves no record, 194 fails later,
 * 196 and 198 succeed later, and 199 stays open until a test sets its status. The tests share one
 * world, so one that changes an address, a switch or a route puts it back before it ends.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { gift_counter } from '../../test/gifts.ts';
import { company_that_says } from '../../test/own-company.ts';
import { start_world, until } from '../../test/world.ts';
import { local_config } from '../frame/config.ts';
import { receivers } from '../routing/attempts.ts';
import { hrc_apply, hrc_codes } from '../routing/hubble/recharge.ts';
import type { Order } from '../routing/orders.ts';

const world = await start_world();
const { retailer, second_retailer } = world.accounts;
const { execute, fetch_one } = world.sql;
const { admin, at_hubble } = gift_counter(world);
const hubble = (await admin('hubrech_state')).results.api_id;
const had_by_hubble = async ({ order_id }: { order_id: string }) => (await receivers(order_id)).has(hubble);

let customer = 9_876_500_000;

async function recharge(amount: number) {
  customer += 100;
  const fields = { number: String(customer), operator: '12', amount, t_pin: retailer.t_pin };
  const { results } = await world.call('recharge', 'submit', fields, retailer);
  return {
    ...results,
    row: (await fetch_one<Order>('SELECT * FROM recharges WHERE order_id = ?', [results.order_id]))!,
  };
}

const status = async (order_id: string) =>
  (await world.call('recharge', 'status', { order_id }, retailer)).results;

/**
 * Only the call events count; each becomes provider and word, such as "Hubble: FAILED", so the
 * list shows who was tried and in what order.
 */
const story = async ({ id }: Order) =>
  (await admin('recharge_logs', { id })).results.events
    .filter(({ kind }: { kind: string }) => kind === 'call')
    .map(({ provider, word }: Record<string, string>) => `${provider}: ${word}`);

test('a code is bought from Hubble, stored sealed, and erased by no later answer', async () => {
  const { state, codes, order_id, row } = await recharge(100);
  assert.deepEqual([state, codes], ['success', (await at_hubble(order_id)).vouchers]);
  assert.ok(
    !JSON.stringify([row, await fetch_one('SELECT * FROM hubble_recharge')]).includes(codes[0].cardPin),
  );
  assert.deepEqual(await story(row), ['Hubble: SUCCESS']);
  // A later success without vouchers must leave the stored code as it is, and hrc_codes gives
  // another retailer's id an empty list.
  await hrc_apply(order_id, retailer.id, { status: 'SUCCESS', vouchers: [] });
  assert.deepEqual((await status(order_id)).codes, codes);
  assert.deepEqual(await hrc_codes(order_id, second_retailer.id), []);
});

test('whoever decides a dispute about a code sees that it was delivered', async () => {
  const { order_id, row } = await recharge(100);
  await execute('UPDATE recharges SET time = time - INTERVAL 6 MINUTE WHERE id = ?', [row.id]);
  assert.equal((await world.call('recharge', 'dispute', { id: row.id }, retailer)).status, true);
  const seen = await until(async () => {
    const [listed] = (await admin('recharges', { search_input: order_id })).results;
    return listed.dispute_untaken ? listed : undefined;
  });
  assert.deepEqual([seen.is_dispute, seen.has_code], ['Yes', 1]);
});

test('what Hubble refuses or never gets goes to the backup; what is unclear does not', async () => {
  const refused = await recharge(191);
  assert.deepEqual(
    [refused.state, await story(refused.row)],
    ['success', ['Hubble: Error', 'Simulated One: SUCCESS']],
  );
  assert.ok(await had_by_hubble(refused));

  const { addresses } = local_config();
  // This failure names no order, yet it is clear enough for the backup to be tried.
  const unnumbered = await company_that_says(() => '{"status":"FAILED","failureReason":"Out of stock"}');
  // This works because local_config returns the same object each time; the spread keeps the other
  // addresses, and the saved ones go back before the assertion.
  Object.assign(local_config(), { addresses: { ...(addresses as object), hubble: unnumbered.address } });
  const failed = await recharge(100);
  Object.assign(local_config(), { addresses });
  unnumbered.close();
  assert.deepEqual(await story(failed.row), ['Hubble: FAILED', 'Simulated One: SUCCESS']);

  await admin('hubrech_power', { on: '0' });
  const skipped = await recharge(100);
  await admin('hubrech_power', { on: '1' });
  assert.deepEqual(await story(skipped.row), ['Hubble: Not sent', 'Simulated One: SUCCESS']);
  // While switched off, Hubble appears in the log as not sent and is missing from receivers; the
  // refused order above does count as received.
  assert.ok(!(await had_by_hubble(skipped)));

  // None of these may go to the backup: Hubble might still deliver, and the recharge would then be
  // bought twice.
  const unclear = [await recharge(192), await recharge(196), await recharge(198)];
  assert.deepEqual(
    unclear.map(({ state }) => state),
    ['pending', 'pending', 'pending'],
  );
  // Aged by ten minutes, the orders are asked about by the job: 196 and 198 get their code, while
  // 192, of which Hubble has no record, stays pending and fails only when it is a day older.
  await execute("UPDATE recharges SET time = time - INTERVAL 10 MINUTE WHERE status = 'pending'");
  await world.job('recharge');
  const ends = await Promise.all(unclear.map(({ order_id }) => status(order_id)));
  assert.deepEqual(
    ends.map((end) => [end.status, end.codes?.length]),
    [
      ['pending', undefined],
      ['success', 1],
      ['success', 1],
    ],
  );
  // Hubble has no record of the first one.
  await execute("UPDATE recharges SET time = time - INTERVAL 1 DAY WHERE status = 'pending'");
  await world.job('recharge');
  assert.equal((await status(unclear[0]!.order_id)).status, 'failed');
});

test('an order that the office made successful still gets its code, or fails, when no webhook comes', async () => {
  const orders = [await recharge(196), await recharge(194)];
  for (const { row } of orders) {
    const decision = { id: row.id, status: 'success', t_pin: world.accounts.mainadmin.t_pin };
    assert.equal((await admin('recharge_force', decision)).status, true);
  }
  // The office's word does not end the matter: the job still asks about both, fetches the code of
  // 196 and turns the forced success of 194 into a failure.
  await execute("UPDATE recharges SET time = time - INTERVAL 10 MINUTE WHERE status = 'success'");
  await world.job('recharge');
  const ends = await Promise.all(orders.map(({ order_id }) => status(order_id)));
  assert.deepEqual(
    ends.map((end) => [end.status, end.codes?.length]),
    [
      ['success', 1],
      ['failed', undefined],
    ],
  );
});

test('the webhook settles a recharge either way', async () => {
  for (const [word, end] of [
    ['SUCCESS', 'success'],
    ['CANCELLED', 'failed'],
  ]) {
    const { order_id } = await recharge(199);
    await world.control('/hubble-order', { order: order_id, status: word });
    assert.equal((await status(order_id)).status, end);
  }
  const { order_id } = await recharge(100);
  await execute('UPDATE recharges SET time = time - INTERVAL 11 DAY WHERE order_id = ?', [order_id]);
  await world.control('/hubble-order', { order: order_id, status: 'REVERSED' });
  assert.equal((await status(order_id)).status, 'success');
});

test('a failure that overtakes the answer to the order refunds nothing: the backup has not had its turn', async () => {
  // Not awaited, because the failure has to arrive while the submit call is still open; the loop
  // below waits until Hubble has the order and takes its reference from there.
  const late = recharge(297);
  const sent = await until(async () =>
    (await world.look('/hubble-orders')).find(({ amount }: { amount: number }) => amount === 297),
  );
  await world.control('/hubble-order', { order: sent.referenceId, status: 'FAILED' });
  assert.equal((await late).state, 'success');
});

test('setting up twice adds nothing, and going back restores both former providers', async () => {
  const route = async (fields: object) => {
    await admin('hubrech_route', fields);
    const [{ main, backup }] = (await admin('hubrech_state')).results.operators;
    return `${main}, ${backup}`;
  };
  assert.equal((await admin('hubrech_setup')).results.api_id, hubble);
  // Hubble is already the main provider here, so route_to_hubble returns early and leaves the
  // saved former backup alone; overwriting it would lose Simulated Two, which going back needs.
  assert.equal(await route({}), 'Hubble, Simulated One');
  assert.equal(await route({ back: '1' }), 'Simulated One, Simulated Two');
  assert.equal(await route({}), 'Hubble, Simulated One');
});
