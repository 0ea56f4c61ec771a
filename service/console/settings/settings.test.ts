/*
 * Drives the settings actions as an admin and checks what they leave behind: in the settings row,
 * in files, in the log, and in what other modules then charge. The tests share one world, so
 * whatever damages the gateway text or a file puts the sound content back before the next step
 * relies on it.
 */
import assert from 'node:assert/strict';
import { createHmac } from 'node:crypto';
import { readFileSync, writeFileSync } from 'node:fs';
import test from 'node:test';
import { send_webhook } from '../../../test/gateway.ts';
import { newcomer } from '../../../test/newcomer.ts';
import { office_helpers } from '../../../test/office.ts';
import { uti_helpers } from '../../../test/uti.ts';
import { start_world } from '../../../test/world.ts';
import { data_file, local_config } from '../../frame/config.ts';

const world = await start_world();
const { retailer, second_retailer: shop } = world.accounts;
const { execute, fetch_all, fetch_one, fetch_value } = world.sql;
const { admin } = office_helpers(world);

const gateways = async () => (await fetch_value<string>('SELECT gateway_api FROM settings WHERE id = 1'))!;
const store_gateways = (text: string) => execute('UPDATE settings SET gateway_api = ? WHERE id = 1', [text]);
const whole_log = async () => JSON.stringify(await fetch_all('SELECT * FROM api_admin_log'));

test('flags saved at once all stand beside the payment keys, which no answer shows', async () => {
  const before = JSON.parse(await gateways());
  const { site, flags } = (await admin('settings_get')).results;
  // Eleven flags are the ten switches and mobile_add_gateway, which reads as '' while nothing is
  // stored for it.
  assert.deepEqual([Object.keys(flags).length, flags.mobile_add_gateway, site.webname], [11, '', 'Kavro']);
  assert.ok(!JSON.stringify([site, flags]).includes(before.razorpay_keyId));

  const off = ['payu', 'phonepe', 'smartupi', 'tez', 'addmoney'].map((name) => ({
    [`${name}_active`]: 'Inactive',
  }));
  // Each save reads the whole gateway text, changes one flag and writes it all back. Without the
  // row lock in merge_flags, two at once could start from the same text and the later would undo
  // the earlier.
  await Promise.all(off.map((one) => admin('settings_save', { flags: one })));
  // Starting from `before` also proves that the payment keys survived.
  assert.deepEqual(JSON.parse(await gateways()), Object.assign({ ...before }, ...off));

  await admin('settings_save', {
    site: { timings: '9 to 6', r_find_pan: '31.5' },
    flags: { addmoney_active: 'Active' },
  });
  assert.equal((await world.call('user', 'app_info', {}, retailer)).results.timings, '9 to 6');
  // Amounts are stored with two decimals, so '31.5' comes back as '31.50'.
  assert.equal((await admin('settings_get')).results.site.r_find_pan, '31.50');

  const keyless = async () => (await admin('settings_get')).results.keyless;
  assert.deepEqual(await keyless(), []);
  const all = await gateways();
  // One blank merchant key is enough for the switch to be reported.
  await store_gateways(JSON.stringify({ ...JSON.parse(all), payu_merchant_key: '' }));
  assert.deepEqual(await keyless(), ['payu_active']);
  await store_gateways(all);
});

test('one wrong value, a wrong PIN or damaged gateway settings save nothing at all', async () => {
  const row = () => fetch_one('SELECT * FROM settings WHERE id = 1');
  // A good site text and a good flag go along with each wrong value, so an unchanged row shows
  // that the good ones were held back too. The code is returned for the caller to compare.
  const save = async (site: object, flags: object = {}, more = {}) => {
    const before = await row();
    const sound = { site: { webname: 'Other', ...site }, flags: { uti_active: 'Inactive', ...flags } };
    const { code } = await admin('settings_save', { ...sound, ...more });
    assert.deepEqual(await row(), before);
    return code;
  };
  // Real columns that this form does not offer, a name that every object inherits, and a text that
  // would alter the statement if it were used as a column.
  for (const column of [
    'weburl',
    'status',
    'users',
    'gateway_api',
    'smtp',
    'retailer',
    'constructor',
    'id = 2, id',
  ])
    assert.equal(await save({ [column]: '1' }), 'BAD_INPUT', column);
  // Two points, no digits, a sign, an exponent, a third decimal, and just over a million.
  for (const refer_rate of ['1.2.3', '', '.', '-1', '1e3', '0.001', '1000000.01'])
    assert.equal(await save({ refer_rate }), 'BAD_INPUT', refer_rate);
  assert.equal(await save({ webmob1: '9'.repeat(21) }), 'BAD_INPUT');
  // A payment key is no flag, a switch cannot be empty, and a gateway code must be a known one.
  for (const flags of [{ razorpay_keyId: 'Active' }, { payu_active: '' }, { mobile_add_gateway: 'addall' }])
    assert.equal(await save({}, flags), 'BAD_INPUT');
  assert.equal(await save({}, {}, { t_pin: 'none' }), 'BAD_PIN');

  const sound = await gateways();
  // The first text lacks its closing brace and cannot be parsed; the second is valid JSON but a
  // list, into which no flags can be merged.
  for (const damaged of [sound.slice(0, -1), '[]']) {
    await store_gateways(damaged);
    assert.equal(await save({}), 'CONFIG');
  }
  await store_gateways(sound);
});

