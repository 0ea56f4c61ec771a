import assert from 'node:assert/strict';
import { renameSync } from 'node:fs';
import { join } from 'node:path';
import test from 'node:test';
import sharp from 'sharp';
import { EASY_PASSWORD, EASY_PIN } from '../../contract/easy-guesses.ts';
import { paise } from '../../contract/money.ts';
import { newcomer } from '../../test/newcomer.ts';
import { another_code, at_sign_in } from '../../test/sign-in.ts';
import { with_holder } from '../../test/team.ts';
import { start_world, until } from '../../test/world.ts';
import { account_by_id } from '../frame/account.ts';
import { verify_pin } from '../frame/pin.ts';
import { as_request } from '../frame/request.ts';
import { wallet_move } from '../money/ledger.ts';
import { plain_notice } from './site-card.ts';

const world = await start_world();
const { choose_pin, code_on, used, used_under_password } = at_sign_in(world);
const { retailer, second_retailer, distributor, mainadmin, staff } = world.accounts;

test('the home figures count what was earned less what was taken back', async () => {
  const move = (type: 'credit' | 'debit', rupees: string) => ({
    type,
    amount: paise(rupees),
    mode: 'COMMISSION',
    reference: `TXN${type}`,
    remark: 'Trial',
  });
  const before = (await world.call('user', 'dashboard', {}, distributor)).results;
  await as_request(() => wallet_move(distributor, move('credit', '12')));
  await as_request(() => wallet_move(distributor, move('debit', '5')));
  const after = (await world.call('user', 'dashboard', {}, distributor)).results;
  assert.equal(paise(after.today_margin) - paise(before.today_margin), paise(7));
  assert.equal(after.services.svc.mobile, true);
  assert.equal(after.app.accounts.length > 0, true);
});

test('the home figures count what was paid for sales, and no charge that a customer pays as a loss', async () => {
  const figures = async () => {
    const { today_sele_amt, today_margin, monthly_margin } = (
      await world.call('user', 'dashboard', {}, second_retailer)
    ).results;
    return [today_sele_amt, today_margin, monthly_margin].map((sum) => paise(sum));
  };
  const { id, username } = second_retailer;
  const before = await figures();
  const orders = [
    ['recharge', 'success', 100, 97.5],
    ['bill', 'success', 2000, 2010],
    ['waiting', 'pending', 50, 49],
    ['lost', 'failed', 70, 69],
  ] as const;
  for (const [order_id, status, amount, debit_amt] of orders)
    await world.sql.execute(
      `INSERT INTO recharges (order_id, user_id, number, operator_id, amount, debit_amt, status, date_time, date, time)
       VALUES (?, ?, '9820010001', '1', ?, ?, ?, '', CURDATE(), NOW())`,
      [`HOME${order_id}`, id, amount, debit_amt, status],
    );
  const movements = [
    ['RECHARGE', 'debit', 97.5, 'HOME1', 'HOME1'],
    ['ELECTRICITY', 'debit', 2010, 'HOME2', 'HOME2'],
    ['RECHARGE', 'credit', 20, 'TXNHOME3', null],
    ['COUPON', 'debit', 214, 'TXNHOME4', 'HOME4'],
    ['UTITOKEN', 'credit', 214, 'TXNHOME4', null],
    ['NSDL', 'debit', 499, 'HOME5', 'HOME5'],
    ['PORTAL', 'credit', 5000, 'HOME6', null],
  ] as const;
  for (const [mode, type, amount, reference, orderid] of movements)
    await world.sql.execute(
      `INSERT INTO paymentreq (date_time, user, mode, type, amount, reference, orderid, status)
       VALUES (NOW(), ?, ?, ?, ?, ?, ?, 'success')`,
      [username, mode, type, amount, reference, orderid],
    );
  const gained = (await figures()).map((sum, at) => sum - before[at]!);
  await world.sql.execute("DELETE FROM recharges WHERE order_id LIKE 'HOME%'");
  await world.sql.execute("DELETE FROM paymentreq WHERE user = ? AND reference LIKE '%HOME_'", [username]);
  assert.deepEqual(gained, [paise(97.5 + 2010 - 20), paise(2.5), paise(2.5)]);
});

test('a shop’s name is cleaned, and refused when it is none', async () => {
  const rename = (shop_name: string) => world.call('user', 'update_shop', { shop_name }, retailer);
  assert.equal((await rename(' Asha   Telecom & Sons ')).results.shop_name, 'Asha Telecom & Sons');
  for (const name of ['शर्मा किराना स्टोर', 'वर्\u200dहाड टेलिकॉम'])
    assert.equal((await rename(name)).results?.shop_name, name);
  for (const bad of ['ab', 'No #1 shop', 'x'.repeat(81)])
    assert.equal((await rename(bad)).code, 'BAD_INPUT', bad);
});

