import assert from 'node:assert/strict';
import { test } from 'node:test';
import { EASY_PASSWORD } from '../../contract/easy-guesses.ts';
import { REFUSALS } from '../../contract/refusals.ts';
import { another_code, at_sign_in } from '../../test/sign-in.ts';
import { somebody_waits, start_world, until } from '../../test/world.ts';
import { type Account, account_by_id } from '../frame/account.ts';
import { local_config } from '../frame/config.ts';
import { hash_password } from '../frame/passwords.ts';
import { as_request } from '../frame/request.ts';
import { account_actions } from './account-endpoint.ts';
import { change_password, set_password } from './credentials.ts';
import { submit_papers } from './kyc/by-upload.ts';
import { keep_proved_email } from './mailbox.ts';
import { update_profile } from './profile.ts';
import { issue_otp } from './sign-in/account-codes.ts';
import { finish_login, remove_device } from './sign-in/sessions.ts';

const world = await start_world();
const { atomic, execute, fetch_one, fetch_value } = world.sql;
const { retailer, second_retailer, mainadmin, staff } = world.accounts;

const { auth, code_on, codes_on, enter, from, shut_by_strangers, used_under_password, forget_limits } =
  at_sign_in(world);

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
  await execute('UPDATE settings SET r_pcoupon = 93.99 WHERE id = 1');
  assert.equal((await auth('register', form)).code, 'CLOSED');
  await execute('UPDATE settings SET r_pcoupon = 107 WHERE id = 1');
  const made = await auth('register', form);
  assert.deepEqual([made.status, made.results?.status], [true, 'paywait'], made.message);
  const { username } = made.results;
  const account = await fetch_one('SELECT * FROM loginusers WHERE username = ?', [username]);
  assert.deepEqual(
    [account?.owner_name, account?.plan_name, account?.createby, account?.refer_id, account?.district_name],
    ['ASHA RAO', 'Retailer', mainadmin.username, retailer.id, 'Khorda'],
  );
  assert.deepEqual(
    [account?.web_url, account?.p_nsdl, account?.email_id],
    ['localhost', '107.00', 'asha@example.in'],
  );
  assert.equal((await auth('register', form)).code, 'OTP_EXPIRED');

  const welcome = await until(async () =>
    (await world.messages(mobile_no)).find(({ text }) => text.includes(username)),
  );
  const [, password = '', t_pin = ''] = /password (\w+) and your transaction PIN (\d+)/.exec(welcome.text)!;
  const person = { ...retailer, username, password, t_pin, mobile_no };
  const first = await enter(person, { trust_device: '1' });
  assert.deepEqual(
    [first.results.default_pin, first.results.kyc_pending, first.results.last_login, first.results.trusted],
    [false, true, null, false],
  );
  const { device_token } = first.results;
  // The next day.
  await execute('UPDATE api_trusted_devices SET last_used = last_used - INTERVAL 1 DAY');
  const back = await auth('login', { username: '+91 98111 22233', password, device_token });
  assert.deepEqual([back.results.trusted, back.results.device_token === device_token], [true, false]);
  await execute(
    `INSERT INTO api_login_log (username, ok, note, ip, agent, created_at)
     SELECT ?, 0, 'wrong password', '203.0.113.9', 'Call us', NOW() FROM seq_1_to_20`,
    [username],
  );
  const noted = (await auth('login_history', {}, back.app_token)).results.filter(
    ({ ok }: { ok: number }) => ok,
  );
  assert.deepEqual([noted.length, noted[0].ip], [2, back.results.last_login.ip]);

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

test('papers are taken by who has proved them, not by whoever types or sends them first', async () => {
  await forget_limits();
  const register = async (mobile_no: string) => {
    const { otp_token } = (await auth('register_otp', { mobile_no })).results;
    return auth('register', {
      ...{ mobile_no, otp_token, otp: await code_on(mobile_no), email_id: `${mobile_no}@a.in` },
      ...{ pan_no: 'ABCPR4321K', uid_no: '432112345678', owner_name: 'Asha', shop_name: 'A' },
      ...{ address: '1 Kharvel Nagar', state: '24', pin_code: '751001' },
    });
  };
  assert.equal((await register('9811133301')).status, true);
  // Opened by a distributor, with pictures of forged cards that a clerk has approved.
  await execute(
    "UPDATE loginusers SET status = 'approved', kyc_status = 'Completed' WHERE uid_no = '432112345678'",
  );
  const sent = `INSERT INTO kyc_users (user_id, kyc_response) SELECT id, ? FROM loginusers WHERE mobile_no = ?`;
  await execute(sent, ['Submitted', '9811133301']);
  assert.equal((await register('9811133302')).status, true);
  await execute("UPDATE loginusers SET kyc_status = 'Completed' WHERE mobile_no = '9811133302'");
  // An older portal may have kept no evidence.
  assert.equal((await register('9811133303')).message, REFUSALS.known_papers);
  await execute(sent, ['{"name":"ASHA"}', '9811133302']);
  assert.equal((await register('9811133303')).message, REFUSALS.known_papers);
});

