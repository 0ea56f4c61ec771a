/*
 * Sends real HTTP requests to a started world to check who gets in as a partner, and how the
 * partner and the office change keys, addresses and callbacks. The tests share one world and one
 * partner and run in the order written, so addresses, settings and keys left by one are still
 * there in the next. What the answers claim is compared with what the database holds.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { partner_api } from '../../test/partner.ts';
import { start_world, until } from '../../test/world.ts';
import { local_config } from '../frame/config.ts';
import { token_hash } from '../frame/passwords.ts';

const world = await start_world();
const { execute, fetch_one, fetch_all } = world.sql;
const { apipartner, retailer, mainadmin, staff } = world.accounts;
const { api, order } = partner_api(world);

/**
 * The columns text goes into the SQL as it is, so a value in it must bring its own quotes.
 */
const set = (columns: string, { id } = apipartner) =>
  execute(`UPDATE loginusers SET ${columns} WHERE id = ?`, [id]);
const stored = () =>
  fetch_one('SELECT api_key, secret, callback, nsdl_callback_url FROM loginusers WHERE id = ?', [
    apipartner.id,
  ]);
/**
 * The PIN of the caller goes along with each call, and the fields come after it, so a test can
 * replace it.
 */
const own = (action: string, fields = {}, who = apipartner) =>
  world.call('account', action, { t_pin: who.t_pin, ...fields }, who);
/**
 * Aims at the partner unless the fields name another id, as the NOT_FOUND case does with the
 * admin's own.
 */
const office = (action: string, fields = {}, who = mainadmin) =>
  world.call('admin', action, { id: apipartner.id, t_pin: who.t_pin, ...fields }, who);
/**
 * The value is in capitals, so the calls that use it also prove that capitals are accepted.
 */
const secure = { headers: { 'x-forwarded-proto': 'HTTPS' } };

test('only HTTPS, a key, a listed address and an active partner get in; no web page reads the answer', async () => {
  const address = `${world.url}/portal_api/partner.php?action=balance&api_key=${apipartner.api_key}`;
  // A demo also takes what is sent to this very machine.
  assert.equal((await fetch(address)).status, 200);
  // The same machine under another host name is already refused, so the exception hangs on the
  // name that was asked for.
  assert.equal((await fetch(address.replace('localhost', '127.0.0.1'))).status, 403);
  // Demo stays off from here to the end, which is why later direct fetches carry the secure
  // header.
  local_config().demo = false;
  assert.equal((await fetch(address)).status, 403);
  const answer = await fetch(address, secure);
  // Without this header a browser keeps the answer from a script of another origin.
  assert.equal(answer.headers.get('access-control-allow-origin'), null);
  assert.deepEqual(await answer.json(), {
    status: 'Success',
    message: 'Wallet balance fetched successfully',
    balance: '50000.00',
  });

  // Gives a valid key to an account that may not use the API, so that the fourth case gets past
  // the key and stops at 403 instead of 401.
  await set("api_key = 'a-retailers-old-key'", retailer);
  // The cases follow the order of the gates. The stored digest, sent as a key, must not open the
  // account, and the last caller passes every gate and fails only on the action's name.
  const cases = [
    [{ key: '' }, 401, 'Missing API key. Send it in the X-API-Key header.'],
    [{ key: 'ß'.repeat(20) }, 401, 'Invalid API key.'],
    [{ key: token_hash(apipartner.api_key!) }, 401, 'Invalid API key.'],
    [{ key: 'a-retailers-old-key' }, 403, 'This API account is not active.'],
    [{ from: '198.51.100.7' }, 403, 'IP address not whitelisted: 198.51.100.7'],
    [{}, 400, 'Unknown action.'],
  ] as const;
  for (const [caller, http, message] of cases) {
    // Every plain object inherits "constructor", so a bare lookup in the action table would find a
    // function. It must count as unknown.
    const refused = await api('constructor', {}, caller);
    assert.deepEqual([refused.status, refused.http, refused.message], ['Failed', http, message]);
  }
  await own('ip_add', { ip: '0:0:0:0:0:ffff:c633:6407' });
  assert.equal((await api('balance', {}, { from: '198.51.100.7' })).status, 'Success');

  await set("kyc_status = 'Pending'");
  assert.equal((await api('recharge', order('recharge'))).code, 'KYC_REQUIRED');
  // Unfinished KYC closes what costs money, while lookups stay open.
  assert.equal((await api('operators', { type: 'dth' })).operators[0].operator_type.toUpperCase(), 'DTH');
  await set("kyc_status = 'Completed'");
});

