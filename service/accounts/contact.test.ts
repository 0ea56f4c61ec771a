import assert from 'node:assert/strict';
import test from 'node:test';
import { setTimeout as sleep } from 'node:timers/promises';
import { newcomer } from '../../test/newcomer.ts';
import { another_code, at_sign_in } from '../../test/sign-in.ts';
import { with_holder } from '../../test/team.ts';
import { type Envelope, start_world, until } from '../../test/world.ts';
import { account_by_id, has_proved_email } from '../frame/account.ts';
import { as_request } from '../frame/request.ts';
import { smsch_cfg, smsch_store } from '../messaging/chain-settings.ts';
import { change_contact, keep_proved_email } from './contact.ts';
import { while_nobody_joins } from './new-account.ts';
import { tell_owner } from './owner-news.ts';
import { issue_otp } from './sign-in/account-codes.ts';

const world = await start_world();
const { retailer, second_retailer, supdistributor, mainadmin } = world.accounts;

test('a number goes to one of those who ask for it at once, also where an older portal wants no key for that', async () => {
  await world.sql.execute('ALTER TABLE loginusers DROP KEY uq_lu_mobile');
  const wanted = { email_id: 'wanted@example.in', mobile_no: '9600000003' };
  const office = ({ id, usertype }: typeof retailer) =>
    world.call('admin', 'user_update', { id, usertype, t_pin: mainadmin.t_pin, ...wanted }, mainadmin);
  let answers: Envelope[] = [];
  const { password, t_pin } = retailer;
  await with_holder(world, { ...wanted, password, t_pin }, async (form) => {
    const own = world.call('user', 'update_profile', form, retailer);
    if ('otp' in form) answers = await Promise.all([own, office(second_retailer), office(supdistributor)]);
    return own;
  });
  assert.deepEqual(answers.map(({ code }) => code).toSorted(), ['DUPLICATE', 'DUPLICATE', undefined]);
});

test('who saves his profile as it stands keeps nobody from joining', async () => {
  const { mobile_no, email_id } = (await account_by_id(retailer.id))!;
  const save = () => world.call('user', 'update_profile', { mobile_no, email_id }, retailer);
  const saved = await as_request(() =>
    while_nobody_joins(() => Promise.race([save(), sleep(5_000, { status: 'waits' })])),
  );
  assert.equal(saved.status, true);
});

test('who saves prices only does not bring back a number that was given up meanwhile', async () => {
  const read = (await as_request(() => account_by_id(second_retailer.id)))!;
  const [old, chosen] = [String(read.mobile_no), '9600000009'];
  const write = (mobile_no: string) =>
    world.sql.execute('UPDATE loginusers SET mobile_no = ? WHERE id = ?', [mobile_no, read.id]);
  await write(chosen);
  await as_request(() =>
    change_contact(read, read, { mobile: old, email: String(read.email_id) }, { p_nsdl: '107.00' }),
  );
  assert.equal((await account_by_id(read.id))?.mobile_no, chosen);
  await write(old);
});

test('the office’s new number leaves no address beside it that a thief has written a moment before', async () => {
  const read = (await as_request(() => account_by_id(second_retailer.id)))!;
  const email = String(read.email_id);
  await world.sql.execute("UPDATE loginusers SET email_id = 'thief@example.in' WHERE id = ?", [read.id]);
  const office = (await account_by_id(mainadmin.id))!;
  await as_request(() => change_contact(office, read, { mobile: '9600000008', email }));
  const { mobile_no, email_id } = (await account_by_id(read.id))!;
  assert.deepEqual([mobile_no, email_id], ['9600000008', email]);
});

