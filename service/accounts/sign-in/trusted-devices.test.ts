/*
 * Checks what a device token is worth: when it spares its holder the code, when it only gets him
 * past limits that strangers have used up, and when it does neither. The tests sign in with enter,
 * use up counters by guesses or directly, and then call from home, CARRIER or STRANGER to see who
 * still gets through. results.trusted tells a login without a code from one that needed it; an
 * otp_token means that the password was right but a code is due. Accounts are shared and the tests
 * run in order, so a test that changes a password also writes it to the record.
 */
import assert from 'node:assert/strict';
import { beforeEach, test } from 'node:test';
import { REFUSALS } from '../../../contract/refusals.ts';
import { newcomer } from '../../../test/newcomer.ts';
import { another_code, at_sign_in, CARRIER, STRANGER } from '../../../test/sign-in.ts';
import { with_holder } from '../../../test/team.ts';
import { start_world } from '../../../test/world.ts';
import { account_by_id } from '../../frame/account.ts';
import { hash_password } from '../../frame/passwords.ts';
import { as_request } from '../../frame/request.ts';
import { set_password } from '../credentials.ts';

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
const { retailer, second_retailer, distributor, supdistributor, mainadmin } = world.accounts;

beforeEach(forget_limits);

test('a stranger keeps nobody off a device that he trusts', async () => {
  const { username, mobile_no, id } = second_retailer;
  const { device_token } = (await enter(second_retailer, { trust_device: '1' })).results;
  // Called again after each change of password: a limit counted under_password starts afresh with
  // a new one, and an earlier shutting would prove nothing.
  const shut = async () => {
    await shut_by_strangers(second_retailer);
    // "localhost" may be either.
    for (const here of ['127.0.0.1', '0:0:0:0']) await used(['loginnet', here], 200);
  };
  await shut();
  const { password } = second_retailer;
  const without = await auth('login', { username, password });
  // Same address, same password: the token alone makes the difference between refusal and entry.
  assert.deepEqual(
    [without.code, (await auth('login', { username, password, device_token })).results.trusted],
    ['RATE_LIMIT', true],
  );

  const older = (await codes_on(mobile_no)).length;
  const asked = await auth('forgot_request', { username, device_token });
  const otp = await code_on(mobile_no, older);
  // A code that a stranger asks for in the same moment must not end his.
  await used(['forgotu', `away:${username.toLowerCase()}`], 3);
  // Answered as a success although the count is used up; the owner's earlier token and code must
  // still fit afterwards.
  assert.equal((await from(STRANGER, 'forgot_request', { username })).status, true);
  await shut();
  const change = { otp_token: asked.otp_token, otp, device_token, new_password: 'a new one' };
  assert.equal((await auth('forgot_verify', change)).status, true);

  await shut();
  second_retailer.password = 'a new one';
  const back = await enter(second_retailer, { device_token, trust_device: '1' });
  const renewed = back.results.device_token;
  // made_with still holds the hash of the old password, so shown_device finds nothing.
  // trust_device therefore adds a device with a new token and does not refresh the old one.
  assert.deepEqual([back.results.trusted, renewed === device_token], [false, false]);
  assert.equal((await enter(second_retailer, { device_token: renewed })).results.trusted, true);
  // Somebody may have copied the old one, which had no trust any more.
  const { password: changed } = second_retailer;
  assert.ok((await auth('login', { username, password: changed, device_token })).otp_token);

  // Also not when the new password comes from the office, though it may be set against whoever has the device.
  const reset = await world.call(
    'admin',
    'user_reset',
    { id, what: 'password', t_pin: mainadmin.t_pin },
    mainadmin,
  );
  second_retailer.password = reset.results.new_value;
  await shut();
  // enter gets through although the name is shut: the token has lost its trust with the password,
  // yet it still sets its holder apart from strangers.
  assert.equal((await enter(second_retailer, { device_token: renewed })).results.trusted, false);

  // Nor when a stranger has guessed a code and set one that he alone knows.
  await shut();
  // Asked from CARRIER, so that neither trust nor the home address can help, only that the device
  // is known.
  const own = await asked_for_reset(second_retailer, CARRIER, { device_token: renewed });
  second_retailer.password = 'his own again';
  const taken_back = { ...own, device_token: renewed, new_password: second_retailer.password };
  assert.equal((await from(CARRIER, 'forgot_verify', taken_back)).status, true);
});