test('twenty wrong keys are answered from an address, and never stop a right one', async () => {
  const from = '198.51.100.20';
  // Lists the address first, since otherwise the right key at the end would be refused for its
  // address.
  await own('ip_add', { ip: from });
  const wrong = { from, key: 'wrong' };
  for (let tried = 0; tried < 20; tried++)
    assert.equal((await api('balance', {}, wrong)).code, 'INVALID_KEY');
  // The count allows twenty refusals, so the 21st gets the throttle's answer in place of its own.
  assert.equal((await api('balance', {}, wrong)).http, 429);
  // Only refusals touch that count, so a right key from the same address still passes.
  assert.equal((await api('balance', {}, { from })).status, 'Success');
});

test('the old PSA address answers in its old words, about his own agents only', async () => {
  // Flattens the answer to its HTTP status and its values in order, so the comparisons also fix
  // the order of the fields.
  const ask = async (query: string, file = '', key = apipartner.api_key) => {
    const answer = await fetch(`${world.url}/api/psa/psa_status${file}?api_key=${key}&${query}`, secure);
    return [answer.status, ...Object.values((await answer.json()) as object)];
  };
  // The ending of the number decides how the simulated provider answers: 00 approves, 93 leaves it
  // pending and 91 refuses.
  const [approved, waiting, refused] = ['00', '93', '91'].map((ending) => order('psa_create', ending));
  for (const fields of [approved, waiting, refused]) await api('psa_create', fields);
  const success = (mobile: unknown) => {
    const id = `PANM-KAVRO${mobile}`;
    return [200, 'Success', `Onboarding Success. Your Login PSA ID: ${id}`, id, mobile];
  };
  // The minus sign is dropped before the search, and the answer repeats the bare digits.
  assert.deepEqual(await ask(`vle_mob=-${approved!.vle_mob}`), success(approved!.vle_mob));
  assert.deepEqual(await ask(`vle_mob=${waiting!.vle_mob}`, '.php'), [200, 'Pending', 'Application Pending']);
  assert.deepEqual(await ask(`vle_mob=${refused!.vle_mob}`), [200, 'Failure', 'Onboarding Failed']);
  assert.deepEqual(await ask(`vle_mob=${retailer.mobile_no}`), [200, 'Failure', 'Invalid Mobile Number']);
  // The retailer's number was unknown a moment ago. Once the partner stands as his creator, the
  // state in the retailer's own account is what counts.
  await set("createby = 'ap1000001'", retailer);
  assert.deepEqual(await ask(`vle_mob=${retailer.mobile_no}`), success(retailer.mobile_no));
  assert.deepEqual(await ask('vle_mob=1', '', 'wrong'), [401, 'Failure', 'Invalid API key.']);
  // An empty key is answered by the old address itself with 200, while a wrong one comes from the
  // common gate with 401.
  assert.deepEqual(await ask('vle_mob=1', '', ''), [200, 'Failure', 'Missing API Key']);
});

