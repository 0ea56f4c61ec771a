/*
 * Sends money between demo accounts through the team's transfer action and checks the answers, the
 * rows in `paymentreq` and the resulting balances. The tests share one world and run in order, so
 * the balance that one leaves is the starting point of the next. Several of them start calls at
 * the same time, to see that locks, repeated attempts and the question about doubles hold when
 * requests overlap.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { moved_by } from '../../../test/money.ts';
import type { ReadyAccount } from '../../../test/template.ts';
import { somebody_waits, start_world, until } from '../../../test/world.ts';
import { broken_rules } from '../../books.ts';
import { lock_user } from '../../money/ledger.ts';

const world = await start_world();
const { mainadmin, supdistributor, distributor, retailer, apipartner } = world.accounts;
const { atomic, execute, fetch_all, fetch_value } = world.sql;

const send = (giver: ReadyAccount, { id }: ReadyAccount, amount: unknown, t_pin = giver.t_pin) =>
  world.call('team', 'transfer', { user_id: id, amount, t_pin }, giver);

test('a transfer is two rows under one reference, and a text message to the giver', async () => {
  // The backup balance shows which figure is meant where: the answer gives 63399.50 without it,
  // the text message 63499.5 with it.
  await execute('UPDATE loginusers SET backup_balance = 100 WHERE id = ?', [distributor.id]);
  // The amount is rounded to whole paise, so 1500.499 becomes 1500.50.
  const { message, results } = await send(distributor, retailer, '1500.499');
  const { reference, balance } = results;
  assert.deepEqual([message, balance], ['Rs.1500.5 Credit Successfully!', '63399.50']);
  const rows = await fetch_all(
    'SELECT user, bank, type, amount, orderid, remark FROM paymentreq WHERE reference = ? ORDER BY id',
    [reference],
  );
  // The values come in the order of the SELECT. Only the giver's row carries the reference as its
  // `orderid`; the receiver's has null there.
  assert.deepEqual(rows.map(Object.values), [
    ['DT1000001', 'RT1000001', 'debit', '1500.50', reference, 'Transfer to RT1000001 - RAVI JADHAV'],
    ['RT1000001', 'DT1000001', 'credit', '1500.50', null, 'Transfer from DT1000001 - SUNITA PAWAR'],
  ]);
  const { text } = await until(async () => (await world.messages(distributor.mobile_no))[0]);
  assert.match(text, new RegExp(`Rs.1500.5 was .* ${reference}. Balance Rs.63499.5.$`));

  // Tears the pair apart to prove that the check of the books notices it. The reference is put
  // back afterwards.
  await execute("UPDATE paymentreq SET reference = 'TXNLOST' WHERE reference = ? AND type = 'credit'", [
    reference,
  ]);
  assert.match((await broken_rules()).join(), new RegExp(`exactly one credit.*${reference}`));
  await execute("UPDATE paymentreq SET reference = ? WHERE reference = 'TXNLOST'", [reference]);
});

test('a refused transfer moves nothing', async () => {
  const rows = () => fetch_value('SELECT COUNT(*) FROM paymentreq');
  const before = await rows();
  // 0.004 rounds to nothing, and the last amount is one paisa above the 500000 that the next test
  // sends.
  for (const amount of [0, -5, '0.004', 'much', 500_000.01])
    assert.equal((await send(mainadmin, retailer, amount)).code, 'BAD_AMOUNT', String(amount));
  assert.equal((await send(distributor, retailer, 1, '0000')).code, 'BAD_PIN');
  assert.equal((await send(distributor, distributor, 1)).code, 'NOT_FOUND');
  // One paisa more than the first test left him. The backup balance of 100 would cover it, so it
  // is not counted.
  assert.equal((await send(distributor, retailer, '63399.51')).code, 'LOW_BALANCE');
  assert.equal((await send(apipartner, retailer, 1)).message, 'Not allowed.');
  assert.equal(await rows(), before);
});

test('the administrator sends to anybody, also what he does not have', async () => {
  await send(mainadmin, retailer, 500_000);
  const { results } = await send(mainadmin, retailer, 500_000);
  // He began with 550000, and twice 500000 takes him below zero.
  assert.equal(results.balance, '-450000.00');
  assert.deepEqual(await moved_by(results.reference), { ADMIN: '-500000.00', RT1000001: '500000.00' });
});

test('of two transfers at once that the wallet covers only singly, one moves', async () => {
  // The wallet holds 63399.50, enough for one transfer of 40000 but not for 80000.
  const both = await Promise.all(
    [retailer, world.accounts.second_retailer].map((shop) => send(distributor, shop, 40_000)),
  );
  assert.deepEqual(both.map(({ code }) => code ?? 'moved').sort(), ['LOW_BALANCE', 'moved']);
});

test('an attempt whose answer was lost moves its money once, however often it comes again', async () => {
  const again = (amount: number, giver = supdistributor) =>
    world.call(
      'team',
      'transfer',
      { user_id: distributor.id, amount, t_pin: giver.t_pin, attempt: 'a' },
      giver,
    );
  // Two calls overlap and a third comes after them, so both a running and a finished attempt are
  // met again.
  const answers = [...(await Promise.all([again(7), again(7)])), await again(7)];
  const [{ reference, balance }] = answers.map(({ results }) => results);
  for (const { results } of answers)
    assert.deepEqual([results.reference, results.balance], [reference, balance]);
  assert.deepEqual(new Set(answers.map(({ message }) => message)), new Set(['Rs.7 Credit Successfully!']));
  assert.deepEqual(await moved_by(reference), { SD1000001: '-7.00', DT1000001: '7.00' });
  // The same attempt name with another amount or from another giver is a transfer of its own.
  for (const other of [await again(8), await again(7, mainadmin)])
    assert.notEqual(other.results.reference, reference);
});

test('the same sum to the same user is asked about for an hour, of two calls at once the second', async () => {
  const again = (fields = {}) =>
    world.call(
      'team',
      'transfer',
      { user_id: distributor.id, amount: 9, t_pin: supdistributor.t_pin, asks: 1, ...fields },
      supdistributor,
    );
  const both = await Promise.all([again(), again()]);
  assert.deepEqual(both.map(({ code }) => code ?? 'moved').sort(), ['DOUBT', 'moved']);
  // The question itself is the key: sent back as `sure`, its text lets the same transfer through.
  const { message: sure } = await again();
  assert.match(sure, /^Already done: Rs\.9 at \d\d:\d\d:\d\d [AP]M\. Go on only if you want it twice\.$/);
  for (const free of [{ sure }, { amount: 10 }, { asks: '' }])
    assert.equal((await again(free)).status, true, JSON.stringify(free));
  // Every transfer of 9 is moved back, since a single recent one would raise the question again.
  await execute('UPDATE paymentreq SET date_time = date_time - INTERVAL 1 HOUR WHERE amount = 9');
  assert.equal((await again()).status, true);
});

test('a transfer that waits for the receiver’s sale does not hold the wallet which that sale pays next', async () => {
  const { sending } = await atomic(async () => {
    await lock_user(distributor);
    const sending = send(supdistributor, distributor, 10);
    await somebody_waits(world);
    // NOWAIT fails at once if the row is locked, so this line passes only when the waiting
    // transfer has not yet taken the giver's wallet.
    await fetch_value('SELECT id FROM loginusers WHERE id = ? FOR UPDATE NOWAIT', [supdistributor.id]);
    // Wrapped in an object, because a bare promise would be waited for before the transaction
    // ends, while the transfer waits for the lock which that end releases.
    return { sending };
  });
  assert.equal((await sending).status, true);
});
