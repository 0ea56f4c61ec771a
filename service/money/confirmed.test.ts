import assert from 'node:assert/strict';
import test from 'node:test';
import { minus, paise, plus, rupees, times } from '../../contract/money.ts';
import { wallet_of } from '../../test/money.ts';
import { filled } from '../../test/pan-offline.ts';
import { PAN2_FORM } from '../../test/uti.ts';
import { start_world } from '../../test/world.ts';
import { change_settings } from '../frame/data-files.ts';
import { as_request } from '../frame/request.ts';

const world = await start_world();
const { retailer: shop, second_retailer: newcomer } = world.accounts;
const { execute } = world.sql;

await execute('UPDATE loginusers SET balance = balance + 50000 WHERE usertype = ?', ['retailer']);
await execute(
  `INSERT INTO paymentreq (date_time, user, mode, type, amount, balance, reference)
   SELECT NOW(), username, 'PORTAL', 'credit', 50000, balance, CONCAT('FLOAT', id) FROM loginusers WHERE usertype = 'retailer'`,
);

type Question = [module: string, action: string, fields?: object];

const ask = async (who: typeof shop, [module, action, fields]: Question) => {
  await execute('DELETE FROM api_throttle');
  return world.call(module, action, { t_pin: who.t_pin, ...fields }, who);
};

const in_plan = (column: string, change: string) => () =>
  execute(`UPDATE plans SET ${column} = ${column} ${change}`);
const on_site = (column: string) => () => execute(`UPDATE settings SET ${column} = ${column} + 7`);
const in_file = (name: string, changes: object) => () =>
  as_request(() => change_settings(name, (before) => ({ ...before, ...changes })));

const fetched = async (module: string, fields: object) =>
  (await ask(shop, [module, module === 'bbps' ? 'fetch_bill' : 'fetch', fields])).results.bill_token;
const CARD = { brand_id: 'DEMOSTORE', lines: [{ denomination: 1000, quantity: 1 }] };
const PERSON = { first_name: 'Asha', last_name: 'Naik', email: 'asha@example.com', dob: '1990-01-31' };
const PLACE = { latitude: 18.5, longitude: 73.8, city: 'Pune', terms_agree: 'Y' };

type Sale = {
  who?: typeof shop;
  /** How the screen learns the price, and where it stands in the answer. */
  price: [...Question, name: string];
  raise: () => Promise<unknown>;
  sell: Question;
  /** What the debit holds beside that price. */
  besides?: number;
};

const SALES: Sale[] = [
  {
    price: ['recharge', 'quote', { operator: '1', amount: 199 }, 'pay'],
    raise: in_plan('Airtel_Small', '/ 2'),
    sell: ['recharge', 'submit', { operator: '1', amount: 199, number: '9830012310' }],
  },
  {
    price: ['recharge', 'quote', { operator: '21', amount: 450 }, 'pay'],
    raise: in_plan('electricity', '/ 2'),
    sell: [
      'bbps',
      'pay_bill',
      {
        bill_token: await fetched('bbps', { operator_id: '21', account_no: '1234567810' }),
        amount: 450,
      },
    ],
  },
  {
    price: ['gift', 'quote', CARD, 'pay'],
    raise: () => execute('UPDATE hubble_rates SET val = val / 2'),
    sell: ['gift', 'buy', CARD],
  },
  {
    price: ['pan', 'find_rate', {}, 'price'],
    raise: in_plan('panfind', '+ 7'),
    sell: ['pan', 'find_pan', { name: 'Mira Kale', dob: '1990-01-31', uid: '234567890100' }],
  },
  {
    price: ['pan', 'nsdl_rate', {}, 'price'],
    raise: () => execute('UPDATE loginusers SET p_nsdl = p_nsdl + 7'),
    sell: ['pan', 'nsdl_apply', { ...PERSON, gender: 'Female', mobile: '9000000001' }],
  },
  {
    price: ['paampan', 'status', {}, 'price_new'],
    raise: in_file('paampan.json', { prices: { new: { retailer: 120 } } }),
    sell: ['paampan', 'submit', filled()],
  },
  {
    price: ['utipan', 'status', {}, 'paper_pan_rate'],
    raise: in_plan('p_pan_card', '+ 7'),
    sell: ['utipan', 'submit', { ...PAN2_FORM, mobile: '9822001100', aadhaar_number: '500000000001' }],
  },
  {
    price: ['tokens', 'rate', {}, 'rate'],
    raise: in_plan('uti_coupon', '+ 7'),
    sell: ['tokens', 'purchase', { psanew_vle_id: 'PANM-KAVRO9820010005', qty: 2 }],
  },
  {
    price: ['bankacc', 'status', {}, 'price'],
    raise: in_file('imb.json', { prices: { retailer: 299 } }),
    sell: ['bankacc', 'apply', { ...PERSON, pincode: '411030', phone: '9876543210', pancard: 'ABCPD1000E' }],
  },
  {
    price: ['wallet', 'payout_info', {}, 'charge'],
    raise: on_site('payout_charge'),
    sell: ['wallet', 'payout_request', { amount: 1000 }],
    besides: 1000,
  },
  {
    who: newcomer,
    price: ['pan', 'nsdl_rate', {}, 'activation_fee'],
    raise: on_site('nsdl_rt'),
    sell: ['pan', 'nsdl_activate'],
  },
  {
    who: newcomer,
    price: ['utipan', 'status', {}, 'activation_fee'],
    raise: on_site('pancard_charge'),
    sell: ['utipan', 'activate'],
  },
  {
    who: newcomer,
    price: ['insurance', 'status', {}, 'activation_fee'],
    raise: on_site('insurance_charge'),
    sell: ['insurance', 'activate', PLACE],
  },
  {
    who: newcomer,
    price: ['tokens', 'psa_status', {}, 'activation_fee'],
    raise: on_site('psanew_vle_id_charge'),
    sell: ['tokens', 'psa_register'],
  },
  {
    who: newcomer,
    price: ['bankacc', 'status', {}, 'agent_fee'],
    raise: in_file('imb.json', { agent_fee: 60 }),
    sell: ['bankacc', 'agent_register'],
  },
  {
    who: newcomer,
    price: ['upiatm', 'status', {}, 'activation_fee'],
    raise: in_file('p2n.json', { activation_fee: 175 }),
    sell: ['upiatm', 'onboard', { ...PLACE, dob: '1990-01-31' }],
  },
];

for (const { who = shop, price, raise, sell, besides = 0 } of SALES)
  test(`${sell[0]} ${sell[1]} takes no more than its buyer was shown`, async () => {
    const [module, action, fields, name] = price;
    const pieces = (sell[2] as { qty?: number } | undefined)?.qty ?? 1;
    const shown = async () =>
      plus(times(paise((await ask(who, [module, action, fields])).results[name]), pieces), paise(besides));
    const [confirmed, before] = [await shown(), await wallet_of(who)];
    await raise();
    const raised = await shown();
    assert.ok(raised > confirmed, `${rupees(raised)} is no more than ${rupees(confirmed)}`);
    const press = (confirmed_debit: string) => ask(who, [sell[0], sell[1], { ...sell[2], confirmed_debit }]);

    const { code, message: refusal } = await press(rupees(confirmed));
    assert.deepEqual([code ?? refusal, await wallet_of(who)], ['PRICE_CHANGED', before]);
    const { status, message } = await press(rupees(plus(raised, paise(1))));
    assert.ok(status, message);
    assert.equal(minus(before, await wallet_of(who)), raised);
  });