test('a partner lists at most twenty addresses, and changes nobody else’s', async () => {
  for (const ip of ['1', '10.0.0', 'example.in'])
    assert.equal((await own('ip_add', { ip })).code, 'BAD_INPUT');
  assert.equal((await own('ip_add', { ip: '127.0.0.1' })).code, 'DUPLICATE');
  // All 25 arrive together and would overshoot without the lock. Addresses listed earlier count
  // too, so fewer than twenty of these get in.
  await Promise.all(Array.from({ length: 25 }, (_, n) => own('ip_add', { ip: `203.0.113.${n}` })));
  const { ips } = (await own('api_info')).results;
  assert.equal(ips.length, 20);
  await own('ip_remove', { id: ips[0].id }, mainadmin);
  // Only the second entry may be gone. The first is still there although the admin's account asked
  // to remove it just before.
  assert.deepEqual((await own('ip_remove', { id: ips[1].id })).results, ips.toSpliced(1, 1));
  assert.equal((await own('api_info', {}, retailer)).http, 403);
});

test('the office saves both callbacks or neither, for partners only, and staff do nothing', async () => {
  const before = await stored();
  // The first address is good and the second is not, so saving them one by one would leave a
  // trace. The word "hush" is what the log is searched for at the end.
  const wrong = { callback: 'https://his.example/new?key=hush', nsdl_callback_url: 'ftp://his.example' };
  assert.equal((await office('partner_save', wrong)).code, 'BAD_INPUT');
  assert.equal((await office('partner_keys', { t_pin: '0000' })).code, 'BAD_PIN');
  assert.equal((await office('partner_keys', { id: mainadmin.id })).code, 'NOT_FOUND');
  for (const action of ['partners', 'partner_save', 'partner_ip_add', 'partner_ip_remove', 'partner_keys'])
    assert.equal((await office(action, {}, staff)).http, 403);
  assert.deepEqual(await stored(), before);

  await office('partner_save', { callback: wrong.callback });
  await own('api_callback', { callback: '', nsdl_callback_url: 'https://his.example/nsdl' });
  const [listed] = (await office('partners', { search_input: '0010007' })).results;
  assert.deepEqual(
    [listed.callback, listed.nsdl_callback_url, listed.has_key],
    [wrong.callback, 'https://his.example/nsdl', true],
  );
  // The clerk's page is from before the partner's own change.
  await office('partner_save', { callback: 'https://his.example/newer' });
  assert.equal((await stored())?.nsdl_callback_url, 'https://his.example/nsdl');
  // Sent empty by the office, both are cleared, whereas the partner's own empty callback above
  // changed nothing.
  await office('partner_save', { callback: '', nsdl_callback_url: '' });
  assert.deepEqual([(await stored())?.callback, (await stored())?.nsdl_callback_url], ['', '']);
  assert.doesNotMatch(JSON.stringify(await fetch_all('SELECT * FROM api_admin_log')), /hush/);
});

test('a key is kept as its digest, also an older plain one, and a new key ends the old', async () => {
  const key = 'an-older-portals-key';
  await set(`api_key = '${key}'`);
  // The first call finds the plain key and replaces it with its digest; the second has to find
  // that digest.
  for (const _ of [1, 2]) assert.equal((await api('balance', {}, { key })).status, 'Success');
  assert.equal((await stored())?.api_key, token_hash(key));

  const { api_key, secret } = (await own('api_generate')).results;
  // The notice goes out after the response, so it may not be there yet when the call returns.
  await until(() => world.sql.exists("app_notif WHERE title LIKE 'Your API now takes a new key%'"));
  // Five groups of three random bytes make the key, and ten bytes make the twenty hex digits of
  // the secret.
  assert.match(`${api_key} ${secret}`, /^([0-9a-f]{6}-){4}[0-9a-f]{6} [0-9a-f]{20}$/);
  assert.doesNotMatch(JSON.stringify(await stored()), new RegExp(`${api_key}|${secret}`));
  assert.equal((await api('balance', {}, { key })).code, 'INVALID_KEY');
  assert.equal((await api('balance', {}, { key: api_key })).status, 'Success');
});
