// A service that is switched on before its company's keys or address are there must say so, and take no money.

import assert from 'node:assert/strict';
import { rmSync } from 'node:fs';
import test from 'node:test';
import type { ServiceKey } from '../contract/services.ts';
import { GATEWAY_KEYS } from '../simulators/gateways/keys.ts';
import { gift_counter } from '../test/gifts.ts';
import { filled } from '../test/pan-offline.ts';
import { partner_api } from '../test/partner.ts';
import { uti_helpers } from '../test/uti.ts';
import { type Envelope, start_world } from '../test/world.ts';
import { demo_settings } from './demo/world.ts';
import { data_file, local_config } from './frame/config.ts';
import { as_request } from './frame/request.ts';
import { services_store } from './frame/switches.ts';

/**
 * One world serves the whole file, and the tests take more and more away from it, so they must run
 * in this order.
 */
const world = await start_world();
const { execute, fetch_one } = world.sql;
/**
 * The second shop does the registrations and activations, the first one the sales that need an
 * account already in use.
 */
const { retailer, second_retailer: beginner } = world.accounts;
const [uti, partner] = [uti_helpers(world), partner_api(world)];

/**
 * A sale is a function that has not run yet, so the same list can be tried again under other
 * settings.
 */
type Sale = () => Promise<{ message: string }>;

const ask =
  (module: string, action: string, fields = {}, who = retailer): Sale =>
  () =>
    uti.paying(module, action, fields, who);
const recharge = (operator: string, action = 'submit') =>
  ask('recharge', action, { number: '9830012310', operator, amount: 300, gateway: 'razorpay' });
const top_up = (action: string, gateway = '') =>
  ask('addmoney', action, { amount: 500, gateway, customer_mobile: '9876543210' });
/**
 * The order is built inside the inner function, so every run sends a new one.
 */
const of_partner =
  (action: string): Sale =>
  () =>
    partner.api(action, partner.order(action));
const token_of = async (fetch: Sale) => ((await fetch()) as Envelope).results.bill_token;

const PERSON = {
  name: 'Asha Naik',
  first_name: 'Asha',
  last_name: 'Naik',
  dob: '1990-01-31',
  gender: 'Female',
  email: 'asha@example.com',
};
const PLACE = { latitude: 18.5, longitude: 73.8, city: 'Pune', pincode: '411030', terms_agree: 'Y' };

// Fetched while the keys are still there.
const fetch_bill = ask('bbps', 'fetch_bill', { operator_id: '21', account_no: '1234567810' });
const fetch_listed_bill = ask('mkbill', 'fetch', { id: 1, values: { 0: '1234567810' } });
/**
 * A bill can be paid only with the token from fetching it, and fetching needs the company. Both
 * tokens are therefore taken now and used by all the tests.
 */
const [bill, listed_bill] = [await token_of(fetch_bill), await token_of(fetch_listed_bill)];

/** Every way in which a service takes money. My shop QR has no company behind it. */
const SALES: Record<Exclude<ServiceKey, 'upi_qr'> | 'top_ups', Sale[]> = {
  mobile: [recharge('1'), recharge('6'), recharge('1', 'pay_create'), of_partner('recharge')],
  dth: [recharge('7')],
  googleplay: [recharge('12')],
  bills: [
    ask('bbps', 'pay_bill', { bill_token: bill, amount: 450 }),
    ask('mkbill', 'pay', { bill_token: listed_bill, amount: 1200 }),
  ],
  giftcards: [() => gift_counter(world).buy(1000)],
  findpan: [ask('pan', 'find_pan', { ...PERSON, uid: '234567890100' }), of_partner('find_pan')],
  nsdl: [
    ask('pan', 'nsdl_activate', {}, beginner),
    ask('pan', 'nsdl_apply', { ...PERSON, mobile: '9000000001' }),
    of_partner('nsdl_new'),
  ],
  epan: [ask('pan', 'religare_login')],
  panapi: [ask('paampan', 'submit', filled())],
  utipan: [ask('utipan', 'activate', {}, beginner), () => uti.apply('00')],
  tokens: [
    ask('tokens', 'psa_register', {}, beginner),
    () => uti.buy(2),
    of_partner('coupon_buy'),
    of_partner('psa_create'),
  ],
  utiagent: [ask('utiagent', 'activate', PLACE, beginner)],
  insurance: [ask('insurance', 'activate', PLACE, beginner)],
  bankacc: [
    ask('bankacc', 'agent_register', {}, beginner),
    ask('bankacc', 'apply', { ...PERSON, ...PLACE, phone: '9876543210', pancard: 'ABCPD1000E' }),
  ],
  upiatm: [
    ask('upiatm', 'onboard', PLACE, beginner),
    ask('upiatm', 'qr_create', { ...PLACE, amount: 2000, customer_mobile: '9876543210' }),
  ],
  top_ups: [
    ask('wallet', 'add_money_create', { amount: 500 }),
    top_up('tez_create'),
    top_up('atm_create'),
    top_up('gw_create', 'smartupi'),
  ],
};

