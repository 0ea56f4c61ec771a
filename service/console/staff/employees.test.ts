/*
 * Drives the console's actions on employees from outside, through calls to a started world, and
 * reads the effect in answer codes, text messages and database rows. The usual path is to hire
 * somebody as administrator, sign him in with the code sent to his number, change something about
 * him and see what his token still opens. The tests share one world and one counter of people, so
 * what one test leaves behind is there for the next. An undefined code stands for an action that
 * was let through.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { office_helpers } from '../../../test/office.ts';
import { start_world } from '../../../test/world.ts';
import { account_by_id } from '../../frame/account.ts';
import { staff_pin_verify } from '../../frame/pin.ts';
import { staff_clean_text } from '../../frame/staff.ts';
import { new_order_id } from '../../money/order-id.ts';

/**
 * Started once, before the tests are declared, and used by them all. Rows from earlier tests
 * therefore stay in the lists, and a test compares with what it read before and not with a fixed
 * number.
 */
const world = await start_world();
const { mainadmin, retailer } = world.accounts;
const { fetch_all, fetch_value } = world.sql;
const { admin, sign_in, told } = office_helpers(world);

/**
 * Counts the people made so far, so that no two forms share a number or an address, which would be
 * refused as DUPLICATE.
 */
let hired = 0;
const person = () => ({
  owner_name: 'Nisha Rao',
  mobile_no: String(9_811_100_000 + ++hired),
  email_id: `n${hired}@example.in`,
});

/**
 * The answer to staff_create has the username, password and PIN but no id, so the id is looked up
 * in staff_list by the username. The result can be given to sign_in as it is and still has the
 * mobile number for the code.
 */
async function hire(terms: object) {
  const who = person();
  const { results } = await admin('staff_create', { ...who, ...terms });
  const { id } = (await listed(results.username))!;
  return { ...who, ...results, id };
}

const listed = async (name: string) =>
  (await admin('staff_list')).results.staff.find(({ username }: never) => username === name);
/**
 * Gives the code of the answer to an employee's own request: undefined when he was let in,
 * FORBIDDEN when a right or an address is lacking, AUTH when his session has ended.
 */
const refusal = async (action: string, token: string) => (await world.call('admin', action, {}, token)).code;

test('an employee comes in by his text message, works within his rights, and his log tells it', async () => {
  // Every plain object inherits a property named constructor, so a catalogue asked by bare key
  // would take that word for a right. The row read below must come without it.
  const { id, username, password, pin, mobile_no } = await hire({
    perms: ['view_users', 'constructor', 'support'],
  });
  // The username and the password are cut out of the message before the PIN is looked for, since
  // the PIN's characters could also occur inside one of them and the check would pass by chance.
  const message = await told(mobile_no, username);
  assert.ok(message.includes(password) && message.replace(username, '').replace(password, '').includes(pin));
  const { app_token } = await sign_in({ username, password }, mobile_no);
  const row = await listed(username);
  // No proc_cap was sent, so 30 is the usual limit. last_login is a string because the sign-in
  // above left a successful entry in the login log; before that it would be null.
  assert.deepEqual(
    [row.perms, row.proc_cap, typeof row.last_login],
    [['view_users', 'support'], 30, 'string'],
  );
  assert.deepEqual(
    [await refusal('users', app_token), await refusal('staff_list', app_token)],
    [undefined, 'FORBIDDEN'],
  );

  // The same token is used on, without a new sign-in: a change of rights must hold from the next
  // request, both for what is taken away and for what is given.
  await admin('staff_update', { id, perms: ['support'] });
  assert.deepEqual(
    [await refusal('users', app_token), await refusal('complaints', app_token)],
    ['FORBIDDEN', undefined],
  );
  // The test's own requests come from the loopback address, which is not one of these two. So even
  // the page that his right opens is refused, although his session began before the list was set.
  await admin('staff_update', { id, ip_list: '203.0.113.9, 203.0.113.10' });
  assert.equal(await refusal('complaints', app_token), 'FORBIDDEN');
  // The office's line has another address, which he learns before a code is sent.
  const come_in = await world.call('auth', 'login', { username, password });
  // Either form of the loopback address may appear, depending on whether the connection was made
  // over IPv6 or IPv4.
  assert.match(come_in.message, /cannot be used from (::1|127\.0\.0\.1)\. Ask the administrator/);
  // Newest first, so the list reads backwards: at the bottom is his first look at the users, on
  // top the refused login. The space at the end of 'v:users ' is there because its detail is
  // empty. The complaints page that he was allowed to open has no entry.
  assert.deepEqual(
    (await admin('staff_log', { id })).results.map(({ action, detail }: never) => `${action} ${detail}`),
    [
      'staff_ip_denied login',
      'staff_ip_denied complaints',
      'staff_denied users',
      'staff_denied staff_list',
      'v:users ',
    ],
  );

  // An employee has no parent. Moving him under one is refused, and createby must still be empty
  // afterwards.
  assert.equal((await admin('user_move', { id, parent: 'ADMIN' })).code, 'BAD_INPUT');
  assert.equal(await fetch_value('SELECT createby FROM loginusers WHERE id = ?', [id]), '');
  // Both logs are read whole and searched as text, so that a password in whichever column would be
  // noticed.
  const logs = [await fetch_all('SELECT * FROM api_admin_log'), await fetch_all('SELECT * FROM api_msg_log')];
  assert.ok(!JSON.stringify(logs).includes(password));
});

