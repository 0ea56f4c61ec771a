// A company whose server breaks down over an order may have carried it out, whatever word its error page holds.

import assert from 'node:assert/strict';
import test from 'node:test';
import { gift_counter } from '../test/gifts.ts';
import { filled } from '../test/pan-offline.ts';
import { uti_helpers } from '../test/uti.ts';
import { start_world } from '../test/world.ts';

const world = await start_world();
const { execute, fetch_all, fetch_value } = world.sql;
const { retailer, second_retailer, distributor, supdistributor } = world.accounts;

/** Shops that are no agents yet, one for each turn. */
const SHOPS = [second_retailer, distributor, supdistributor];
const uti = uti_helpers(world);

const ask = (module: string, action: string, fields: object) => uti.paying(module, action, fields, retailer);

async function pay_bill(account: string) {
  const { bill_token } = (await ask('mkbill', 'fetch', { id: 1, values: { 0: account } })).results;
  return ask('mkbill', 'pay', { bill_token, amount: 1200 });
}

/** By the company's call. Each turn has a customer of its own. */
const SALES: Record<string, (turn: number) => Promise<unknown>> = {
  one: (turn) => ask('recharge', 'submit', { number: `983001231${turn}`, operator: '1', amount: 300 }),
  tezexchange: (turn) => ask('recharge', 'submit', { number: `941000001${turn}`, operator: '6', amount: 49 }),
  'mobikwik/retailerPayment': (turn) => pay_bill(`123456781${turn}`),
  'hubble/orders': () => gift_counter(world).buy(1000),
  'rechpay/panfind': (turn) =>
    ask('pan', 'find_pan', { name: 'Mira Kale', dob: '1990-01-31', uid: `23456789010${turn}` }),
  'rechpay/pancard': (turn) => uti.apply(`0${turn}`),
  'paam/new': () => ask('paampan', 'submit', filled()),
  'panmitra/coupon_req': (turn) => uti.buy(2 + turn),
  'panmitra/add_vle': (turn) => world.call('tokens', 'psa_register', {}, SHOPS[turn]),
  'imb/onboarding': (turn) => uti.paying('bankacc', 'agent_register', {}, SHOPS[turn]!),
};

/** To these a reason without a known word or a number is a refusal. */
const REFUSED_BY_NOTICE = ['rechpay/pancard', 'panmitra/coupon_req'];

for (const [company, sell] of Object.entries(SALES))
  test(`an order stays paid when "${company}" breaks down over it`, async () => {
    for (const [turn, outcome] of (['broken-down', 'timed-out', 'notice'] as const).entries()) {
      await execute('DELETE FROM api_throttle');
      const last = await fetch_value<number>('SELECT MAX(id) FROM paymentreq');
      await world.next(company, outcome);
      await sell(turn);
      const moved = await fetch_all('SELECT type FROM paymentreq WHERE id > ?', [last!]);
      const is_refund = outcome === 'notice' && REFUSED_BY_NOTICE.includes(company);
      assert.deepEqual(moved, [{ type: 'debit' }, ...(is_refund ? [{ type: 'credit' }] : [])], outcome);
    }
  });
