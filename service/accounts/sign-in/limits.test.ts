/*
 * Checks the limits on sign-in, password reset and registration from outside, against one running
 * server and its database. A typical test puts a counter just below or at its limit, sends a few
 * calls under chosen addresses and compares the codes that come back. Calls through auth come from
 * the loopback address, which plays the owner's home, while from takes the address as its first
 * argument. Counters are emptied before each test, but passwords, devices, log rows and sent codes
 * stay, so the order of the tests matters. A test that changes a password writes it back into the
 * shared account object, because later tests sign in with what they find there.
 */
import assert from 'node:assert/strict';
import { beforeEach, test } from 'node:test';
import { REFUSALS } from '../../../contract/refusals.ts';
import { newcomer } from '../../../test/newcomer.ts';
import { another_code, at_sign_in } from '../../../test/sign-in.ts';
import { start_world, until } from '../../../test/world.ts';
import { deployment } from '../../frame/config.ts';
import { hash_password, password_matches } from '../../frame/passwords.ts';
import { as_request } from '../../frame/request.ts';
import { day_key } from '../registration/mobile-check.ts';

/**
 * Started once for the whole run, with a top-level await, so every test below meets the rows that
 * earlier ones have left in the database.
 */
const world = await start_world();
const { auth, codes_on, code_on, enter, from, used, used_under_password, forget_limits } = at_sign_in(world);
/**
 * These objects are shared and get changed: their password has to equal the one in the database,
 * or the next test that uses the account cannot sign in.
 */
const { retailer, second_retailer, distributor, supdistributor, mainadmin, staff } = world.accounts;

/** Addresses of a stranger, and of a carrier that thousands share. */
const [STRANGER, CARRIER] = ['198.51.100.9', '203.0.113.7'];
// With the loopback addresses among the front servers, the server takes the caller's address from
// x-forwarded-for, as the session call under the address of STRANGER further down shows. The list
// is changed in place, so this has to run before the first test.
deployment().front_servers.push('127.0.0.1', '::1');

// Without this the counters that one test has filled would refuse the calls of the next. One test
// even asserts that api_throttle has no row at all, which holds only from an empty start.
beforeEach(forget_limits);

/** Asks for a code for a new password and gives what it takes to set one. */
async function asked_for_reset(
  who: Pick<typeof retailer, 'username' | 'mobile_no'>,
  address: string,
  fields: object = {},
) {
  // Counted before the request, so that code_on can tell the new code from those that this number
  // has received earlier.
  const older = (await codes_on(who.mobile_no)).length;
  const asked = await from(address, 'forgot_request', { username: who.username, ...fields });
  // A refused request sends nothing, so no code is waited for and otp stays empty; callers can
  // then use otp itself as proof that the request went through. The whole answer is passed on,
  // which lets the result go into forgot_verify as it is, with its otp_token.
  return { ...asked, otp: asked.status === true ? await code_on(who.mobile_no, older) : '' };
}

// Both limits go through the same story. The second run starts with the password that the first
// has set, since the account is read inside the test and not here.
for (const [limit, guesses] of [
  ['otpday', 15],
  ['otpweek', 30],
] as const)
  test(`who knows a password has ${guesses} guesses at its codes (${limit}), until the owner sets a new one`, async () => {
    const { username, password, mobile_no, id } = retailer;
    const older = (await codes_on(mobile_no)).length;
    // With 15 guesses the counter starts at 14: the wrong code below is the fifteenth, and from
    // then on even the right one is refused.
    await used_under_password(retailer, [limit, id], guesses - 1);
    const { otp_token } = await auth('login', { username, password });
    const otp = await code_on(mobile_no, older);
    assert.equal((await auth('verify_otp', { otp_token, otp: another_code(otp) })).code, 'BAD_OTP');
    // The code is right this time. That it is refused shows that the limit is looked at whatever
    // was typed, so a guesser learns nothing from the answer.
    const refused = await auth('verify_otp', { otp_token, otp });
    assert.deepEqual([refused.code, refused.message], ['RATE_LIMIT', REFUSALS.too_many_wrong_codes]);
    // No further one is sent in vain.
    assert.equal((await auth('login', { username, password })).message, REFUSALS.too_many_wrong_codes);
    // The wrong codes are still used up here, yet the message changes: a spent number of sent
    // codes is reported before them.
    await used_under_password(retailer, ['loginotp', id], 8);
    assert.equal((await auth('login', { username, password })).message, REFUSALS.too_many_sign_in_codes);

    // Neither of the two full counters stands in the way of a reset, and after it the sign-in
    // works although nothing has emptied them: they hold only for the password under which they
    // were filled.
    const reset = await asked_for_reset(retailer, CARRIER);
    retailer.password = `a new one ${limit}`;
    await auth('forgot_verify', { ...reset, new_password: retailer.password });
    assert.equal((await enter(retailer)).status, true);
  });

test('sign-ins under way with the old password use up no codes of the new one', async () => {
  const { id, username, mobile_no, password } = supdistributor;
  const begin = (name: string) => from(STRANGER, 'login', { username: name, password });
  // Two names with five calls each make ten sign-ins, more than the eight codes after which an
  // account is refused. If they counted against the new password, the last check would fail.
  const under_way = [username, mobile_no].flatMap((name) => Array.from({ length: 5 }, () => begin(name)));
  // The password must change while the calls are under way, so this waits for the first counted
  // hit. The false of exists is turned into undefined because until goes on asking as long as it
  // gets undefined.
  await until(async () => (await world.sql.exists('api_throttle WHERE hits > 0')) || undefined);
  supdistributor.password = 'a new one';
  await world.sql.execute('UPDATE loginusers SET password = ? WHERE id = ?', [
    await hash_password(supdistributor.password),
    id,
  ]);
  // How these end does not matter, but all of them must have ended, or a late one could still be
  // counted after the check.
  await Promise.all(under_way);
  assert.equal((await enter(supdistributor)).status, true);
});

