/*
 * Follows what a changed account does to everything that hangs on it: sessions, trusted devices,
 * codes, prices, limits and the accounts below. The changes come from the office, a team leader,
 * the member himself or straight from SQL, and the tests then look at the stored row and try to
 * sign in or act. They share one world and run in order, so a number or password changed in one
 * test is still changed in the next.
 */
import assert from 'node:assert/strict';
import { beforeEach, test } from 'node:test';
import { newcomer } from '../../test/newcomer.ts';
import { partner_api } from '../../test/partner.ts';
import { at_sign_in } from '../../test/sign-in.ts';
import { new_member } from '../../test/team.ts';
import { start_world, until } from '../../test/world.ts';
import { account_by_id } from '../frame/account.ts';

const world = await start_world();
const { apipartner, distributor, mainadmin, retailer, second_retailer } = world.accounts;
const { auth, code_on, enter, forget_limits, used } = at_sign_in(world);

// Attempts counted in one test would otherwise have the next one refused.
beforeEach(forget_limits);

/**
 * The fields come last, so a test can replace the right PIN, as with an empty t_pin further down.
 */
const office = (action: string, fields: object) =>
  world.call('admin', action, { t_pin: mainadmin.t_pin, ...fields }, mainadmin);
/**
 * Unlike office, this adds no PIN; whoever needs one puts it into the fields, and leaving it out
 * is how BAD_PIN is provoked.
 */
const team = (action: string, { id }: { id: number }, fields: object, leader = distributor) =>
  world.call('team', action, { user_id: id, ...fields }, leader);
const row = async ({ id }: { id: number }) => (await account_by_id(id))!;
const is_in = async (app_token: string) => (await auth('session', {}, app_token)).http === 200;

test('a partner’s program goes on whatever the office gives him anew', async () => {
  const { api } = partner_api(world);
  const { id } = apipartner;
  // Functions, not calls: the changes must run one at a time, with the program's balance asked
  // after each, so that a failure points to its step.
  for (const step of [
    () => office('user_reset', { id, what: 'pin' }),
    () => office('user_reset', { id, what: 'password' }),
    () => office('user_update', { id, mobile_no: '9700000101' }),
    () => office('user_move', { id, parent: mainadmin.username }),
  ]) {
    const { status, message } = await step();
    assert.equal(status, true, message);
    assert.equal((await api('balance')).status, 'Success');
  }
});

test('who is rejected takes nobody with him', async () => {
  const { app_token } = await enter(retailer, { trust_device: '1' });
  const moved = { mobile_no: '9700000102', t_pin: distributor.t_pin };
  // Only the stored row gets the new number. The shared second_retailer keeps the old one, so
  // signing him in needs the number passed along.
  assert.equal((await team('update', second_retailer, moved)).status, true);
  const before = await row(second_retailer);
  assert.equal((await office('user_status', { id: distributor.id, status: 'Rejected' })).status, true);
  // One account below the rejected leader keeps its row to the last field, the other its open
  // session.
  assert.deepEqual([await row(second_retailer), await is_in(app_token)], [before, true]);
  assert.equal((await enter({ ...second_retailer, mobile_no: moved.mobile_no })).status, true);
  // Later tests need this distributor as a leader again.
  assert.equal((await office('user_status', { id: distributor.id, status: 'approved' })).status, true);
});

test('a level that was changed by mistake leaves no other price', async () => {
  const shop = await newcomer({ status: 'approved', p_nsdl: '107.00' });
  // There and back: the shop becomes a distributor, then a retailer again, and its own 107.00 must
  // outlive both steps.
  for (const usertype of ['distributor', 'retailer'])
    assert.equal((await team('set_status', shop, { status: 'approved', usertype }, mainadmin)).status, true);
  assert.equal((await row(shop)).p_nsdl, '107.00');
});

