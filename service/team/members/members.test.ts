/*
 * Sends team requests to a running world of demo accounts and checks both the answers and the rows
 * they leave in `loginusers`. The tests run one after the other on the same data, so what one
 * leaves behind, such as a promoted retailer or a dropped key, is what the next one finds.
 * Accounts that need a state of their own are made with `newcomer`. Races are staged by holding
 * back the opening of accounts while the office changes a row.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { setTimeout } from 'node:timers/promises';
import { newcomer } from '../../../test/newcomer.ts';
import { office_helpers } from '../../../test/office.ts';
import { new_member } from '../../../test/team.ts';
import { type Envelope, start_world, until } from '../../../test/world.ts';
import { while_nobody_joins } from '../../accounts/new-account.ts';
import { password_matches } from '../../frame/passwords.ts';

const world = await start_world();
const { mainadmin, wluser, supdistributor, distributor, retailer, second_retailer, apipartner } =
  world.accounts;
const { execute, fetch_one, fetch_value } = world.sql;
const { admin } = office_helpers(world);

type Caller = { app_token: string; t_pin?: string };
/**
 * The caller's PIN stands before the other fields, so a test can put another or an empty `t_pin`
 * over it.
 */
const team = ({ app_token, t_pin }: Caller, action: string, fields = {}) =>
  world.call('team', action, { t_pin, ...fields }, app_token);
const stored = async (username: string) =>
  (await fetch_one('SELECT * FROM loginusers WHERE username = ?', [username]))!;
const names = ({ results }: { results: Array<{ username: string }> }) =>
  results.map(({ username }) => username);

// The white-label owner lives on the main site in a demo, and signs in on his own only.
const as_owner = async <T>(work: () => Promise<T>) => {
  // Makes the white-label owner the one whom the site's settings name. The returned promise
  // settles only after the administrator is back in that row, also when an assertion in `work`
  // fails, because later tests read the same settings.
  await execute('UPDATE settings SET users = ? WHERE id = 1', [wluser.id]);
  return work().finally(() => execute('UPDATE settings SET users = ? WHERE id = 1', [mainadmin.id]));
};

/** The answer to a call that waits for its turn while the office changes something. */
async function overtaken(call: () => Promise<Envelope>, change: () => Promise<unknown>): Promise<Envelope> {
  // The answer is still pending when the callback ends, and it can come only after that. A bare
  // promise returned from an async function would be waited for, and the two would block each
  // other; inside an array it is handed out unsettled.
  const [answer] = await while_nobody_joins(async () => {
    const answer = call();
    // Gives the call time to pass its first checks and reach the wait. If the change came earlier,
    // the first check would already refuse, and the second one would go untested.
    await setTimeout(300);
    await change();
    return [answer];
  });
  return answer!;
}

test('a leader lists his team level by level', async () => {
  const own = await team(distributor, 'list');
  // The newest account comes first, since the list is ordered by descending id.
  assert.deepEqual(names(own), ['RT1000002', 'RT1000001']);
  assert.deepEqual([own.count, own.downline_balance, own.parent], [2, '35000.00', 'DT1000001']);
  assert.equal('password' in own.results[0], false);
  // The second search writes the number 9820010006 with a space in it and still finds its shop.
  // The percent sign finds nobody, so it is looked for as a character and not taken as a wildcard.
  for (const [search_input, found] of [
    ['jadhav mobile', ['RT1000001']],
    ['98200 10006', ['RT1000002']],
    ['%', []],
  ]) {
    const searched = await team(distributor, 'children', { search_input });
    // The balance stays at 35000.00 even when nobody is found, because it is summed over all
    // direct users and not over the rows shown.
    assert.deepEqual([names(searched), searched.downline_balance], [found, '35000.00']);
  }
  assert.deepEqual(names(await team(distributor, 'list', { limit: 1, offset: 1 })), ['RT1000001']);
  assert.deepEqual(names(await team(supdistributor, 'list', { parent_id: distributor.id })), names(own));
  assert.equal(
    (await team(distributor, 'list', { parent_id: retailer.id })).message,
    'A retailer has no users.',
  );

  const [owner] = (await team(mainadmin, 'list', { usertype: 'wluser' })).results;
  // The two that are counted here are the ones listed by the next call, so the subquery and the
  // list agree.
  assert.equal(owner.team_size, 2);
  assert.deepEqual(names(await team(mainadmin, 'list', { parent_id: wluser.id })), [
    'DT1000002',
    'SD1000001',
  ]);
  assert.deepEqual((await team(distributor, 'summary')).results, {
    direct: 2,
    by_type: [{ usertype: 'retailer', users: 2, balance: '35000.00' }],
    balance: '35000.00',
  });
});