test('whoever’s Aadhaar knows only his year of birth tells the day, once', async () => {
  await world.sql.execute('UPDATE loginusers SET dob = NULL WHERE id = ?', [retailer.id]);
  const tell = (dob: string, t_pin = retailer.t_pin) =>
    world.call('user', 'add_birth_date', { dob, t_pin }, retailer);
  assert.equal((await tell('2020-01-31')).code, 'BAD_INPUT');
  assert.equal((await tell('1991-08-15', '')).code, 'BAD_PIN');
  assert.equal((await tell('1990-08-15')).status, true);
  assert.equal((await tell('1991-08-15')).code, 'NOT_ALLOWED');
  assert.equal((await world.call('user', 'profile', {}, retailer)).results.dob, '1990-08-15');
});

test('a photo becomes a square of our own making; what is none is refused', async () => {
  const send = async (photo: Buffer) => {
    const form = new FormData();
    form.set('action', 'upload_photo');
    form.set('photo', new Blob([new Uint8Array(photo)]), 'me.jpg');
    const headers = { authorization: `Bearer ${retailer.app_token}` };
    return (await fetch(`${world.url}/portal_api/user.php`, { method: 'POST', headers, body: form })).json();
  };
  const portrait = sharp({ create: { width: 600, height: 800, channels: 3, background: '#0f766e' } });
  const { results } = await send(await portrait.png().toBuffer());
  assert.match(results.photo_url, /\/media\/p\d+_[0-9a-f]{12}\.jpg\?v=\d+$/);
  // Enlarged to a side of 512, a long one would take a processor for minutes.
  const long = sharp({ create: { width: 60, height: 1, channels: 3, background: '#0f766e' } });
  const kept = await fetch(new URL((await send(await long.png().toBuffer())).results.photo_url, world.url));
  assert.equal((await sharp(await kept.arrayBuffer()).metadata()).width, 1);
  const of_phone = sharp({ create: { width: 4608, height: 3456, channels: 3, background: '#0f766e' } });
  assert.equal((await send(await of_phone.jpeg({ progressive: true }).toBuffer())).status, true);
  const huge = sharp({ create: { width: 8000, height: 7000, channels: 3, background: '#0f766e' } });
  assert.match((await send(await huge.png().toBuffer())).message, /max 50 megapixels/);
  assert.equal((await send(Buffer.from('<svg onload="alert(1)"></svg>'.repeat(20)))).code, 'BAD_FILE');
});

test('a new PIN ends payments by fingerprint; two phones that switch them on leave one token', async () => {
  const { t_pin } = retailer;
  const enable = () => world.call('user', 'pay_token_enable', { t_pin }, retailer);
  const tokens = (await Promise.all([enable(), enable(), enable()])).map(({ results }) => results.pay_token);
  const works = async (pay_token: string) =>
    (await world.call('user', 'pay_token_enable', { t_pin: '', pay_token }, retailer)).status === true;
  assert.equal(
    await world.sql.fetch_value('SELECT COUNT(*) FROM api_pay_tokens WHERE user_id = ?', [retailer.id]),
    1,
  );
  assert.equal(new Set(tokens).size, 3);

  const change = (new_pin: string) => choose_pin(new_pin, retailer, retailer.app_token);
  assert.match((await change('8253')).message, /not 8253/);
  // The year of his birth.
  assert.equal((await change('1990')).message, EASY_PIN);
  assert.equal((await change('4719')).status, true);
  for (const token of tokens) assert.equal(await works(token), false);
  const anew = await world.call('user', 'pay_token_enable', { t_pin: '4719' }, retailer);
  assert.equal(await works(anew.results.pay_token), true);
  // Nobody can tell whose phone it is on, and the one that is removed may be a thief's.
  const id = await world.sql.insert(
    `INSERT INTO api_trusted_devices (user_id, token_hash, made_with, created_at, last_used, expires_at)
     VALUES (?, 'of a phone', 'trusted', NOW(), NOW(), NOW())`,
    [retailer.id],
  );
  await world.call('auth', 'device_revoke', { id }, retailer);
  assert.equal(await works(anew.results.pay_token), false);
});