test('who is blocked is out, and a reset ends the session', async () => {
  const employee = await hire({ perms: ['overview'] });
  const { id, mobile_no } = employee;
  const first = await sign_in(employee, mobile_no);
  // He is approved already. Saving the same status again must not end his session, which the next
  // line checks with the old token.
  await admin('staff_update', { id, status: 'approved' });
  assert.equal(await refusal('dashboard', first.app_token), undefined);
  // Blocking works at two points: the token he holds is refused as AUTH, and a new sign-in with
  // the right password gets NOT_APPROVED.
  await admin('staff_update', { id, status: 'blocked' });
  assert.equal(await refusal('dashboard', first.app_token), 'AUTH');
  assert.equal((await sign_in(employee, mobile_no)).code, 'NOT_APPROVED');
  // Without this the sign-in for the second half would be refused, and the reset could not be seen
  // to end a live session.
  await admin('staff_update', { id, status: 'approved' });

  const second = await sign_in(employee, mobile_no);
  // The reset has to shut out both the open session and the old password; what works from here on
  // is in fresh, which has the new password and PIN.
  const { results: fresh } = await admin('staff_reset', { id });
  assert.equal(await refusal('dashboard', second.app_token), 'AUTH');
  assert.equal((await sign_in(employee, mobile_no)).code, 'BAD_LOGIN');
  await told(mobile_no, fresh.password);
  assert.equal(await refusal('dashboard', (await sign_in(fresh, mobile_no)).app_token), undefined);
  // The account is read anew from the database, so the PIN is tested against what the reset has
  // stored and not against something held in memory.
  assert.ok(await staff_pin_verify((await account_by_id(id))!, fresh.pin));
});

test('an employee with a new number gets his codes there, and whoever has the old one is out', async () => {
  const employee = await hire({ perms: ['overview'] });
  const { id, mobile_no } = employee;
  const { app_token } = await sign_in(employee, mobile_no);
  // A number that a retailer has is refused and changes nothing, so the next update starts from
  // the number he was hired with.
  assert.equal((await admin('staff_update', { id, mobile_no: retailer.mobile_no })).code, 'DUPLICATE');
  assert.equal((await admin('staff_update', { id, mobile_no: '9600000555' })).status, true);
  // The session was opened with a code sent to the old number. After the change it is refused,
  // while his password stays good and the next code goes to the new number.
  assert.equal(await refusal('dashboard', app_token), 'AUTH');
  assert.equal((await sign_in(employee, '9600000555')).status, true);
  // He has left, and the number is somebody else's.
  assert.equal((await admin('staff_update', { id, mobile_no: '', status: 'blocked' })).status, true);
  // An empty mobile_no gave the number up in the update above, so somebody else can begin a
  // registration with it and is not told that it is taken.
  assert.equal((await world.call('auth', 'register_otp', { mobile_no: '9600000555' })).code, undefined);
});

