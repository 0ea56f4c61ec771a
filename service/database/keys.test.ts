import assert from 'node:assert/strict';
import test from 'node:test';
import { start_world } from '../../test/world.ts';
import { db_credentials } from '../frame/config.ts';
import { connect_apart } from './connection.ts';
import { add_key, duplicates, key_words, missing_keys } from './keys.ts';

const world = await start_world();

test('a database of an older portal is told which keys it lacks and what stands in their way', async (t) => {
  const connection = await connect_apart(db_credentials());
  t.after(() => connection.end());
  assert.deepEqual(await missing_keys(connection), []);
  await connection.query('ALTER TABLE paymentreq DROP KEY uq_pr_orderid, DROP KEY idx_pr_user_sums');
  const { retailer } = world.accounts;
  for (const _ of [1, 2])
    await connection.query(
      `INSERT INTO paymentreq (date_time, user, mode, type, amount, orderid, status)
       VALUES (NOW(), ?, 'ONLINE', 'credit', 5, 'TWICE', 'failed')`,
      [retailer.username],
    );
  const [key, index] = await missing_keys(connection);
  assert.equal(key_words(key!), 'paymentreq (orderid)');
  assert.equal(key_words(index!), 'paymentreq (user, date_time, id, status, mode, type, amount)');
  await add_key(connection, index!);
  assert.deepEqual(await duplicates(connection, key!), [{ orderid: 'TWICE', times: 2 }]);
  await assert.rejects(add_key(connection, key!));
  await connection.query("DELETE FROM paymentreq WHERE orderid = 'TWICE'");
  await add_key(connection, key!);
  assert.deepEqual(await missing_keys(connection), []);
});

test('reports work before their keys are added', async () => {
  await world.sql.execute('ALTER TABLE recharges DROP KEY idx_rc_date_sums');
  await world.sql.execute('ALTER TABLE paymentreq DROP KEY idx_pr_date_sums, DROP KEY idx_pr_mode_sums');
  for (const action of ['recharges', 'dashboard', 'ledger_report']) {
    const { status, message } = await world.call('admin', action, {}, world.accounts.mainadmin);
    assert.equal(status, true, message);
  }
});