test('one password is tried on two hundred names at most from one network', async () => {
  // The first guess is the two hundredth and still gets its answer, the second one is over the
  // limit. The array evaluates its calls in order, which this relies on.
  await used(['loginnet', STRANGER], 199);
  const guess = async (username: string) => (await from(STRANGER, 'login', { username, password: 'x' })).code;
  assert.deepEqual([await guess('RT1'), await guess('RT2')], ['BAD_LOGIN', 'RATE_LIMIT']);
});

test('right passwords and codes use up no limit of a shared address', async () => {
  const sign_in = { username: distributor.username, password: distributor.password };
  await used(['loginnet', CARRIER], 199);
  await used(['otp', CARRIER], 199);
  // Each of the three counters has room for one more. If right entries were counted, the first
  // round would fill them and the second be refused.
  await used_under_password(distributor, ['otpday', distributor.id], 14);
  // The rounds double as the number of codes sent before. That works only as long as no earlier
  // test has had a code sent to the distributor.
  for (const older of [0, 1, 2]) {
    const { otp_token } = await from(CARRIER, 'login', sign_in);
    const otp = await code_on(distributor.mobile_no, older);
    assert.equal((await from(CARRIER, 'verify_otp', { otp_token, otp })).status, true);
  }
});

test('a stranger keeps nobody off a device that he trusts', async () => {
  const { username, mobile_no, id } = second_retailer;
  const { device_token } = (await enter(second_retailer, { trust_device: '1' })).results;
  // Fills what strangers can use up from outside: wrong passwords for the name, tries from the
  // network, requests for a reset code and guesses at such codes. It is called again before each
  // step, since a step may have changed a counter or the password under which one is kept.
  const shut = async () => {
    await used_under_password(second_retailer, ['loginfail', `away:${username.toLowerCase()}`], 12);
    // "localhost" may be either.
    for (const here of ['127.0.0.1', '0:0:0:0']) await used(['loginnet', here], 200);
    await used(['forgotu', `away:${username.toLowerCase()}`], 4);
    await used(['forgotday', `away:${id}`], 50);
  };
  await shut();
  const { password } = second_retailer;
  // The same password from the same address: only the device token makes the difference between a
  // refusal and a trusted sign-in.
  const without = await auth('login', { username, password });
  assert.deepEqual(
    [without.code, (await auth('login', { username, password, device_token })).results.trusted],
    ['RATE_LIMIT', true],
  );

  const older = (await codes_on(mobile_no)).length;
  const asked = await auth('forgot_request', { username, device_token });
  const otp = await code_on(mobile_no, older);
  // A code that a stranger asks for in the same moment must not end his.
  await used(['forgotu', `away:${username.toLowerCase()}`], 3);
  // The helper sets a counter and does not add to it: shut had left it at 4, it now stands at 3,
  // and so this request is the fourth and is let through. It has to succeed, or it would prove
  // nothing about the owner's code.
  assert.equal((await from(STRANGER, 'forgot_request', { username })).status, true);
  await shut();
  const change = { otp_token: asked.otp_token, otp, device_token, new_password: 'a new one' };
  assert.equal((await auth('forgot_verify', change)).status, true);

  await shut();
  second_retailer.password = 'a new one';
  // The reset has taken the trust from the device, so a code is needed again, but the device is
  // still known: its sign-in gets past the counters that shut has just filled. Entering the code
  // with trust_device gives it a new token.
  const back = await enter(second_retailer, { device_token, trust_device: '1' });
  const renewed = back.results.device_token;
  assert.deepEqual([back.results.trusted, renewed === device_token], [false, false]);
  assert.equal((await enter(second_retailer, { device_token: renewed })).results.trusted, true);
  // Somebody may have copied the old one, which had no trust any more.
  const { password: changed } = second_retailer;
  // An otp_token in the answer means that the password was accepted and a code is asked for, so
  // the old token has not come back to trust together with the new one.
  assert.ok((await auth('login', { username, password: changed, device_token })).otp_token);

  // Also not when the new password comes from the office, though it may be set against whoever has the device.
  const reset = await world.call(
    'admin',
    'user_reset',
    { id, what: 'password', t_pin: mainadmin.t_pin },
    mainadmin,
  );
  // The server chooses this password, so it has to be taken from the answer for the later
  // sign-ins.
  second_retailer.password = reset.results.new_value;
  await shut();
  assert.equal((await enter(second_retailer, { device_token: renewed })).results.trusted, false);

  // Nor when a stranger has guessed a code and set one that he alone knows.
  await shut();
  // Asked from an address other than home while the counters for strangers are full, so it is the
  // token that gets the request through.
  const own = await asked_for_reset(second_retailer, CARRIER, { device_token: renewed });
  second_retailer.password = 'his own again';
  const taken_back = { ...own, device_token: renewed, new_password: second_retailer.password };
  assert.equal((await auth('forgot_verify', taken_back)).status, true);
});

test('a phone that was lost ends no code that its owner has asked for', async () => {
  const { username } = distributor;
  const [lost, own] = [
    (await enter(distributor, { trust_device: '1' })).results,
    (await enter(distributor, { trust_device: '1' })).results,
  ];
  const asked = await asked_for_reset(distributor, CARRIER, own);
  // The request of the lost phone must be accepted as well; if it were refused, the owner's code
  // would survive for the wrong reason.
  assert.equal((await auth('forgot_request', { username, device_token: lost.device_token })).status, true);
  distributor.password = 'still his';
  assert.equal((await auth('forgot_verify', { ...asked, new_password: distributor.password })).status, true);
});

