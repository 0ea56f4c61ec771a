/*
 * Submits recharges in a started test world and checks the rows that they leave in order_attempts.
 * One case reads the rows after a submit, one writes them by hand to see how cron then settles the
 * order, and one lets make_tables build them from an order's log. All share one database, so each
 * order gets a phone number of its own.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { recharge_helpers } from '../../test/recharges.ts';
import { start_world } from '../../test/world.ts';
import { connect_apart } from '../database/connection.ts';
import { make_tables } from '../database/tables.ts';
import { db_credentials } from '../frame/config.ts';
import { receivers } from './attempts.ts';

const world = await start_world();
const { execute, fetch_all } = world.sql;
const { ask_at, cron, make_older, order_by_id, submit } = await recharge_helpers(world);

/**
 * A row whose outcome is still open comes out as null, because CONCAT with NULL gives NULL.
 */
const outcomes = async (order_id: string) =>
  (
    await fetch_all(
      "SELECT CONCAT(api_id, ' ', outcome) AS said FROM order_attempts WHERE order_id = ? ORDER BY id",
      [order_id],
    )
  ).map(({ said }) => said);

test('each provider that gets an order leaves a row', async () => {
  for (const [number, rows] of [
    ['9820081000', ['1 answered']],
    ['9820081092', ['1 refused', '2 answered']],
    ['9820081091', ['1 refused', '2 answered']],
    ['9820081095', ['1 silent']],
  ] as const) {
    if (number.endsWith('95')) await world.next('one', 'cut-off');
    const { order_id } = (await submit(number)).results;
    assert.deepEqual(await outcomes(order_id), rows, number);
  }
});

test('an order whose settlement broke off gets its money back unless somebody may have delivered it', async () => {
  await ask_at('');
  for (const [index, [outcomes, end]] of (
    [
      [['unsent'], 'failed'],
      [['refused', 'unsent'], 'failed'],
      [['refused', null], 'pending'],
      [['silent', 'unsent'], 'pending'],
      [['answered'], 'pending'],
      // The service stopped during the first call.
      [[], 'pending'],
    ] as const
  ).entries()) {
    const { order_id } = (await submit(`9820082${index}93`)).results;
    // Only the rows inserted below may decide. With none at all, MIN gives NULL, which is not 1,
    // so the order stays pending.
    await execute('DELETE FROM order_attempts WHERE order_id = ?', [order_id]);
    // An open outcome counts as 0: 'refused' and null give MIN(1, 0) = 0, so somebody may still
    // deliver.
    for (const outcome of outcomes)
      await execute(
        'INSERT INTO order_attempts (order_id, api_id, began_at, outcome) VALUES (?, 1, NOW(), ?)',
        [order_id, outcome],
      );
    await make_older(order_id);
    await cron();
    assert.equal((await order_by_id(order_id))?.status, end, String(outcomes));
  }
  await ask_at();
});

test('an order that waits since an earlier release counts as sent to everybody whom its log names', async () => {
  const { order_id } = (await submit('9820083093')).results;
  await execute('DELETE FROM order_attempts');
  const log =
    'Simulated One Recharge Request - not sent\n[resend api 1] -> [resend api 2] 2026-01-01 10:00:00';
  await execute('UPDATE recharges SET api_id = 2, request_log = ? WHERE order_id = ?', [log, order_id]);
  const connection = await connect_apart(db_credentials());
  // The second start must add nothing: the log names 1 and 2, and two rows remain.
  for (const _ of ['a first start', 'a second one']) await make_tables(connection);
  await connection.end();
  assert.deepEqual([...(await receivers(order_id))].sort(), [1, 2]);
  assert.equal((await outcomes(order_id)).length, 2);
});
