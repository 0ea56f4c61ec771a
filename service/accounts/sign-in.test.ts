/*
 * Follows members through sign-in: from registration to the first session, then trusted devices,
 * ending sessions, wrong codes, the fixed review code and the roles of the office. All tests use
 * one world and run in the order written, so accounts, settings and log rows of an earlier test
 * are still there in a later one. The last three clear the limits first, because the sign-ins
 * before them have been counted too.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { another_code, at_sign_in } from '../../test/sign-in.ts';
import { start_world, until } from '../../test/world.ts';
import { local_config } from '../frame/config.ts';

const world = await start_world();
const { execute, fetch_one, fetch_value } = world.sql;
const { retailer, second_retailer, mainadmin, staff } = world.accounts;

const { auth, code_on, enter, forget_limits } = at_sign_in(world);

/**
 * Gives the HTTP status alone: 200 while the token holds a session, 401 once that has ended.
 */
const session_of = async (app_token: string) => (await auth('session', {}, app_token)).http;

test('a new person registers, signs in, and comes back without a code from a trusted device', async () => {
  const mobile_no = '9811122233';
  const { results: place } = await auth('pin_info', { pin_code: '751001' });
  assert.deepEqual(
    [place.found, place.state, place.state_id, place.district],
    [true, 'Odisha', '24', 'Khorda'],
  );
  const { results: sent } = await auth('register_otp', { mobile_no });
  const otp = await code_on(mobile_no);
  const proof = { mobile_no, otp_token: sent.otp_token, otp };
  assert.equal((await auth('register_otp_check', { ...proof, otp: another_code(otp) })).code, 'BAD_OTP');
  // This check does not use the code up, so the same proof still serves `register` below. The
  // attempt refused as CLOSED does not spend it either, since prices are compared before the code
  // is looked at.
  assert.equal((await auth('register_otp_check', proof)).results.verified, true);
  const form = {
    ...proof,
    owner_name: 'Asha <i>Rao</i>',
    shop_name: 'Rao Store',
    email_id: 'Asha@Example.in',
    pan_no: 'abcpr1234k',
    uid_no: '123456789012',
    address: '1 Kharvel Nagar',
    state: '24',
    pin_code: '751001',
    refer_id: retailer.id,
  };
  // The form names no user type, so it counts as a retailer, whose prices the site keeps under
  // `r_`. At 93.99 the coupon is below the lowest price and registration is closed; at 107 it is
  // open again.
  await execute('UPDATE settings SET r_pcoupon = 93.99 WHERE id = 1');
  assert.equal((await auth('register', form)).code, 'CLOSED');
  await execute('UPDATE settings SET r_pcoupon = 107 WHERE id = 1');
  const made = await auth('register', form);
  assert.deepEqual([made.status, made.results?.status], [true, 'paywait'], made.message);
  const { username } = made.results;
  const account = await fetch_one('SELECT * FROM loginusers WHERE username = ?', [username]);
  // The form has no district, so Khorda can only come from the lookup of the PIN code. The
  // referrer is remembered, but the parent is the site's owner.
  assert.deepEqual(
    [account?.owner_name, account?.plan_name, account?.createby, account?.refer_id, account?.district_name],
    ['ASHA RAO', 'Retailer', mainadmin.username, retailer.id, 'Khorda'],
  );
  assert.deepEqual(
    [account?.web_url, account?.p_nsdl, account?.email_id],
    ['localhost', '107.00', 'asha@example.in'],
  );
  // The first registration has deleted the code, yet the answer is DUPLICATE and not OTP_EXPIRED,
  // because known members are refused before the code is checked.
  assert.equal((await auth('register', form)).code, 'DUPLICATE');

  // `register` answers without waiting for this text, so the test asks until it has arrived.
  const welcome = await until(async () =>
    (await world.messages(mobile_no)).find(({ text }) => text.includes(username)),
  );
  // The answer to `register` holds only the user name and status, so the password and PIN have to
  // be read from the text.
  const [, password = '', t_pin = ''] = /password (\w+) and your transaction PIN (\d+)/.exec(welcome.text)!;
  const person = { ...retailer, username, password, t_pin, mobile_no };
  const first = await enter(person, { trust_device: '1' });
  assert.deepEqual(
    [first.results.default_pin, first.results.kyc_pending, first.results.last_login, first.results.trusted],
    [false, true, null, false],
  );
  const { device_token } = first.results;
  // The mobile number, with country code and spaces, must lead to the same account as the user
  // name.
  const back = await auth('login', { username: '+91 98111 22233', password, device_token });
  assert.deepEqual([back.results.trusted, back.results.device_token], [true, device_token]);
  assert.equal(back.results.last_login.ip, (await auth('login_history', {}, back.app_token)).results[0].ip);

  // Makes the device look as if it was last used at another address. The password and device token
  // then yield only a token for a new code, not a session.
  await execute("UPDATE api_trusted_devices SET last_ip = '203.0.113.7'");
  const elsewhere = await auth('login', { username, password, device_token });
  assert.equal(elsewhere.app_token, undefined);
  assert.ok(elsewhere.otp_token);
  // The digits of a code may also stand in the user name, in a port or in a gateway's id.
  const chance = new RegExp(`${username}|localhost:\\d+|[\\da-f]{8}(-[\\da-f]+){4}`, 'g');
  const log = await world.sql.fetch_all('SELECT reply, request FROM api_msg_log');
  const logged = JSON.stringify(log).replace(chance, '');
  for (const secret of [otp, password, mobile_no]) assert.ok(!logged.includes(secret), secret);
});