test('a phone that was lost ends no code that its owner has asked for', async () => {
  const { username } = distributor;
  // Two sign-ins without a token make two trusted devices of one account, which are told apart by
  // their tokens.
  const [lost, own] = [
    (await enter(distributor, { trust_device: '1' })).results,
    (await enter(distributor, { trust_device: '1' })).results,
  ];
  const asked = await asked_for_reset(distributor, CARRIER, own);
  // Asked after the owner's request: were the newer code to replace the older one, the change
  // below would fail.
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
  // Takes the trust from both devices, whichever session asks, so that what follows rests on their
  // being known and on nothing else.
  await auth('device_revoke_all', {}, own.app_token);
  await shut_by_strangers(supdistributor);
  const login = (device_token: string, password: string) =>
    from(STRANGER, 'login', { username, password, device_token });
  const guesses = await Promise.all(Array.from({ length: 13 }, () => login(lost.device_token, 'guess')));
  // Four of thirteen simultaneous guesses reach the password. The other token then gets in from
  // the same address, so these tries are counted by device and not by name or address.
  assert.equal(guesses.filter(({ code }) => code === 'BAD_LOGIN').length, 4);
  assert.equal((await login(own.device_token, supdistributor.password)).status, true);
});

test('whoever takes the trust from all devices does not shut their owner out with it', async () => {
  const { username, password } = second_retailer;
  const { app_token, results } = await enter(second_retailer, { trust_device: '1' });
  await auth('device_revoke_all', {}, app_token);
  await shut_by_strangers(second_retailer);
  const { device_token } = results;
  const login = (fields: object) => from(STRANGER, 'login', { username, password, ...fields });
  // The revoked token passes the limit but brings only a code, as the sign-in below shows with
  // trusted false.
  assert.deepEqual([(await login({})).code, (await login({ device_token })).status], ['RATE_LIMIT', true]);
  const back = await enter(second_retailer, { device_token });
  assert.equal(back.results.trusted, false);
  // A code alone does not give trust back: trust_device was not sent, so the list stays empty.
  assert.deepEqual((await auth('devices', { device_token }, back.app_token)).results, []);
});

test('after a new number of her own an owner goes on where she is, and needs one code on her other phones, as does a thief', async () => {
  // An account of its own, since the others should not go on with a changed number.
  const shop = await newcomer({ status: 'approved', kyc_status: 'Completed' });
  const { id, username, password } = shop;
  const [other, own] = [
    (await enter(shop, { trust_device: '1' })).results,
    (await enter(shop, { trust_device: '1' })).results,
  ];
  // Read before the change and used further down as the account of somebody whose request began
  // under the old number.
  const before = (await account_by_id(id))!;
  const mobile_no = '9811100066';
  const form = { mobile_no, password, t_pin: shop.pin, device_token: own.device_token };
  const written = await with_holder(world, form, (fields) =>
    world.call('user', 'update_profile', fields, own.app_token),
  );
  assert.equal(written.status, true, written.message);
  // The session that made the change goes on; only the other devices have to prove themselves
  // anew.
  assert.equal((await auth('session', {}, own.app_token)).status, true);

  // Whoever has typed a code from the old number a moment before.
  const hash = await hash_password('of the thief');
  // The account passed in still has the old number, so a password set by a code to that number
  // must be refused, even when the code was right at the time.
  await assert.rejects(() => as_request(() => set_password(before, hash, { by_code: true })), {
    errorCode: 'OTP_EXPIRED',
  });
  await shut_by_strangers(shop);
  const login = ({ device_token }: { device_token?: string }) =>
    from(STRANGER, 'login', { username, password, device_token });
  assert.deepEqual([(await login({})).code, (await login(other)).status], ['RATE_LIMIT', true]);
  // The code goes to the new number, so enter is given a record that looks for it there; the old
  // one would wait in vain.
  const there = await enter({ ...shop, mobile_no }, { device_token: other.device_token, trust_device: '1' });
  assert.equal(there.results.trusted, false);
  // One device made the change and the other has given its code since, so both are spared a code
  // now.
  for (const { device_token } of [own, there.results])
    assert.equal((await auth('login', { username, password, device_token })).results.trusted, true);
});

