/*
 * Runs the console's actions against one started world and checks the answers, the stored rows,
 * the messages sent and the log. The tests share that world and its accounts and run in order, so
 * each meets what the earlier ones left: moved accounts, ended sessions, changed prices. Requests
 * go through the admin helper, while direct SQL sets up states that the actions themselves would
 * not produce. What happens after an answer has gone out is waited for with until.
 */
import assert from 'node:assert/strict';
import fs from 'node:fs/promises';
import { syncBuiltinESMExports } from 'node:module';
import test from 'node:test';
import { paise } from '../../contract/money.ts';
import { SERVICES } from '../../contract/services.ts';
import { ORDER_SERVICES } from '../../contract/uti.ts';
import { newcomer } from '../../test/newcomer.ts';
import { at_sign_in } from '../../test/sign-in.ts';
import { start_world, until } from '../../test/world.ts';
import { account_by_id } from '../frame/account.ts';
import { password_matches } from '../frame/passwords.ts';

const world = await start_world();
const { mainadmin, retailer, second_retailer, distributor, supdistributor, staff } = world.accounts;
const { t_pin } = mainadmin;

/**
 * Acts as the main administrator unless another account is passed, as the dashboard test does for
 * staff.
 */
const admin = (action: string, fields: Record<string, unknown> = {}, who = mainadmin) =>
  world.call('admin', action, fields, who);
/**
 * Tells whether the second retailer is still let in, by asking for his balance with the session he
 * has. It serves both the status test and the password test.
 */
const works = async () => (await world.call('wallet', 'balance', {}, second_retailer)).http === 200;

test('an account is found by any of its names, and shut out and let in again', async () => {
  const { shop_name } = (await account_by_id(second_retailer.id))!;
  // The whole list of ids is compared, so a search that also matched a second account would fail.
  for (const search_input of [second_retailer.mobile_no, `@${second_retailer.username}`, shop_name]) {
    const found = await admin('users', { search_input });
    assert.deepEqual(
      found.results.map(({ id }: { id: number }) => id),
      [second_retailer.id],
    );
  }
  // Only direct children count here, those whose createby is the distributor's username.
  assert.equal((await admin('user_get', { id: distributor.id })).results.downline, 2);
  await admin('user_status', { id: second_retailer.id, status: 'Rejected' });
  assert.equal(await works(), false);
  await admin('user_status', { id: second_retailer.id, status: 'approved' });
  // No sign-in lies between the two calls, so approval alone must be enough to let him in again.
  assert.equal(await works(), true);
});

test('a wallet is adjusted with the right PIN only, under a reference of its own', async () => {
  const before = (await world.call('wallet', 'balance', {}, retailer)).results.balance;
  // The given fields are spread last, so each check replaces one value of an otherwise valid
  // adjustment.
  const adjust = (fields: object) =>
    admin('wallet_adjust', {
      id: retailer.id,
      type: 'credit',
      amount: '10.50',
      remark: 'Cash',
      t_pin,
      ...fields,
    });
  assert.equal((await adjust({ t_pin: 'none' })).code, 'BAD_PIN');
  // One amount is negative, one is finer than a paisa and one is too large.
  for (const amount of ['-5', '0.001', '99999999999'])
    assert.equal((await adjust({ amount })).code, 'BAD_AMOUNT', amount);
  // A remark of nothing but a space counts as missing.
  assert.equal((await adjust({ remark: ' ' })).code, 'BAD_INPUT');
  // Both sides go through paise, so 10.50 and 10.5 compare as equal.
  assert.equal(paise((await adjust({})).results.balance) - paise(before), paise('10.5'));
  const [row] = (await world.call('wallet', 'history', { search_input: 'Cash' }, retailer)).results;
  assert.match(row.reference, /^ADJ\d{12}/);
  // Confirmed again because the first answer was lost; another amount is another adjustment.
  const tries = await Promise.all(['3', '3', '4'].map((amount) => adjust({ amount, attempt: 'a1' })));
  // The two calls for 3 share the attempt and amount and count once, while 4 counts by itself:
  // 10.50 + 3 + 4 = 17.50 above the first balance. The calls run at once and may end in any order,
  // so the highest balance is the final one.
  const most = Math.max(...tries.map(({ results }) => paise(results.balance)));
  assert.equal(most - paise(before), paise('17.5'));
});