test('an account has one session, and its owner can end it with every device', async () => {
  const phone = await enter(second_retailer, { trust_device: '1' });
  const desk = await enter(second_retailer);
  // The second sign-in has ended the first: one account, one live session.
  assert.deepEqual([await session_of(phone.app_token), await session_of(desk.app_token)], [401, 200]);
  // The desk's session is live at this point, so finding no row means that its token is not stored
  // as the plain text the client holds.
  assert.equal(await world.sql.exists('loginusers WHERE app_token = ?', [desk.app_token]), false);
  const { device_token } = phone.results;
  const { results: devices } = await auth('devices', { device_token }, desk.app_token);
  // Only the phone asked to be trusted, so there is one device. It counts as the current one
  // because its token is sent along, though the session is the desk's. The stored hash is not
  // handed out.
  assert.deepEqual([devices.length, devices[0].current, devices[0].token_hash], [1, true, undefined]);
  // Another member tries to remove the device by its id; the list below must still hold it.
  await auth('device_revoke', { id: devices[0].id }, retailer.app_token);
  assert.equal((await auth('devices', {}, desk.app_token)).results.length, 1);
  const { username, password } = second_retailer;
  await auth('device_revoke_all', {}, desk.app_token);
  assert.equal(await session_of(desk.app_token), 401);
  assert.equal((await auth('login', { username, password, device_token })).app_token, undefined);
});

test('thirty wrong codes at once count as five, and the right one comes too late', async () => {
  await forget_limits();
  const { username, password, mobile_no } = retailer;
  const { otp_token } = await auth('login', { username, password });
  const otp = await code_on(mobile_no);
  const wrong = { otp_token, otp: another_code(otp) };
  const answers = await Promise.all(Array.from({ length: 30 }, () => auth('verify_otp', wrong)));
  // All thirty arrive together, so guesses must be counted in a way that calls running side by
  // side cannot slip past. Five are told the code is wrong, the other twenty-five get another
  // refusal.
  assert.equal(answers.filter(({ code }) => code === 'BAD_OTP').length, 5);
  // With the limits cleared, the 429 that follows for the right code comes from the guesses spent
  // on this code.
  await forget_limits();
  const late = await auth('verify_otp', { otp_token, otp });
  assert.deepEqual(
    [late.http, late.message],
    [429, 'Too many wrong OTP attempts. Please request a new OTP.'],
  );

  // A malformed token and a well-formed but unknown one get the same answer.
  for (const unknown of ['', '₹', 'a'.repeat(40)])
    assert.equal((await auth('resend_otp', { otp_token: unknown })).code, 'OTP_EXPIRED');
  const { otp_token: fresh } = await auth('resend_otp', { otp_token });
  const right = { otp_token: fresh, otp: await code_on(mobile_no, 1) };
  // Four right answers at once must open one session, as a code works a single time.
  const entered = await Promise.all(Array.from({ length: 4 }, () => auth('verify_otp', right)));
  assert.equal(entered.filter(({ status }) => status).length, 1);
});

test('a store reviewer signs in with the fixed code, where one is set', async () => {
  await forget_limits();
  const { username, password, mobile_no } = { ...second_retailer, username: 'DEMO', mobile_no: '9811100000' };
  // Copies the stored password as it is, so the plain password of `second_retailer` also opens the
  // new account.
  await execute(
    `INSERT INTO loginusers (username, mobile_no, usertype, status, password)
     SELECT ?, ?, usertype, status, password FROM loginusers WHERE id = ?`,
    [username, mobile_no, second_retailer.id],
  );
  await auth('login', { username, password });
  // Ordinary codes never begin with 0 here, so the fixed code 0456 set below cannot be mistaken
  // for one that was sent.
  assert.match(await code_on(mobile_no), /^[1-9]/);
  local_config().review_code = '0456';
  const { otp_token } = await auth('login', { username, password });
  const entered = await auth('verify_otp', { otp_token, otp: '0456', trust_device: '1' });
  assert.deepEqual([entered.status, entered.results.device_token], [true, null]);
  // Still the one text from before the fixed code was set: the second sign-in sent none.
  assert.equal((await world.messages(mobile_no)).length, 1);
});

test('administrators and staff come in the same way, each where he belongs', async () => {
  await forget_limits();
  assert.equal((await enter(mainadmin)).results.user.usertype, 'mainadmin');
  const at_desk = await enter(staff, { trust_device: '1' });
  // Staff asked for a trusted device as well, but get no token for it.
  assert.deepEqual([at_desk.results.user.usertype, at_desk.results.device_token], ['staff', null]);
  // The password stays right, so it is the status alone that now refuses the sign-in.
  await execute("UPDATE loginusers SET status = 'blocked' WHERE id = ?", [staff.id]);
  assert.equal((await auth('login', { ...staff })).code, 'NOT_APPROVED');
  assert.equal(
    await fetch_value("SELECT COUNT(*) FROM api_login_log WHERE ok = 1 AND username = 'ADMIN'"),
    1,
  );
});
