/*
 * Checks how a mobile number and an email address change hands between accounts, which sessions
 * and codes end with that, and what the owner is told. The tests either call API actions through
 * world.call or run service functions inside as_request. They share one world and run one after
 * the other, so what an earlier test leaves in loginusers is what a later one starts from. Tests
 * that need an account nobody has touched make one with newcomer.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { setTimeout as sleep } from 'node:timers/promises';
import { newcomer } from '../../test/newcomer.ts';
import { at_sign_in } from '../../test/sign-in.ts';
import { with_holder } from '../../test/team.ts';
import { type Envelope, start_world, until } from '../../test/world.ts';
import { account_by_id } from '../frame/account.ts';
import { as_request } from '../frame/request.ts';
import { change_contact } from './contact.ts';
import { while_nobody_joins } from './new-account.ts';
import { tell_owner } from './owner-news.ts';
import { draw_reset_code, expect_reset_code } from './sign-in/account-codes.ts';

const world = await start_world();
const { retailer, second_retailer, supdistributor, mainadmin } = world.accounts;

test('a number goes to one of those who ask for it at once, also where an older portal wants no key for that', async () => {
  // The key stays dropped for the rest of the file. Without it the database takes the same number
  // twice, so a DUPLICATE must come from the look-up before the write, which holds only while such
  // changes take turns.
  await world.sql.execute('ALTER TABLE loginusers DROP KEY uq_lu_mobile');
  const wanted = { email_id: 'wanted@example.in', mobile_no: '9600000003' };
  const office = ({ id, usertype }: typeof retailer) =>
    world.call('admin', 'user_update', { id, usertype, t_pin: mainadmin.t_pin, ...wanted }, mainadmin);
  let answers: Envelope[] = [];
  const { password, t_pin } = retailer;
  await with_holder(world, { ...wanted, password, t_pin }, async (form) => {
    const own = world.call('user', 'update_profile', form, retailer);
    // Only the form that carries an otp can succeed, so the two office changes start beside that
    // one. If it never came, answers would stay empty and the comparison below would fail.
    if ('otp' in form) answers = await Promise.all([own, office(second_retailer), office(supdistributor)]);
    return own;
  });
  // Any of the three may win. Sorting puts undefined, the code of the one success, last, so the
  // order of arrival does not matter.
  assert.deepEqual(answers.map(({ code }) => code).toSorted(), ['DUPLICATE', 'DUPLICATE', undefined]);
});

test('who saves his profile as it stands keeps nobody from joining', async () => {
  const { mobile_no, email_id } = (await account_by_id(retailer.id))!;
  const save = () => world.call('user', 'update_profile', { mobile_no, email_id }, retailer);
  // The race runs while joining is held up. A save that needed the same turn would wait for the
  // race and the race for it; after five seconds the sleep answers 'waits', so the test fails
  // instead of hanging.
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
  // The account is shared with the tests below, so it gets its old number back.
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
  // In the second round the first account already has no number, so two accounts without one must
  // not count as duplicates.
  for (const member of [await newcomer({ status: 'approved' }), await newcomer({ status: 'approved' })]) {
    const { id, username, password, usertype, mobile_no, email_id, app_token } = member;
    const save = (fields: object) =>
      world.call('admin', 'user_update', { id, usertype, email_id, ...fields }, mainadmin);
    const joins = async () => (await auth('register_otp', { mobile_no })).code;
    assert.equal(await joins(), 'DUPLICATE');
    assert.equal((await save({ mobile_no: '' })).code, 'BAD_PIN');
    assert.equal((await save({ mobile_no: '', t_pin: mainadmin.t_pin })).status, true);
    assert.equal(await joins(), undefined);
    // Somebody else changed the number, so change_contact ended the session and forgot the
    // devices; the next login therefore asks for a code.
    assert.equal((await auth('session', {}, app_token)).http, 401);

    const { otp_token, results } = await auth('login', { username, password });
    assert.equal(results.words, 'Enter the 4-digit code we sent by email to me***@example.in.');
    const { app_token: next } = await auth('verify_otp', { otp_token, otp: await code_on(email_id) });
    // Prices alone neither need the PIN nor sign him out.
    assert.equal((await save({ mobile_no: '', p_nsdl: '107' })).status, true);
    assert.equal((await auth('session', {}, next)).status, true);
  }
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
    const otp_token = await as_request(() => expect_reset_code(account, ''));
    const code = await as_request(() => draw_reset_code(otp_token));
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
    // Checked before the code is used: a refused change would leave the code alive too, and the
    // last case would pass for the wrong reason.
    assert.equal(changed.status, true, changed.message);
    const answer = await world.call('auth', 'forgot_verify', {
      otp_token,
      otp: code,
      new_password: 'a new one 123',
    });
    // A new number makes change_contact call end_codes, which deletes the account's rows in
    // api_otp. Without a changed contact it returns before that, and the code still works.
    assert.equal(answer.code, new_number ? 'OTP_EXPIRED' : undefined, answer.message);
  });

test('a text about an account keeps to its registered length, and the app shows all of it', async () => {
  const mobile_no = '9711111111';
  const { id, app_token } = await newcomer({ status: 'approved', mobile_no });
  const account = (await account_by_id(id))!;
  const news = 'codes of your account now go to ra***@a-shop-with-a-long-name.example.in too';
  await as_request(async () => tell_owner(account, news));
  const { text } = await until(async () => (await world.messages(mobile_no))[0]);
  // The news has 76 characters and the text carries the first 60, so it breaks off at
  // 'a-long-nam'. The app's title below must hold all 76.
  assert.equal(/: (codes .*)\. If you/.exec(text)?.[1], news.slice(0, 60));
  const [notice] = (await world.call('notify', 'list', {}, app_token)).results.items;
  assert.equal(notice.title.toLowerCase(), news);
});