test('a phone that has not signed in for months is no stranger when it has to', async () => {
  const { id, username, password } = second_retailer;
  const { device_token } = (await enter(second_retailer, { trust_device: '1' })).results;
  // Ninety days since the last use and thirty days of trust put the end sixty days back. The row
  // stays, but expires_at > NOW() no longer holds for it.
  await world.sql.execute(
    'UPDATE api_trusted_devices SET last_used = NOW() - INTERVAL 90 DAY, expires_at = NOW() - INTERVAL 60 DAY WHERE user_id = ?',
    [id],
  );
  await shut_by_strangers(second_retailer);
  const login = (fields: object) => from(STRANGER, 'login', { username, password, ...fields });
  // Outdated trust still leads past the used-up limits as far as a code.
  assert.deepEqual([(await login({})).code, (await login({ device_token })).status], ['RATE_LIMIT', true]);
  const back = await enter(second_retailer, { device_token, trust_device: '1' });
  assert.equal(back.results.trusted, false);
  assert.equal((await enter(second_retailer, back.results)).results.trusted, true);
});

test('a copied device token uses up nothing of what its owner has, where he was last or elsewhere', async () => {
  const { username, password, mobile_no } = retailer;
  const { device_token } = (await enter(retailer, { trust_device: '1' })).results;
  const [login, forgot] = [
    { username, password, device_token },
    { username, device_token },
  ];
  // Thirty at once with a genuine token and a wrong password: some must be refused, or a copied
  // token would allow guessing without end.
  const thief = await Promise.all(
    Array.from({ length: 30 }, () => from(STRANGER, 'login', { ...login, password: 'guess' })),
  );
  assert.ok(thief.some(({ code }) => code === 'RATE_LIMIT'));
  for (let asked = 0; asked < 9; asked++) await from(STRANGER, 'forgot_request', forgot);
  // The mobile number is shut along with the username, so that the owner cannot get in below
  // merely because one of the two was left open.
  for (const username of [retailer.username, mobile_no])
    await shut_by_strangers({ id: retailer.id, username });
  assert.equal((await from(STRANGER, 'forgot_request', forgot)).code, 'RATE_LIMIT');
  // The same token that is refused at STRANGER works at CARRIER, so what it uses up is counted by
  // place as well.
  assert.equal((await from(CARRIER, 'login', login)).status, true);
  assert.ok((await asked_for_reset(retailer, CARRIER, { device_token })).otp);

  // Wherever the owner goes, there are tries for him.
  for (const typed of ['mistyped', password])
    assert.notEqual((await from('192.0.2.40', 'login', { ...login, password: typed })).code, 'RATE_LIMIT');
  // And codes for a new password.
  const ask = async () => (await from('192.0.2.40', 'forgot_request', forgot)).code;
  // The three requests run one after another: two are granted at this address and the third is
  // refused.
  assert.deepEqual([await ask(), await ask(), await ask()], [undefined, undefined, 'RATE_LIMIT']);
  // Four wrong ones use up what this token has at CARRIER, after which even the right password is
  // refused there, while home stays open.
  for (let tried = 0; tried < 4; tried++) await from(CARRIER, 'login', { ...login, password: 'guess' });
  const refused = await from(CARRIER, 'login', login);
  assert.equal(refused.message, REFUSALS.too_many_passwords);
  assert.equal((await auth('login', login)).results.trusted, true);
  // Nor does he use up anything there from the neighbourhood.
  const nearby = (address: string) =>
    [login, { ...login, device_token: '' }].flatMap((fields) =>
      Array.from({ length: 13 }, () => from(address, 'login', { ...fields, password: 'guess' })),
    );
  // Two neighbouring addresses with 26 wrong tries each, half with the copied token and half
  // without one: 52 in all.
  const guesses = await Promise.all(['127.0.0.77', '127.0.0.78'].flatMap(nearby));
  assert.ok(guesses.some(({ code }) => code === 'RATE_LIMIT'));
  assert.equal((await auth('login', login)).results.trusted, true);
  // The carrier has given the phone another address there.
  assert.equal((await from('127.0.0.90', 'login', login)).results?.trusted, true);
  assert.ok((await asked_for_reset(retailer, '127.0.0.91', { device_token })).otp);
  // Puts the counts of the guesses just made back to nothing, so that the login without a token
  // below gets its code and no refusal.
  await used_under_password(retailer, ['loginfail', `home:${username.toLowerCase()}`], 0);
  await used_under_password(retailer, ['homelogin', `127.0.0:${username.toLowerCase()}`], 0);
  // The copy ends, with all that it has used up, as soon as its owner signs in with a code.
  const older = (await codes_on(mobile_no)).length;
  const { otp_token } = await auth('login', { username, password });
  const proof = { otp_token, otp: await code_on(mobile_no, older) };
  const renewed = (await from(CARRIER, 'verify_otp', { ...login, ...proof, trust_device: '1' })).results;
  const at = (token: string) => from(STRANGER, 'login', { ...login, device_token: token });
  // Both tokens are shown at the same address with the right password. The old one stays refused
  // there, while its successor does not inherit what it used up.
  assert.deepEqual(
    [(await at(device_token)).code, (await at(renewed.device_token)).status],
    ['RATE_LIMIT', true],
  );
  await shut_by_strangers(distributor);
  // The token belongs to a device of retailer. With the name and even the right password of
  // distributor it must count for nothing.
  const other = { username: distributor.username, password: distributor.password, device_token };
  assert.equal((await from(STRANGER, 'login', other)).code, 'RATE_LIMIT');

  // He does what the refusal tells him.
  const reset = await asked_for_reset(retailer, CARRIER, renewed);
  retailer.password = 'not mistyped';
  // Not checked here: the sign-in below succeeds only if the new password was really written.
  await auth('forgot_verify', { ...reset, ...renewed, new_password: retailer.password });
  assert.equal((await enter(retailer, renewed)).status, true);
});