test('all prices that are sent are stored, for an older portal sells at them', async () => {
  const prices = { p_coupon: '98.50', e_coupon: '70.00', p_uti: '99.00', find_pan: '41.00' };
  assert.equal((await office('user_update', { id: retailer.id, ...prices })).message, 'Saved.');
  // Compares these four prices only and leaves the rest of the row open.
  assert.partialDeepStrictEqual(await row(retailer), prices);
});

test('a corrected address throws nobody out, a new number from somebody else does, and the old one hears of it', async () => {
  const { id, mobile_no } = retailer;
  const { app_token, results } = await enter(retailer, { trust_device: '1' });
  const correct = (fields: object) => team('update', retailer, { t_pin: distributor.t_pin, ...fields });
  // Asked before the address is corrected, because the point is that a code already on its way
  // dies with that change, while session and device live on.
  const asked = await auth('forgot_request', { username: mobile_no });
  assert.equal((await correct({ email_id: 'asha.rao@example.in' })).status, true);
  // A function, since the same question is put after each of the two changes.
  const trusted = async () =>
    world.sql.exists('api_trusted_devices WHERE user_id = ? AND expires_at > NOW()', [id]);
  assert.deepEqual([await is_in(app_token), await trusted()], [true, true]);
  const change = { otp_token: asked.otp_token, otp: '1234', new_password: 'of the thief' };
  assert.equal((await auth('forgot_verify', change)).code, 'OTP_EXPIRED');

  // Now the number itself changes, by the leader's hand and not the member's, and both session and
  // trusted device must go.
  assert.equal((await correct({ mobile_no: '9700000103' })).status, true);
  assert.deepEqual([await is_in(app_token), await trusted()], [false, false]);
  // mobile_no was taken out before the change, so this looks at the messages to the old number.
  const told = async () => (await world.messages(mobile_no)).some(({ text }) => /was changed by/.test(text));
  // The text may arrive after the answer to the change, so it is waited for.
  await until(async () => (await told()) || undefined);
  const { username, password } = retailer;
  const { device_token } = results;
  // Password and device token were enough before; now the sign-in must stop short of a session.
  assert.equal((await auth('login', { username, password, device_token })).app_token, undefined);
  // Keeps the shared account in step with its row for whoever signs him in later.
  retailer.mobile_no = '9700000103';
});

test('who has no mail address can be served, and nobody gets one that is somebody’s', async () => {
  const shop = await newcomer({ status: 'approved', createby: distributor.username, email_id: null });
  const { t_pin } = distributor;
  // An empty address must pass for an account that has none, or its number could never be changed.
  const form = { email_id: '', mobile_no: '9700000104', t_pin };
  assert.equal((await team('update', shop, form)).status, true);
  // The number is the one that the shop has by now, so only the address can be the duplicate.
  const taken = { mobile_no: form.mobile_no, email_id: (await row(retailer)).email_id, t_pin };
  assert.equal((await team('update', shop, taken)).code, 'DUPLICATE');
});

test('of those who ask for one number at once a single one gets it, and the office frees it again', async () => {
  // Beside an older portal no key keeps two accounts from one number.
  await world.sql.execute('ALTER TABLE loginusers DROP KEY uq_lu_mobile');
  const mobile_no = '9700000106';
  const shops = [await newcomer({ status: 'approved' }), await newcomer({ status: 'approved' })];
  // Both requests are under way together, so a check that merely looks first and writes later
  // could let both through.
  const answers = await Promise.all(shops.map(({ id }) => office('user_update', { id, mobile_no })));
  // toSorted puts undefined last whatever its place, so it does not matter which of the two shops
  // won.
  assert.deepEqual(answers.map(({ code }) => code).toSorted(), ['DUPLICATE', undefined]);
  // The winner has to be looked up, since only his account can give the number back.
  const { id } = shops[answers.findIndex(({ status }) => status)]!;
  // Asking to register with the number tells whether an account still holds it: DUPLICATE while
  // one does, no code once it is free.
  const joins = async () => (await auth('register_otp', { mobile_no })).code;
  assert.equal(await joins(), 'DUPLICATE');
  assert.equal((await office('user_update', { id, mobile_no: '' })).status, true);
  assert.equal(await joins(), undefined);
});