test('the office frees a number that has a new owner, and the account stays with its own', async () => {
  const { auth, code_on } = at_sign_in(world);
  for (const member of [await newcomer({ status: 'approved' }), await newcomer({ status: 'approved' })]) {
    const { id, username, password, usertype, mobile_no, email_id, app_token } = member;
    const save = (fields: object) =>
      world.call('admin', 'user_update', { id, usertype, email_id, ...fields }, mainadmin);
    const joins = async () => (await auth('register_otp', { mobile_no })).code;
    assert.equal(await joins(), 'DUPLICATE');
    assert.equal((await save({ mobile_no: '' })).code, 'BAD_PIN');
    assert.equal((await save({ mobile_no: '', t_pin: mainadmin.t_pin })).status, true);
    assert.equal(await joins(), undefined);
    assert.equal((await auth('session', {}, app_token)).http, 401);

    const { otp_token, results } = await auth('login', { username, password });
    assert.equal(results.words, 'Enter the 4-digit code we sent by email to me***@example.in.');
    const { app_token: next } = await auth('verify_otp', { otp_token, otp: await code_on(email_id) });
    // Prices alone neither need the PIN nor sign him out.
    assert.equal((await save({ mobile_no: '', p_nsdl: '107' })).status, true);
    assert.equal((await auth('session', {}, next)).status, true);
  }
});

test('codes are mailed only to an address whose owner has read one there', async () => {
  const { auth, code_on, codes_on } = at_sign_in(world);
  const member = await newcomer({ status: 'approved', kyc_status: 'Completed' });
  const { username, password, pin: t_pin, app_token, mobile_no } = member;
  const user = (action: string, fields = {}) => world.call('user', action, fields, app_token);
  const where = async () => (await auth('login', { username, password })).results.words;
  const by_text = `Enter the 4-digit code we sent by SMS to 97XXXXXX${mobile_no.slice(-2)}`;

  assert.equal(await where(), `${by_text}.`);
  assert.equal((await user('confirm_email', { password })).code, 'BAD_PIN');
  const asked = await user('confirm_email', { password, t_pin });
  assert.deepEqual(
    [asked.code, asked.message],
    ['CODE_REQUIRED', 'Enter the 4-digit code we sent by email to me***@example.in.'],
  );
  const proof = { otp_token: asked.results.otp_token, otp: await code_on(member.email_id) };
  assert.equal((await codes_on(mobile_no)).includes(proof.otp), false);
  assert.equal((await user('confirm_email', { ...proof, otp: another_code(proof.otp) })).code, 'BAD_OTP');
  assert.equal((await user('profile')).results.email_proved, false);
  assert.equal((await user('confirm_email', proof)).message, 'Email address confirmed.');
  assert.equal((await user('profile')).results.email_proved, true);
  assert.equal(await where(), `${by_text} and by email to me***@example.in.`);

  // The office, his distributor or an older portal may write another one.
  const write = (email: string) =>
    world.sql.execute('UPDATE loginusers SET email_id = ? WHERE id = ?', [email, member.id]);
  await write('typed@example.in');
  assert.equal(await where(), `${by_text}.`);
  await write(member.email_id);
  for (const email_id of ['typed@example.in', member.email_id]) {
    const changed = await user('update_profile', { mobile_no, email_id, password, t_pin });
    assert.equal(changed.status, true, changed.message);
  }
  assert.equal(await where(), `${by_text}.`);
});

test('once a year its owner has a month to confirm it again, for the mailbox may be somebody else’s', async () => {
  const { execute, exists } = world.sql;
  const [silent, owner] = [await newcomer({ status: 'approved' }), await newcomer({ status: 'approved' })];
  const account = async ({ id }: typeof owner) => (await account_by_id(id))!;
  const confirm = async (who: typeof owner) => as_request(async () => keep_proved_email(await account(who)));
  const shown = async ({ app_token }: typeof owner) =>
    (await world.call('user', 'profile', {}, app_token)).results.email_proved;
  const both = [silent.id, owner.id];
  await confirm(silent);
  await confirm(owner);
  await execute(
    'UPDATE loginusers SET proved_email_on = CURRENT_DATE - INTERVAL 367 DAY WHERE id IN (?, ?)',
    both,
  );
  await world.job('tidy');
  const asked = "app_notif WHERE user_id = ? AND title = 'Please confirm your email address again'";
  for (const who of [silent, owner]) {
    await until(async () => (await exists(asked, [who.id])) || undefined);
    assert.deepEqual([has_proved_email(await account(who)), await shown(who)], [true, false]);
  }
  await confirm(owner);
  await execute(
    'UPDATE loginusers SET email_asked_on = email_asked_on - INTERVAL 32 DAY WHERE id IN (?, ?)',
    both,
  );
  await world.job('tidy');
  await until(async () => !has_proved_email(await account(silent)) || undefined);
  assert.equal(await shown(owner), true);
});

