/*
 * Tests the book rules on a real database: what they report before and after the books are taken
 * over, and whether they notice repeated debits. The tests share one world and run in order. The
 * first sells through every service and undoes its own damage, and the second doubles the debits
 * that these sales left.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { every_service } from '../test/every-service.ts';
import { start_world } from '../test/world.ts';
import { broken_rules, take_over_books } from './books.ts';
import { connect_apart } from './database/connection.ts';
import { db_credentials } from './frame/config.ts';

const world = await start_world();
const { execute, fetch_all } = world.sql;
const { retailer, second_retailer } = world.accounts;

test('books that were taken over once show only what is lost since', async (t) => {
  const reader = await connect_apart(db_credentials());
  t.after(() => reader.end());
  const old_order = (order_id: string, status: string) =>
    execute(
      `INSERT INTO recharges (order_id, user_id, number, operator_id, amount, debit_amt, date_time, date, time, status)
       VALUES (?, ?, '98', '1', 10, 10, '', CURDATE(), NOW(), ?)`,
      [order_id, retailer.id, status],
    );
  const change = (who: typeof retailer, rupees: number) =>
    execute('UPDATE loginusers SET balance = balance + ? WHERE id = ?', [rupees, who.id]);
  // Writes a ledger row without touching the wallet, as `change` moves the wallet without a row; a
  // test needs both for a movement that balances.
  const row = (reference: string, type: string, rupees: number) =>
    execute(
      `INSERT INTO paymentreq (date_time, user, mode, type, amount, reference, status)
       VALUES (NOW(), ?, 'RECHARGE', ?, ?, ?, 'success')`,
      [retailer.username, type, rupees, reference],
    );
  await old_order('OLD1', 'pending');
  await old_order('OLD2', 'success');
  await change(retailer, 70.1);
  // Keeps the first old order or RT name in each broken rule's text. A rule that names neither
  // gives undefined and fails the comparison.
  const broken = async () => (await broken_rules()).map((words) => /OLD\d|RT\d+/.exec(words)?.[0]);
  assert.deepEqual(await broken(), [retailer.username, 'OLD1', 'OLD2']);

  assert.equal(await take_over_books(reader), true);
  assert.deepEqual(await broken(), []);
  assert.equal(await take_over_books(reader), false);
  // An old order that ends after the takeover must not count as a new offence.
  await execute("UPDATE recharges SET status = 'success' WHERE order_id = 'OLD1'");
  await every_service(world).sell_everything();
  assert.deepEqual(await broken(), []);

  // The old difference must not swallow a new loss, nor an old order a second refund.
  await change(retailer, -70.1);
  await change(second_retailer, 1);
  // Together with the 10 rupees on the wallet below, this refund agrees with the ledger, so only
  // the rule about orders can report OLD2.
  await row('TXNOLD2', 'credit', 10);
  await change(retailer, 10);
  await old_order('OLD3', 'success');
  assert.deepEqual(await broken(), [retailer.username, second_retailer.username, 'OLD2', 'OLD3']);

  // Takes the refund back. For the wallet, -70.1 + 10 + 60.1 gives 0, the state at the takeover.
  await row('TXNOLD2', 'debit', 10);
  await change(retailer, 60.1);
  await change(second_retailer, -1);
  await execute("DELETE FROM recharges WHERE order_id = 'OLD3'");
});

test('a sale of any service that was debited again is found', async () => {
  // Begins at FROM, so the same condition serves the list of sales and the copying of their
  // debits.
  const debits = `FROM paymentreq WHERE user = '${retailer.username}' AND type = 'debit'`;
  // A policy is known by its first debit alone, whose `orderid` no other can have.
  const sales = await fetch_all<{ reference: string }>(
    `SELECT reference ${debits} AND reference NOT LIKE '%OLD%' AND mode <> 'INSURANCEPOLICY'`,
  );
  // Without enough sales the comparison below would pass with nothing tested.
  assert.ok(sales.length > 10);
  await execute(
    `INSERT INTO paymentreq (date_time, user, mode, type, amount, reference, status, remark)
     SELECT date_time, user, mode, type, amount, reference, status, 'Again' ${debits}`,
  );
  const broken = (await broken_rules()).join();
  // Runs before the assertion, so the copies are gone even when that fails.
  await execute("DELETE FROM paymentreq WHERE remark = 'Again'");
  assert.deepEqual(
    sales.filter(({ reference }) => !broken.includes(reference.replace(/^TXN/, ''))),
    [],
  );
});