test('nobody sees or changes an account outside his team', async () => {
  // A copy of the whole table, compared at the end, also shows a change to an account that no
  // assertion names.
  const before = await world.sql.fetch_all('SELECT * FROM loginusers');
  const stranger = await stored('RT1000003');
  // The form is filled in and the PIN is the caller's own, so that a refusal comes from the team
  // check and not from a missing field.
  const fields = { ...new_member(), status: 'blocked', amount: 1, t_pin: supdistributor.t_pin };
  // The list goes by `parent_id` and the other actions by `user_id`, so each request carries the
  // id under both names. The last id belongs to no account and stands for the NOT_FOUND case.
  for (const id of [stranger.id, wluser.id, mainadmin.id, apipartner.id, 999_999])
    for (const action of ['get', 'list', 'update', 'reset_password', 'set_status', 'transfer']) {
      const { status, results, code } = await team(supdistributor, action, {
        ...fields,
        user_id: id,
        parent_id: id,
      });
      assert.deepEqual([status, results], [false, null], `${action} ${id}`);
      assert.match(String(code), /FORBIDDEN|NOT_FOUND/);
    }
  // Two steps down he may look, and no more.
  const below = { ...fields, user_id: retailer.id };
  // The retailer was created by DT1000001, who is himself a user of this leader. `team_target`
  // finds the leader further up the chain, but with `direct_only` it refuses before looking there.
  assert.equal((await team(supdistributor, 'get', below)).results.createby, 'DT1000001');
  for (const action of ['update', 'reset_password', 'set_status', 'transfer'])
    assert.equal((await team(supdistributor, action, below)).http, 403, action);
  // The action does not exist, and still the answer is about the user type: a retailer is turned
  // away before the action is looked at.
  assert.equal((await team(retailer, 'anything')).message, 'Not allowed for retailer accounts.');
  assert.deepEqual(await world.sql.fetch_all('SELECT * FROM loginusers'), before);
});

test('a team reaches six steps', async () => {
  let createby = supdistributor.username;
  // Each account is created by the one before, so the first is one step below the leader. The
  // sixth is still within `DEPTH`, the seventh is not.
  for (let step = 1; step <= 7; step++) {
    const { id, username } = await newcomer({ createby, usertype: 'distributor' });
    assert.equal((await team(supdistributor, 'get', { user_id: id })).status, step <= 6, `step ${step}`);
    createby = username;
  }
});

test('a new shop is approved, has its place, and is told its password', async () => {
  // The price 105.505 has half a paisa too many and is stored as 105.51. The rate 51 for
  // `find_pan` is the highest allowed, so the limit itself is accepted.
  const form = new_member({ owner_name: 'Nisha D’Souza', find_pan: '51', p_uti: '105.505' });
  const { message, results } = await team(distributor, 'create', form);
  assert.equal(message, 'RETAILER! Successfully Create!');
  const row = await stored(results.username);
  assert.partialDeepStrictEqual(row, {
    owner_name: 'NISHA D’SOUZA',
    email_id: form.email_id.toLowerCase(),
    pan_no: form.pan_no.toUpperCase(),
    createby: 'DT1000001',
    web_url: 'localhost',
    plan_name: 'Retailer',
    status: 'approved',
    kyc_status: 'Pending',
    is_otp: '1',
    district_name: 'Pune',
    find_pan: '51.00',
    p_uti: '105.51',
  });
  // The sign-in details are sent without the answer waiting for them, so this yields undefined
  // until the message is there and `until` asks again.
  const welcome = async () => {
    for (const { text } of await world.messages(form.mobile_no)) {
      const found = /your password (\w+)/.exec(text);
      if (found) return found[1];
    }
  };
  // The row holds no plain password, so the word from the message is checked against what is
  // stored.
  assert.equal(await password_matches(await until(welcome), String(row.password)), true);

  // The type is written in mixed case on purpose: it is put into lower case before it is compared.
  // Having no level, an API partner gets an empty plan name.
  const partner = await team(mainadmin, 'create', new_member({ usertype: 'APIpartner' }));
  assert.equal((await stored(partner.results.username)).plan_name, '');
});