test('an account has one session, and its owner can end it with every device', async () => {
  const phone = await enter(second_retailer, { trust_device: '1' });
  const desk = await enter(second_retailer);
  assert.deepEqual([await session_of(phone.app_token), await session_of(desk.app_token)], [401, 200]);
  assert.equal(await world.sql.exists('loginusers WHERE app_token = ?', [desk.app_token]), false);
  const { device_token } = phone.results;
  const { results: devices } = await auth('devices', { device_token }, desk.app_token);
  assert.deepEqual([devices.length, devices[0].current, devices[0].token_hash], [1, true, undefined]);
  await auth('device_revoke', { id: devices[0].id }, retailer.app_token);
  assert.equal((await auth('devices', {}, desk.app_token)).results.length, 1);
  const { username, password } = second_retailer;
  const { otp_token } = await auth('login', { username, password });
  await execute('UPDATE loginusers SET proved_email = email_id WHERE id = ?', [second_retailer.id]);
  await auth('device_revoke_all', {}, desk.app_token);
  assert.equal(await session_of(desk.app_token), 401);
  // Whoever was in the account may have confirmed a mailbox of his own.
  assert.equal((await account_by_id(second_retailer.id))?.proved_email, '');
  // Whoever was asked for a code could go on guessing, also after a new password.
  assert.equal((await auth('resend_otp', { otp_token })).code, 'OTP_EXPIRED');
  assert.equal((await auth('login', { username, password, device_token })).app_token, undefined);
});

test('no phone is trusted whose code is typed while the owner signs out everywhere', async () => {
  await forget_limits();
  const { id, username, password, mobile_no } = second_retailer;
  const { app_token } = await enter(second_retailer);
  const older = (await codes_on(mobile_no)).length;
  const { otp_token } = await auth('login', { username, password });
  const otp = await code_on(mobile_no, older);
  await execute("INSERT INTO api_pay_tokens (user_id, token_hash, created_at) VALUES (?, 'one', NOW())", [
    id,
  ]);
  // Holds it up half way.
  const [signing_out, typing] = await atomic(async () => {
    await fetch_one('SELECT id FROM api_pay_tokens WHERE user_id = ? FOR UPDATE', [id]);
    const signing_out = auth('device_revoke_all', {}, app_token);
    await somebody_waits(world, 'DELETE FROM api_pay_tokens%');
    const typing = auth('verify_otp', { otp_token, otp, trust_device: '1' });
    await somebody_waits(world, 'UPDATE loginusers%');
    return [signing_out, typing];
  });
  assert.equal((await signing_out)?.status, true);
  const device_token = (await typing)?.results?.device_token;
  assert.equal((await auth('login', { username, password, device_token })).app_token, undefined);
});

