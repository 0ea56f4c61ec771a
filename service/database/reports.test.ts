import assert from 'node:assert/strict';
import { request } from 'node:http';
import test from 'node:test';
import { setTimeout as sleep } from 'node:timers/promises';
import { at_sign_in } from '../../test/sign-in.ts';
import { start_world, until } from '../../test/world.ts';
import { shown_caller } from '../accounts/sign-in/shown-token.ts';
import { db_credentials } from '../frame/config.ts';
import { new_token } from '../frame/passwords.ts';
import { new_request, within } from '../frame/request.ts';
import { connect_apart } from './connection.ts';
import { as_one_reader } from './reports.ts';

const world = await start_world();
const { apipartner, distributor, mainadmin, retailer, second_retailer, supdistributor } = world.accounts;

/** Until it is closed, whatever reads the table is as slow as we like. */
async function lock(table: string) {
  const blocker = await connect_apart(db_credentials());
  await blocker.query(`LOCK TABLES ${table} WRITE`);
  return blocker;
}

/** Whether an answer comes within these seconds. */
const comes_within = async (seconds: number, answer: Promise<unknown>) =>
  Boolean(await Promise.race([answer, sleep(seconds * 1000)]));

test('a few members who read many long lists leave room for the lists of others, and for the office', async () => {
  const blocker = await lock('recharges');
  const members = [distributor, second_retailer, supdistributor, apipartner];
  const lists = [...members, ...members].map((who) => world.call('recharge', 'history', {}, who));
  try {
    // Until all of them have arrived.
    await sleep(500);
    const others = [
      world.call('wallet', 'history', {}, retailer),
      world.call('admin', 'kyc_list', {}, mainadmin),
    ];
    assert.ok(await comes_within(5, Promise.all(others)));
  } finally {
    await blocker.end();
  }
  for (const answer of await Promise.all(lists)) assert.equal(answer.status, true, answer.message);
});

test('a long list is read once while no other one is', async () => {
  const blocker = await lock('recharges');
  const list = world.call('recharge', 'history', {}, distributor);
  try {
    await sleep(1500);
    const [{ ms }] = await blocker.query(
      `SELECT MAX(time_ms) AS ms FROM information_schema.processlist
         WHERE db = DATABASE() AND state LIKE 'Waiting for table%'`,
    );
    assert.ok(ms > 1200, `It began anew ${ms} ms ago`);
  } finally {
    await blocker.end();
  }
  assert.equal((await list).status, true);
});

test('a shop that opens its first screen again and again holds up no sale', async () => {
  const blocker = await lock('gift_orders');
  const screens = Array.from({ length: 10 }, () => world.call('user', 'dashboard', {}, second_retailer));
  const sale = { number: '9830010002', operator: '1', amount: 199, t_pin: retailer.t_pin };
  try {
    await sleep(300);
    assert.ok(await comes_within(5, world.call('recharge', 'submit', sale, retailer)));
  } finally {
    await blocker.end();
  }
  for (const answer of await Promise.all(screens)) assert.equal(answer.status, true, answer.message);
});

test('members whose statements wait for a row leave a connection to all others', async () => {
  const members = [apipartner, distributor, supdistributor];
  const notices = await Promise.all(
    members.map(({ id }) =>
      world.sql.insert("INSERT INTO app_notif (user_id, title, body, created_at) VALUES (?, '', '', NOW())", [
        id,
      ]),
    ),
  );
  const hold = async (held: number[]) => {
    const blocker = await connect_apart(db_credentials());
    await blocker.query('START TRANSACTION');
    await blocker.query('SELECT id FROM app_notif WHERE id IN (?) FOR UPDATE', [held]);
    return blocker;
  };
  // One after the other, and then all together: by now it is known that this may take long for them.
  for (const some of [...members.map((member) => [member]), members]) {
    const blocker = await hold(notices);
    const waiting = some.flatMap((member) => {
      const id = notices[members.indexOf(member)];
      return Array.from({ length: 10 }, () => world.call('notify', 'delete', { id }, member));
    });
    try {
      await sleep(300);
      assert.ok(await comes_within(1, world.call('user', 'profile', {}, retailer)), `${some.length}`);
    } finally {
      await blocker.end();
    }
    await Promise.all(waiting);
  }
});

test('what takes long although nobody has called it a report leaves connections to all others', async () => {
  const blocker = await lock('recharges');
  const members = [distributor, second_retailer, supdistributor];
  const asked = { number: '9830010005', operator: '1', amount: 199 };
  const quotes = members.flatMap((who) =>
    Array.from({ length: 10 }, () => world.call('recharge', 'quote', asked, who)),
  );
  try {
    await sleep(300);
    assert.ok(await comes_within(3, world.call('user', 'profile', {}, retailer)));
  } finally {
    await blocker.end();
  }
  for (const answer of await Promise.all(quotes)) assert.equal(answer.status, true, answer.message);
});

/** Reads one value as if this caller had asked for it, who has hung up. */
const read_as = (who: string, sql: string, ...args: number[]) => {
  const require_caller = () => assert.fail('You have hung up.');
  const caller = { member: retailer.id, small: true, require_caller, whose_turn: () => who };
  return as_one_reader(false, () => world.sql.fetch_value(sql, args), caller);
};