test('an open session alone moves no number, whose account it may be, and asking without a PIN costs none', async () => {
  const moved = { mobile_no: '9700000105', email_id: 'thief@example.in' };
  // The small letters are meant: typed_bank makes SBIN0001234 of them before it checks for four
  // letters, a zero and six more characters.
  const bank = { account_no: '12345678', beneficiary_name: 'A', ifsc: 'sbin0001234' };
  const shop = await newcomer({
    status: 'approved',
    kyc_status: 'Completed',
    createby: distributor.username,
  });
  const own = (fields: Record<string, unknown>) =>
    world.call('user', 'update_profile', fields, shop.app_token);
  const before = await row(shop);
  // Six rounds, so that a missing password or PIN, if it counted as a wrong one, would have time
  // to lock somebody out.
  for (let tries = 0; tries < 6; tries++) {
    assert.equal((await own(moved)).code, 'BAD_PASSWORD');
    assert.equal((await own(bank)).code, 'BAD_PASSWORD');
    assert.equal((await team('update', shop, moved)).code, 'BAD_PIN');
    assert.equal((await office('user_update', { id: shop.id, ...moved, t_pin: '' })).code, 'BAD_PIN');
  }
  // The whole row is compared, so not even a part of a refused change may have been stored.
  assert.deepEqual(await row(shop), before);
  const { password } = shop;
  // The leader's right PIN still works after six requests without one, which shows that those cost
  // him no tries.
  const paid = { user_id: shop.id, amount: '1', t_pin: distributor.t_pin };
  assert.equal((await world.call('team', 'transfer', paid, distributor)).status, true);
  assert.equal((await own({ ...moved, ...bank, password })).status, true);
  assert.partialDeepStrictEqual(await row(shop), moved);
  // Another account number is no longer the known one sent along, so typed_bank refuses it and
  // names the last four digits of 12345678.
  const another = await own({ ...bank, account_no: '9', password });
  assert.match(another.message, /^Nothing was changed\. .* ending 5678\./);
});

test('a new password ends session, devices and codes, but not the session of who changes his own', async () => {
  const shop = await newcomer({ status: 'approved', createby: distributor.username });
  const first = await enter(shop, { trust_device: '1' });
  const change = (old_password: string, new_password: string) =>
    world.call('user', 'change_password', { old_password, new_password }, first.app_token);
  // Both passwords are bad here, and the answer is about the old one: it is checked first. The
  // next line has the old one right and so reaches the check of length.
  assert.equal((await change('wrong', 'short')).code, 'BAD_PASSWORD');
  assert.equal((await change(shop.password, 'short')).code, 'BAD_INPUT');
  assert.equal((await change(shop.password, 'long enough')).status, true);
  // This call proves two things: the session that made the change still answers, and its trusted
  // device is gone.
  assert.deepEqual((await auth('devices', {}, first.app_token)).results, []);
  // A reset by the leader, unlike the member's own change, ends the session as well.
  assert.equal((await team('reset_password', shop, {})).results.sms, true);
  assert.equal(await is_in(first.app_token), false);
});

test('whoever writes a stranger’s number into his own profile has him texted a few times only', async () => {
  const shop = await newcomer({
    status: 'approved',
    kyc_status: 'Completed',
    createby: distributor.username,
  });
  const { id, username, password } = shop;
  const own = (action: string, fields: Record<string, unknown>) =>
    world.call('user', action, fields, shop.app_token);
  // A different number gives a different address and so a real change.
  const move = (to: number) => own('update_profile', { email_id: `shop${to}@example.in`, password });
  for (let moved = 1; moved <= 5; moved++) assert.equal((await move(moved)).status, true);
  assert.equal((await move(6)).code, 'RATE_LIMIT');
  // Address 5 is the stored one, so this passes although the limit is used up: only real changes
  // count.
  assert.equal((await move(5)).status, true, 'what changes nothing');

  // Fills the count of sign-in codes for this account, so the next sign-in is refused unless
  // something clears it.
  await used(['loginotp', id], 8);
  // Asks only about the limit; a sign-in that fails for another reason would count as true as
  // well.
  const sends_code = async (typed: string) =>
    (await auth('login', { username, password: typed })).code !== 'RATE_LIMIT';
  const change = { old_password: password, new_password: 'long enough' };
  // His own new password must not clear the count, or an open session could have text after text
  // sent. The office's reset below does clear it.
  assert.equal((await own('change_password', change)).status, true);
  assert.equal(await sends_code(change.new_password), false);
  const reset = await office('user_reset', { id, what: 'password' });
  assert.equal(await sends_code(reset.results.new_value), true);
});

