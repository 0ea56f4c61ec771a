/*
 * Checks that sales from the wallet ask for the PIN and never take more than the buyer confirmed.
 * SALES pairs each request with a way to raise its price, and one test per entry reads the price,
 * raises it, and then tries an empty PIN, the old price and a sufficient one. Another test
 * searches the client's screens for sales that have no entry. All run against one world, so raised
 * prices and spent balances carry over to the tests that follow.
 */
import assert from 'node:assert/strict';
import { globSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import test from 'node:test';
import { minus, paise, plus, rupees } from '../../contract/money.ts';
import { wallet_of } from '../../test/money.ts';
import { filled } from '../../test/pan-offline.ts';
import { price_shown } from '../../test/prices.ts';
import { PAN2_FORM } from '../../test/uti.ts';
import { start_world } from '../../test/world.ts';
import { change_settings } from '../frame/data-files.ts';
import { as_request } from '../frame/request.ts';

const world = await start_world();
const { retailer: shop, second_retailer: newcomer } = world.accounts;
const { execute } = world.sql;

await execute('UPDATE loginusers SET balance = balance + 50000 WHERE usertype = ?', ['retailer']);
// Runs after the UPDATE so that the credit records the raised balance. It gives the added 50000 a
// ledger row, so wallet and ledger grow by the same sum.
await execute(
  `INSERT INTO paymentreq (date_time, user, mode, type, amount, balance, reference)
   SELECT NOW(), username, 'PORTAL', 'credit', 50000, balance, CONCAT('FLOAT', id) FROM loginusers WHERE usertype = 'retailer'`,
);

type Question = [module: string, action: string, fields: Record<string, unknown>];

const ask = async (who: typeof shop, [module, action, fields]: Question) => {
  // Emptied before every request, so that the many calls of these tests do not add up in the
  // throttle table.
  await execute('DELETE FROM api_throttle');
  // The fields come after the account's own PIN, which lets a test override it with an empty one.
  return world.call(module, action, { t_pin: who.t_pin, ...fields }, who);
};

/**
 * Only builds the change; it runs when the test calls raise(), after the first price was read. A
 * commission rate is halved rather than increased, since a smaller commission makes the sale
 * dearer.
 */
const in_plan = (column: string, change: string) => () =>
  execute(`UPDATE plans SET ${column} = ${column} ${change}`);
const on_site = (column: string) => () => execute(`UPDATE settings SET ${column} = ${column} + 7`);
/**
 * The merge is shallow: a given "prices" object replaces the whole former one, not just the keys
 * it names.
 */
const in_file = (name: string, changes: object) => () =>
  as_request(() => change_settings(name, (before) => ({ ...before, ...changes })));

const CARD = { brand_id: 'DEMOSTORE', lines: [{ denomination: 1000, quantity: 1 }] };
const PERSON = { first_name: 'Asha', last_name: 'Naik', email: 'asha@example.com', dob: '1990-01-31' };
const PLACE = { latitude: 18.5, longitude: 73.8, city: 'Pune', terms_agree: 'Y' };

/** Every sale from the wallet, and how the office raises its price. */
const SALES: Array<[who: typeof shop, ...Question, raise: () => Promise<unknown>]> = [
  [
    shop,
    'recharge',
    'submit',
    { operator: '1', amount: 199, number: '9830012310' },
    in_plan('Airtel_Small', '/ 2'),
  ],
  [shop, 'gift', 'buy', CARD, () => execute('UPDATE hubble_rates SET val = val / 2')],
  [
    shop,
    'pan',
    'find_pan',
    { name: 'Mira Kale', dob: '1990-01-31', uid: '234567890100' },
    in_plan('panfind', '+ 7'),
  ],
  [
    shop,
    'pan',
    'nsdl_apply',
    { ...PERSON, gender: 'Female', mobile: '9000000001' },
    () => execute('UPDATE loginusers SET p_nsdl = p_nsdl + 7'),
  ],
  [shop, 'paampan', 'submit', filled(), in_file('paampan.json', { prices: { new: { retailer: 120 } } })],
  [
    shop,
    'utipan',
    'submit',
    { ...PAN2_FORM, mobile: '9822001100', aadhaar_number: '500000000001' },
    in_plan('p_pan_card', '+ 7'),
  ],
  [
    shop,
    'tokens',
    'purchase',
    { psanew_vle_id: 'PANM-KAVRO9820010005', qty: 2 },
    in_plan('uti_coupon', '+ 7'),
  ],
  [
    shop,
    'bankacc',
    'apply',
    { ...PERSON, pincode: '411030', phone: '9876543210', pancard: 'ABCPD1000E' },
    in_file('imb.json', { prices: { retailer: 299 } }),
  ],
  [shop, 'wallet', 'payout_request', { amount: 1000 }, on_site('payout_charge')],
  [newcomer, 'pan', 'nsdl_activate', {}, on_site('nsdl_rt')],
  [newcomer, 'utipan', 'activate', {}, on_site('pancard_charge')],
  [newcomer, 'insurance', 'activate', PLACE, on_site('insurance_charge')],
  [newcomer, 'tokens', 'psa_register', {}, on_site('psanew_vle_id_charge')],
  [newcomer, 'bankacc', 'agent_register', {}, in_file('imb.json', { agent_fee: 60 })],
  [
    newcomer,
    'upiatm',
    'onboard',
    { ...PLACE, dob: '1990-01-31' },
    in_file('p2n.json', { activation_fee: 175 }),
  ],
];

/** A fee that the screen takes at a tap. */
const NO_PIN = ['psa_register'];

/** A transfer has no price, and only an application that was sent back is paid for again. */
const OTHERS = ['team transfer', 'paampan edit'];

test('every sale of a screen stands here', () => {
  const known = [...SALES.map(([, module, action]) => `${module} ${action}`), ...OTHERS];
  const client = join(import.meta.dirname, '../../client');
  // Finds calls of buying whose first two arguments are single-quoted words; names passed in
  // variables would go unnoticed.
  const sold = globSync('**/*.tsx', { cwd: client }).flatMap((file) =>
    [...readFileSync(join(client, file), 'utf8').matchAll(/\bbuying\(\s*'(\w+)',\s*'(\w+)'/g)].map(
      ([, module, action]) => `${module} ${action}`,
    ),
  );
  // Guards the search itself: with a wrong folder or pattern the list would be empty, and the
  // comparison below would pass without checking anything.
  assert.ok(sold.includes('recharge submit'));
  assert.deepEqual(
    sold.filter((sale) => !known.includes(sale)),
    [],
  );
});

for (const [who, module, action, fields, raise] of SALES)
  test(`${module} ${action} asks for the PIN and takes no more than its buyer was shown`, async () => {
    const look = async () =>
      (await price_shown(async (...question) => (await ask(who, question)).results, module, action, fields))!;
    const [confirmed, before] = [await look(), await wallet_of(who)];
    await raise();
    const raised = await look();
    // If the change did not raise the price, the refusal expected below would prove nothing.
    assert.ok(raised > confirmed, `${rupees(raised)} is no more than ${rupees(confirmed)}`);
    const sell = (confirmed_debit: string) => ask(who, [module, action, { ...fields, confirmed_debit }]);

    if (!NO_PIN.includes(action)) {
      const { code } = await ask(who, [module, action, { ...fields, t_pin: '' }]);
      assert.deepEqual([code, await wallet_of(who)], ['BAD_PIN', before]);
    }
    // The buyer confirms the old, lower price. The sale must be refused and the wallet left
    // untouched.
    const { code, message: refusal } = await sell(rupees(confirmed));
    assert.deepEqual([code ?? refusal, await wallet_of(who)], ['PRICE_CHANGED', before]);
    // Confirms one rupee more than the current price. That is a ceiling, not the sum to take: the
    // wallet must drop by exactly the raised price.
    const { status, message } = await sell(rupees(plus(raised, paise(1))));
    assert.ok(status, message);
    assert.equal(minus(before, await wallet_of(who)), raised);
  });

test('a request that comes again gets its first answer, whatever the price is by now', async () => {
  const order = { ...CARD, req_id: 'same-request', confirmed_debit: '1000' };
  const buy = async () => (await ask(shop, ['gift', 'buy', order])).results.order_id;
  const bought = await buy();
  // Turns the commission into a charge, so that a repeat priced afresh would no longer cost the
  // same. The same req_id must bring back the first order instead.
  await execute("UPDATE hubble_rates SET rtype = 'charge_flat'");
  // Without this, two failed purchases would both give undefined and count as equal.
  assert.ok(bought);
  assert.equal(await buy(), bought);
});