for (const [what, text_of_code, texts] of [
  ['PIN, whose code said so,', 'PIN_OTP', 0],
  ['PIN, whose code did not say so,', '', 1],
  ['password, whose code may have been guessed,', 'PASSWORD_OTP', 1],
] as const)
  test(`a new ${what} is told to the phone ${texts ? 'too' : 'by no second text'}`, async () => {
    const { id, username, password, mobile_no, app_token } = await newcomer({
      status: 'approved',
      kyc_status: 'Completed',
    });
    const { email_id } = (await account_by_id(id))!;
    if (!text_of_code)
      await world.sql.execute("UPDATE sms_templates SET status = 'OFF' WHERE template_name = 'PIN_OTP'");
    const news = async (to: string) =>
      (await world.messages(to)).filter(({ text }) => text.includes('was changed')).length;
    if (text_of_code === 'PASSWORD_OTP') {
      const { otp_token } = await world.call('auth', 'forgot_request', { username });
      const change = { otp_token, otp: await code_on(mobile_no), new_password: 'chosen anew' };
      assert.equal((await world.call('auth', 'forgot_verify', change)).status, true);
    } else assert.equal((await choose_pin('4719', { password, mobile_no }, app_token)).status, true);
    // The mail leaves after the text.
    await until(async () => (await news(email_id!)) || undefined);
    await world.sql.execute("UPDATE sms_templates SET status = 'ACTIVE' WHERE template_name = 'PIN_OTP'");
    assert.equal(await news(mobile_no), texts);
  });

test('a lost key of all PINs is neither replaced nor taken for a wrong PIN', async () => {
  const key = join(world.home, 'private/pin.key');
  const { t_pin } = distributor;
  const pay = () => world.call('user', 'pay_token_enable', { t_pin }, distributor);
  renameSync(key, `${key}.away`);
  for (let tries = 0; tries < 6; tries++) assert.equal((await pay()).code, 'SERVER_ERROR');
  assert.equal((await choose_pin('4719', distributor, distributor.app_token)).code, 'SERVER_ERROR');
  renameSync(`${key}.away`, key);
  assert.equal((await pay()).status, true);
});

test('the PIN that many shops have pays for nothing, and asking for another counts no wrong try', async () => {
  const { sql, call } = world;
  const pin_of = (who: typeof retailer, pin: string) =>
    sql.execute('UPDATE loginusers SET t_pin = ? WHERE id = ?', [pin, who.id]);
  await pin_of(distributor, '8253');
  const transfer = (t_pin: string) =>
    call('team', 'transfer', { user_id: retailer.id, amount: '1', t_pin }, distributor);
  for (let asked = 0; asked < 6; asked++) assert.equal((await transfer('8253')).code, 'NEW_PIN');
  await choose_pin('4720', distributor, distributor.app_token);
  distributor.t_pin = '4720';
  assert.equal((await transfer('4720')).status, true);

  // An employee cannot choose his own.
  await sql.execute("UPDATE staff_perms SET pin_hash = '' WHERE user_id = ?", [staff.id]);
  await pin_of(staff, '8253');
  const account = (await as_request(() => account_by_id(staff.id)))!;
  await as_request(() => verify_pin(account, '8253'));
});

test('thirty wrong PINs a day are the last, whatever is paid between them, but fingerprints go on', async () => {
  const { id } = retailer;
  const pay = (proof: object) => world.call('user', 'pay_token_enable', { ...proof }, retailer);
  await used(['pinweek', id], 60);
  assert.match((await pay({ t_pin: '4719' })).message, /this week/);
  await used(['pinweek', id], 0);
  await used(['pinday', id], 29);
  const { pay_token } = (await pay({ t_pin: '4719' })).results;
  assert.equal((await pay({ t_pin: '0000' })).code, 'BAD_PIN');
  assert.equal((await pay({ t_pin: '4719' })).code, 'RATE_LIMIT');
  assert.equal((await pay({ pay_token })).status, true);
  await choose_pin('4721', retailer, retailer.app_token);
  assert.equal((await pay({ t_pin: '4721' })).status, true);
});

test('the owner hears once a day of somebody who guesses at his PIN, and of each new password', async () => {
  const columns = { status: 'approved', kyc_status: 'Completed' };
  const { id, mobile_no, password, app_token } = await newcomer(columns);
  const told = async (words: string) =>
    (await world.messages(mobile_no)).filter(({ text }) => text.includes(words)).length;
  const guess = () => world.call('user', 'pay_token_enable', { t_pin: 'none' }, app_token);
  await used(['pinslips', id], 8);
  for (const _ of ['ninth', 'tenth', 'eleventh']) assert.equal((await guess()).code, 'BAD_PIN');
  await world.sql.execute('UPDATE loginusers SET proved_email = email_id WHERE id = ?', [id]);
  const passwords = { old_password: password, new_password: 'set by somebody' };
  assert.equal((await world.call('user', 'change_password', passwords, app_token)).status, true);
  await until(async () => (await told('your password was changed')) || undefined);
  const notices = await world.sql.fetch_all('SELECT body FROM app_notif WHERE user_id = ?', [id]);
  assert.match(JSON.stringify(notices), /Codes also go to me\*\*\*@example\.in/);
  assert.equal(await told('ten wrong PINs were typed today'), 1);
});