test('a form that is not right opens no account', async () => {
  // Each case spoils a form that is otherwise right. With both `dob` and the mobile number wrong,
  // the missing field is named, as that check runs first. A new account cannot leave out `p_nsdl`,
  // though other rates may be absent. The price 102.004 rounds to 102.00, which equals the
  // leader's own and so earns him nothing.
  const cases = [
    [{ usertype: 'distributor' }, 'You cannot create this user type.'],
    [{ dob: '', mobile_no: '1' }, 'Missing parameter: dob'],
    [{ uid_no: '123' }, 'Please check mobile, email, PAN, Aadhaar and PIN code.'],
    [{ e_coupon: '' }, 'Invalid rate for e_coupon (maximum 107).'],
    [{ find_pan: '51.01' }, 'Invalid rate for find_pan (maximum 51).'],
    [{ p_nsdl: undefined }, 'Invalid rate for p_nsdl (maximum 107).'],
    [{ p_nsdl: '102' }, 'Rate for p_nsdl must be above your own rate (102).'],
    [{ p_nsdl: '102.004' }, 'Rate for p_nsdl must be above your own rate (102).'],
    [{ uid_no: '220010010010' }, 'Username OR Mobile Number Already Exist!'],
    [{ mobile_no: '9820010010' }, 'Username OR Mobile Number Already Exist!'],
  ] as const;
  const count = () => fetch_value('SELECT COUNT(*) FROM loginusers');
  const before = await count();
  for (const [changes, words] of cases)
    assert.equal((await team(distributor, 'create', new_member(changes))).message, words);
  assert.equal(await count(), before);
});

test('one number written into several new accounts at once makes one, also without a key for that', async () => {
  // With the key, the database itself would refuse the second row. Without it, only the taking of
  // turns in opening accounts can do so. The key stays away for the tests that follow.
  await execute('ALTER TABLE loginusers DROP KEY uq_lu_mobile');
  const form = () => new_member({ mobile_no: '9600009999' });
  const answers = await Promise.all([1, 2, 3].map(() => team(mainadmin, 'create', form())));
  // Success carries no code and is called 'made' here. Which of the three wins is not fixed, hence
  // the sorting; capitals sort before small letters.
  assert.deepEqual(answers.map(({ code }) => code ?? 'made').sort(), ['DUPLICATE', 'DUPLICATE', 'made']);
});

