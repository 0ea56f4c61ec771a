// A company whose server breaks down over an order may have carried it out, whatever word its error page holds.

import assert from 'node:assert/strict';
import test from 'node:test';
import { gift_counter } from '../test/gifts.ts';
import { filled } from '../test/pan-offline.ts';
import { uti_helpers } from '../test/uti.ts';
import { start_world } from '../test/world.ts';

const world = await start_world();
const { fetch_all, fetch_value } = world.sql;
const { retailer, second_retailer } = world.accounts;
const uti = uti_helpers(world);

const ask = (module: string, action: string, fields: object) => uti.paying(module, action, fields, retailer);
const { bill_token } = (await ask('mkbill', 'fetch', { id: 1, values: { 0: '1234567810' } })).results;

const SALES: Record<string, () => Promise<unknown>> = {
  one: () => ask('recharge', 'submit', { number: '9830012310', operator: '1', amount: 300 }),
  tezexchange: () => ask('recharge', 'submit', { number: '9410000010', operator: '6', amount: 49 }),
  'mobikwik/retailerPayment': () => ask('mkbill', 'pay', { bill_token, amount: 1200 }),
  'hubble/orders': () => gift_counter(world).buy(1000),
  'rechpay/panfind': () =>
    ask('pan', 'find_pan', { name: 'Mira Kale', dob: '1990-01-31', uid: '234567890100' }),
  'rechpay/pancard': () => uti.apply('00'),
  'paam/new': () => ask('paampan', 'submit', filled()),
  'panmitra/coupon_req': () => uti.buy(2),
  'panmitra/add_vle': () => world.call('tokens', 'psa_register', {}, second_retailer),
  'imb/onboarding': () => uti.paying('bankacc', 'agent_register', {}, second_retailer),
};

for (const [company, sell] of Object.entries(SALES))
  test(`an order stays paid when "${company}" breaks down over it`, async () => {
    const last = await fetch_value<number>('SELECT MAX(id) FROM paymentreq');
    await world.next(company, 'broken-down');
    await sell();
    assert.deepEqual(await fetch_all('SELECT type FROM paymentreq WHERE id > ?', [last!]), [
      { type: 'debit' },
    ]);
  });
