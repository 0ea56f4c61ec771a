/*
 * Reshapes the tables as another portal might have made them, runs the statements that
 * `column_faults` gives, and checks that no fault is left and everything can be sold.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { every_service } from '../../test/every-service.ts';
import { newcomer } from '../../test/newcomer.ts';
import { start_world } from '../../test/world.ts';
import { db_credentials } from '../frame/config.ts';
import { column_faults } from './column-faults.ts';
import { connect_apart } from './connection.ts';
import { present_columns } from './present-columns.ts';

const world = await start_world();

test('where an older portal made its tables in its own way, the statements that we give let everything be sold', async (t) => {
  const connection = await connect_apart(db_credentials());
  t.after(() => connection.end());
  const columns = await present_columns(connection);
  const tables = 'loginusers paymentreq recharges ekycpancard findpan pancard couponreq'.split(' ');
  for (const table of tables) {
    // These columns lose their defaults, and `theirs` is one that our rows never name, so strict
    // mode would refuse those rows.
    const filled = columns.filter(
      (column) => column.in_table === table && column.nullable === 'NO' && column.standard !== null,
    );
    const changes = filled.map(({ name }) => `ALTER COLUMN ${name} DROP DEFAULT`);
    await connection.query(`ALTER TABLE ${table} ${changes.join(', ')}, ADD COLUMN theirs DATE NOT NULL`);
  }
  // An `order_id` of 12 characters is under the 28 that must stay whole, and `response_log` is now
  // missing.
  await connection.query(
    'ALTER TABLE recharges MODIFY order_id VARCHAR(12) NOT NULL, DROP COLUMN response_log',
  );
  await connection.query('ALTER TABLE loginusers MODIFY balance DOUBLE NULL DEFAULT 0');

  const faults = await column_faults(connection);
  // `loginusers` comes twice: once for its columns without a default, once for the inexact DOUBLE
  // balance. The rest follow the order of `USES`.
  assert.deepEqual(
    faults.map((fault) => / ALTER TABLE (\w+) /.exec(fault)?.[1]),
    ['loginusers', ...tables],
  );
  // Only the SQL after the explanation is run.
  for (const fault of faults) await connection.query(fault.replace(/^.*until this has run: /, ''));
  assert.deepEqual(await column_faults(connection), []);

  await newcomer();
  await every_service(world).sell_everything();
});
