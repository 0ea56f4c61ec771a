/*
 * Takes members through sign-in and profile calls to show when codes go to a mail address. It
 * counts once a code sent there has been entered, and no longer once another address is written or
 * the yearly question stays unanswered for a month. Confirming also settles whose an address is
 * when several accounts hold it. The last test covers the exception: with no text channel left, an
 * unconfirmed address gets the codes. The tests share one world but open members of their own.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { newcomer } from '../../test/newcomer.ts';
import { another_code, at_sign_in } from '../../test/sign-in.ts';
import { start_world, until } from '../../test/world.ts';
import { account_by_id, has_proved_email } from '../frame/account.ts';
import { as_request } from '../frame/request.ts';
import { smsch_cfg, smsch_store } from '../messaging/chain-settings.ts';
import { keep_proved_email } from './mailbox.ts';

const world = await start_world();

test('codes are mailed only to an address whose owner has read one there', async () => {
  const { auth, code_on, codes_on } = at_sign_in(world);
  const member = await newcomer({ status: 'approved', kyc_status: 'Completed' });
  const { username, password, pin: t_pin, app_token, mobile_no } = member;
  const user = (action: string, fields = {}) => world.call('user', action, fields, app_token);
  // Each call signs in anew with the password and returns the words that tell where the code went.
  const where = async () => (await auth('login', { username, password })).results.words;
  // Has no full stop, so that the line can end here or go on with the mail address.
  const by_text = `Enter the 4-digit code we sent by SMS to 97XXXXXX${mobile_no.slice(-2)}`;

  assert.equal(await where(), `${by_text}.`);
  // The password alone is not enough; the PIN is asked for too.
  assert.equal((await user('confirm_email', { password })).code, 'BAD_PIN');
  const asked = await user('confirm_email', { password, t_pin });
  assert.deepEqual(
    [asked.code, asked.message],
    ['CODE_REQUIRED', 'Enter the 4-digit code we sent by email to me***@example.in.'],
  );
  const proof = { otp_token: asked.results.otp_token, otp: await code_on(member.email_id) };
  // Had the code gone out by SMS as well, entering it would prove nothing about the mailbox.
  assert.equal((await codes_on(mobile_no)).includes(proof.otp), false);
  // A wrong code does not use up the right one: the same token is accepted two lines below.
  assert.equal((await user('confirm_email', { ...proof, otp: another_code(proof.otp) })).code, 'BAD_OTP');
  assert.equal((await user('profile')).results.email_proved, false);
  assert.equal((await user('confirm_email', proof)).message, 'Email address confirmed.');
  assert.equal((await user('profile')).results.email_proved, true);
  assert.equal(await where(), `${by_text} and by email to me***@example.in.`);

  // The office, his distributor or an older portal may write another one.
  const write = (email: string) =>
    world.sql.execute('UPDATE loginusers SET email_id = ? WHERE id = ?', [email, member.id]);
  // Written past the profile, so nothing clears the proof. It holds for one address only, and this
  // one gets no codes.
  await write('typed@example.in');
  assert.equal(await where(), `${by_text}.`);
  // Put back first, so that the loop starts with a real change away from the confirmed address.
  await write(member.email_id);
  for (const email_id of ['typed@example.in', member.email_id]) {
    const changed = await user('update_profile', { mobile_no, email_id, password, t_pin });
    assert.equal(changed.status, true, changed.message);
  }
  // The address is the confirmed one again, but changing it in the profile has ended the proof,
  // and it does not come back.
  assert.equal(await where(), `${by_text}.`);
});

test('nobody fills a mailbox that may be somebody else’s, with however many passwords', async () => {
  const { used, used_under_password } = at_sign_in(world);
  const { id, password, pin: t_pin, app_token } = await newcomer({ status: 'approved' });
  const ask = async () => (await world.call('user', 'confirm_email', { password, t_pin }, app_token)).code;
  // Four are counted already, so the last line sees a fifth go out and the next refused.
  await used(['mailcodes', id], 4);
  // What was refused for another reason has filled nothing.
  await used_under_password({ id }, ['loginotp', id], 8);
  assert.equal(await ask(), 'RATE_LIMIT');
  // Had the refused call counted as a mailed code, there would be five by now, and the first of
  // the next two calls would fail.
  await used_under_password({ id }, ['loginotp', id], 0);
  assert.deepEqual([await ask(), await ask()], ['CODE_REQUIRED', 'RATE_LIMIT']);
});

test('once a year its owner has a month to confirm it again, for the mailbox may be somebody else’s', async () => {
  const { execute, exists } = world.sql;
  const [silent, owner] = [await newcomer({ status: 'approved' }), await newcomer({ status: 'approved' })];
  const account = async ({ id }: typeof owner) => (await account_by_id(id))!;
  // Skips the code and marks the present address as proved; how it is read from the mailbox is
  // tested above.
  const confirm = async (who: typeof owner) => as_request(async () => keep_proved_email(await account(who)));
  const shown = async ({ app_token }: typeof owner) =>
    (await world.call('user', 'profile', {}, app_token)).results.email_proved;
  const both = [silent.id, owner.id];
  await confirm(silent);
  await confirm(owner);
  // 367 days are more than a year even when it is a leap year.
  await execute(
    'UPDATE loginusers SET proved_email_on = CURRENT_DATE - INTERVAL 367 DAY WHERE id IN (?, ?)',
    both,
  );
  await world.job('tidy');
  const asked = "app_notif WHERE user_id = ? AND title = 'Please confirm your email address again'";
  for (const who of [silent, owner]) {
    // `exists` gives false until the notice is there; as undefined it keeps `until` waiting.
    await until(async () => (await exists(asked, [who.id])) || undefined);
    // During the month codes still go there, but the profile already shows the address as
    // unconfirmed, so that its owner acts.
    assert.deepEqual([has_proved_email(await account(who)), await shown(who)], [true, false]);
  }
  await confirm(owner);
  // 32 days are longer than any month. Both accounts are moved back, so only the confirmation can
  // make the difference between them.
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
  // The first two hold the same address, and neither has confirmed it yet.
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
  // The owner's confirmation takes the address out of the other account.
  assert.equal((await account_by_id(thief.id))?.email_id, null);
  assert.equal((await account_by_id(owner.id))?.email_id, email_id);

  const { mobile_no, password, pin: t_pin, app_token } = late;
  const taken = await world.call(
    'user',
    'update_profile',
    { mobile_no, email_id, password, t_pin },
    app_token,
  );
  // An address that was only typed in stops nobody, but a confirmed one cannot be written into
  // another account.
  assert.equal(taken.code, 'DUPLICATE');
});

test('where there is no text gateway, codes find everybody by mail', async () => {
  const { auth, code_on } = at_sign_in(world);
  // The other settings are kept; only the list of what is off changes.
  await as_request(() => smsch_store({ ...smsch_cfg(), off: ['row:1', 'row:2', 'pns_sms', 'pns_wa'] }));
  const { username, password, email_id } = await newcomer({ status: 'approved' });
  const { results: sent } = await auth('login', { username, password });
  assert.equal(sent.words, 'Enter the 4-digit code we sent by email to me***@example.in.');
  const otp = await code_on(email_id);
  const { app_token } = await auth('verify_otp', { otp_token: sent.otp_token, otp });
  const new_pin = { password, new_pin: '4719' };
  // Codes for a new PIN take the same way as those for signing in.
  assert.equal((await world.call('user', 'change_pin', new_pin, app_token)).message, sent.words);
  // The settings belong to the shared world, so the channels are switched on again.
  await as_request(() => smsch_store({ ...smsch_cfg(), off: [] }));
});