test('a change may meet the leader’s rate except on coupons, and a new number ends open codes and is told to the old', async () => {
  const user_id = second_retailer.id;
  const update = (changes: object) => team(distributor, 'update', new_member({ user_id, ...changes }));
  // The code is asked for before the number changes, so that the change has something open to end.
  const { otp_token } = await world.call('auth', 'forgot_request', { username: second_retailer.username });
  assert.equal((await update({ email_id: 'thief@example.in', t_pin: '' })).code, 'BAD_PIN');
  // The leader pays 101 for `p_coupon` and 102 for `p_nsdl`. A change is not checked strictly, so
  // an NSDL price of 102 may stand while 101.99 is a paisa too low; a coupon at 101 is refused,
  // since coupons must earn in any case.
  for (const [changes, words] of [
    [{ p_coupon: '101' }, 'Rate for p_coupon must be above your own rate (101).'],
    [{ p_nsdl: '101.99' }, 'Rate for p_nsdl must be at least your own rate (102).'],
    [{ email_id: 'nobody' }, 'Please check mobile and email.'],
    [{ email_id: 'KAVITA@gaonseva.example' }, 'Mobile number or email already used by another user.'],
    [{ p_nsdl: '102', mobile_no: '9611111111' }, 'User updated.'],
  ] as const)
    assert.equal((await update(changes)).message, words);
  assert.partialDeepStrictEqual(await stored('RT1000002'), {
    p_nsdl: '102.00',
    mobile_no: '9611111111',
    owner_name: 'LATA BHOSALE',
  });
  const guess = { otp_token, otp: '1234', new_password: 'of the thief' };
  assert.equal((await world.call('auth', 'forgot_verify', guess)).code, 'OTP_EXPIRED');
  // Only the last of the updates went through, so there must be exactly one row in the log; the
  // refused ones leave none.
  const [noted, ...others] = await world.sql.fetch_all(
    "SELECT * FROM api_admin_log WHERE action = 'team_contact' AND detail = 'RT1000002'",
  );
  assert.deepEqual([noted?.username, others], ['DT1000001', []]);
  // The pattern asks for the old number before the new one.
  assert.match(String(noted?.data), /9820010006.*9611111111/);
  // The notice has to reach the old number, whose holder would otherwise not hear of the change.
  const told = /RT1000002 was changed by DT1000001/;
  await until(async () => (await world.messages('9820010006')).find(({ text }) => told.test(text)));
});

test('a new password ends the session, and the leader learns whether it went out', async () => {
  const shop = await newcomer({ createby: distributor.username });
  const reset = (fields = {}) => team(distributor, 'reset_password', { user_id: shop.id, ...fields });
  assert.deepEqual((await reset()).results, { sms: true });
  const [{ text } = { text: '' }] = await world.messages(shop.mobile_no);
  const { password } = await stored(shop.username);
  assert.equal(await password_matches(/password is (\w+)/.exec(text)![1]!, String(password)), true);
  // The token was issued before the reset, and from then on it no longer opens anything.
  assert.equal((await world.call('user', 'rates', {}, shop.app_token)).http, 401);

  // With both gateways refusing, the reset still counts as done, and `sms: false` is what tells
  // the leader that the message did not go out.
  for (const gateway of ['sms', 'pns']) await world.next(gateway, 'refused', 50);
  const unsent = await reset();
  assert.deepEqual([unsent.status, unsent.results], [true, { sms: false }]);
  for (const gateway of ['sms', 'pns']) await world.next(gateway, '');

  // The partner is the leader's direct user, so the refusal can come only from his type.
  const partner = await newcomer({ createby: distributor.username, usertype: 'apipartner' });
  const refused = await team(distributor, 'reset_password', { user_id: partner.id });
  assert.equal(refused.message, 'Not allowed for this user type.');
});

test('the owner of a site blocks, unblocks and promotes members at any depth', async () => {
  const set = (who: Caller, user_id: number, fields: object) =>
    team(who, 'set_status', { user_id, ...fields });
  const enters = async () => (await world.call('auth', 'login', { ...retailer })).status;
  await as_owner(async () => {
    // The retailer is not the owner's direct user. Another leader in that position gets a 403, as
    // the test on strangers shows; the owner of the site does not.
    await set(wluser, retailer.id, { status: 'Blocked' });
    assert.equal(await enters(), false);
    await set(wluser, retailer.id, { status: 'approved', usertype: 'distributor' });
    assert.equal(await enters(), true);
    // From here on the status is the office's word, and the owner's approval, which worked a
    // moment ago, is refused until the administrator gives his own.
    await admin('user_status', { id: retailer.id, status: 'Rejected' });
    const refused = await set(wluser, retailer.id, { status: 'approved' });
    assert.equal(refused.message, 'Only the administrator can let this user in.');
    await set(mainadmin, retailer.id, { status: 'approved' });
    assert.equal(
      (await set(wluser, retailer.id, { status: 'approved', usertype: 'mainadmin' })).code,
      'BAD_INPUT',
    );
    assert.equal(
      (await set(wluser, apipartner.id, { status: 'blocked' })).message,
      'This user is not in your team.',
    );
  });
  // The promotion changed the type and left the plan, the state for which `refuse_better_plan` is
  // made.
  assert.partialDeepStrictEqual(await stored('RT1000001'), {
    usertype: 'distributor',
    plan_name: 'Retailer',
  });
  assert.equal(
    (await set(mainadmin, apipartner.id, { status: 'blocked' })).message,
    'Invalid status or user type.',
  );
  const demoted = await set(mainadmin, wluser.id, { status: 'blocked', usertype: 'retailer' });
  assert.equal(demoted.message, 'This account cannot be changed here.');
});