test('an account cannot be moved under itself, its team or a retailer', async () => {
  const move = (id: number, parent: string) => admin('user_move', { id, parent, t_pin });
  // The super distributor is tried under himself, under a distributor of his own team, under a
  // retailer, who may not lead, and under a name that nobody has.
  for (const parent of [supdistributor.username, distributor.username, retailer.username, 'NOBODY'])
    assert.equal((await move(supdistributor.id, parent)).code, 'BAD_INPUT', parent);
  assert.equal((await move(retailer.id, supdistributor.username)).status, true);
  // The filter compares createby, so the retailer just moved is one of the two direct children.
  assert.equal((await admin('users', { createby: supdistributor.username })).results.length, 2);
  await move(retailer.id, distributor.username);
  // Later tests call as this retailer, so he signs in again and the fresh token replaces the one
  // in the shared account.
  retailer.app_token = (await at_sign_in(world).enter(retailer)).app_token;
});

test('a reset password ends the session and reaches its owner, but not the log', async () => {
  const reset = await admin('user_reset', { id: second_retailer.id, what: 'password', t_pin });
  // The row keeps a hash, so the plain value from the answer is checked against it and not
  // compared as text.
  const { password } = (await account_by_id(second_retailer.id))!;
  assert.equal(await password_matches(reset.results.new_value, password), true);
  assert.equal(await works(), false);
  // Signed out by his own reset, he could not read the new password.
  assert.equal((await admin('user_reset', { id: mainadmin.id, what: 'password', t_pin })).status, true);
  assert.equal((await admin('users')).status, true);
  // Both passwords have gone out when both letters are in the log.
  const sent = "SELECT id FROM api_msg_log WHERE template = 'USERID_PASSWORD' AND channel = 'sms' LIMIT 1, 1";
  // LIMIT 1, 1 skips the first letter, so a value comes back only once the second is logged.
  await until(() => world.sql.fetch_value(sent));
  const [message] = await world.messages(second_retailer.mobile_no!);
  assert.match(message?.text ?? '', new RegExp(reset.results.new_value));
  // Requests of the message log and data of the admin log are read as one list, so the password
  // showing up in either fails the test.
  const logs = await world.sql.fetch_all(
    'SELECT request FROM api_msg_log UNION ALL SELECT data FROM api_admin_log',
  );
  assert.equal(JSON.stringify(logs).includes(reset.results.new_value), false);
});

test('an account’s details are checked, and nobody becomes administrator by them', async () => {
  // The later spread wins, so a check can override any default. No PIN is among the defaults: a
  // call that needs one must pass it.
  const update = (fields: object, id = second_retailer.id) =>
    admin('user_update', {
      ...{
        id,
        mobile_no: second_retailer.mobile_no,
        email_id: 'asha@example.in',
        usertype: 'retailer',
        e_pan_rate: '0',
      },
      ...{ plan_name: 'Retailer', p_nsdl: '100', ...fields },
    });
  // The same details are refused without the PIN and saved with it. Once they are stored, the next
  // call differs only in a price and passes without a PIN.
  assert.equal((await update({})).code, 'BAD_PIN');
  assert.equal((await update({ t_pin })).message, 'Saved.');
  // Prices alone send no passwords elsewhere.
  assert.equal((await update({ p_nsdl: '101' })).message, 'Saved.');
  // The notice goes to the member himself and may arrive after the answer, hence the wait.
  await until(async () =>
    (await world.messages(second_retailer.mobile_no)).find(({ text }) =>
      text.includes('was changed by ADMIN'),
    ),
  );
  // This number already belongs to the distributor.
  assert.equal((await update({ t_pin, mobile_no: distributor.mobile_no })).code, 'DUPLICATE');
  // None of these carries a PIN, and the expected code is still BAD_INPUT, not BAD_PIN.
  for (const bad of [
    { e_pan_rate: '50' },
    { p_nsdl: 'x' },
    { p_coupon: 'x' },
    { p_nsdl: '99999999999' },
    { usertype: 'mainadmin' },
    { plan_name: 'None' },
  ])
    assert.equal((await update(bad)).code, 'BAD_INPUT', JSON.stringify(bad));
  // An employee's account cannot be edited through this action, even with valid fields.
  assert.equal((await update({}, staff.id)).code, 'BAD_INPUT');
});

test('the dashboard tells the administrator everything and staff only what waits', async () => {
  // Even with the right to the overview, a staff member gets the waiting counts and no money
  // figures.
  await world.sql.execute(`UPDATE staff_perms SET perms = '["overview"]' WHERE user_id = ?`, [staff.id]);
  const [mine, theirs] = [await admin('dashboard'), await admin('dashboard', {}, staff)];
  assert.deepEqual(Object.keys(theirs.results), ['waiting']);
  // There is one entry for each of the last seven days, also for days without a sale.
  assert.equal(mine.results.trend.length, 7);
  // Holds only while no earlier test has added a retailer; the newcomers below are made after it.
  assert.equal(mine.results.network.find(({ key }: { key: string }) => key === 'retailer').users, 3);
});