test('whoever is still at the door with the old password stays outside when a new one is set', async () => {
  await forget_limits();
  const knows_old = (await account_by_id(second_retailer.id))!;
  const [old, chosen] = [second_retailer.password, 'the new one'];
  const { app_token } = await enter(second_retailer);
  const mine = (
    await world.call('user', 'change_password', { old_password: old, new_password: chosen }, app_token)
  ).results.app_token;
  second_retailer.password = chosen;

  // Both have compared the old password just before.
  const sign_in = () => finish_login(knows_old, { note: 'trusted device', device_token: null });
  await assert.rejects(() => as_request(sign_in), { errorCode: 'BAD_LOGIN' });
  const { otp_token, code: otp } = await as_request(() => issue_otp(knows_old, 'login'));
  for (const action of ['verify_otp', 'resend_otp'])
    assert.equal((await auth(action, { otp_token, otp })).code, 'OTP_EXPIRED');
  // What his session has begun ends with it, too.
  const fields = {
    ...{ password: old, old_password: old, new_password: 'of the thief' },
    ...{ mobile_no: second_retailer.mobile_no, email_id: 'thief@example.in', t_pin: second_retailer.t_pin },
    reason: 'Pay me here',
  };
  const papers = { aadhaar: '999999990019', pan: 'ABCPR4321K', dob: '1990-08-15', gender: 'Male' };
  const changes: Record<string, (member: Account) => unknown> = {
    change_password,
    update_profile,
    delete_request: account_actions.delete_request!,
    submit_papers: (member) => submit_papers(member, papers, []),
  };
  for (const [name, change] of Object.entries(changes))
    await assert.rejects(
      () => as_request(async () => change(knows_old), { fields }),
      { errorCode: 'AUTH' },
      name,
    );
  const hash = await hash_password('of the thief');
  await assert.rejects(() => as_request(() => set_password(knows_old, hash, { by_code: true })), {
    errorCode: 'OTP_EXPIRED',
  });
  await assert.rejects(() => as_request(() => keep_proved_email(knows_old)), { errorCode: 'AUTH' });
  assert.equal(await session_of(mine), 200);
});

test('whoever is just coming in on a trusted device stays outside when the owner removes it', async () => {
  await forget_limits();
  const device = async () => {
    const { app_token } = await enter(second_retailer, { trust_device: '1' });
    return { app_token, id: (await auth('devices', {}, app_token)).results[0].id };
  };
  const { app_token, id } = await device();
  const coming_in = (await account_by_id(second_retailer.id))!;
  await auth('device_revoke', { id }, app_token);
  const sign_in = () => finish_login(coming_in, { note: 'trusted device', device_token: null });
  await assert.rejects(() => as_request(sign_in), { errorCode: 'BAD_LOGIN' });
  // Nor does he stay who was a moment faster than that.
  const owner = (await account_by_id(second_retailer.id))!;
  const his = await device();
  // Only what takes trust away does that.
  await as_request(() => remove_device(owner, 0));
  assert.equal(await session_of(his.app_token), 200);
  await as_request(() => remove_device(owner, his.id));
  assert.equal(await session_of(his.app_token), 401);
  assert.equal((await enter(second_retailer)).status, true);
});

test('thirty wrong codes at once count as five, and the right one comes too late', async () => {
  await forget_limits();
  const { username, password, mobile_no } = retailer;
  const { otp_token } = await auth('login', { username, password });
  const otp = await code_on(mobile_no);
  const wrong = { otp_token, otp: another_code(otp) };
  const answers = await Promise.all(Array.from({ length: 30 }, () => auth('verify_otp', wrong)));
  assert.equal(answers.filter(({ code }) => code === 'BAD_OTP').length, 5);
  await forget_limits();
  const late = await auth('verify_otp', { otp_token, otp });
  assert.deepEqual(
    [late.http, late.message],
    [429, 'Too many wrong OTP attempts. Please request a new OTP.'],
  );

  for (const unknown of ['', '₹', 'a'.repeat(40)])
    assert.equal((await auth('resend_otp', { otp_token: unknown })).code, 'OTP_EXPIRED');
  const { otp_token: fresh } = await auth('resend_otp', { otp_token });
  const right = { otp_token: fresh, otp: await code_on(mobile_no, 1) };
  const entered = await Promise.all(Array.from({ length: 4 }, () => auth('verify_otp', right)));
  assert.equal(entered.filter(({ status }) => status).length, 1);
});

test('wrong passwords from everywhere at once count as twelve, and an IPv6 network is one caller', async () => {
  await forget_limits();
  const codes_from = async (
    network: string,
    action: string,
    fields: (caller: number) => { username: string },
  ) => {
    const callers = Array.from({ length: 30 }, (_, caller) => caller + 1);
    const answers = await Promise.all(callers.map((one) => from(network + one, action, fields(one))));
    return answers.map(({ code }) => code);
  };
  // Besides the few that each line has for itself.
  await used_under_password(mainadmin, ['linelogins', mainadmin.username.toLowerCase()], 100);
  const guess = { username: mainadmin.username, password: 'wrong' };
  const guessed = await codes_from('203.0.113.', 'login', () => guess);
  assert.equal(guessed.filter((code) => code === 'BAD_LOGIN').length, 12);
  const asked = await codes_from('2001:db8:1:2::', 'forgot_request', (one) => ({ username: `nobody${one}` }));
  assert.equal(asked.filter((code) => code === 'RATE_LIMIT').length, 10);
});