const ACTIVE = { status: 'approved', kyc_status: 'Completed' };

test('an owner cannot undo the office’s word, nor reach into an API partner’s account', async () => {
  const set = (who: Caller, { id }: { id: number }, status: string) =>
    team(who, 'set_status', { user_id: id, status, usertype: 'distributor' });
  const shop = await newcomer({ ...ACTIVE, createby: wluser.username });
  const partner = await newcomer({ ...ACTIVE, createby: wluser.username, usertype: 'apipartner' });
  const { mobile_no, email_id } = partner;
  const update = (fields: object) => team(wluser, 'update', new_member({ user_id: partner.id, ...fields }));
  await as_owner(async () => {
    for (const word of ['Rejected', 'pending']) {
      await admin('user_status', { id: shop.id, status: word });
      // Blocking is refused too. If the owner could turn a rejected account into a blocked one, he
      // could then unblock it and so let the user in after all.
      for (const status of ['blocked', 'approved']) assert.equal((await set(wluser, shop, status)).http, 403);
      assert.equal((await stored(shop.username)).status, word);
    }
    // Each round keeps one contact and changes the other, and either change is enough for a
    // refusal. With both kept, the update below goes through.
    for (const kept of [{ mobile_no }, { email_id }])
      assert.equal((await update(kept)).message, 'Not allowed for this user type.');
    assert.equal((await update({ mobile_no, email_id })).status, true);
    assert.equal((await set(wluser, partner, 'approved')).http, 403);
  });
  assert.equal((await set(mainadmin, shop, 'approved')).status, true);
  // An employee is nobody's direct user, not even the administrator's.
  assert.equal((await set(mainadmin, world.accounts.staff, 'approved')).http, 403);
});

test('who is promoted opens no account with a better plan than his own', async () => {
  // An empty plan ranks lowest and opens nothing. 'Retailer' equals the plan of a retailer and
  // lies below that of a distributor. 'Gold' is not among the known plans, so its rank is -1 and
  // no comparison is made.
  for (const [plan_name, opens] of [
    ['', []],
    ['Retailer', ['retailer']],
    ['Gold', ['retailer', 'distributor']],
  ] as const) {
    const leader = await newcomer({ ...ACTIVE, usertype: 'supdistributor', plan_name });
    const opened = [];
    for (const usertype of ['retailer', 'distributor'])
      if ((await team(leader, 'create', new_member({ usertype }))).status) opened.push(usertype);
    assert.deepEqual(opened, opens, plan_name);
  }
});