test('trust and fingerprint end also when an older portal writes a new password and PIN', async () => {
  const { id, username } = second_retailer;
  // Read from the database, because an earlier test moved this number and left the shared object
  // as it was.
  const { mobile_no } = await row(second_retailer);
  const { app_token, results } = await enter(
    { ...second_retailer, mobile_no: mobile_no! },
    { trust_device: '1' },
  );
  const enable = (fields: Record<string, unknown>) =>
    world.call('user', 'pay_token_enable', fields, app_token);
  // The first call proves itself with the PIN and gets a token; later that token alone is offered
  // in place of a PIN.
  const { pay_token } = (await enable({ t_pin: second_retailer.t_pin })).results;
  const other = await row(retailer);
  // Written past the service, so none of its own clean-up runs. The password is another account's
  // stored one, which is why retailer.password opens this account afterwards.
  await world.sql.execute('UPDATE loginusers SET password = ?, t_pin = ? WHERE id = ?', [
    other.password,
    '4719',
    id,
  ]);
  assert.equal((await enable({ pay_token })).code, 'BAD_PIN');
  const { device_token } = results;
  const there = await auth('login', { username, password: retailer.password, device_token });
  // The new password is right, so status is true, but the old device token no longer spares him
  // the code: no session is given yet.
  assert.deepEqual([there.status, there.app_token], [true, undefined]);
});

test('while no text leaves, codes come by mail, a PIN is chosen and a shop opened', async () => {
  // Enough refusals for every text that this test sets off, on both gateways.
  for (const gateway of ['sms', 'pns']) await world.next(gateway, 'refused', 50);
  const shop = await newcomer({
    status: 'approved',
    kyc_status: 'Completed',
    createby: distributor.username,
  });
  const { username, password, email_id } = shop;
  const { otp_token, results } = await auth('login', { username, password });
  assert.equal(results.sms_sent, false);
  // The code is looked up under the mail address, so this only works if it really went there.
  const { app_token } = await auth('verify_otp', { otp_token, otp: await code_on(email_id) });
  assert.equal(
    (await world.call('user', 'change_pin', { password, new_pin: '1234' }, app_token)).status,
    true,
  );
  // Opening a shop must not fail merely because its welcome cannot be texted.
  const opened = await world.call('team', 'create', new_member(), distributor);
  assert.equal(opened.status, true, opened.message);
  for (const gateway of ['sms', 'pns']) await world.next(gateway, '');
});

test('the office’s new password leaves the KYC papers', async () => {
  const shop = await newcomer({ status: 'approved', uid_no: '999999990019', pan_no: 'ABCPR4321K' });
  // The papers are put in by SQL in both places that record them, the account's status and a row
  // of kyc_users, and the reset must leave both.
  await world.sql.execute("UPDATE loginusers SET kyc_status = 'Submitted' WHERE id = ?", [shop.id]);
  await world.sql.execute("INSERT INTO kyc_users (user_id, kyc_response) VALUES (?, 'Submitted')", [shop.id]);
  assert.equal((await office('user_reset', { id: shop.id, what: 'password' })).status, true);
  assert.equal((await row(shop)).kyc_status, 'Submitted');
  assert.ok(await world.sql.exists('kyc_users WHERE user_id = ?', [shop.id]));
});