test('the first page warns while there is time to make room on the disk', async (context) => {
  // Code that imported statfs by name sees the mock only after syncBuiltinESMExports has copied it
  // to the module's exports. The same call follows the restore, or later tests would go on reading
  // the invented disk. With 15 of 100 blocks usable there is no warning, with 7 there is.
  const { mock } = context.mock.method(fs, 'statfs', async () => ({ blocks: 100, bfree: 20, bavail: 15 }));
  syncBuiltinESMExports();
  context.after(() => {
    context.mock.restoreAll();
    syncBuiltinESMExports();
  });
  const warns = async () => (await admin('dashboard')).results.disk_is_filling;
  assert.equal(await warns(), false);
  // Whoever writes there may not use the last blocks.
  mock.mockImplementation(async () => ({ blocks: 100, bfree: 12, bavail: 7 }));
  assert.equal(await warns(), true);
});

test('the tiles of the dashboard count neither a refunded order nor an employee, and tell apart what waits', async () => {
  const person = { name: 'Mira Kale', dob: '1990-01-31', t_pin: retailer.t_pin };
  // The three numbers lead to different outcomes: a tile that counted each order would show 3
  // where 1 is expected below.
  for (const uid of ['234567890100', '234567890191', '234567890193'])
    await world.call('pan', 'find_pan', { ...person, uid }, retailer);
  // Ahead of the clock, so that midnight changes nothing.
  await world.sql.execute('UPDATE findpan SET date_time = NOW() + INTERVAL 1 DAY');
  // A staff member and a retailer get the same joining day, yet the users tile must show 1,
  // because the employee is left out.
  await world.sql.execute('UPDATE loginusers SET joined_on = CURDATE() + INTERVAL 1 DAY WHERE id IN (?, ?)', [
    staff.id,
    retailer.id,
  ]);
  const { business } = (await admin('dashboard')).results;
  const tile = (name: string) => business.find(({ key }: { key: string }) => key === name);
  assert.deepEqual(
    [tile('findpan').today, tile('findpan').waiting_today, tile('findpan').amount_month, tile('users').today],
    [1, 1, '45.00', 1],
  );
  const pages = business.map(({ link }: { link: string }) => link);
  // Collects the order services that no tile links to. Comparing with an empty list makes a
  // failure name the missing ones.
  assert.deepEqual(
    Object.keys(ORDER_SERVICES).filter((key) => !pages.includes(`/admin/orders/${key}`)),
    [],
  );
});

test('two administrators who switch different services both keep their change', async () => {
  const keys = ['bills', 'tokens', 'insurance', 'nsdl'];
  // The saves run at once. If one wrote back a whole list read before the others had finished, it
  // would undo their switches.
  await Promise.all(keys.map((key) => admin('services_save', { key, on: '1' })));
  // An unknown key must not enter the list, which is compared below with the keys of SERVICES,
  // order included.
  await admin('services_save', { key: 'nothing', on: '1' });
  const list: Array<{ key: string; on: boolean }> = (await admin('services_get')).results;
  assert.deepEqual(
    list.map(({ key }) => key),
    Object.keys(SERVICES),
  );
  for (const key of keys) assert.equal(list.find((one) => one.key === key)?.on, true, key);
});

test('nobody becomes an owner without a site, or leaves his users without a leader', async () => {
  // Sends the account's own mobile number and an address made from its id, so no check here trips
  // over a duplicate.
  const update = ({ id, mobile_no }: { id: number; mobile_no: string }, usertype: string) =>
    admin('user_update', { id, mobile_no, email_id: `u${id}@example.in`, usertype, plan_name: '', t_pin });
  const shop = await newcomer();
  const leader = await newcomer({ usertype: 'distributor' });
  const below = await newcomer({ createby: leader.username });
  assert.match((await update(shop, 'wluser')).message, /page "White label"/);
  // As earlier releases left somebody.
  await world.sql.execute("UPDATE loginusers SET usertype = 'wluser' WHERE id = ?", [shop.id]);
  // Leaving the owner's role must work even where no site was ever made.
  assert.equal((await update(shop, 'retailer')).message, 'Saved.');

  // The same demotion by another route, the team's own action, which has to refuse it under the
  // same condition.
  const demote = () =>
    world.call(
      'team',
      'set_status',
      { user_id: leader.id, status: 'approved', usertype: 'retailer' },
      mainadmin,
    );
  // One user still names the leader as parent, and neither a retailer nor an API partner may have
  // a team.
  for (const refused of [
    await update(leader, 'retailer'),
    await update(leader, 'apipartner'),
    await demote(),
  ])
    assert.match(refused.message, /^1 user stands under @DT\d+, .* Move them to another parent first/);
  // A super distributor may lead as well, so the user below is no obstacle.
  assert.equal((await update(leader, 'supdistributor')).message, 'Saved.');
  // Written straight to the table: a retailer who still has somebody below him. Saving him as the
  // retailer he already is takes no leader away, so both routes accept it.
  await world.sql.execute("UPDATE loginusers SET usertype = 'retailer' WHERE id = ?", [leader.id]);
  assert.equal((await update(leader, 'retailer')).message, 'Saved.');
  assert.equal((await demote()).status, true);
  // Back to a distributor, whose demotion goes through once the user below has another parent.
  await world.sql.execute("UPDATE loginusers SET usertype = 'distributor' WHERE id = ?", [leader.id]);
  assert.equal((await admin('user_move', { id: below.id, parent: 'DT1000001', t_pin })).status, true);
  assert.equal((await demote()).status, true);
});