test('a mail address is whose who has confirmed it, not whose who typed it first', async () => {
  const { code_on } = at_sign_in(world);
  const email_id = 'kulkarni@example.in';
  const [thief, owner, late] = [
    await newcomer({ email_id }),
    await newcomer({ email_id, status: 'approved' }),
    await newcomer({ status: 'approved', kyc_status: 'Completed' }),
  ];
  const confirm = (fields: Record<string, unknown>) =>
    world.call('user', 'confirm_email', fields, owner.app_token);
  const { results } = await confirm({ password: owner.password, t_pin: owner.pin });
  const proof = { otp_token: results.otp_token, otp: await code_on(email_id) };
  assert.equal((await confirm(proof)).status, true);
  assert.equal((await account_by_id(thief.id))?.email_id, null);
  assert.equal((await account_by_id(owner.id))?.email_id, email_id);

  const { mobile_no, password, pin: t_pin, app_token } = late;
  const taken = await world.call(
    'user',
    'update_profile',
    { mobile_no, email_id, password, t_pin },
    app_token,
  );
  assert.equal(taken.code, 'DUPLICATE');
});

test('where there is no text gateway, codes find everybody by mail', async () => {
  const { auth, code_on } = at_sign_in(world);
  await as_request(() => smsch_store({ ...smsch_cfg(), off: ['row:1', 'row:2', 'pns_sms', 'pns_wa'] }));
  const { username, password, email_id } = await newcomer({ status: 'approved' });
  const { results: sent } = await auth('login', { username, password });
  assert.equal(sent.words, 'Enter the 4-digit code we sent by email to me***@example.in.');
  const otp = await code_on(email_id);
  const { app_token } = await auth('verify_otp', { otp_token: sent.otp_token, otp });
  const new_pin = { password, new_pin: '4719' };
  assert.equal((await world.call('user', 'change_pin', new_pin, app_token)).message, sent.words);
  await as_request(() => smsch_store({ ...smsch_cfg(), off: [] }));
});

for (const [what, by_office, new_number] of [
  ['ends when the office changes the number', true, '9600000001'],
  ['ends when the member changes it', false, '9600000002'],
  ['outlives a change that keeps it', true, ''],
] as const)
  test(`a code for a forgotten password ${what}`, async () => {
    const member = await newcomer({ status: 'approved', kyc_status: 'Completed' });
    const mobile_no = new_number || member.mobile_no;
    const account = (await as_request(() => account_by_id(member.id)))!;
    const { otp_token, code } = await as_request(() => issue_otp(account, 'reset'));
    const { id, usertype, email_id } = account;
    const changed = await (by_office
      ? world.call(
          'admin',
          'user_update',
          { id, usertype, email_id, mobile_no, t_pin: mainadmin.t_pin },
          mainadmin,
        )
      : with_holder(world, { email_id, mobile_no, password: member.password, t_pin: member.pin }, (form) =>
          world.call('user', 'update_profile', form, member.app_token),
        ));
    assert.equal(changed.status, true, changed.message);
    const answer = await world.call('auth', 'forgot_verify', {
      otp_token,
      otp: code,
      new_password: 'a new one 123',
    });
    assert.equal(answer.code, new_number ? 'OTP_EXPIRED' : undefined, answer.message);
  });

test('a text about an account keeps to its registered length, and the app shows all of it', async () => {
  const mobile_no = '9711111111';
  const { id, app_token } = await newcomer({ status: 'approved', mobile_no });
  const account = (await account_by_id(id))!;
  const news = 'codes of your account now go to ra***@a-shop-with-a-long-name.example.in too';
  await as_request(async () => tell_owner(account, news));
  const { text } = await until(async () => (await world.messages(mobile_no))[0]);
  assert.equal(/: (codes .*)\. If you/.exec(text)?.[1], news.slice(0, 60));
  const [notice] = (await world.call('notify', 'list', {}, app_token)).results.items;
  assert.equal(notice.title.toLowerCase(), news);
});