test('nobody’s NSDL price comes to lie above that of a shop of his, not even in a race', async () => {
  const middle = await newcomer({
    ...ACTIVE,
    usertype: 'distributor',
    createby: supdistributor.username,
    p_nsdl: 99,
  });
  const shop = await newcomer({ createby: middle.username, p_nsdl: 103 });
  const raise = (p_nsdl: number) => team(supdistributor, 'update', { user_id: middle.id, p_nsdl });
  const refused = /must not be above what this user's own users pay \(103\)/;
  assert.match((await raise(103.01)).message, refused);
  // A price of 0 counts as none. The shop's own user at 103 then sets the limit, so the search has
  // to go on below an account without a price.
  await execute('UPDATE loginusers SET p_nsdl = 0 WHERE id = ?', [shop.id]);
  const last = await newcomer({ createby: shop.username, p_nsdl: 103 });
  assert.match((await raise(103.01)).message, refused);
  await execute('DELETE FROM loginusers WHERE id = ?', [last.id]);
  await execute('UPDATE loginusers SET p_nsdl = 103 WHERE id = ?', [shop.id]);
  assert.equal((await raise(100)).status, true);

  // Each price asked for is right at first and wrong after the change. In the first round 101.5
  // lies above the member's 100, until the office makes that 102; in the second 102.5 lies above
  // 102, until it becomes 103. A refusal naming the new rate proves a second look at the row.
  for (const [action, own] of [
    ['update', 102],
    ['create', 103],
  ] as const) {
    const fields = new_member({ user_id: shop.id, p_nsdl: own - 0.5, t_pin: middle.pin });
    const { message } = await overtaken(
      () => team(middle, action, fields),
      () => execute('UPDATE loginusers SET p_nsdl = ? WHERE id = ?', [own, middle.id]),
    );
    assert.match(message, new RegExp(`p_nsdl .* your own rate \\(${own}\\)`));
  }
});

test('a leader whose own sale of NSDL PANs the office has ended gives nobody a price below those above him', async () => {
  const { id: user_id, mobile_no, email_id } = await stored(distributor.username);
  const own = "UPDATE loginusers SET p_nsdl = ? WHERE username = 'SD1000001'";
  await execute(own, [0]);
  const update = (p_nsdl: string) => team(supdistributor, 'update', { user_id, mobile_no, email_id, p_nsdl });
  // The leader's own price is 0, so the limit is the first price above zero further up. It is 94
  // here and not the general lowest of 97 that the next test meets.
  assert.equal((await update('0.01')).message, 'Rate for p_nsdl must be at least the lowest price (94).');
  // The distributor pays 102 already, and a rate that stays the same is not checked again.
  assert.equal((await update('102')).message, 'User updated.');
  await execute(own, [98]);
});

test('where nobody above has a price for NSDL PANs, the lowest one may be given', async () => {
  const { p_nsdl } = await stored(mainadmin.username);
  const own = 'UPDATE loginusers SET p_nsdl = ? WHERE id = ?';
  await execute(own, [0, mainadmin.id]);
  const open = (price: string) => team(mainadmin, 'create', new_member({ p_nsdl: price }));
  // With no price anywhere in the chain the limit falls back to `LOWEST_PRICES`. As it is not the
  // leader's own rate, 97 itself is allowed, even for a new account.
  assert.equal((await open('96.99')).message, 'Rate for p_nsdl must be at least the lowest price (97).');
  assert.equal((await open('97')).status, true);
  await execute(own, [String(p_nsdl), mainadmin.id]);
});

test('who is made a shop while he opens an account gets nobody under him', async () => {
  // The plan fits the type, so the plan check lets him pass and the refusal can come only from his
  // changed user type.
  const leader = await newcomer({ ...ACTIVE, usertype: 'distributor', plan_name: 'Distributor' });
  const { message } = await overtaken(
    () => team(leader, 'create', new_member()),
    () => execute("UPDATE loginusers SET usertype = 'retailer' WHERE id = ?", [leader.id]),
  );
  // The first reading of the form still saw a distributor. The second one, made when his turn has
  // come, loads the leader afresh and finds a retailer.
  assert.equal(message, 'You cannot create this user type.');
  assert.equal(await world.sql.exists('loginusers WHERE createby = ?', [leader.username]), false);
});

test('who pays the highest price himself opens shops at the same one, and others above their own', async () => {
  const leader = await newcomer({
    ...ACTIVE,
    usertype: 'distributor',
    plan_name: 'Distributor',
    p_nsdl: 107,
  });
  const open = (p_nsdl: string) => team(leader, 'create', new_member({ p_nsdl }));
  // At 107, the maximum, nothing higher could be asked, so the rule turns from 'above' to 'at
  // least', and only a price below his own is refused.
  assert.equal((await open('106.99')).message, 'Rate for p_nsdl must be at least your own rate (107).');
  assert.equal((await open('107')).status, true);
});