/** As if no device had been in use since yesterday. */
const next_day = () =>
  world.sql.execute('UPDATE api_trusted_devices SET last_used = last_used - INTERVAL 1 DAY');

test('a phone that stays signed in has a new token each day, and whoever copied an older one cannot stay on', async () => {
  const { id, username, password } = distributor;
  const { app_token, device_token: first } = (await enter(distributor, { trust_device: '1' })).results;
  // Only last_used goes back, in the rows of all accounts; expires_at stays, so the devices are
  // still trusted but due for a new token.
  await world.sql.execute('UPDATE api_trusted_devices SET last_used = NOW() - INTERVAL 13 MONTH');
  // Opens the portal as a signed-in page does, and gives the token that the answer tells it to
  // keep, or undefined when there is none.
  const open = async (device_token: string) =>
    (await auth('session', { device_token }, app_token)).results.device_token;
  // Two tabs, and a third one that never hears the answer.
  const tabs = await Promise.all([open(first), open(first), open(first)]);
  const second = await open(first);
  // Three simultaneous calls and a later one must all get the same successor. If each drew its
  // own, the tabs would put one another out.
  assert.deepEqual([new Set(tabs), second === first], [new Set([second]), false]);
  // The successor is in use from here on and stays the same on further calls that day. With its
  // use the first token ends, which a moment ago was still answered.
  assert.deepEqual([await open(second), await open(second)], [second, second]);
  assert.equal(await open(first), undefined, 'The copy came back to life');

  // The whole place is known by it, also to a window that keeps nothing.
  await world.sql.execute('DELETE FROM api_login_log WHERE user_id = ?', [id]);
  await shut_by_strangers(distributor);
  assert.equal((await from('127.0.0.9', 'login', { username, password })).status, true);

  // It was a copy that went on, and the owner has the outdated one.
  const login = (device_token: string, address: string) =>
    from(address, 'login', { username, password, device_token });
  // The outdated token gets past the shut name, but no further than a code.
  assert.equal((await login(first, CARRIER)).message, 'OTP Send Successfully');
  // It brings nobody more guesses at a code for a new password.
  const asked = await asked_for_reset(distributor, CARRIER, { device_token: first });
  await shut_by_strangers(distributor);
  const guess = { ...asked, otp: another_code(asked.otp), device_token: first, new_password: 'a new one' };
  // RATE_LIMIT and not BAD_OTP: the code is not even compared, though the same token was good
  // enough to ask for one.
  assert.equal((await from(CARRIER, 'forgot_verify', guess)).code, 'RATE_LIMIT');
  const own = (await enter(distributor, { trust_device: '1', device_token: first })).results;
  assert.equal((await enter(distributor, { device_token: own.device_token })).results.trusted, true);
  // The owner's sign-in by code has ended the successor that the copy was using, so its holder now
  // needs a code himself.
  assert.ok((await auth('login', { username, password, device_token: second })).otp_token);

  // Who takes a session and the device's token with him is not where the device is trusted.
  const taken = (await enter(distributor, { device_token: own.device_token })).results;
  // Sent by hand, since the session's token and a foreign address have to be in one request.
  await fetch(`${world.url}/portal_api/auth.php`, {
    method: 'POST',
    headers: { authorization: `Bearer ${taken.app_token}`, 'x-forwarded-for': STRANGER },
    body: JSON.stringify({ action: 'session', device_token: own.device_token }),
  });
  const seen = 'SELECT seen_ip FROM api_trusted_devices WHERE user_id = ? ORDER BY last_used DESC, id DESC';
  assert.equal(await world.sql.fetch_value(seen, [id]), STRANGER);
  // The device was last seen at STRANGER, yet a login from there takes a code: being seen
  // somewhere does not move the place where it is trusted.
  assert.ok((await login(own.device_token, STRANGER)).otp_token);
  // He gets no more guesses by that, and what he uses up there is not the owner's, who has a new phone.
  assert.equal((await from(STRANGER, 'forgot_verify', { ...guess, device_token: '' })).code, 'RATE_LIMIT');
  // Twelve wrong tries where the device was merely seen shut that place, while the login from home
  // below, also without a token, goes through.
  await used_under_password(distributor, ['loginfail', `seen:${username.toLowerCase()}`], 12);
  assert.equal((await login('', STRANGER)).code, 'RATE_LIMIT');
  assert.equal((await auth('login', { username, password })).status, true);
});