/** These gateways have a usual address, and a secret beside their key. */
const WITH_USUAL_ADDRESS = [
  top_up('razorpay_create'),
  top_up('gw_create', 'payu'),
  top_up('gw_create', 'phonepe'),
];

/**
 * Rows are counted and not amounts, so money that is taken and given back at once still shows, as
 * two movements.
 */
const ledger = () => fetch_one('SELECT COUNT(*) AS movements FROM paymentreq');

/** The sales that did not say what is wrong, or that wrote into the ledger. */
async function careless(sales: Record<string, Sale[]>): Promise<string[]> {
  // Gathered and not asserted one by one, so a failure names every careless sale at once.
  const found: string[] = [];
  for (const [service, ways] of Object.entries(sales))
    for (const [way, sell] of ways.entries()) {
      // Sales follow each other quickly, and a refusal for too many requests would hide the answer
      // that is being tested.
      await execute('DELETE FROM api_throttle');
      const before = await ledger();
      const { message } = await sell();
      const moved = (await ledger())?.movements !== before?.movements;
      // Both must hold: a clear message does not excuse a movement, and an untouched ledger does
      // not excuse a vague message. The number in the entry is the position in the list of ways,
      // counted from 0.
      if (moved || !/not (configured|set|available|open)|configuration missing/.test(message))
        found.push(`${service} ${way}: ${message}${moved ? ' (money moved)' : ''}`);
    }
  return found;
}

test('what is switched off is not sold', async () => {
  // `top_ups` is a group made for this file and has no switch of its own.
  const { top_ups, ...services } = SALES;
  const sold: string[] = [];
  for (const [service, ways] of Object.entries(services)) {
    // One service is off at a time, so the refusal must come from its own switch.
    await as_request(() => services_store({ [service]: false }));
    for (const [way, sell] of ways.entries()) {
      await execute('DELETE FROM api_throttle');
      const { message } = await sell();
      if (!/switched off/.test(message)) sold.push(`${service} ${way}: ${message}`);
    }
    // Switched on again before the next service, and for the tests below, which expect a different
    // refusal.
    await as_request(() => services_store({ [service]: true }));
  }
  assert.deepEqual(sold, []);
});

test('without the addresses of the companies nothing is sold', async (t) => {
  const { addresses } = local_config();
  // The settings object is changed in place, so the code under test sees it in the same process.
  // The old addresses are held above to be put back.
  local_config().addresses = {};
  for (const table of ['api', 'apis']) {
    // The copy has to be made before the addresses are emptied, because the restore below reads
    // from it.
    await execute(`CREATE TABLE kept_${table} AS SELECT api_id, api_url FROM ${table}`);
    await execute(`UPDATE ${table} SET api_url = ''`);
  }
  // It runs even when the assertion fails. The next test needs the addresses back, or a sale could
  // be refused for a missing address and never get as far as the keys.
  t.after(async () => {
    local_config().addresses = addresses;
    for (const table of ['api', 'apis'])
      await execute(`UPDATE ${table} a JOIN kept_${table} k USING (api_id) SET a.api_url = k.api_url`);
  });
  assert.deepEqual(await careless(SALES), []);
});

test('nor without their keys', async () => {
  // In a merge patch null removes a member: {"a":1,"b":2} patched with {"a":null} leaves {"b":2}.
  // The settings that are not named stay as they are.
  const forget_gateway_keys = (keys: string[]) =>
    execute('UPDATE settings SET gateway_api = JSON_MERGE_PATCH(gateway_api, ?) WHERE id = 1', [
      JSON.stringify(Object.fromEntries(keys.map((key) => [key, null]))),
    ]);
  // First the secrets alone go, while the other gateway keys are still there, so a half-configured
  // gateway must be refused too.
  await forget_gateway_keys(['razorpay_keySecret', 'payu_merchant_salt', 'phonepe_apikey']);
  assert.deepEqual(await careless({ WITH_USUAL_ADDRESS }), []);

  await forget_gateway_keys(Object.keys(GATEWAY_KEYS));
  // Keys are kept in several places, and all of these have to be emptied: the local settings, both
  // provider tables, the stored client and token entries, and a file.
  for (const key of Object.keys(demo_settings())) delete local_config()[key];
  await execute("UPDATE api SET username = '', api_key = '', password = ''");
  await execute("UPDATE apis SET api_username = '', api_key = '', api_password = ''");
  await execute("DELETE FROM hubble_kv WHERE k LIKE '%client%' OR k LIKE '%token%'");
  // This throws when the file does not exist, so the world must have created it before.
  rmSync(data_file('paam_keys'));
  assert.deepEqual(await careless({ ...SALES, WITH_USUAL_ADDRESS }), []);
});

test('nor for an operator that was given no provider', async () => {
  // Nothing is put back after this test, because it is the last one.
  await execute('UPDATE operator_code SET api_id = NULL, api_operator_id = NULL');
  // These four are the services sold by operator, so they are the ones that a missing provider
  // concerns.
  const { mobile, dth, googleplay, bills } = SALES;
  assert.deepEqual(await careless({ mobile, dth, googleplay, bills }), []);
});