test('the finder of a lost phone uses up nothing of the owner’s own, also once both are only known', async () => {
  const { username } = supdistributor;
  const [lost, own] = [
    (await enter(supdistributor, { trust_device: '1' })).results,
    (await enter(supdistributor, { trust_device: '1' })).results,
  ];
  // Takes the trust from both devices, including the one that makes the call. From here on each is
  // only known, and both have to ask for a code.
  await auth('device_revoke_all', {}, own.app_token);
  await used_under_password(supdistributor, ['loginfail', `away:${username.toLowerCase()}`], 12);
  const login = (device_token: string, password: string) =>
    from(STRANGER, 'login', { username, password, device_token });
  const guesses = await Promise.all(Array.from({ length: 13 }, () => login(lost.device_token, 'guess')));
  // Thirteen guesses go out at once and just four get as far as a wrong password, so calls side by
  // side do not slip past the counter. The owner's token, used from the same address, has tries of
  // its own.
  assert.equal(guesses.filter(({ code }) => code === 'BAD_LOGIN').length, 4);
  assert.equal((await login(own.device_token, supdistributor.password)).status, true);
});

test('whoever takes the trust from all devices does not shut their owner out with it', async () => {
  const { username, password } = second_retailer;
  const { app_token, results } = await enter(second_retailer, { trust_device: '1' });
  await auth('device_revoke_all', {}, app_token);
  await used_under_password(second_retailer, ['loginfail', `away:${username.toLowerCase()}`], 12);
  const { device_token } = results;
  const login = (fields: object) => from(STRANGER, 'login', { username, password, ...fields });
  // The name is shut for strangers, and the token without trust still opens it. Status true says
  // only that the password was accepted.
  assert.deepEqual([(await login({})).code, (await login({ device_token })).status], ['RATE_LIMIT', true]);
  const back = await enter(second_retailer, { device_token });
  assert.equal(back.results.trusted, false);
  // A device that is known but not trusted does not show up in the list, so the owner sees nothing
  // there after he has taken all trust away.
  assert.deepEqual((await auth('devices', { device_token }, back.app_token)).results, []);
});

test('a phone that has not signed in for months is no stranger when it has to', async () => {
  const { id, username, password } = second_retailer;
  const { device_token } = (await enter(second_retailer, { trust_device: '1' })).results;
  // Puts the last use 90 days back and the end of the trust 60 days back, for all devices of this
  // account, instead of waiting for it.
  await world.sql.execute(
    'UPDATE api_trusted_devices SET last_used = NOW() - INTERVAL 90 DAY, expires_at = NOW() - INTERVAL 60 DAY WHERE user_id = ?',
    [id],
  );
  await used_under_password(second_retailer, ['loginfail', `away:${username.toLowerCase()}`], 12);
  const login = (fields: object) => from(STRANGER, 'login', { username, password, ...fields });
  assert.deepEqual([(await login({})).code, (await login({ device_token })).status], ['RATE_LIMIT', true]);
  const back = await enter(second_retailer, { device_token, trust_device: '1' });
  assert.equal(back.results.trusted, false);
  // The code entered just before has renewed the trust. The whole earlier answer is passed as
  // fields, which brings its new device_token along.
  assert.equal((await enter(second_retailer, back.results)).results.trusted, true);
});

test('strangers keep no employee off the places where he has signed in, though he has no device of his own', async () => {
  const { username, password, mobile_no } = staff;
  const login = (address: string) => from(address, 'login', { username, password });
  // A sign-in completed with a code makes this address a known place for the account. The code is
  // fetched without a count of older ones, so no earlier test may have had one sent to this member
  // of staff.
  const { otp_token } = await login(CARRIER);
  assert.equal(
    (await from(CARRIER, 'verify_otp', { otp_token, otp: await code_on(mobile_no) })).status,
    true,
  );
  // At home in the evening.
  const { known_token } = (await enter(staff, { trust_device: '1' })).results;
  await used_under_password(staff, ['loginfail', `away:${username.toLowerCase()}`], 12);
  await used(['forgotu', `away:${username.toLowerCase()}`], 4);
  // The router has started anew.
  const desk = CARRIER.replace(/\d+$/, '200');
  assert.deepEqual([(await login(STRANGER)).code, (await login(desk)).status], ['RATE_LIMIT', true]);
  // Nor anywhere else on a computer that he has used, though it always asks him for a code.
  const travelling = await from(STRANGER, 'login', { username, password, device_token: known_token });
  assert.equal(travelling.message, 'OTP Send Successfully');
  // Counters are kept under the name with a word such as away: or home: before it. Typing that
  // word as part of the name must not reach the counter of the real owner, so the request from the
  // desk still has to succeed.
  for (let asked = 0; asked < 4; asked++)
    await from(STRANGER, 'forgot_request', { username: `home:${username}` });
  assert.equal((await from(desk, 'forgot_request', { username })).status, true);

  // Who calls from all of these places gets no more guesses by that.
  const guess = (address: string) => from(address, 'login', { username, password: 'guess' });
  // Seven guesses from each of two known places make 14, and 12 of them are answered as wrong
  // passwords. With a counter for each place all 14 would have been.
  const guesses = await Promise.all(
    [desk, '127.0.0.1'].flatMap((near) => Array.from({ length: 7 }, () => guess(near))),
  );
  assert.equal(guesses.filter(({ code }) => code === 'BAD_LOGIN').length, 12);
});

