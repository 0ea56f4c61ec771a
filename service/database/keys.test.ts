/*
 * Takes keys away from a database, or eases them for an older portal, and checks that
 * `missing_keys` names what is lacking and `add_key` brings it back. The tests share one database
 * and build on its state: the first two end with no key missing, the last one leaves some dropped.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { start_world } from '../../test/world.ts';
import { db_credentials } from '../frame/config.ts';
import { connect_apart } from './connection.ts';
import { add_key, duplicates, empty_nothing, key_words, missing_keys } from './keys.ts';

const world = await start_world();

test('a database is told which keys it lacks and what stands in their way', async (t) => {
  const connection = await connect_apart(db_credentials());
  t.after(() => connection.end());
  const missing = () => missing_keys(connection, false);
  assert.deepEqual(await missing(), []);
  await connection.query('ALTER TABLE paymentreq DROP KEY uq_pr_orderid, DROP KEY idx_pr_user_sums');
  const { retailer } = world.accounts;
  // Both rows fit in only because the unique key is gone, and then they keep it from coming back.
  for (const _ of [1, 2])
    await connection.query(
      `INSERT INTO paymentreq (date_time, user, mode, type, amount, orderid, status)
       VALUES (NOW(), ?, 'ONLINE', 'credit', 5, 'TWICE', 'failed')`,
      [retailer.username],
    );
  // The keys come in the order of the table files, whatever the order in which they were dropped.
  const [key, index] = await missing();
  assert.equal(key_words(key!), 'paymentreq (orderid)');
  assert.equal(key_words(index!), 'paymentreq (user, date_time, id, status, mode, type, amount)');
  await add_key(connection, index!);
  // `times` is a plain 2 because the driver is told to give big integers as numbers.
  assert.deepEqual(await duplicates(connection, key!), [{ orderid: 'TWICE', times: 2 }]);
  await assert.rejects(add_key(connection, key!));
  await connection.query("DELETE FROM paymentreq WHERE orderid = 'TWICE'");
  await add_key(connection, key!);
  assert.deepEqual(await missing(), []);
});

test('beside an older portal the keys refuse nothing of its own, and become strict when it is gone', async (t) => {
  const connection = await connect_apart(db_credentials());
  t.after(() => connection.end());
  const add_missing = async (older_portal: boolean) => {
    const missing = await missing_keys(connection, older_portal);
    for (const key of missing) {
      // Has to come before the key is added: '' in two rows would make a unique key fail, while
      // NULL may repeat.
      await empty_nothing(connection, key);
      await add_key(connection, key);
    }
    assert.deepEqual(await missing_keys(connection, older_portal), []);
    return missing.map(key_words).toSorted();
  };
  const writes = (table: string, columns: string, ...values: string[]) =>
    connection.query(`INSERT INTO ${table} (${columns}) VALUES ${values.map((row) => `(${row})`).join()}`);

  // One of that portal's own stays, whatever it refuses.
  await connection.query('ALTER TABLE findpan DROP KEY uq_fp_order, ADD UNIQUE KEY theirs (order_id, ours)');
  // `theirs` already covers (order_id, ours), so findpan lacks nothing while the portal is there.
  // It does not satisfy the strict (order_id), which is therefore added further down.
  const eased = await add_missing(true);
  assert.ok(eased.includes('loginusers (mobile_no)') && eased.includes('recharges (order_id, ours)'));
  assert.ok(!eased.some((key) => /findpan|username/.test(key)));
  // Makes the column refuse NULL, so that two accounts without an address both hold ''. They may
  // stay when the keys become strict: for a unique key on one such column, `empty_nothing` first
  // allows NULL and then puts it in place of ''.
  await connection.query("ALTER TABLE loginusers MODIFY email_id VARCHAR(254) NOT NULL DEFAULT ''");
  await writes(
    'loginusers',
    'username, usertype, email_id',
    "'OLD1', 'retailer', ''",
    "'OLD2', 'retailer', ''",
  );
  await writes('kyc_users', 'user_id', '7777', '7777');
  const order =
    'order_id, user_id, number, operator_id, amount, debit_amt, date_time, date, time, status, ours';
  const sold = (ours: string) => `'', 7777, '98', '1', 0, 0, '', CURDATE(), NOW(), 'failed', ${ours}`;
  // NULL in `ours` exempts a row from the unique key (order_id, ours), so '' may repeat here. In
  // the next statement the pair ('', 1) stands twice and is refused.
  await writes('recharges', order, sold('NULL'), sold('NULL'));
  await assert.rejects(writes('recharges', order, sold('1'), sold('1')), /Duplicate/);
  await assert.rejects(writes('loginusers', 'username, usertype', "'OLD1', 'retailer'"), /Duplicate/);

  await connection.query("DELETE FROM recharges WHERE order_id = ''");
  // 7777 is not empty, so `empty_nothing` would leave it standing twice, and a unique key on it
  // could not be added.
  await connection.query('DELETE FROM kyc_users WHERE user_id = 7777');
  // `key_words` does not tell whether a key is unique, so one that was only made plain reads the
  // same in both lists. Those that had `ours` added lose it again, which can change the order,
  // hence the sorting.
  assert.deepEqual(
    await add_missing(false),
    [...eased.map((key) => key.replace(', ours', '')), 'findpan (order_id)'].toSorted(),
  );
  await connection.query("DELETE FROM loginusers WHERE username LIKE 'OLD_'");
});

// `hint` remembers a key once it is found, so these are dropped before a report asks for them; for
// a missing key it returns nothing, and the query runs unforced. They are not put back, which is
// why this test comes last.
test('reports work before their keys are added', async () => {
  await world.sql.execute('ALTER TABLE recharges DROP KEY idx_rc_date_sums');
  await world.sql.execute('ALTER TABLE paymentreq DROP KEY idx_pr_date_sums, DROP KEY idx_pr_mode_sums');
  for (const action of ['recharges', 'dashboard', 'ledger_report']) {
    const { status, message } = await world.call('admin', action, {}, world.accounts.mainadmin);
    assert.equal(status, true, message);
  }
});