test('an order whose buyer has hung up reads on, however long it takes', async () => {
  assert.equal(await read_as('buyer', 'SELECT SLEEP(1.2)'), 0);
});

test('what once took long has its turn, however many others keep coming', async () => {
  await read_as('buyer', 'SELECT SLEEP(?)', 0.3);
  let over = false;
  const others = ['one', 'two', 'three', 'one', 'two', 'three'].map(async (who) => {
    while (!over) await read_as(who, 'SELECT 1');
  });
  const turn = read_as('buyer', 'SELECT SLEEP(?)', 0).then(() => true);
  assert.ok(await comes_within(2, turn));
  over = true;
  await Promise.all(others);
});

test('what a long list looks up for its rows takes no connection from others', async () => {
  const members = [distributor, second_retailer, supdistributor];
  for (const { username } of members)
    await world.sql.execute(
      `INSERT INTO recharges (order_id, user_id, number, operator_id, amount, debit_amt, status, date_time, date, time)
       SELECT CONCAT(id, 'x', seq), id, '9830010003', '1', 10, 10, 'failed', '', CURDATE(), NOW()
       FROM loginusers, seq_1_to_30 WHERE username = ?`,
      [username],
    );
  const blocker = await lock('paymentreq');
  const lists = members.map((who) => world.call('recharge', 'history', {}, who));
  try {
    await sleep(300);
    assert.ok(await comes_within(3, world.call('user', 'profile', {}, retailer)));
  } finally {
    await blocker.end();
  }
  for (const answer of await Promise.all(lists)) assert.equal(answer.count, 30, answer.message);
});

test('members who ask how a payment ended take no connection from others', async () => {
  const blocker = await lock('recharges');
  const asked = { number: '9830010004', seconds_ago: 60 };
  const members = [distributor, second_retailer, supdistributor];
  const questions = members.map((who) => world.call('recharge', 'lost_answer', asked, who));
  try {
    await sleep(300);
    assert.ok(await comes_within(3, world.call('user', 'profile', {}, retailer)));
  } finally {
    await blocker.end();
  }
  for (const answer of await Promise.all(questions)) assert.equal(answer.code, 'NOT_FOUND');
});

test('of one account only so many requests wait, and the rest is refused at once', async () => {
  const blocker = await lock('recharges');
  const lists = Array.from({ length: 60 }, () => world.call('recharge', 'history', {}, distributor));
  try {
    const soon = await Promise.all(lists.map((list) => Promise.race([list, sleep(1000)])));
    assert.equal(soon.filter((answer) => answer && answer.http === 429).length, 20);
  } finally {
    await blocker.end();
  }
  await Promise.all(lists);
  assert.equal((await world.call('recharge', 'history', {}, distributor)).status, true);
});

test('nobody waits behind the list of a caller who has hung up', async () => {
  const [first, second] = [await lock('recharges'), await lock('complaint')];
  const list = world.call('recharge', 'history', {}, retailer);
  await sleep(100);
  const phone = request(`${world.url}/portal_api/support.php`, {
    method: 'POST',
    headers: { 'content-type': 'application/json', authorization: `Bearer ${retailer.app_token}` },
  }).on('error', () => {});
  phone.end('{"action": "list"}');
  try {
    await sleep(300);
    phone.destroy();
    await sleep(100);
    await first.end();
    assert.equal((await list).status, true);
    assert.ok(await comes_within(0.8, world.call('wallet', 'history', {}, retailer)));
  } finally {
    await second.end();
  }
});

test('slow reports hold up neither a customer nor a change in the console', { timeout: 60_000 }, async () => {
  const blocker = await lock('complaint WRITE, pancard');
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

test('however many take turns, nobody waits to be told from a crowd', async () => {
  const shown = new_request({ fields: { device_token: new_token() } });
  let [over, turns] = [false, 0];
  const others = Array.from({ length: 60 }, async (_, at) => {
    while (!over) {
      await read_as(`busy ${at}`, 'SELECT SLEEP(?)', 0.01);
      turns++;
    }
  });
  // At first everybody has his turn soon.
  for (let asked = 0; asked < 10; asked++) await within(shown, shown_caller);
  const before = turns;
  await within(shown, shown_caller);
  assert.ok(turns - before < 30, `${turns - before} others came first`);
  over = true;
  await Promise.all(others);
});

test('whoever shows his session or device waits for none of the strangers on his line', async () => {
  const { device_token } = (await at_sign_in(world).enter(supdistributor, { trust_device: '1' })).results;
  const blocker = await lock('api_throttle');
  const strangers = Array.from({ length: 60 }, () =>
    world.call('auth', 'login', { username: 'nobody', password: 'x' }),
  );
  try {
    await sleep(500);
    assert.ok(await comes_within(3, world.call('user', 'profile', {}, retailer)), 'session');
    assert.ok(await comes_within(3, world.call('user', 'public_info', { device_token })), 'device');
  } finally {
    await blocker.end();
  }
  await Promise.all(strangers);
});
