/*
 * Checks the limits on passwords and codes with calls from chosen addresses against one started
 * world. Several tests bring a counter close to its limit with used or used_under_password, make a
 * few calls and look at which are refused. The counters are forgotten before each test, but the
 * accounts are shared by all of them. A test that changes a password therefore writes the new one
 * into the shared account object, or later sign-ins would send the old one.
 */
import assert from 'node:assert/strict';
import { beforeEach, test } from 'node:test';
import { REFUSALS } from '../../../contract/refusals.ts';
import { at_sign_in, CARRIER, STRANGER } from '../../../test/sign-in.ts';
import { start_world } from '../../../test/world.ts';

const world = await start_world();
const {
  asked_for_reset,
  auth,
  code_on,
  codes_on,
  enter,
  forget_limits,
  from,
  shut_by_strangers,
  used,
  used_under_password,
} = at_sign_in(world);
const { distributor, mainadmin, retailer, second_retailer, staff } = world.accounts;

beforeEach(forget_limits);

test('one password is tried on two hundred names at most from one network', async () => {
  // With 199 on the counter the first guess is the 200th and is still judged, the second is
  // refused. The two names differ, so it is the network's counter that fills up and not that of
  // one name.
  await used(['loginnet', STRANGER], 199);
  const guess = async (username: string) => (await from(STRANGER, 'login', { username, password: 'x' })).code;
  assert.deepEqual([await guess('RT1'), await guess('RT2')], ['BAD_LOGIN', 'RATE_LIMIT']);
});

test('right passwords and codes use up no limit of a shared address', async () => {
  const sign_in = { username: distributor.username, password: distributor.password };
  // Only one place is left of 200. If a right password stayed counted, the second of the three
  // rounds below would already be refused.
  await used(['loginnet', CARRIER], 199);
  await used(['otp', CARRIER], 199);
  await used_under_password(distributor, ['otpday', distributor.id], 14);
  for (const older of [0, 1, 2]) {
    const { otp_token } = await from(CARRIER, 'login', sign_in);
    // older is how many codes this number has had before, so each round reads its own code and not
    // the one of the round before.
    const otp = await code_on(distributor.mobile_no, older);
    assert.equal((await from(CARRIER, 'verify_otp', { otp_token, otp })).status, true);
  }
});

test('who signs in or asks for a code twice at the same moment is not told to wait for a day', async () => {
  const { username, password } = retailer;
  // Four calls start together, so that they meet while the counters are in use.
  const twice = (action: string, fields: object) =>
    Promise.all(Array.from({ length: 4 }, () => from(CARRIER, action, { username, ...fields })));
  await from(CARRIER, 'login', { username, password: 'mistyped' });
  const answers = [...(await twice('login', { password })), ...(await twice('forgot_request', {}))];
  // A call may lose to another of the same moment and be told so, but no other refusal is allowed.
  for (const { status, message } of answers) assert.ok(status || message === REFUSALS.same_moment, message);
  // Called one after the other, both actions must succeed: the collisions have left nothing behind
  // that shuts him out.
  for (const action of ['login', 'forgot_request'])
    assert.equal((await from(CARRIER, action, { username, password })).status, true);
});

test('a town that signs in for the first time behind one address does not shut itself out', async () => {
  const login = ({ username, password }: typeof retailer) => from(CARRIER, 'login', { username, password });
  const come_in = async (person: typeof retailer) => {
    // Counted before the login sends a new code, so that code_on can pass over the older ones.
    const older = (await codes_on(person.mobile_no)).length;
    const { otp_token } = await login(person);
    const otp = await code_on(person.mobile_no, older);
    assert.equal((await from(CARRIER, 'verify_otp', { otp_token, otp })).status, true);
  };
  // A wrong password stays on the counter of the address, unlike a right one, so this is how the
  // test takes up one place.
  const mistype = () => login({ ...distributor, password: 'mistyped' });
  await used(['loginnet', CARRIER], 199);
  await come_in(retailer);
  await mistype();
  // The retailer's first sign-in here has made room for one more. The mistyped password took that,
  // and the last of the 200 places is still free for the second retailer.
  assert.equal((await login(second_retailer)).status, true);
  // Or a stranger with one account would have as many tries as he likes.
  await come_in(retailer);
  // His second sign-in has made no new room, so this mistake takes the last place and the next
  // person is refused even with the right password.
  await mistype();
  assert.equal((await login(second_retailer)).code, 'RATE_LIMIT');

  // It is the same with those who have forgotten their password, and with the texts that bring them a code.
  await used(['networktexts', CARRIER], 29);
  // Both counters stand high before the first reset. When that one is finished with its code,
  // there must be room for the next person's.
  await used(['forgot', CARRIER], 19);
  const reset = await asked_for_reset(distributor, CARRIER);
  distributor.password = 'after a code';
  await from(CARRIER, 'forgot_verify', { ...reset, new_password: distributor.password });
  // Digits in otp show that a text with a code has really gone out to the second person.
  assert.match((await asked_for_reset(second_retailer, CARRIER)).otp, /^\d+$/);
});