test('a page that somebody opens at home uses up nothing of what he has there', async () => {
  const { username, password } = distributor;
  await enter(distributor);
  const page = (action: string, fields: object = {}) =>
    from('127.0.0.1', action, { username, ...fields }, { 'sec-fetch-site': 'cross-site' });
  // The calls start as soon as the array is built. Fourteen of each kind are more than the 12
  // wrong passwords and 4 reset requests at which a name is shut elsewhere in these tests.
  const calls = Array.from({ length: 14 }, () => [
    page('login', { password: 'guess' }),
    page('forgot_request'),
  ]);
  const answers = await Promise.all(calls.flat());
  assert.ok(answers.some(({ code }) => code === 'RATE_LIMIT'));
  // Same address and same name, but without the cross-site header: what the page has used up is
  // counted apart from the owner's own calls.
  assert.deepEqual(
    [
      (await from('127.0.0.1', 'login', { username, password })).status,
      (await from('127.0.0.1', 'forgot_request', { username })).status,
    ],
    [true, true],
  );
});

test('a copied device token uses up nothing of what its owner has, where he was last or elsewhere', async () => {
  const { username, password, mobile_no } = retailer;
  const { device_token } = (await enter(retailer, { trust_device: '1' })).results;
  const [login, forgot] = [
    { username, password, device_token },
    { username, device_token },
  ];
  const thief = await Promise.all(
    Array.from({ length: 30 }, () => from(STRANGER, 'login', { ...login, password: 'guess' })),
  );
  assert.ok(thief.some(({ code }) => code === 'RATE_LIMIT'));
  for (let asked = 0; asked < 9; asked++) await from(STRANGER, 'forgot_request', forgot);
  // The account can be named by its username or by its mobile number, and each has a counter of
  // its own, so both are filled.
  for (const name of [username.toLowerCase(), mobile_no]) {
    await used_under_password(retailer, ['loginfail', `away:${name}`], 12);
    await used(['forgotu', `away:${name}`], 4);
  }
  assert.equal((await from(STRANGER, 'forgot_request', forgot)).code, 'RATE_LIMIT');
  // The same token that is refused at one address works at another: its tries are counted for the
  // address as well, so the copy spends only those of the place where it is used.
  assert.equal((await from(CARRIER, 'login', login)).status, true);
  assert.ok((await asked_for_reset(retailer, CARRIER, { device_token })).otp);

  // Wherever the owner goes, there are tries for him.
  for (const typed of ['mistyped', password])
    assert.notEqual((await from('192.0.2.40', 'login', { ...login, password: typed })).code, 'RATE_LIMIT');
  // And codes for a new password.
  const ask = async () => (await from('192.0.2.40', 'forgot_request', forgot)).code;
  // A successful answer has no code, hence undefined. At a place that is new to it the token gets
  // two requests, and the third is refused.
  assert.deepEqual([await ask(), await ask(), await ask()], [undefined, undefined, 'RATE_LIMIT']);
  // Four wrong passwords use up what the token has at this address, as with the lost phone above.
  // After that even the right password is refused here, while at home it still works.
  for (let tried = 0; tried < 4; tried++) await from(CARRIER, 'login', { ...login, password: 'guess' });
  const refused = await from(CARRIER, 'login', login);
  assert.equal(refused.message, REFUSALS.too_many_passwords);
  assert.equal((await auth('login', login)).results.trusted, true);
  // Nor does he use up anything there from the neighbourhood.
  const nearby = (address: string) =>
    [login, { ...login, device_token: '' }].flatMap((fields) =>
      Array.from({ length: 13 }, () => from(address, 'login', { ...fields, password: 'guess' })),
    );
  const guesses = await Promise.all(['127.0.0.77', '127.0.0.78'].flatMap(nearby));
  assert.ok(guesses.some(({ code }) => code === 'RATE_LIMIT'));
  assert.equal((await auth('login', login)).results.trusted, true);
  // The carrier has given the phone another address there.
  assert.equal((await from('127.0.0.90', 'login', login)).results?.trusted, true);
  assert.ok((await asked_for_reset(retailer, '127.0.0.91', { device_token })).otp);
  // Sets the counter of the home places back to nothing. The guesses without a token from the
  // neighbourhood have counted there, and the next sign-in from home comes without a token too.
  await used_under_password(retailer, ['loginfail', `home:${username.toLowerCase()}`], 0);
  // The copy ends, with all that it has used up, as soon as its owner signs in with a code.
  const older = (await codes_on(mobile_no)).length;
  const { otp_token } = await auth('login', { username, password });
  const proof = { otp_token, otp: await code_on(mobile_no, older) };
  const renewed = (await from(CARRIER, 'verify_otp', { ...login, ...proof, trust_device: '1' })).results;
  const at = (token: string) => from(STRANGER, 'login', { ...login, device_token: token });
  // After the code the old token is refused as one of a stranger, and the new one starts with
  // unused tries, even from the address where the copy had spent its own.
  assert.deepEqual(
    [(await at(device_token)).code, (await at(renewed.device_token)).status],
    ['RATE_LIMIT', true],
  );
  // A token helps only the account it was given to: with the distributor's name and right password
  // it counts as nothing.
  await used_under_password(distributor, ['loginfail', `away:${distributor.username.toLowerCase()}`], 12);
  const other = { username: distributor.username, password: distributor.password, device_token };
  assert.equal((await from(STRANGER, 'login', other)).code, 'RATE_LIMIT');

  // He does what the refusal tells him.
  const reset = await asked_for_reset(retailer, CARRIER, renewed);
  retailer.password = 'not mistyped';
  await auth('forgot_verify', { ...reset, ...renewed, new_password: retailer.password });
  assert.equal((await enter(retailer, renewed)).status, true);
});

/** As if no device had been in use since yesterday. */
const next_day = () =>
  world.sql.execute('UPDATE api_trusted_devices SET last_used = last_used - INTERVAL 1 DAY');

