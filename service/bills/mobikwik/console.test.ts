/*
 * Drives the administrator's MobiKwik actions against a simulated provider. All tests share one
 * world and build on each other: the first needs a log without any run, the second fills it, the
 * fourth moves the provider's address and the last deletes its row. Their order therefore matters,
 * and a new test has to fit the state that the ones before it leave.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { start_world } from '../../../test/world.ts';
import { read_settings } from '../../frame/data-files.ts';
import { text_in } from '../../frame/json.ts';

const world = await start_world();
const { execute, fetch_all } = world.sql;
const { mainadmin } = world.accounts;

const admin = (action: string, fields = {}) => world.call('admin', action, fields, mainadmin);
/**
 * Read anew at each use, because the cases in between may have replaced the token.
 */
const live_token = () => text_in(read_settings('mk_token.json'), 'token');
/**
 * The pin is there because a test of the kind 'pay' has to be confirmed, unlike the other kinds.
 */
const payment = { kind: 'pay', cn: '9876500010', op: '7', amt: '10', t_pin: mainadmin.t_pin };

test('a case is refused before its payment, and with a value that is none', async () => {
  assert.equal((await admin('mk_uat_doc')).results.html.match(/Not run yet/g).length, 14);
  // U12 asks about the payment of U09, whose reqid is not saved yet.
  assert.match((await admin('mk_uat_run', { case: 'U12' })).message, /^Run case U09 first/);
  // Three decimals are more than paise can hold.
  const { message } = await admin('mk_uat_run', { case: 'U09', params: { amt: '10.123' } });
  assert.equal(message, 'The value of "amt" is not valid.');
});

test('all fourteen cases pass, and only the unmasked document holds the token', async () => {
  // Run one after the other in the listed order, so that U09 to U11 have saved their reqids before
  // U12 to U14 ask for them.
  for (const { id } of (await admin('mk_uat_state')).results.cases) {
    const { ok, summary } = (await admin('mk_uat_run', { case: id })).results;
    assert.ok(ok, `${id}: ${summary}`);
  }
  // Plants markup in a logged response; the document must not carry it over as a tag.
  await execute("UPDATE mk_log SET response = '<script>' WHERE order_id = 'U04'");
  const { html } = (await admin('mk_uat_doc')).results;
  assert.doesNotMatch(html, /Not run yet|<script>/);
  assert.ok(!html.includes(live_token()));
  // The token is in the document only when the full one is asked for. This also proves that the
  // check above looked for a text that can occur.
  assert.ok((await admin('mk_uat_doc', { full: '1' })).results.html.includes(live_token()));
  assert.equal((await admin('mk_test', payment)).status, true);
});

test('its row keeps its name, and no other row can take it', async () => {
  const id = (await admin('mk_info')).results.provider_id;
  assert.equal((await admin('api_save', { id, values: { api_name: 'Other' } })).status, false);
  // The name is refused in another case of letters too.
  assert.equal((await admin('api_add', { api_name: 'mobikwik', api_type: 'billpay' })).status, false);
  assert.equal((await admin('mk_setup', { t_pin: mainadmin.t_pin })).code, 'DUPLICATE');
});

test('away from the test host nothing is paid for a test, and the log keeps no token or secret', async () => {
  // The same simulator under an address that is not the test host's.
  await execute("UPDATE apis SET api_url = CONCAT(api_url, '/.') WHERE api_name = 'MobiKwik'");
  // Clears what the earlier tests logged, so that the search for secrets below covers only the
  // calls made from here on.
  await execute('DELETE FROM mk_log');
  assert.equal((await admin('mk_test', payment)).code, 'BAD_INPUT');
  assert.match((await admin('mk_uat_run', { case: 'U03' })).message, /only on the MobiKwik test host/);
  const { balance, uat, logs } = (await admin('mk_balance')).results;
  assert.deepEqual([balance, uat, logs.length], [250_000, false, 2]);
  // Reads the table itself and not a screen's rows, whose masking would hide a token that had been
  // stored.
  const log = JSON.stringify(await fetch_all('SELECT * FROM mk_log'));
  assert.ok(!log.includes(live_token()) && !/clientSecret\W+demo/.test(log));
});

test('a new row begins at the test host and says what it lacks', async () => {
  // With the row gone, the setup that was refused as a duplicate before now succeeds. The keys go
  // with the row, so this test comes last.
  await admin('api_delete', { id: (await admin('mk_info')).results.provider_id });
  await admin('mk_setup', { t_pin: mainadmin.t_pin });
  const { base, missing } = (await admin('mk_info')).results;
  assert.deepEqual(
    [base, missing],
    [`${world.simulators}/mobikwik`, ['client id', 'client secret', 'public key']],
  );
});
