import assert from 'node:assert/strict';
import test from 'node:test';
import { start_world, until } from '../../test/world.ts';
import { db_credentials } from '../frame/config.ts';
import { connect_apart } from './connection.ts';

const world = await start_world();
const { mainadmin, retailer, supdistributor } = world.accounts;

test('one account that reads many long lists leaves room for the lists of others', async () => {
  const blocker = await connect_apart(db_credentials());
  await blocker.query('LOCK TABLES recharges WRITE');
  const { distributor } = world.accounts;
  const lists = [1, 2, 3, 4].map(() => world.call('recharge', 'history', {}, distributor));
  try {
    // Until all of them have arrived.
    await new Promise((resolve) => setTimeout(resolve, 500));
    const answer = await world.call('wallet', 'history', {}, retailer);
    assert.equal(answer.status, true, answer.message);
  } finally {
    await blocker.end();
  }
  for (const answer of await Promise.all(lists)) assert.equal(answer.status, true, answer.message);
});

test('slow reports hold up neither a customer nor a change in the console', { timeout: 60_000 }, async () => {
  // While these tables are locked, whatever reads them is as slow as we like.
  const blocker = await connect_apart(db_credentials());
  await blocker.query('LOCK TABLES complaint WRITE, pancard WRITE');
  const blocked = (count: number) =>
    until(async () => {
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
    await blocker.end();
  }
  for (const answer of await Promise.all(reports)) assert.equal(answer.status, true, answer.message);
});