test('only employees are found, and a wrong form makes none', async () => {
  // Three actions with three ids make nine calls. Two ids belong to real accounts of another kind
  // and 0 to nobody, and the answer is the same for all, so it does not tell whether an account
  // exists.
  for (const action of ['staff_update', 'staff_reset', 'staff_log'])
    for (const id of [mainadmin.id, retailer.id, 0])
      assert.equal((await admin(action, { id, status: 'blocked' })).code, 'NOT_FOUND', action);
  const before = (await admin('staff_list')).results;
  for (const [fields, code] of [
    [{ owner_name: ' ' }, 'BAD_INPUT'],
    [{ mobile_no: '12345' }, 'BAD_INPUT'],
    [{ proc_cap: '-1' }, 'BAD_INPUT'],
    [{ ip_list: '10.0.0.0/8' }, 'BAD_INPUT'],
    [{ mobile_no: retailer.mobile_no }, 'DUPLICATE'],
    [{ t_pin: 'none' }, 'BAD_PIN'],
  ] as const)
    assert.equal(
      (await admin('staff_create', { ...person(), ...fields })).code,
      code,
      JSON.stringify(fields),
    );
  // Six refusals later the whole answer must equal the one read before them, which shows that no
  // half-made employee was left.
  assert.deepEqual((await admin('staff_list')).results, before);
});

test('the team pages can neither pay an employee nor make him a distributor', async () => {
  const { id: user_id } = world.accounts.staff;
  // One set of fields serves both actions: status and usertype are for set_status, amount and
  // t_pin for transfer. The PIN is the administrator's real one, so a refusal cannot be put down
  // to it.
  const fields = {
    user_id,
    status: 'approved',
    usertype: 'distributor',
    amount: 100,
    t_pin: mainadmin.t_pin,
  };
  for (const action of ['set_status', 'transfer'])
    assert.equal((await world.call('team', action, fields, mainadmin)).code, 'FORBIDDEN', action);
});

test('an employee who has looked at enough people still sees the papers of those, and reads which limit ends when', async () => {
  // A limit of one form a day lets the second call below reach it at once. The limit on people
  // looked at is another one and is counted by the hour.
  const { username, password, mobile_no } = await hire({
    perms: ['kyc_view', 'nsdl_process'],
    proc_cap: 1,
  });
  const { app_token } = await sign_in({ username, password }, mobile_no);
  const ask = (action: string, fields = {}) => world.call('admin', action, fields, app_token);
  const papers = (of: { id: number }) => ask('kyc_image', { id: of.id, kind: 'selfie_image' });
  // 179 lists and one detail make 180 looks, which is the whole allowance for an hour.
  for (let lists = 0; lists < 179; lists++) assert.equal((await ask('kyc_list')).status, true);
  assert.equal((await ask('kyc_detail', { id: retailer.id })).status, true);
  // The retailer was counted when his detail was opened, so his pictures are not counted again.
  // NOT_FOUND means that the request got past the limit and then found no picture.
  for (let pictures = 0; pictures < 4; pictures++) assert.equal((await papers(retailer)).code, 'NOT_FOUND');
  // The administrator's papers would be a new person and the list a new look, so both are refused.
  // The third request repeats the first: a refused look must not turn him into somebody already
  // seen.
  for (const refused of [await papers(mainadmin), await ask('kyc_list'), await papers(mainadmin)])
    assert.match(refused.message, /looked at 180 people or lists within an hour/);

  // The call names no order and may fail for that, so it is checked only for not meeting a limit.
  // It counts all the same: with proc_cap 1 the next call is told that one form was processed
  // today.
  assert.notEqual((await ask('paam_process')).code, 'RATE_LIMIT');
  assert.match((await ask('paam_process')).message, /processed 1 form today.* go on tomorrow/);
});

test('an employee writes dates, amounts and ids of orders to a customer, and no way to pay elsewhere', () => {
  // A telephone number with a space in it, a payment address, a bare domain and a link: four ways
  // to lead a customer elsewhere, each of which must throw.
  for (const text of ['Call 98765 43210', 'Pay to shop@okaxis', 'See www.kavro-kyc.in', 'https://kyc'])
    assert.throws(() => staff_clean_text(text), /Do not write links/, text);
  // Each of these resembles something forbidden: dates, times and order ids are long runs of
  // digits, and "pm.In" looks like a domain because the space after the full stop is missing. A
  // text that is refused throws and so fails the test.
  for (const text of [
    'Your recharge of 28-Dec-2026 05:28:33 PM was successful.',
    'It was refunded on 27/12/2026 10:45.',
    'It was refunded on 27-12-2026 10:45, not on 2026-12-26 as we wrote.',
    'Rs.299.00 (27/12/2026) is back in your wallet.',
    'Please wait until 5 pm.In most cases it is done by then.',
    `Look for ${new_order_id('GC')} or TXN${new_order_id()} in your history.`,
  ])
    staff_clean_text(text);
});