test('who has found the phone open guesses at the password twenty times a day, and the owner once more', async () => {
  const { id } = distributor;
  const change = () => choose_pin('4722', distributor, distributor.app_token);
  await used_under_password(distributor, ['ownpassday', id], 20);
  assert.match((await change()).message, /Forgot password/);
  await world.sql.execute('DELETE FROM api_throttle');
  assert.equal((await change()).status, true);
  distributor.t_pin = '4722';
});

test('a new password in the open session brings no new guesses at the code for a new PIN', async () => {
  const { id, password, app_token } = distributor;
  const ask = (proof: object) =>
    world.call('user', 'change_pin', { password, new_pin: '4723', ...proof }, distributor);
  const { otp_token } = (await ask({})).results;
  await used(['pincodes', id], 29);
  const otp = another_code(await code_on(distributor.mobile_no));
  assert.equal((await ask({ otp_token, otp })).code, 'BAD_OTP');
  const passwords = { old_password: password, new_password: 'set by the thief' };
  const { results } = await world.call('user', 'change_password', passwords, app_token);
  Object.assign(distributor, { app_token: results.app_token, password: passwords.new_password });
  assert.match((await choose_pin('4723', distributor, distributor.app_token)).message, /ask the office/);
  await world.sql.execute('DELETE FROM api_throttle');
});

test('a new password takes the old one, and leaves nobody signed in but whoever set it', async () => {
  const change = (old_password: string, new_password: string) =>
    world.call('user', 'change_password', { old_password, new_password }, second_retailer);
  await world.sql.execute(
    `INSERT INTO api_trusted_devices (user_id, token_hash, made_with, created_at, last_used, expires_at)
     SELECT id, REPEAT('a', 64), SHA2(password, 256), NOW(), NOW(), NOW() + INTERVAL 1 DAY
     FROM loginusers WHERE id = ?`,
    [second_retailer.id],
  );
  const trusted = async () => (await world.call('auth', 'devices', {}, second_retailer)).results.length;
  assert.equal(await trusted(), 1);
  const { otp_token } = await world.call('auth', 'forgot_request', { username: second_retailer.username });
  assert.equal((await change('wrong', 'short')).code, 'BAD_PASSWORD');
  assert.equal((await change(second_retailer.password, 'short')).code, 'BAD_INPUT');
  assert.equal((await change(second_retailer.password, second_retailer.mobile_no)).message, EASY_PASSWORD);
  assert.match((await change(second_retailer.password, second_retailer.password)).message, /you have now/);
  const { results } = await change(second_retailer.password, 'long enough');
  const works = async (token: string) => (await world.call('auth', 'session', {}, token)).status === true;
  assert.deepEqual([await works(second_retailer.app_token), await works(results.app_token)], [false, true]);
  second_retailer.app_token = results.app_token;
  assert.equal(await trusted(), 0);
  // Who has asked for a code for another password could still take the account.
  const guess = { otp_token, otp: '123456', new_password: 'of the thief' };
  assert.equal((await world.call('auth', 'forgot_verify', guess)).code, 'OTP_EXPIRED');
});

test('a session alone does not change where codes for a new password and payouts go', async () => {
  const { mobile_no } = distributor;
  const change = (fields: Record<string, string>) =>
    with_holder(world, fields, (form) => world.call('user', 'update_profile', form, distributor));
  const stored = () =>
    world.sql.fetch_one<{ mobile_no: string; email_id: string; bank_details: string }>(
      'SELECT mobile_no, email_id, bank_details FROM loginusers WHERE id = ?',
      [distributor.id],
    );
  const { email_id } = (await stored())!;
  const bank = { account_no: '12345678', beneficiary_name: 'D', ifsc: 'sbin0001234' };
  for (const fields of [
    { mobile_no: '9811100099', email_id },
    { mobile_no, email_id: 'thief@example.in' },
    { mobile_no, email_id, ...bank },
  ])
    assert.equal((await change(fields)).code, 'BAD_PASSWORD');
  const { password, t_pin } = distributor;
  const paid = { mobile_no, email_id, password, ...bank };
  const moved = { ...paid, mobile_no: '9811100099' };
  for (const fields of [paid, moved]) {
    // His browser knows the password.
    assert.equal((await change(fields)).code, 'BAD_PIN');
    assert.equal((await change({ ...fields, t_pin })).status, true);
  }
  // Who has seen him type his password could have done it.
  const told = () => world.messages(mobile_no).then((all) => all.find(({ text }) => /changed/.test(text)));
  assert.ok(await until(told));
  const another = await change({ ...moved, mobile_no, account_no: '9', t_pin });
  assert.match(another.message, /^Nothing was changed\. .* ending 5678\. Only our office/);
  const now = (await stored())!;
  assert.deepEqual([now.mobile_no, JSON.parse(now.bank_details).ifsc], ['9811100099', 'SBIN0001234']);
});

