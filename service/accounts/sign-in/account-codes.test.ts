/*
 * Exercises the limits on one-time codes in a started world: how many guesses, texts and sign-ins
 * an account gets, and what its owner regains by setting a new password. Tests wear a limit down
 * with `used_under_password` or `used`, then make the last calls for real and look at the refusal.
 * The accounts are shared by the whole file, so a test that changes a password also writes it to
 * the shared object, or later sign-ins would fail.
 */
import assert from 'node:assert/strict';
import { beforeEach, test } from 'node:test';
import { REFUSALS } from '../../../contract/refusals.ts';
import { newcomer } from '../../../test/newcomer.ts';
import { another_code, at_sign_in, CARRIER, STRANGER } from '../../../test/sign-in.ts';
import { start_world, until } from '../../../test/world.ts';
import type { Row } from '../../database/sql.ts';
import { account_by_id } from '../../frame/account.ts';
import { hash_password } from '../../frame/passwords.ts';
import { as_request } from '../../frame/request.ts';
import { issue_otp } from './account-codes.ts';

const world = await start_world();
const { asked_for_reset, auth, code_on, codes_on, enter, forget_limits, from, used, used_under_password } =
  at_sign_in(world);
const { retailer, distributor, supdistributor, staff } = world.accounts;

beforeEach(forget_limits);

// Each row has a limit and its number of guesses. One less is set beforehand, so a single wrong
// code uses up the last: 14 + 1 for `otpday`, 29 + 1 for `otpweek`.
for (const [limit, guesses] of [
  ['otpday', 15],
  ['otpweek', 30],
] as const)
  test(`who knows a password has ${guesses} guesses at its codes (${limit}), until the owner sets a new one`, async () => {
    const { username, password, mobile_no, id } = retailer;
    // Counted before the sign-in, so that `code_on` can tell the new code from those that the same
    // phone got earlier.
    const older = (await codes_on(mobile_no)).length;
    await used_under_password(retailer, [limit, id], guesses - 1);
    const { otp_token } = await auth('login', { username, password });
    const otp = await code_on(mobile_no, older);
    assert.equal((await auth('verify_otp', { otp_token, otp: another_code(otp) })).code, 'BAD_OTP');
    // This is the right code: once the guesses are spent, even that one must be refused.
    const refused = await auth('verify_otp', { otp_token, otp });
    assert.deepEqual([refused.code, refused.message], ['RATE_LIMIT', REFUSALS.too_many_wrong_codes]);
    // No further one is sent in vain.
    assert.equal((await auth('login', { username, password })).message, REFUSALS.too_many_wrong_codes);
    // Both limits are spent now, and the refusal names the one on codes sent.
    await used_under_password(retailer, ['loginotp', id], 8);
    assert.equal((await auth('login', { username, password })).message, REFUSALS.too_many_sign_in_codes);

    const reset = await asked_for_reset(retailer, CARRIER);
    retailer.password = `a new one ${limit}`;
    await auth('forgot_verify', { ...reset, new_password: retailer.password });
    assert.equal((await enter(retailer)).status, true);
  });

test('sign-ins under way with the old password use up no codes of the new one', async () => {
  const { id, username, mobile_no, password } = supdistributor;
  const begin = (name: string) => from(STRANGER, 'login', { username: name, password });
  // Ten sign-ins at once, five by user name and five by mobile number, both of which lead to the
  // same account.
  const under_way = [username, mobile_no].flatMap((name) => Array.from({ length: 5 }, () => begin(name)));
  // The password must change while sign-ins are under way, so this waits for the first one to be
  // counted.
  await until(async () => (await world.sql.exists('api_throttle WHERE hits > 0')) || undefined);
  supdistributor.password = 'a new one';
  // Written straight to the table, so that no reset code takes part.
  await world.sql.execute('UPDATE loginusers SET password = ? WHERE id = ?', [
    await hash_password(supdistributor.password),
    id,
  ]);
  // Whatever the ten still count has to be counted before the new password is tried.
  await Promise.all(under_way);
  assert.equal((await enter(supdistributor)).status, true);
});

test('a code that is sent again counts like the first one', async () => {
  const { username, password, id } = retailer;
  const { otp_token } = await from(CARRIER, 'login', { username, password });
  // Set only after the first code has gone out, so that the token is good and the sending again is
  // what meets the limit.
  await used_under_password(retailer, ['loginotp', id], 8);
  for (let asked = 0; asked < 2; asked++)
    assert.equal((await from(CARRIER, 'resend_otp', { otp_token })).message, REFUSALS.too_many_sign_in_codes);
});

test('whoever needs a code each time signs in as often as he likes, but gets no texts without end', async () => {
  const { id } = staff;
  // Eight are enough for a refusal in the tests above. Here 7 + 3 pass, so a sign-in completed
  // with the right code must not stay counted.
  await used_under_password(staff, ['loginotp', id], 7);
  for (let entered = 0; entered < 3; entered++) assert.equal((await enter(staff)).status, true);
  // The two sign-ins run one after the other: the first still passes, the second is one too many.
  await used(['rightotp', id], 30);
  assert.deepEqual([(await enter(staff)).status, (await enter(staff)).code], [true, 'RATE_LIMIT']);
});

test('where no text gets through, a sign-in code goes by mail only to a device that the account has not turned against', async () => {
  const { username, password } = distributor;
  const { device_token } = (await enter(distributor, { trust_device: '1' })).results;
  // Has both providers refuse, then gives the words that the person reads after signing in.
  const asked = async (fields: object) => {
    for (const provider of ['sms', 'pns']) await world.next(provider, 'refused', 2);
    return (await from(CARRIER, 'login', { username, password, ...fields })).results.words;
  };
  assert.match(await asked({ device_token }), /by email to/);
  assert.match(await asked({}), /^We could not confirm/);
  // The same device token earned a mail before; after the revocation it must not.
  await world.call('auth', 'device_revoke_all', {}, (await enter(distributor, { device_token })).app_token);
  assert.match(await asked({ device_token }), /^We could not confirm/);
  for (const provider of ['sms', 'pns']) await world.next(provider, '');
});

test('whoever knows the password of an account without number and address has no code to guess', async () => {
  const account = (await account_by_id(retailer.id))!;
  const code_of = async (contact: Row) =>
    (await as_request(() => issue_otp({ ...account, ...contact }, 'login'))).code;
  assert.match(await code_of({}), /^\d{4}$/);
  assert.doesNotMatch(await code_of({ mobile_no: null, email_id: null }), /^\d{4}$/);
});

test('an account that owes its fee gets so many codes a day, and its owner some of them with a new password', async () => {
  // `asked` reads `free` at each call, so the password changed below is used from then on.
  const { id, ...free } = await newcomer({ status: 'paywait' });
  const asked = async () => (await auth('login', free)).message;
  await used_under_password({ id }, ['newcomercodes', id], 12);
  assert.equal(await asked(), REFUSALS.too_many_sign_in_codes_today);
  // He does what the refusal tells him, and whoever knew the old password is out.
  const reset = await asked_for_reset(free, CARRIER);
  free.password = 'another one';
  await from(CARRIER, 'forgot_verify', { ...reset, new_password: free.password });
  assert.equal(await asked(), 'OTP Send Successfully');
  // Counted with `used`, not under a password: a new password does not get the owner past this
  // one.
  await used(['newcomerday', id], 36);
  assert.equal(await asked(), REFUSALS.too_many_newcomer_codes);
});
