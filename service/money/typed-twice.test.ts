import assert from 'node:assert/strict';
import test from 'node:test';
import { office_helpers } from '../../test/office.ts';
import { pan_offline } from '../../test/pan-offline.ts';
import { uti_helpers } from '../../test/uti.ts';
import { start_world } from '../../test/world.ts';

const world = await start_world();
const { retailer } = world.accounts;
const { admin } = office_helpers(world);
const { buy, paying } = uti_helpers(world);

/** An order that waits for the office, and how its desk makes it fail. */
const DESKS = {
  recharges: {
    action: 'recharge_force',
    failed: { status: 'failed' },
    order: () => paying('recharge', 'submit', { number: '9830012393', operator: '1', amount: 199 }, retailer),
  },
  couponreq: {
    action: 'coupon_resolve',
    failed: { decision: 'failed' },
    async order() {
      await world.next('panmitra/coupon_req', 'pending');
      return buy(2);
    },
  },
  paam_apps: {
    action: 'paam_resolve',
    failed: { decision: 'failed' },
    order: async () => (await pan_offline(world).apply({ mobile: '9830012394' })).answer,
  },
  imb_accounts: {
    action: 'bank_resolve',
    failed: { decision: 'failed' },
    order() {
      const name = { first_name: 'Asha', last_name: 'Naik', email: 'asha@example.com', pincode: '411030' };
      const customer = { ...name, phone: '9876543293', pancard: 'ABCPD1000E' };
      return paying('bankacc', 'apply', customer, retailer);
    },
  },
};

for (const [table, { action, failed, order }] of Object.entries(DESKS))
  test(`${action}: only who changes the order is asked about money that was moved by hand`, async () => {
    const { order_id } = (await order()).results;
    const row = `SELECT id FROM ${table} WHERE order_id = ?`;
    const id = await world.sql.fetch_value(row, [order_id]);
    const credit = { id: retailer.id, type: 'credit', amount: 5, remark: `Refund ${order_id}` };
    const { message: costs } = await admin('wallet_adjust', credit);
    assert.equal((await admin('wallet_adjust', { ...credit, sure: costs })).status, true);

    const decide = (sure = '') => admin(action, { id, ...failed, sure });
    const { code, message } = await decide();
    assert.equal(code, 'DOUBT');
    assert.equal((await decide(message)).status, true);
    assert.match((await decide()).message, /already failed|has failed by now, and its money went back/);
  });
