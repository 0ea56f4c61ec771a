/*
 * Stalls reads with table locks and checks that calls of other users are still answered meanwhile.
 * Each test locks tables through `lock`, starts calls that get stuck there, makes the calls that
 * must get through, and then closes the locking connection so that the stuck ones can finish as
 * well.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { setTimeout as sleep } from 'node:timers/promises';
import { start_world, until } from '../../test/world.ts';
import { db_credentials } from '../frame/config.ts';
import { connect_apart } from './connection.ts';

const world = await start_world();
const { distributor, mainadmin, retailer, supdistributor } = world.accounts;

/** Until it is closed, whatever reads the tables is as slow as we like. */
async function lock(tables: string) {
  // Table locks belong to their connection and fall when it ends. One from the pools would also
  // take a place away from the calls under test.
  const blocker = await connect_apart(db_credentials());
  await blocker.query(`LOCK TABLES ${tables} WRITE`);
  return blocker;
}

test('somebody who searches again and again holds up nobody else’s lists', async () => {
  const blocker = await lock('recharges');
  const searches = Array.from({ length: 30 }, () => world.call('recharge', 'history', {}, distributor));
  try {
    // Gives the searches time to take whatever places they can get before somebody else asks.
    await sleep(300);
    const other = world.call('wallet', 'history', {}, retailer);
    // If five seconds pass first, the race yields undefined and the assertion fails instead of
    // waiting for the lock.
    assert.ok(await Promise.race([other, sleep(5000)]));
  } finally {
    await blocker.end();
  }
  for (const answer of await Promise.all(searches)) assert.equal(answer.status, true, answer.message);
});

test('slow reports hold up neither a customer nor a change in the console', { timeout: 60_000 }, async () => {
  // `lock` appends the last WRITE, so both tables are locked for writing.
  const blocker = await lock('complaint WRITE, pancard');
  const blocked = (count: number) =>
    until(async () => {
      // Looks for sessions stuck at a table lock, so the test goes on when the reports have really
      // reached the database and not after a guessed time. `reads` is a reserved word and needs
      // its quotes.
      const [{ reads }] = await blocker.query(
        `SELECT COUNT(*) AS \`reads\` FROM information_schema.processlist
         WHERE db = DATABASE() AND state LIKE 'Waiting for table%'`,
      );
      return reads >= count || undefined;
    });
  const office = () => world.call('admin', 'dashboard', {}, mainadmin);
  const reports = [office()];
  try {
    await blocked(1);
    assert.equal(
      (await world.call('wallet', 'summary', {}, supdistributor)).http,
      200,
      'one report leaves room',
    );

    for (const _ of [1, 2, 3]) reports.push(office(), world.call('support', 'list', {}, supdistributor));
    await blocked(2);
    const sale = { number: '9830010001', operator: '1', amount: 199, t_pin: retailer.t_pin };
    // These run one after another while the lock is held, so a call that depended on a place taken
    // by the reports would be held up here.
    const others = [
      await world.call('wallet', 'balance', {}, retailer),
      await world.call('user', 'dashboard', {}, retailer),
      await world.call('notify', 'poll', {}, retailer),
      await world.call('recharge', 'history', {}, retailer),
      await world.call('account', 'offers', {}, retailer),
      await world.call('recharge', 'submit', sale, retailer),
      await world.call('admin', 'operator_toggle', { id: 2, active: '0' }, mainadmin),
    ];
    for (const answer of others) assert.equal(answer.status, true, answer.message);
  } finally {
    // Has to come before the reports are awaited, since they need the locked tables to succeed. In
    // `finally`, it also frees them when an assertion above fails.
    await blocker.end();
  }
  for (const answer of await Promise.all(reports)) assert.equal(answer.status, true, answer.message);
});