test('the shown cron address runs the jobs, and a typed key is used and never shown', async () => {
  assert.equal((await admin('cron_info', { t_pin: 'none' })).results, null);
  const { url } = (await admin('cron_info')).results;
  assert.equal(((await (await fetch(url)).json()) as { message: string }).message, 'done');

  const [key, value] = ['razorpay_webhook_secret', 'typedSecret77'];
  // Removed from the configuration so that the test starts with no key set.
  delete local_config()[key];
  const is_set = async () => (await admin('secrets_state')).results[1].set;
  const body = JSON.stringify({ event: 'refund.created' });
  // The webhook is signed with the typed value, so it is accepted only once the server uses that
  // same value.
  const heard = async () =>
    (await send_webhook(world, { body, signature: createHmac('sha256', value).update(body).digest('hex') }))
      .ok;
  assert.deepEqual([await is_set(), await heard()], [false, false]);
  // The first key is not on the admin's list; the second value is empty once trimmed.
  for (const wrong of [
    { key: 'cron_token', value },
    { key, value: ' ' },
  ])
    assert.equal((await admin('secret_set', wrong)).code, 'BAD_INPUT');
  // The second save must keep the first key in the shared file, which the webhook then confirms.
  const answers = [
    await admin('secret_set', { key, value }),
    await admin('secret_set', { key: 'nsdl_status_key', value: 'other' }),
  ];
  assert.deepEqual([await is_set(), await heard()], [true, true]);

  // Every answer and the whole log become one text, to be searched for the typed key and the cron
  // token.
  const shown =
    JSON.stringify([answers, await admin('secrets_state'), await admin('settings_get')]) +
    (await whole_log());
  for (const secret of [value, new URL(url).searchParams.get('token')!]) assert.ok(!shown.includes(secret));
});

test('a test mail tells what the mail server said', async () => {
  const send = async (to: string) => {
    const { status, results } = await admin('mail_test', { to });
    assert.equal(status, true);
    return results;
  };
  assert.deepEqual(await send('asha@example.in'), { ok: true, detail: 'mail sent' });
  assert.equal((await world.messages('asha@example.in')).length, 1);
  assert.deepEqual(await send('asha'), { ok: false, detail: 'invalid recipient' });
  // Even a valid address now fails, and `send` still expects the request itself to succeed.
  await world.next('mail', 'refused');
  assert.equal((await send('asha@example.in')).ok, false);
});

const fees = async () =>
  Object.fromEntries((await admin('charges_get')).results.items.map(({ key, value }: never) => [key, value]));

test('each fee, once changed, is what the next activation of its service takes', async () => {
  const accounts = {
    retailer: 'retailer',
    distributor: 'distributor',
    supperdistributor: 'supdistributor',
    apiuser: 'apipartner',
  };
  const services = {
    nsdl_rt: ['pan', 'nsdl_activate'],
    pancard_charge: ['utipan', 'activate'],
    psanew_vle_id_charge: ['tokens', 'psa_register'],
    insurance_charge: ['insurance', 'activate'],
    upiatm_fee: ['upiatm', 'onboard'],
    bank_agent_fee: ['bankacc', 'agent_register'],
  } as const;
  // Ten different amounts, from 61.25 for retailer through 65.25 for nsdl_rt to 70.25 for
  // bank_agent_fee, so a service that takes another one's fee is noticed.
  const wanted = Object.fromEntries(
    Object.keys({ ...accounts, ...services }).map((key, at) => [key, 61.25 + at]),
  );
  await admin('charges_save', wanted);
  assert.deepEqual(await fees(), wanted);

  for (const [key, usertype] of Object.entries(accounts)) {
    const { app_token } = await newcomer({ usertype });
    const { results } = await world.call('auth', 'activation_create', {}, app_token);
    assert.equal(Number(results.amount), wanted[key], key);
  }
  const { gained, paying } = uti_helpers(world);
  const form = { latitude: '18.520430', longitude: '73.856743', city: 'Nashik', terms_agree: 'Y' };
  // The shop must not be active already, or no fee would be due.
  await execute("UPDATE loginusers SET nsdl_active = 'NO' WHERE id = ?", [shop.id]);
  for (const [key, [module, action]] of Object.entries(services)) {
    // Only the shop's own wallet is compared, since a fee may be shared with others: for nsdl_rt
    // it must move by -65.25.
    const moved = await gained(() => paying(module, action, form, shop));
    assert.equal(moved[shop.username], -wanted[key]!, key);
  }
});

test('a wrong fee or a damaged file leaves the other fees as they are', async () => {
  const before = await fees();
  // Two good fees go with a bad one, and neither may be stored.
  const refused = await admin('charges_save', { upiatm_fee: '5', retailer: '5', bank_agent_fee: '1.2.3' });
  assert.equal(refused.code, 'BAD_INPUT');
  const file = data_file('imb.json');
  const sound = readFileSync(file);
  writeFileSync(file, '{');
  // The bank file is written before the site's row. It cannot be read, so the save stops there and
  // the retailer fee keeps its old value.
  assert.equal((await admin('charges_save', { retailer: '60', bank_agent_fee: '60' })).status, false);
  writeFileSync(file, sound);
  assert.deepEqual(await fees(), before);
});