test('a device goes on with a new token, also where an answer got lost, and copies of the old one are in nobody’s way', async () => {
  const { username, password, mobile_no } = supdistributor;
  // Clears away the devices that an earlier test has left, so that the list further down can hold
  // exactly one.
  await auth('device_revoke_all', {}, (await enter(supdistributor)).app_token);
  const first = (await enter(supdistributor, { trust_device: '1' })).results.device_token;
  // The token is a day old now, so the next sign-in hands out a new one.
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
  // The first token is still taken here, as its successor has not been shown yet; a phone that
  // missed the answer can therefore ask again.
  const { device_token } = (await login(shop, first)).results;
  assert.notEqual(device_token, first);
  const guesses = await Promise.all(Array.from({ length: 25 }, () => login(shop, first, 'guess')));
  assert.ok(guesses.some(({ code }) => code === 'RATE_LIMIT'));
  // The copies have used up the old token at the very address of the shop, and the new one must
  // not suffer from it.
  const own = await login(shop, device_token);
  assert.equal(own.results?.trusted, true, own.message);
  const { results: listed } = await auth('devices', { device_token }, own.app_token);
  // A new token is no new device: the list has one entry, and that is the one asking.
  assert.deepEqual([listed.length, listed[0].current], [1, true]);

  // By code elsewhere: the phone never hears that it was right, and strangers have shut the name.
  const older = (await codes_on(mobile_no)).length;
  const { otp_token } = await login(CARRIER, device_token);
  const proof = { otp_token, otp: await code_on(mobile_no, older), trust_device: '1', device_token };
  // The answer holds a newer token, but the test goes on with the one before it, as a phone does
  // that lost the connection.
  assert.notEqual((await from(CARRIER, 'verify_otp', proof)).results.device_token, device_token);
  await shut_by_strangers(supdistributor);
  // From a third address and with the name shut, the older token still leads to a code and not to
  // a refusal.
  assert.ok((await login('192.0.2.9', device_token)).otp_token);
});

test('a device is kept while those of others are being changed', async () => {
  // Gives retailer at least one row, without which the update below would lock nothing of his.
  await enter(retailer, { trust_device: '1' });
  // The transaction stays open while distributor signs in. If trust_device had to wait for the
  // rows locked here, it would wait for a block that itself waits for the sign-in, and neither
  // could end.
  await world.sql.atomic(async () => {
    await world.sql.execute("UPDATE api_trusted_devices SET label = 'old' WHERE user_id = ?", [retailer.id]);
    assert.ok((await enter(distributor, { trust_device: '1' })).results.device_token);
  });
});
