/*
 * Checks which methods a set of gateway settings offers, and that the gateways which can be asked
 * are the same as the methods known.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { ALL_METHODS, method_of, offered_methods } from './methods.ts';
import { CHECKS } from './settle.ts';

test('switches decide which methods are offered, and the older single choice until one is saved', () => {
  // PhonePe has no key here, so its switch alone offers nothing. The Tez token decides nothing:
  // that method has no key in the catalogue.
  const keys = { razorpay_keyId: 'k', payu_merchant_key: 'k', tez_user_token: 't' };
  // A saved switch of a keyed method, even "Off" or empty, ends the older choice for all keyed
  // methods. Tez keeps following the older choice until its own switch is saved, as the last two
  // cases show.
  const cases: Array<[settings: object, offered: string]> = [
    [{}, ''],
    [{ mobile_add_gateway: 'addAll' }, 'razorpay,payu'],
    [{ mobile_add_gateway: 'addmoneySmartUPI2' }, 'smartupi'],
    [{ tez_active: 'Active' }, ''],
    [{ mobile_add_gateway: 'addAll', razorpay_active: 'Off' }, ''],
    [{ payu_active: 'Active', phonepe_active: 'Active', tez_active: 'Active' }, 'payu,tez'],
    [{ mobile_add_gateway: 'addmoneyTezGateway', razorpay_active: 'Active' }, 'razorpay,tez'],
    [{ mobile_add_gateway: 'addmoneyTezGateway', razorpay_active: '', tez_active: '' }, ''],
  ];
  for (const [settings, offered] of cases) {
    const ids = offered_methods({ ...keys, ...settings }).map(({ id }) => id);
    assert.equal(ids.join(), offered, JSON.stringify(settings));
  }
});

test('every method can be asked later what became of its orders', () => {
  // The checks go by label and the catalogue by id, so "upi qr pay" must first become "upiqr".
  const asked = Object.keys(CHECKS).map(method_of);
  assert.deepEqual(asked.sort(), ALL_METHODS.map(({ id }) => id).sort());
});