test('a phone that stays signed in has a new token each day, and whoever copied an older one cannot stay on', async () => {
  const { id, username, password } = distributor;
  const { app_token, device_token: first } = (await enter(distributor, { trust_device: '1' })).results;
  // Thirteen months without use do not end the device for the session; its token is merely due for
  // a new one. All accounts are affected, as there is no condition.
  await world.sql.execute('UPDATE api_trusted_devices SET last_used = NOW() - INTERVAL 13 MONTH');
  const open = async (device_token: string) =>
    (await auth('session', { device_token }, app_token)).results.device_token;
  // Two tabs, and a third one that never hears the answer.
  const tabs = await Promise.all([open(first), open(first), open(first)]);
  // All who still come with the old token get the same new one, so it does not matter which tab's
  // answer arrives or gets lost. This fourth call proves it after the three parallel ones.
  const second = await open(first);
  assert.deepEqual([new Set(tabs), second === first], [new Set([second]), false]);
  // The new token stays the same for the rest of the day, and its first use is what ends the old
  // one. That is why the old one must not be opened again before the comparison above.
  assert.deepEqual([await open(second), await open(second)], [second, second]);
  assert.equal(await open(first), undefined, 'The copy came back to life');

  // The whole place is known by it, also to a window that keeps nothing.
  await world.sql.execute('DELETE FROM api_login_log WHERE user_id = ?', [id]);
  await used_under_password(distributor, ['loginfail', `away:${username.toLowerCase()}`], 12);
  assert.equal((await from('127.0.0.9', 'login', { username, password })).status, true);

  // It was a copy that went on, and the owner has the outdated one.
  const login = (device_token: string, address: string) =>
    from(address, 'login', { username, password, device_token });
  // The outdated token is no longer trusted, so a code is asked for, but it still gets past the
  // full counter of strangers.
  assert.equal((await login(first, CARRIER)).message, 'OTP Send Successfully');
  // It brings nobody more guesses at a code for a new password.
  const asked = await asked_for_reset(distributor, CARRIER, { device_token: first });
  await used(['forgotday', `away:${id}`], 50);
  const guess = { ...asked, otp: another_code(asked.otp), device_token: first, new_password: 'a new one' };
  // The guesses of the day are spent for everybody away from home, and the outdated token opens no
  // further ones.
  assert.equal((await from(CARRIER, 'forgot_verify', guess)).code, 'RATE_LIMIT');
  const own = (await enter(distributor, { trust_device: '1', device_token: first })).results;
  assert.equal((await enter(distributor, { device_token: own.device_token })).results.trusted, true);
  // Signing in with a code on the outdated token has turned things round: the token that the copy
  // went on with now needs a code itself.
  assert.ok((await auth('login', { username, password, device_token: second })).otp_token);

  // Who takes a session and the device's token with him is not where the device is trusted.
  const taken = (await enter(distributor, { device_token: own.device_token })).results;
  // Sends the session's bearer token and the device token together from the address of STRANGER,
  // as somebody would who has taken both.
  await fetch(`${world.url}/portal_api/auth.php`, {
    method: 'POST',
    headers: { authorization: `Bearer ${taken.app_token}`, 'x-forwarded-for': STRANGER },
    body: JSON.stringify({ action: 'session', device_token: own.device_token }),
  });
  const seen = 'SELECT seen_ip FROM api_trusted_devices WHERE user_id = ? ORDER BY last_used DESC, id DESC';
  assert.equal(await world.sql.fetch_value(seen, [id]), STRANGER);
  // The record now names this address as the one where the device was last seen, yet a sign-in
  // there still needs a code: being seen at a place does not make it trusted.
  assert.ok((await login(own.device_token, STRANGER)).otp_token);
  // He gets no more guesses by that, and what he uses up there is not the owner's, who has a new phone.
  assert.equal((await from(STRANGER, 'forgot_verify', { ...guess, device_token: '' })).code, 'RATE_LIMIT');
  // Places where a device was merely seen have a counter of their own. With that one full, the
  // sign-in from there is refused and the one from home goes through.
  await used_under_password(distributor, ['loginfail', `seen:${username.toLowerCase()}`], 12);
  assert.equal((await login('', STRANGER)).code, 'RATE_LIMIT');
  assert.equal((await auth('login', { username, password })).status, true);
});

test('a device goes on with a new token, also where an answer got lost, and copies of the old one are in nobody’s way', async () => {
  const { username, password, mobile_no } = supdistributor;
  // Clears the devices of earlier tests, so that the list further down can be expected to hold
  // exactly one.
  await auth('device_revoke_all', {}, (await enter(supdistributor)).app_token);
  const first = (await enter(supdistributor, { trust_device: '1' })).results.device_token;
  await next_day();
  const login = (address: string, device_token: string, typed = password) =>
    from(address, 'login', { username, password: typed, device_token });
  const shop = '127.0.0.1';
  // Two tabs, whose answers arrive in any order.
  const tabs = await Promise.all([login(shop, first), login(shop, first)]);
  assert.deepEqual(
    tabs.map(({ results }) => results.trusted),
    [true, true],
  );
  // The old token is used a third time and still brings the new one, because nobody has come with
  // the new one yet.
  const { device_token } = (await login(shop, first)).results;
  assert.notEqual(device_token, first);
  const guesses = await Promise.all(Array.from({ length: 25 }, () => login(shop, first, 'guess')));
  assert.ok(guesses.some(({ code }) => code === 'RATE_LIMIT'));
  // The copies have spent the tries of the old token at this very address. The optional chaining
  // and the message make a refusal here fail with its reason, not with a type error.
  const own = await login(shop, device_token);
  assert.equal(own.results?.trusted, true, own.message);
  const { results: listed } = await auth('devices', { device_token }, own.app_token);
  // One entry after three renewals: a new token replaces the old one on the same device and does
  // not add another.
  assert.deepEqual([listed.length, listed[0].current], [1, true]);

  // By code elsewhere: the phone never hears that it was right, and strangers have shut the name.
  const older = (await codes_on(mobile_no)).length;
  const { otp_token } = await login(CARRIER, device_token);
  const proof = { otp_token, otp: await code_on(mobile_no, older), trust_device: '1', device_token };
  // The new token is thrown away on purpose, as if the answer had got lost. The device then goes
  // on with the previous one, which must still be known at an address that is new to it.
  assert.notEqual((await from(CARRIER, 'verify_otp', proof)).results.device_token, device_token);
  await used_under_password(supdistributor, ['loginfail', `away:${username.toLowerCase()}`], 12);
  assert.ok((await login('192.0.2.9', device_token)).otp_token);
});