test('the office serves a member who has no mail address, or a word in its place', async () => {
  const { id } = await newcomer({ status: 'approved' });
  const update = (fields: object) => admin('user_update', { id, usertype: 'retailer', t_pin, ...fields });
  // The index only makes the mobile number differ between rounds, so the first save of each round
  // changes it.
  for (const [at, email_id] of [null, 'na'].entries()) {
    await world.sql.execute('UPDATE loginusers SET email_id = ? WHERE id = ?', [email_id, id]);
    // A missing address is sent as an empty string, as a form would, and must count as unchanged.
    const kept = { email_id: email_id ?? '', mobile_no: `981110007${at}` };
    assert.equal((await update(kept)).message, 'Saved.');
    // Mobile and mail are the same as in the save before, so the plan changes with an empty PIN.
    assert.equal((await update({ ...kept, plan_name: 'Retailer', t_pin: '' })).message, 'Saved.');
    // The stored value has to stay null or "na"; the empty string must not replace null.
    assert.equal((await account_by_id(id))?.email_id, email_id);
    // Unlike the "na" that was already there, this word is new and so has to be a real address.
    assert.equal((await update({ ...kept, email_id: 'none' })).code, 'BAD_INPUT');
    // Clearing the field is allowed and stores NULL, whichever value the round began with.
    assert.equal((await update({ ...kept, email_id: '' })).message, 'Saved.');
    assert.equal((await account_by_id(id))?.email_id, null);
  }
});

test('of two clerks with one account open, the second keeps what the first has changed', async () => {
  const { id } = await newcomer({ status: 'approved', plan_name: 'Retailer' });
  // Sends only the fields that a clerk changed; those left out must stay as they are.
  const change = (fields: object) => admin('user_update', { id, t_pin, ...fields });
  assert.equal((await change({ plan_name: 'Distributor', email_id: 'moved@example.in' })).message, 'Saved.');
  // The second clerk sends nothing but a price, so the plan and address of the first survive.
  assert.equal((await change({ p_nsdl: '106' })).message, 'Saved.');
  const { plan_name, email_id, p_nsdl } = (await account_by_id(id))!;
  assert.deepEqual([plan_name, email_id, p_nsdl], ['Distributor', 'moved@example.in', '106.00']);
  // Who asks later why he earns less is told what he had.
  const [, log] = (await admin('audit_log', { limit: 2 })).results;
  // The newest entry is the price change and is skipped. The one before names the plan alone,
  // although the mail address changed in the same save.
  assert.deepEqual(JSON.parse(log.data), {
    from: { plan_name: 'Retailer' },
    to: { plan_name: 'Distributor' },
  });
});

test('the log is searched whole, by persons and by the actions that a text means', async () => {
  // The second retailer is adjusted last, so his entry is the newest when nothing narrows the
  // search.
  for (const [account, remark] of [
    [retailer, 'Diwali gift'],
    [second_retailer, 'Holi gift'],
  ] as const)
    await admin('wallet_adjust', { id: account.id, type: 'credit', amount: 5, remark, t_pin });
  // Returns the username that the newest matching entry carries as its detail, or "none" when
  // nothing matches.
  const newest = async (asked = {}) =>
    (await admin('audit_log', { limit: 1, ...asked })).results[0]?.detail ?? 'none';
  // Lower-case "diwali" finds the remark inside the entry's data. The word "adjusted" stands in no
  // entry: it finds one only when the caller also names the action code it means.
  assert.deepEqual(
    [
      await newest(),
      await newest({ q: 'diwali' }),
      await newest({ q: `@${retailer.username}` }),
      await newest({ q: 'adjusted', actions: ['wallet_adjust'] }),
      await newest({ q: 'adjusted' }),
    ],
    [second_retailer.username, retailer.username, retailer.username, second_retailer.username, 'none'],
  );
});
