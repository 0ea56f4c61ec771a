/*
 * Checks who is served first when many callers need a password compared at the same moment. Each
 * test starts a crowd without awaiting it, lets one person act in its midst, and counts how many
 * of the crowd were done before him. The crowd is awaited at the end, so that none of it runs on
 * into the next test.
 */
import assert from 'node:assert/strict';
import { beforeEach, test } from 'node:test';
import { at_sign_in, CARRIER } from '../../../test/sign-in.ts';
import { start_world, until } from '../../../test/world.ts';
import { password_matches } from '../../frame/passwords.ts';
import { as_request } from '../../frame/request.ts';

const world = await start_world();
const { asked_for_reset, auth, enter, forget_limits, from } = at_sign_in(world);
const { retailer, supdistributor } = world.accounts;

beforeEach(forget_limits);

test('a crowd of strangers at the sign-in keeps nobody waiting on his own device', async () => {
  const { username, password } = retailer;
  const { device_token } = (await enter(retailer, { trust_device: '1' })).results;
  const strangers = Array.from({ length: 60 }, (_, at) =>
    from(`198.51.100.${at}`, 'login', { username: `nobody${at}`, password: 'x' }),
  );
  // Once one stranger has been logged, the crowd is really being served, and the owner comes into
  // the middle of it.
  await until(
    async () => (await world.sql.exists("api_login_log WHERE username LIKE 'nobody%'")) || undefined,
  );
  assert.equal((await auth('login', { username, password, device_token })).status, true);
  const refused = await world.sql.fetch_value(
    "SELECT COUNT(*) FROM api_login_log WHERE username LIKE 'nobody%'",
  );
  // Under 40 of 60 means that he overtook at least 21.
  assert.ok(Number(refused) < 40, `${refused} strangers came first`);
  await Promise.all(strangers);
});

test('who has no device yet waits behind one of each other network, not behind all that it sends', async () => {
  const { username, password } = supdistributor;
  // `at % 3` spreads the 60 over three addresses, 20 from each.
  const crowd = Array.from({ length: 60 }, (_, at) =>
    from(`198.51.100.${at % 3}`, 'login', { username: `anybody${at}`, password: 'x' }),
  );
  const refused = async () =>
    Number(await world.sql.fetch_value("SELECT COUNT(*) FROM api_login_log WHERE username LIKE 'anybody%'"));
  await until(async () => (await refused()) > 0 || undefined);
  // He calls from a fourth address and shows no device, so only the fair turn between networks can
  // bring him forward.
  assert.equal((await from('192.0.2.1', 'login', { username, password })).status, true);
  assert.ok((await refused()) < 40, 'The whole crowd came first');
  await Promise.all(crowd);
});

test('who has shown a code waits for his new password behind nobody else on his carrier’s line', async () => {
  const reset = await asked_for_reset(retailer, CARRIER);
  let compared = 0;
  // These comparisons run as requests from his own address, so a turn by network alone would put
  // him behind them.
  const crowd = Array.from({ length: 40 }, () =>
    as_request(() => password_matches('x').then(() => compared++), { remote: CARRIER }),
  );
  retailer.password = 'after a code';
  const change = { ...reset, new_password: retailer.password };
  assert.equal((await from(CARRIER, 'forgot_verify', change)).status, true);
  assert.ok(compared < 20, `${compared} came first`);
  await Promise.all(crowd);
});