test('whoever knows the password from the browser does not have the account deleted, and its owner hears of it', async () => {
  const { id, mobile_no, password, pin, app_token } = await newcomer();
  const ask = (fields: object) =>
    world.call('account', 'delete_request', { reason: 'Pay me here', password, ...fields }, app_token);
  const asked = () => world.sql.fetch_value('SELECT delete_requested FROM loginusers WHERE id = ?', [id]);
  assert.deepEqual([(await ask({})).code, await asked()], ['BAD_PIN', '']);
  // Who owes the activation fee may go, too.
  assert.equal((await ask({ t_pin: pin })).status, true);
  assert.equal(await asked(), 'YES');
  const told = () =>
    world.messages(mobile_no).then((all) => all.find(({ text }) => /will be deleted/.test(text)));
  assert.ok(await until(told));
  const [notice] = (await world.call('notify', 'list', {}, app_token)).results.items;
  assert.match(notice.title, /will be deleted/);
});

test('an invoice names the order’s owner, and nobody opens another’s', async () => {
  const id = await world.sql.insert(
    `INSERT INTO recharges (order_id, user_id, number, operator_id, operator, amount, debit_amt, status, date_time, date, time)
     VALUES ('INV1', ?, '9800000001', '1', 'Airtel', 0, 0, 'success', '05-Jan-2026 03:04:05 PM', CURDATE(), NOW())`,
    [retailer.id],
  );
  const open = (who: typeof retailer) => world.call('account', 'invoice', { id }, who);
  assert.equal((await open(second_retailer)).code, 'NOT_FOUND');
  const mine = await open(retailer);
  const admins = await open(mainadmin);
  assert.equal(mine.results.user.mobile, retailer.mobile_no);
  assert.deepEqual(admins.results.user, mine.results.user);
  assert.equal((await world.call('account', 'nothing')).code, 'AUTH');
});

test('a question waits for its answer; the contact card is open to everybody', async () => {
  const raise = (complaint_msg: string) =>
    world.call('support', 'raise', { complaint_type: 'Recharge', complaint_msg }, retailer);
  assert.equal((await raise('  ')).code, 'MISSING_PARAM');
  assert.equal((await raise('नमस्ते '.repeat(70))).code, 'BAD_INPUT');
  const { complaint_id } = (await raise('Where is my money?')).results;
  // Its answer may have been lost.
  assert.equal((await raise('Where is my money?')).results.complaint_id, complaint_id);
  await raise('And where is this one?');
  const questions = (await world.call('support', 'list', {}, retailer)).results;
  assert.deepEqual(
    questions.map(({ complaint_msg, state }: Record<string, string>) => [complaint_msg, state]),
    [
      ['And where is this one?', 'pending'],
      ['Where is my money?', 'pending'],
    ],
  );
  assert.equal((await world.call('support', 'contact')).status, true);
  assert.equal((await world.call('user', 'states')).results.length, 37);
});

test('the notice is read as text', () => {
  assert.equal(
    plain_notice('<p>Bank&nbsp;closed<BR />on <b>2 &lt; 3</b></p>&#8377;5'),
    'Bank closed\non 2 < 3\n₹5',
  );
});

test('nobody gets codes without end by new passwords of his own', async () => {
  await world.sql.execute('DELETE FROM api_throttle');
  const codes: unknown[] = [];
  for (let changes = 0; changes < 11; changes++) {
    const [old_password, new_password] = [distributor.password, `the one ${changes}`];
    const { code, results } = await world.call(
      'user',
      'change_password',
      { old_password, new_password },
      distributor,
    );
    codes.push(code);
    if (results) Object.assign(distributor, { app_token: results.app_token, password: new_password });
  }
  assert.deepEqual(codes, [...Array(10).fill(undefined), 'RATE_LIMIT']);
});