test('strangers keep no employee off the places where he has signed in, though he has no device of his own', async () => {
  const { username, password, mobile_no } = staff;
  const login = (address: string) => from(address, 'login', { username, password });
  const { otp_token } = await login(CARRIER);
  assert.equal(
    (await from(CARRIER, 'verify_otp', { otp_token, otp: await code_on(mobile_no) })).status,
    true,
  );
  // At home in the evening.
  const { known_token } = (await enter(staff, { trust_device: '1' })).results;
  await shut_by_strangers(staff);
  // The router has started anew.
  const desk = CARRIER.replace(/\d+$/, '200');
  // The desk differs from CARRIER in the last number of its address only. The sign-in at CARRIER
  // counts for this neighbour too, while a stranger's address is refused with the same right
  // password.
  assert.deepEqual([(await login(STRANGER)).code, (await login(desk)).status], ['RATE_LIMIT', true]);
  // Nor anywhere else on a computer that he has used, though it always asks him for a code.
  const travelling = await from(STRANGER, 'login', { username, password, device_token: known_token });
  // This message means that the password was accepted, although the same call without the device
  // token was refused just before.
  assert.equal(travelling.message, 'OTP Send Successfully');
  for (let asked = 0; asked < 4; asked++)
    await from(STRANGER, 'forgot_request', { username: `home:${username}` });
  // Requests for a name with "home:" in front must use up nothing that the plain name has at the
  // desk.
  assert.equal((await from(desk, 'forgot_request', { username })).status, true);

  // Who calls from all of these places gets no more guesses by that.
  const guess = (address: string) => from(address, 'login', { username, password: 'guess' });
  const guesses = await Promise.all(
    [desk, '127.0.0.1'].flatMap((near) => Array.from({ length: 7 }, () => guess(near))),
  );
  // Of 14 guesses, seven from each place, 12 are judged and two are turned away. They are sent
  // together, so a limit that was checked first and counted later would let more through.
  assert.equal(guesses.filter(({ code }) => code === 'BAD_LOGIN').length, 12);
});

test('whoever once helped in the shop leaves its owner, whose phone is lost, tries and a code there', async () => {
  const { username, password } = distributor;
  await enter(distributor);
  const homes = [1, 2].map((at) => `192.0.2.${at}`);
  // This row makes the first address a place where the owner has signed in, as if at the helper's
  // home. The second address is its neighbour and has no row.
  await world.sql.execute(
    'INSERT INTO api_login_log (user_id, username, ok, ip, created_at) VALUES (?, ?, 1, ?, NOW())',
    [distributor.id, username, homes[0]!],
  );
  // Eight rounds from two addresses make 16 guesses and 16 requests for a code.
  const calls = Array.from({ length: 8 }, () =>
    homes.flatMap((home) => [
      from(home, 'login', { username, password: 'guess' }),
      from(home, 'forgot_request', { username }),
    ]),
  );
  await Promise.all(calls.flat());
  assert.equal((await auth('login', { username, password })).status, true);
  assert.equal((await auth('forgot_request', { username })).status, true);
});