test('a name rests after twelve wrong passwords until its owner sets a new one', async () => {
  await forget_limits();
  const { username, password, mobile_no } = retailer;
  const { app_token } = await enter(retailer);
  assert.equal((await auth('login', { username, password: 'wrong' })).code, 'BAD_LOGIN');
  // To the database this is the same name, but it would have a limit of its own.
  const accented = username.replace('R', 'Ŕ');
  assert.equal((await auth('login', { username: accented, password })).code, 'BAD_LOGIN');
  await shut_by_strangers(retailer);
  const elsewhere = await from('198.51.100.9', 'login', { username, password });
  assert.match(elsewhere.message, /^Too many wrong passwords/);

  const known = (await world.messages(mobile_no)).length;
  const unknown = await auth('forgot_request', { username: 'RT0000000' });
  const request = await auth('forgot_request', { username: mobile_no });
  const told = ({ results, otp_token, ...answer }: typeof request) => [
    answer,
    Object.keys(results),
    otp_token.length,
  ];
  assert.deepEqual(told(request), told(unknown));
  const change = {
    otp_token: request.otp_token,
    otp: await code_on(mobile_no, known),
    new_password: 'a new one',
  };
  assert.equal((await auth('verify_otp', { ...change, otp: '1234' })).code, 'OTP_EXPIRED');
  // Whoever is refused a password chooses another one with the same code, but only its owner hears what is his number.
  const easy = { ...change, new_password: mobile_no };
  assert.equal((await auth('forgot_verify', { ...easy, otp: another_code(change.otp) })).code, 'BAD_OTP');
  assert.equal((await auth('forgot_verify', easy)).message, EASY_PASSWORD);
  assert.equal((await auth('forgot_verify', change)).status, true);
  assert.equal(await session_of(app_token), 401);
  assert.equal((await enter({ ...retailer, password: 'a new one' })).status, true);
});

test('a store reviewer signs in with the fixed code, where one is set', async () => {
  await forget_limits();
  const { username, password, mobile_no } = { ...second_retailer, username: 'DEMO', mobile_no: '9811100000' };
  await execute(
    `INSERT INTO loginusers (username, mobile_no, usertype, status, password)
     SELECT ?, ?, usertype, status, password FROM loginusers WHERE id = ?`,
    [username, mobile_no, second_retailer.id],
  );
  await auth('login', { username, password });
  assert.match(await code_on(mobile_no), /^[1-9]/);
  local_config().review_code = '0456';
  const { otp_token } = await auth('login', { username, password });
  const entered = await auth('verify_otp', { otp_token, otp: '0456', trust_device: '1' });
  assert.deepEqual([entered.status, entered.results.device_token], [true, null]);
  assert.equal((await world.messages(mobile_no)).length, 1);
});

test('administrators and staff come in the same way, each where he belongs', async () => {
  await forget_limits();
  assert.equal((await enter(mainadmin)).results.user.usertype, 'mainadmin');
  const at_desk = await enter(staff, { trust_device: '1' });
  assert.deepEqual([at_desk.results.user.usertype, at_desk.results.device_token], ['staff', null]);
  await execute("UPDATE loginusers SET status = 'blocked' WHERE id = ?", [staff.id]);
  assert.equal((await auth('login', { ...staff })).code, 'NOT_APPROVED');
  assert.equal(
    await fetch_value("SELECT COUNT(*) FROM api_login_log WHERE ok = 1 AND username = 'ADMIN'"),
    1,
  );
});

test('a program that signs in all day leaves a thousand rows, and nobody else’s go', async () => {
  const rows = ({ id }: { id: number }) =>
    fetch_value('SELECT COUNT(*) FROM api_login_log WHERE user_id = ? AND ok = 1', [id]);
  const others = await rows(mainadmin);
  await execute(
    `INSERT INTO api_login_log (user_id, username, ok, created_at)
     SELECT ?, ?, 1, NOW() - INTERVAL seq MINUTE FROM seq_1_to_1500`,
    [second_retailer.id, second_retailer.username],
  );
  assert.equal((await enter(second_retailer)).status, true);
  await until(async () => (await rows(second_retailer)) === 1000 || undefined);
  assert.equal(await rows(mainadmin), others);
});
