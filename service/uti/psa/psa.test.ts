/*
 * Drives the PSA actions of members, the office desk and the job against one test world, and
 * judges them largely by the money that moved. The tests share its database and run in the order
 * written, so they have to leave accounts, key and throttle rows fit for the next: the second
 * retailer becomes an agent in the first test and is needed as one in the third. `world.next` sets
 * how the provider answers next, and `gained` gives the net change of balances per account, where
 * an empty object means that nothing moved or all of it came back.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { company_that_says } from '../../../test/own-company.ts';
import { partner_api } from '../../../test/partner.ts';
import { uti_helpers } from '../../../test/uti.ts';
import { start_world, until } from '../../../test/world.ts';
import { psa_registration_code } from './codes.ts';

const world = await start_world();
const { execute, fetch_value } = world.sql;
const { retailer, second_retailer, distributor, supdistributor } = world.accounts;
const { desk, gained } = uti_helpers(world);
const { api, order } = partner_api(world);

const ask = (action: string, who = second_retailer) => world.call('tokens', action, {}, who);
const waiting = async () => (await desk('pending_services')).results.psa;

const set_key = (key: string) => execute('UPDATE api SET api_key = ? WHERE api_id = 56', [key]);

test('a refusal returns the fee, and two presses make one agent', async () => {
  await world.next('panmitra/add_vle', 'refused');
  // The fee of 149 was debited and credited again, which nets to nothing.
  assert.deepEqual(
    await gained(async () => assert.equal((await ask('psa_register')).results.state, 'failed')),
    {},
  );
  // Both run at once. The lock in `open_request` makes the second wait until the id is written,
  // and it then ends as a duplicate, so 149 is taken once and not 298.
  const twice = () => Promise.all([ask('psa_register'), ask('psa_register')]);
  assert.deepEqual(await gained(twice), { RT1000002: -149, ADMIN: 149 });
  const { login_id, registration_code } = (await ask('psa_status')).results;
  assert.equal(login_id, 'PANM-KAVRO9820010006');
  assert.match(registration_code, /^\d{6}$/);
  const mail = await until(async () => (await world.messages('lata@kavro.example'))[0]);
  assert.ok(mail.text.includes(login_id) && !mail.text.includes(registration_code));
});

test('who joined while the directory of PIN codes was silent can become an agent later', async () => {
  await execute("UPDATE loginusers SET district_name = '', pin_code = '400020' WHERE id = ?", [
    distributor.id,
  ]);
  // `psa_status` runs the account through `with_district` first, so the emptied district is no
  // longer missing.
  assert.deepEqual((await ask('psa_status', distributor)).results.missing_profile, []);
});

test('nobody gets the agent of a partner or of a shop that still sells, and who opens a new account can be one again', async () => {
  const give = ({ id }: { id: number }, mobile_no: string, status = 'approved') =>
    execute('UPDATE loginusers SET mobile_no = ?, status = ? WHERE id = ?', [mobile_no, status, id]);
  const { mobile_no } = supdistributor;
  const apply = async () => (await ask('psa_register', supdistributor)).code;
  const of_partner = order('psa_create');
  assert.equal((await api('psa_create', of_partner)).status, 'Success');
  // With the number of the partner's agent his temporary id would equal that agent's `vle_id`,
  // which the second half of `TAKEN` finds.
  await give(supdistributor, String(of_partner.vle_mob));
  assert.equal(await apply(), 'DUPLICATE');
  await execute('DELETE FROM api_throttle');
  // The second retailer moves to another number but keeps the id made from his old one, so whoever
  // takes the old number is still refused.
  await give(second_retailer, '9611100001');
  await give(supdistributor, second_retailer.mobile_no);
  assert.equal(await apply(), 'DUPLICATE');
  // `TAKEN` counts approved accounts only, so a rejected owner sets the number free.
  await give(second_retailer, '9611100001', 'Rejected');
  assert.equal(await apply(), undefined);
  // Takes the new agent back, because later tests need this account without one.
  await execute(
    'UPDATE loginusers SET psanew_vle_id = DEFAULT, psanew_vle_id_status = DEFAULT WHERE id = ?',
    [supdistributor.id],
  );
  await give(supdistributor, mobile_no);
  await give(second_retailer, second_retailer.mobile_no);
});

test('an approval is left to the answer that is on its way, with which the fee is earned', async () => {
  const moves = await gained(async () => {
    await world.next('panmitra/add_vle', 'late');
    const applied = ask('psa_register', supdistributor);
    // The job must run while the answer is still outstanding, so the test waits until the call has
    // reached the provider.
    await until(async () => (await world.calls(`vle_mob=${supdistributor.mobile_no}`))[0]);
    await world.job('tokens');
    assert.equal((await applied).results.state, 'success');
  });
  assert.deepEqual(moves, { SD1000001: -149, ADMIN: 149 });
  await execute(
    'UPDATE loginusers SET psanew_vle_id = DEFAULT, psanew_vle_id_status = DEFAULT WHERE id = ?',
    [supdistributor.id],
  );
  await execute('DELETE FROM api_throttle');
});

test('the job approves a request whose answer was lost, and stores its code', async () => {
  await world.next('panmitra/add_vle', 'html');
  assert.equal((await ask('psa_register', distributor)).results.state, 'pending');
  assert.equal((await ask('psa_code', distributor)).status, false);
  assert.deepEqual((await world.job('tokens')).results.psa, ['9820010004: success PANM-KAVRO9820010004']);
  assert.match((await desk('psa_agents', { q: 'SUNITA' })).results.rows[0].registration_code, /^\d{6}$/);
  assert.equal((await ask('psa_code', retailer)).status, true);
});

test('a rejection by UTI ends the request and returns its fee once, and nothing else reads as one', async () => {
  const applied = () => ask('psa_register', supdistributor);
  // An earlier one of the same minute, whose fee is back.
  await world.next('panmitra/add_vle', 'refused');
  assert.deepEqual(await gained(applied), {});
  await world.next('panmitra/add_vle', 'pending-failed');
  assert.deepEqual(await gained(applied), { SD1000001: -149 });
  const [{ id }] = await waiting();
  const check = () => Promise.all([desk('psa_check', { id }), world.job('tokens')]);
  // Dates the request the given number of seconds back and takes the `http` field out of its
  // record.
  const first_answer = `UPDATE loginusers SET psanew_vle_req_response =
    JSON_REMOVE(JSON_SET(psanew_vle_req_response, '$.time', NOW() - INTERVAL ? SECOND), '$.http') WHERE id = ?`;
  const still_waits = async () => {
    for (const key of ['', 'wrong']) {
      await set_key(key);
      await check();
    }
    await set_key('demo');
    // Still on its way to UTI, which speaks of an earlier request.
    await execute(first_answer, [100, id]);
    await check();
  };
  assert.deepEqual(await gained(still_waits), {});
  // The same rejection that ended nothing at 100 seconds counts at 130, and two checks at once
  // still return 149 and not 298.
  await execute(first_answer, [130, id]);
  assert.deepEqual(await gained(check), { SD1000001: 149 });
  const { status, onboarded } = (await ask('psa_status', supdistributor)).results;
  assert.deepEqual([status, onboarded, await waiting()], ['failed', false, []]);
});

test('the fee of a request that the provider never heard of comes back as soon as he says so', async () => {
  await execute('DELETE FROM api_throttle');
  await world.next('panmitra/add_vle', 'html');
  await ask('psa_register', supdistributor);
  const checked_after = async (minutes: number, key: string) => {
    await execute(
      `UPDATE loginusers SET psanew_vle_req_response = JSON_SET(psanew_vle_req_response, '$.time', NOW() - INTERVAL ? MINUTE)
       WHERE username = 'SD1000001'`,
      [minutes],
    );
    await set_key(key);
    await world.next('panmitra/vle_status', 'refused', 50);
    await world.job('tokens');
    await world.next('panmitra/vle_status', '');
    await set_key('demo');
  };
  // 1439 minutes are one short of a day (24 × 60 = 1440), and even at that age a refusal under
  // another key ends nothing.
  assert.deepEqual(await gained(() => checked_after(1439, 'old')), {});
  // Its two names are asked about one after the other, and either question may be turned away.
  const [unknown, turned_away] = ['VLE not found', 'Invalid API key'];
  // Two checks use two answers each: in the first the plain id is unknown and the `PANM-` one
  // turned away, in the second the other way round. Neither may end the request.
  const answers = [unknown, turned_away, turned_away, unknown];
  const { address, close } = await company_that_says(() =>
    JSON.stringify({ status: 'FAILED', message: answers.shift() }),
  );
  const move_to = (api_url: string) => execute('UPDATE api SET api_url = ? WHERE api_id = 56', [api_url]);
  const usual = await fetch_value<string>('SELECT api_url FROM api WHERE api_id = 56');
  await move_to(address);
  assert.deepEqual(await gained(() => checked_after(3, 'demo')), {});
  assert.deepEqual(await gained(() => checked_after(3, 'demo')), {});
  // An empty list proves that both names were asked about in both checks.
  assert.deepEqual(answers, []);
  await move_to(usual!);
  close();
  assert.deepEqual(await gained(() => checked_after(3, 'demo')), { SD1000001: 149 });
  assert.deepEqual(await waiting(), []);
});

test('clearing a request returns its fee once, and its late answer changes nothing', async () => {
  await execute('DELETE FROM api_throttle');
  const moves = await gained(async () => {
    await world.next('panmitra/add_vle', 'html');
    await ask('psa_register', supdistributor);
    const [{ id }] = await waiting();
    const clears = await Promise.all([desk('psa_reset', { id }), desk('psa_reset', { id })]);
    // `sort` puts undefined last, so the result does not depend on which of the two clears won.
    assert.deepEqual(clears.map(({ code }) => code).sort(), ['CHANGED', undefined]);
    assert.match((await desk('psa_check', { id })).message, /this request was cleared already/);

    await world.next('panmitra/add_vle', 'late');
    const late = ask('psa_register', supdistributor);
    await until(async () => (await waiting())[0]);
    await desk('psa_reset', { id });
    // The late answer no longer finds a pending row, so `note_answer` writes nothing and the
    // member is told how the account stands.
    assert.equal((await late).results.state, 'failed');
    assert.equal(await fetch_value('SELECT psanew_vle_id FROM loginusers WHERE id = ?', [id]), null);
  });
  assert.deepEqual(moves, {});
  await execute("UPDATE loginusers SET pin_code = ' ' WHERE username = 'SD1000001'");
  assert.match((await ask('psa_register', supdistributor)).message, /\(pin_code\)/);
});

test('the code is found in every form in which it was ever stored', () => {
  // In the second case the nested `registration_code` beats the plain `code`, as `PLACES` names it
  // first. In the third the newest entry holds a list, which gives no text, so the search goes
  // back to the entry before it and finds 2.
  const cases = [
    ['Done. registration CODE : 123', '123'],
    ['{"code":"1","response_json":{"registration_code":" 22 "}}', '22'],
    ['[{"code":"1"},{"response":{"code":2}},{"code":[3]}]', '2'],
    ['{"response_raw":"{\\"code\\":\\"44\\"}"}', '44'],
    ['{"response_raw":"Registration code:55"}', '55'],
    ['[]', ''],
    [null, ''],
  ] as const;
  for (const [stored, code] of cases) assert.equal(psa_registration_code(stored), code);
});

test('only an agent gets his details again or a new password, and a lost answer is no success', async () => {
  assert.equal((await ask('psa_send_mail', supdistributor)).code, 'NO_PSA');
  assert.equal((await ask('psa_send_mail', retailer)).status, true);
  assert.equal((await ask('psa_password_reset', retailer)).message, 'The password is the VLE id again');
  // Without readable JSON the endpoint throws, and does not pass the reset off as done.
  await world.next('panmitra/pass_reset', 'html');
  assert.equal((await ask('psa_password_reset', retailer)).message, 'Invalid API response. HTTP Code: 502');
});