test('an owner with a new phone gets in from a new place, though strangers have used up his tries', async () => {
  const { username, password, mobile_no } = retailer;
  // The account can be typed by its user name or its mobile number, so the strangers use up both.
  for (const typed of [username, mobile_no]) await shut_by_strangers({ ...retailer, username: typed });
  // As long as they have fewer than fifty lines.
  await used_under_password(retailer, ['linelogins', username.toLowerCase()], 98);
  await used(['lineforgots', username.toLowerCase()], 39);
  await used(['lineguesses', retailer.id], 97);
  const login = (typed: string) => from('192.0.2.77', 'login', { username, password: typed });
  // The calls run in this order: one mistake must still be judged as a wrong password, and the
  // right one must be accepted after it.
  assert.deepEqual([(await login('mistyped')).code, (await login(password)).status], ['BAD_LOGIN', true]);
  const reset = await asked_for_reset(retailer, '192.0.2.77');
  retailer.password = 'chosen on the way';
  const change = { ...reset, new_password: retailer.password };
  assert.equal((await from('192.0.2.77', 'forgot_verify', change)).status, true);
  // The counter stood at 39 and the reset above took one more, so the next new address gets no
  // code.
  assert.equal((await from('192.0.2.78', 'forgot_request', { username })).code, 'RATE_LIMIT');
});

test('a page that somebody opens at home uses up nothing of what he has there', async () => {
  const { username, password } = distributor;
  await enter(distributor);
  // Browsers send this header with a request that another site's page has started. The address is
  // the owner's own, so the header alone tells these calls from his.
  const page = (action: string, fields: object = {}) =>
    from('127.0.0.1', action, { username, ...fields }, { 'sec-fetch-site': 'cross-site' });
  const calls = Array.from({ length: 14 }, () => [
    page('login', { password: 'guess' }),
    page('forgot_request'),
  ]);
  const answers = await Promise.all(calls.flat());
  // At least one of the 28 calls must have met a limit, or the success below would prove nothing.
  assert.ok(answers.some(({ code }) => code === 'RATE_LIMIT'));
  assert.deepEqual(
    [
      (await from('127.0.0.1', 'login', { username, password })).status,
      (await from('127.0.0.1', 'forgot_request', { username })).status,
    ],
    [true, true],
  );
});

test('a link in a chat or mail, which previews and proxies fetch, counts as no try and sends no code', async () => {
  const { username, password } = distributor;
  // Counts the rows of the limits, the login log and both code tables, so that a trace in any of
  // them shows.
  const kept = () =>
    world.sql.fetch_one(
      `SELECT (SELECT COUNT(*) FROM api_throttle) AS counted, (SELECT COUNT(*) FROM api_login_log) AS tries,
         (SELECT COUNT(*) FROM api_otp) + (SELECT COUNT(*) FROM api_reg_otp) AS codes`,
    );
  const before = await kept();
  for (const query of [
    `login&username=${username}&password=guess`,
    `login&username=${username}&password=${password}`,
    `forgot_request&username=${username}`,
    'register_otp&mobile_no=9811190000',
  ])
    for (const method of ['GET', 'HEAD']) {
      // The second query carries the right password, and it too must be refused for its method
      // alone.
      const { status } = await fetch(`${world.url}/portal_api/auth.php?action=${query}`, { method });
      assert.equal(status, 405, `${method} ${query}`);
    }
  assert.deepEqual(await kept(), before);
});

test('who has mistyped his password signs in with the one that the office gives him, wherever that is', async () => {
  const { id, username } = distributor;
  const login = (password: string) => from(CARRIER, 'login', { username, password });
  // First what his line has for itself, then what it shares.
  for (const _ of [1, 2]) await Promise.all(Array.from({ length: 8 }, () => login('mistyped')));
  // Even the right password is refused now, which shows that the limits are used up before the
  // office steps in.
  assert.equal((await login(distributor.password)).code, 'RATE_LIMIT');
  const { t_pin } = mainadmin;
  const { results } = await world.call('admin', 'user_reset', { id, what: 'password', t_pin }, mainadmin);
  distributor.password = results.new_value;
  // The limits count under the stored password, as under_password does, so the new one starts with
  // fresh counters at the same address.
  assert.equal((await login(distributor.password)).status, true);
});