test('who has mistyped his password signs in with the one that the office gives him, wherever that is', async () => {
  const { id, username } = distributor;
  const login = (password: string) => from(CARRIER, 'login', { username, password });
  await Promise.all(Array.from({ length: 8 }, () => login('mistyped')));
  // The password is right, but eight wrong ones from this address came first. The password from
  // the office works at the same address at once, without any counter being emptied.
  assert.equal((await login(distributor.password)).code, 'RATE_LIMIT');
  const { t_pin } = mainadmin;
  const { results } = await world.call('admin', 'user_reset', { id, what: 'password', t_pin }, mainadmin);
  distributor.password = results.new_value;
  assert.equal((await login(distributor.password)).status, true);
});

test('fifty wrong codes for a new password rest for the day, and the refusal says what is left', async () => {
  const reset = await asked_for_reset(retailer, STRANGER);
  const change = { ...reset, new_password: 'a newer one' };
  // The wrong code below is the fiftieth and is still judged; the right one after it is refused.
  // Since no password gets set, the account object needs no change.
  await used(['forgotday', `away:${retailer.id}`], 49);
  const wrong = { ...change, otp: another_code(reset.otp) };
  assert.equal((await from(STRANGER, 'forgot_verify', wrong)).code, 'BAD_OTP');
  assert.equal((await from(STRANGER, 'forgot_verify', change)).message, REFUSALS.too_many_codes_today);
});

test('who asks for codes of all accounts uses up no texts of their owners, who find theirs in a mailbox that they have proved', async () => {
  const { mobile_no, id } = supdistributor;
  await world.sql.execute('UPDATE loginusers SET proved_email = email_id WHERE id = ?', [id]);
  const email = await world.sql.fetch_value<string>('SELECT email_id FROM loginusers WHERE id = ?', [id]);
  const [texts, mails] = [(await codes_on(mobile_no)).length, (await codes_on(email!)).length];
  // This counter is one for all accounts together. Once it is full, a request from an unknown
  // address still succeeds, but brings a mail and no text.
  await used(['strangertexts', 'all'], 1000);
  assert.ok((await from('192.0.2.200', 'forgot_request', { username: mobile_no })).status);
  // Waiting for the mail comes first: counting the texts straight after the answer could miss one
  // that was still on its way.
  await code_on(email!, mails);
  assert.equal((await codes_on(mobile_no)).length, texts);
  // At home he gets both.
  assert.ok((await auth('forgot_request', { username: mobile_no })).status);
  await code_on(mobile_no, texts);
});

test('nothing about a new password tells whether the account exists', async () => {
  // Collects all that a caller can see over five requests, with six wrong codes after the first.
  // The token differs each time, so only its length is compared; results is left out of the
  // comparison. The stories must agree in order and wording, up to the point where refusals begin.
  const story = async (username: string) => {
    const told = [];
    for (let asked = 0; asked < 5; asked++) {
      const { otp_token, results, ...answer } = await from(CARRIER, 'forgot_request', { username });
      told.push({ ...answer, length: String(otp_token).length });
      if (asked > 0) continue;
      for (let guess = 0; guess < 6; guess++)
        told.push(
          await from(CARRIER, 'forgot_verify', { otp_token, otp: '0000', new_password: 'a new one' }),
        );
    }
    return told;
  };
  assert.deepEqual(await story('RT0000000'), await story(supdistributor.username));
  // Nor whether a number belongs to a name that was asked for.
  assert.deepEqual(await story('9000000000'), await story(supdistributor.mobile_no));

  // An account that does not exist has no hash, and an immediate no would give that away by its
  // speed. More than 10 milliseconds shows that a comparison was made all the same.
  const begun = performance.now();
  assert.equal(await password_matches('wrong', undefined), false);
  assert.ok(performance.now() - begun > 10, 'No hash was compared');

  // Lets all codes run out, so that the tidy job may remove them; the check after it looks at
  // those kept under a user_id above a million.
  await world.sql.execute('UPDATE api_otp SET expires_at = NOW() - INTERVAL 1 SECOND');
  await world.job('tidy');
  await until(async () => !(await world.sql.exists('api_otp WHERE user_id > 1000000')) || undefined);
});

test('calls without any proof close neither the registration nor a second code to anybody', async () => {
  const answers = await Promise.all(Array.from({ length: 8 }, () => from(CARRIER, 'register')));
  assert.deepEqual(new Set(answers.map(({ code }) => code)), new Set(['MISSING_PARAM']));
  assert.equal((await from(CARRIER, 'resend_otp', { otp_token: 'a'.repeat(40) })).code, 'OTP_EXPIRED');
  // Not one counter may have been written, for the calls without fields as little as for the
  // unknown token.
  assert.equal(await world.sql.exists('api_throttle'), false);
});

