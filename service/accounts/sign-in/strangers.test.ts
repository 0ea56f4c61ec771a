/*
 * Checks that strangers who guess or steal passwords neither get in nor keep an owner out, and
 * that refusals give away nothing about who exists. Each test sends sign-in calls from chosen
 * addresses to a started world, sometimes putting a counter straight to a height with used, and
 * then asks as the owner. Counters are cleared before each test, but accounts are shared, so a
 * changed password outlives its test.
 */
import assert from 'node:assert/strict';
import { beforeEach, test } from 'node:test';
import { REFUSALS } from '../../../contract/refusals.ts';
import { another_code, at_sign_in, CARRIER, STRANGER } from '../../../test/sign-in.ts';
import { start_world } from '../../../test/world.ts';
import { today } from '../../frame/clock.ts';

const world = await start_world();
const { asked_for_reset, auth, code_on, codes_on, enter, forget_limits, from, used } = at_sign_in(world);
const { retailer, second_retailer, distributor, mainadmin, staff } = world.accounts;

beforeEach(forget_limits);

/**
 * Ten addresses of one range, which the tests use as ten separate callers.
 */
const NETWORKS = Array.from({ length: 10 }, (_, at) => `198.51.100.${at + 1}`);

test('a stranger with ten addresses shuts out nobody: neither on a trusted device nor at a desk', async () => {
  const { device_token } = (await enter(retailer, { trust_device: '1' })).results;
  // The calls begin while the list is being built, so that 180 of them are under way together: ten
  // addresses, two names, nine tries each.
  const calls = NETWORKS.flatMap((network) =>
    [retailer, staff].flatMap(({ username }) =>
      Array.from({ length: 9 }, () => from(network, 'login', { username, password: 'no' })),
    ),
  );
  const refused = (await Promise.all(calls)).filter(({ code }) => code === 'RATE_LIMIT');
  // One refusal for each pair of address and name, so eight of nine tries reach the password even
  // when they come at once.
  assert.equal(refused.length, 2 * NETWORKS.length);
  // Somebody behind his own address has been wrong as often as all may be, about everybody.
  await used(['guess', CARRIER], 200);
  const { username, password } = retailer;
  const mine = await from(CARRIER, 'login', { username, password, device_token });
  assert.equal(mine.status, true, mine.message);
  assert.equal((await auth('login', { username: staff.username, password: staff.password })).status, true);
  assert.equal((await asked_for_reset(retailer, '192.0.2.1')).status, true);
});

test('a stolen password alone opens nothing, and a new one lets its owner in at once', async () => {
  const { username, mobile_no } = second_retailer;
  // Counted before the login, so that the code sent by it can be told from earlier ones.
  const older = (await codes_on(mobile_no)).length;
  const asked = await from(STRANGER, 'login', { username, password: second_retailer.password });
  assert.equal(asked.app_token, undefined);
  const otp = another_code(await code_on(mobile_no, older));
  const guess = { otp_token: asked.otp_token, otp };
  assert.equal((await from(STRANGER, 'verify_otp', guess)).code, 'BAD_OTP');
  // The refusal below comes from every one of the ten networks, so wrong codes count by account;
  // changing the address brings no further tries.
  await used(['otpday', second_retailer.id], 9);
  for (const network of NETWORKS)
    assert.equal((await from(network, 'verify_otp', guess)).message, REFUSALS.too_many_wrong_codes);

  const reset = await asked_for_reset(second_retailer, CARRIER);
  const change = { otp_token: reset.otp_token, otp: reset.otp, new_password: 'chosen anew' };
  assert.equal((await from(CARRIER, 'forgot_verify', change)).status, true);
  // The record has to follow the change, because enter signs in with what it holds.
  second_retailer.password = change.new_password;
  assert.equal((await enter(second_retailer)).status, true);
});

test('only wrong passwords count, also of many at once, until there is a new one', async () => {
  const { username, password } = distributor;
  const login = (typed: string) => from(CARRIER, 'login', { username, password: typed });
  // Eight right ones first: if they counted, fewer than eight of the wrong ones below would still
  // be answered with BAD_LOGIN.
  for (let right = 0; right < 8; right++) assert.equal((await login(password)).status, true);
  const answers = await Promise.all(Array.from({ length: 30 }, () => login('wrong')));
  assert.equal(answers.filter(({ code }) => code === 'BAD_LOGIN').length, 8);
  assert.equal((await login(password)).message, REFUSALS.too_many_passwords);
  const { otp_token, otp } = await asked_for_reset(distributor, CARRIER);
  const new_password = 'another one';
  // The record of distributor keeps its old password from here on, so what comes later may rely on
  // its username only.
  assert.equal((await from(CARRIER, 'forgot_verify', { otp_token, otp, new_password })).status, true);
  assert.equal((await login(new_password)).status, true);

  // Eight wrong tries are possible again, which shows that the reset began a new count; the
  // office's reset below must do the same.
  for (let tries = 0; tries < 8; tries++) await login('wrong');
  assert.equal((await login(new_password)).message, REFUSALS.too_many_passwords);
  const reset = { id: distributor.id, what: 'password', t_pin: mainadmin.t_pin };
  const { new_value } = (await world.call('admin', 'user_reset', reset, mainadmin)).results;
  assert.equal((await login(new_value)).status, true);
});

test('who comes after a day’s registrations are used up is told so', async () => {
  await used(['regotp-all', today()], 1);
  // Without a WHERE this lifts every counter in the table; the message then tells which limit has
  // answered.
  await world.sql.execute('UPDATE api_throttle SET hits = 3000');
  const refused = await from(CARRIER, 'register_otp', { mobile_no: '9811158000' });
  assert.equal(refused.message, REFUSALS.too_many_newcomers);
});

test('a name of nobody is answered like one of somebody', async () => {
  // Tokens and results differ by their nature, so only the token's length and the names of the
  // results are compared. The rest of the answer must be equal, message and code included.
  const told = ({ results, otp_token, ...answer }: Awaited<ReturnType<typeof auth>>) =>
    JSON.stringify([answer, Object.keys(results ?? {}), otp_token?.length]);
  const same = async (ask: (username: string) => ReturnType<typeof auth>) => {
    const [known, unknown] = [await ask(distributor.username), await ask('DT0000000')];
    assert.equal(told(known), told(unknown));
    return [known.otp_token, unknown.otp_token];
  };
  await same((username) => from(STRANGER, 'login', { username, password: 'x' }));
  const tokens = await same((username) => from(STRANGER, 'forgot_request', { username }));
  const guess = { otp: '0000', new_password: 'long enough' };
  // Repeated, so that both names must also agree once wrong codes add up and another refusal may
  // take the place of the first.
  for (let tries = 0; tries < 6; tries++) {
    const [known, unknown] = await Promise.all(
      tokens.map((otp_token) => from(CARRIER, 'forgot_verify', { ...guess, otp_token })),
    );
    assert.equal(told(known!), told(unknown!));
  }
});
