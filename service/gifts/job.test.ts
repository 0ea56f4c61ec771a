/*
 * Runs the gift job over orders that Hubble leaves open and checks which ones it asks about, and
 * in what order.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { gift_counter } from '../../test/gifts.ts';
import { start_world } from '../../test/world.ts';

const world = await start_world();
const { buy, age, state_of } = gift_counter(world);
const { execute } = world.sql;

async function open_order(amount: number, seconds: number): Promise<string> {
  const { order_id } = (await buy(amount)).results;
  await age(order_id, seconds);
  return order_id;
}

/**
 * The id at the start of a result line names the order asked about; other lines, such as the
 * wallet's, give no match and drop out.
 */
const asked = async (): Promise<string[]> =>
  (await world.job('gift')).results.gift.flatMap((line: string) => /^GC\w+/.exec(line) ?? []);

test('an order about which nobody answers is asked about again', async () => {
  for (const status of ['processing', 'sending']) {
    const order_id = await open_order(198, 3 * 86_400);
    await execute('UPDATE gift_orders SET status = ? WHERE order_id = ?', [status, order_id]);
    await world.next('hubble', 'cut-off', 2);
    await asked();
    await world.next('hubble', '');
    await execute('UPDATE gift_orders SET asked_at = asked_at - INTERVAL 1 HOUR');
    await asked();
    assert.equal(await state_of(order_id), 'success', status);
  }
});

test('the job asks about ten orders until they end, however old, and first about those unasked for longest', async () => {
  const stuck = [await open_order(199, 3 * 86_400)];
  while (stuck.length < 10) stuck.push(await open_order(199, 7200));
  const newer = await open_order(198, 3600);

  assert.deepEqual(await asked(), stuck);
  // Ten orders fill the first run. They then carry a fresh asked_at, while the eleventh still
  // counts from its creation an hour ago, so it comes first and the last of the ten waits.
  assert.deepEqual(await asked(), [newer, ...stuck.slice(0, 9)]);
  assert.equal(await state_of(newer), 'success');
});