test('a code that is sent again counts like the first one', async () => {
  const { username, password, id } = retailer;
  // The sign-in has to come before the counter is filled, or there would be no otp_token with
  // which to ask again.
  const { otp_token } = await from(CARRIER, 'login', { username, password });
  await used_under_password(retailer, ['loginotp', id], 8);
  for (let asked = 0; asked < 2; asked++)
    assert.equal((await from(CARRIER, 'resend_otp', { otp_token })).message, REFUSALS.too_many_sign_in_codes);
});

test('twenty people register together on one wifi, and the next one reads what to do', async () => {
  const ask = async (person: number) =>
    (await from(CARRIER, 'register_otp', { mobile_no: String(9811150000 + person) })).message;
  // Twenty numbers ask at once, and one distinct message means that all were treated alike. The
  // last check makes sure that this message was not the refusal itself.
  const answers = new Set(await Promise.all(Array.from({ length: 20 }, (_, person) => ask(person))));
  assert.equal(answers.size, 1);
  assert.equal(await ask(20), REFUSALS.too_many_newcomers_here);
  assert.ok(!answers.has(REFUSALS.too_many_newcomers_here));
});

test('who asks for all codes of a day keeps nobody on another line from registering', async () => {
  // The day's total for everybody is used up. Each line still has a small share of its own, here
  // two codes, before it is told to wait.
  await used(['regotp-all', day_key()], 600);
  const ask = async (person: number) =>
    (await from(STRANGER, 'register_otp', { mobile_no: String(9811160000 + person) })).message;
  const answers = [await ask(1), await ask(2), await ask(3)];
  assert.deepEqual(answers, [
    ...Array(2).fill('OTP sent to your mobile number.'),
    REFUSALS.too_many_newcomers_today,
  ]);
});

test('strangers who ask for codes to a newcomer’s number neither end his own nor leave him without', async () => {
  const mobile_no = '9811170000';
  const mine = (await from(CARRIER, 'register_otp', { mobile_no })).results;
  const otp = await code_on(mobile_no);
  for (const line of [1, 2, 3]) await from(`198.51.100.${line}`, 'register_otp', { mobile_no });
  const typed = { mobile_no, otp_token: mine.otp_token, otp };
  assert.equal((await from(CARRIER, 'register_otp_check', typed)).status, true);
  const more = [];
  // After three requests from strangers his own line still gets a second code for the number, and
  // only its third request is refused.
  for (let asked = 0; asked < 2; asked++)
    more.push((await from(CARRIER, 'register_otp', { mobile_no })).code);
  assert.deepEqual(more, [undefined, 'RATE_LIMIT']);
});

test('who has one mobile closes the registration for nobody, from however many networks', async () => {
  const mobile_no = '9811144455';
  const { results } = await auth('register_otp', { mobile_no });
  // PAN and UID of an existing account make each registration end as a duplicate, so the same
  // proved code can be sent again and again without an account coming of it.
  const known = await world.sql.fetch_one('SELECT pan_no, uid_no FROM loginusers WHERE id = ?', [
    retailer.id,
  ]);
  const form = {
    owner_name: 'A',
    shop_name: 'A',
    address: 'A',
    state: '24',
    pin_code: '751001',
    email_id: 'a@b.in',
  };
  const proof = { mobile_no, otp_token: results.otp_token, otp: await code_on(mobile_no) };
  const codes: unknown[] = [];
  // Runs through 2001:db8:0:1::1 to 2001:db8:0:6::1, six different networks. The sixth is refused
  // although it has sent nothing before, so the counting follows the mobile and not the address.
  for (let network = 1; network <= 6; network++)
    codes.push((await from(`2001:db8:0:${network}::1`, 'register', { ...form, ...known, ...proof })).code);
  assert.deepEqual(codes, [...Array(5).fill('DUPLICATE'), 'RATE_LIMIT']);
  // Counters are stored under the SHA-256 of kind and key joined by a colon, so the row is looked
  // up by that. As the check expects no row, a changed name of the counter has to be changed here
  // too, or it would pass without meaning anything.
  assert.equal(
    await world.sql.exists('api_throttle WHERE k = SHA2(?, 256)', [`register-day:${day_key()}`]),
    false,
  );
});

test('nobody gets codes without end by new passwords that he sets with a code', async () => {
  await used(['codepass', distributor.id], 10);
  const asked = await asked_for_reset(distributor, CARRIER);
  const answer = await auth('forgot_verify', { ...asked, new_password: 'the eleventh' });
  assert.equal(answer.code, 'RATE_LIMIT');
});

test('whoever needs a code each time signs in as often as he likes, but gets no texts without end', async () => {
  const { id } = staff;
  // One code more makes eight, the limit. If right codes stayed on this counter, the second of the
  // three sign-ins would be refused.
  await used_under_password(staff, ['loginotp', id], 7);
  for (let entered = 0; entered < 3; entered++) assert.equal((await enter(staff)).status, true);
  // Right codes have a counter of their own: at 30 it lets one more sign-in through and stops the
  // one after it.
  await used(['rightotp', id], 30);
  assert.deepEqual([(await enter(staff)).status, (await enter(staff)).code], [true, 'RATE_LIMIT']);
});

test('a crowd of strangers at the sign-in keeps nobody waiting on his own device', async () => {
  const { username, password } = retailer;
  const { device_token } = (await enter(retailer, { trust_device: '1' })).results;
  const strangers = Array.from({ length: 150 }, (_, at) =>
    from(`198.51.100.${at}`, 'login', { username: `nobody${at}`, password: 'x' }),
  );
  // Waits until the first stranger has been dealt with, so that the crowd is known to be queueing
  // when the owner comes.
  await until(
    async () => (await world.sql.exists("api_login_log WHERE username LIKE 'nobody%'")) || undefined,
  );
  assert.equal((await auth('login', { username, password, device_token })).status, true);
  // Taken right after the owner's answer: the number of strangers served so far tells whether he
  // had to wait behind them. Fewer than 100 of 150 leaves room for a slow machine.
  const refused = await world.sql.fetch_value(
    "SELECT COUNT(*) FROM api_login_log WHERE username LIKE 'nobody%'",
  );
  assert.ok(Number(refused) < 100, `${refused} strangers came first`);
  await Promise.all(strangers);
});

test('who has no device yet waits behind one of each other network, not behind all that it sends', async () => {
  const { username, password } = supdistributor;
  // Three addresses with 50 calls each. The names differ from those of the test before, because
  // its log rows are still there and would be counted too.
  const crowd = Array.from({ length: 150 }, (_, at) =>
    from(`198.51.100.${at % 3}`, 'login', { username: `anybody${at}`, password: 'x' }),
  );
  const refused = async () =>
    Number(await world.sql.fetch_value("SELECT COUNT(*) FROM api_login_log WHERE username LIKE 'anybody%'"));
  await until(async () => (await refused()) > 0 || undefined);
  assert.equal((await from('192.0.2.1', 'login', { username, password })).status, true);
  assert.ok((await refused()) < 100, 'The whole crowd came first');
  await Promise.all(crowd);
});

test('a device is kept while those of others are being changed', async () => {
  await enter(retailer, { trust_device: '1' });
  // The update holds the locks on the retailer's rows until the transaction ends, and the
  // transaction waits for the distributor's sign-in. If storing a device needed rows of other
  // accounts, the two would wait for each other.
  await world.sql.atomic(async () => {
    await world.sql.execute("UPDATE api_trusted_devices SET label = 'old' WHERE user_id = ?", [retailer.id]);
    assert.ok((await enter(distributor, { trust_device: '1' })).results.device_token);
  });
});

test('who has shown a code waits for his new password behind nobody else on his carrier’s line', async () => {
  const reset = await asked_for_reset(retailer, CARRIER);
  let compared = 0;
  // Forty comparisons are queued directly under the carrier's address, without a server call for
  // each, and compared counts those that are done. Fewer than 20 at the time of the answer shows
  // that the reset did not queue behind them.
  const crowd = Array.from({ length: 40 }, () =>
    as_request(() => password_matches('x').then(() => compared++), { remote: CARRIER }),
  );
  retailer.password = 'after a code';
  const change = { ...reset, new_password: retailer.password };
  assert.equal((await from(CARRIER, 'forgot_verify', change)).status, true);
  assert.ok(compared < 20, `${compared} came first`);
  await Promise.all(crowd);
});

test('where no text gets through, a sign-in code goes by mail only to a device of the account', async () => {
  const { username, password } = distributor;
  const { device_token } = (await enter(distributor, { trust_device: '1' })).results;
  const asked = async (fields: object) => {
    // Both text providers refuse, so that no way but mail is left for the code.
    for (const provider of ['sms', 'pns']) await world.next(provider, 'refused', 2);
    return (await from(CARRIER, 'login', { username, password, ...fields })).results.words;
  };
  assert.match(await asked({ device_token }), /by email to/);
  assert.match(await asked({}), /^We could not confirm/);
  for (const provider of ['sms', 'pns']) await world.next(provider, '');
});

test('an account that owes its fee gets so many codes a day, and its owner some of them with a new password', async () => {
  const { id, ...free } = await newcomer({ status: 'paywait' });
  const asked = async () => (await auth('login', free)).message;
  // Twelve codes under the present password shut the sign-in. The reset opens it again, but the
  // total of 36 for the day is not bound to a password, so a further reset would not lift that
  // one.
  await used_under_password({ id }, ['newcomercodes', id], 12);
  assert.equal(await asked(), REFUSALS.too_many_sign_in_codes);
  // He does what the refusal tells him, and whoever knew the old password is out.
  const reset = await asked_for_reset(free, CARRIER);
  free.password = 'another one';
  await from(CARRIER, 'forgot_verify', { ...reset, new_password: free.password });
  assert.equal(await asked(), 'OTP Send Successfully');
  await used(['newcomerday', id], 36);
  assert.equal(await asked(), REFUSALS.too_many_newcomer_codes);
});

test('who guesses at the codes of newcomers makes them longer, and refuses nobody', async () => {
  const mobile_no = '9811180000';
  const ask = async () => {
    const { otp_token, digits } = (await from(CARRIER, 'register_otp', { mobile_no })).results;
    const code = () => world.messages(mobile_no).then(([newest]) => /^\d+/.exec(newest?.text ?? '')?.[0]);
    // The answer says how many digits the code has, and the newest message is read again until its
    // code has that length. So the six-digit code cannot be mistaken for the four-digit one sent
    // before.
    const otp = await until(async () => ((await code())?.length === digits ? code() : undefined));
    return { mobile_no, otp_token, otp };
  };
  const check = async (typed: Record<string, unknown>) =>
    (await from(CARRIER, 'register_otp_check', typed)).code;
  // The right code typed first leaves the count at 49; the wrong one after it makes 50. From then
  // on the short code is no longer accepted, and new ones have six digits, also after one of them
  // was entered correctly.
  await used(['regwrong', day_key()], 49);
  const first = await ask();
  assert.deepEqual([await check(first), first.otp.length], [undefined, 4]);
  assert.equal(await check({ ...first, otp: another_code(first.otp) }), 'BAD_OTP');
  assert.equal(await check(first), 'OTP_EXPIRED');
  const next = await ask();
  assert.deepEqual([await check(next), next.otp.length], [undefined, 6]);
  assert.equal((await ask()).otp.length, 6);
});
