/*
 * Drives nativeCheckout against a fake phone shell whose single plugin is swapped between the
 * steps. The steps run in order inside one test, since each replaces the plugin that the one
 * before left behind.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';

const order = {
  key_id: 'rzp_test',
  order_id: 'order_1',
  amount_paise: 19900,
  currency: 'INR',
  name: 'Kavro',
  prefill: { contact: '9000000007' },
};
const paid = { payment_id: 'pay_1', order_id: 'order_1', signature: 'ab12' };
const failing = (code?: string) => () => Promise.reject(Object.assign(new Error('Card refused'), { code }));

const Plugins: { RzpNative?: { open: (order: unknown) => Promise<unknown> } } = {};
// The shell holds this same Plugins object, so what a step assigns later is seen by the next call.
Object.assign(globalThis, { Capacitor: { isNativePlatform: () => true, Plugins } });
/**
 * A static import would be evaluated before the line above had put the shell in place.
 */
const { nativeCheckout } = await import('./checkout.ts');

test('the phone app’s checkout pays, is closed, is missing, or fails for a reason', async () => {
  assert.equal(await nativeCheckout(order), 'unavailable');

  const asked: unknown[] = [];
  Plugins.RzpNative = {
    async open(what) {
      asked.push(what);
      return paid;
    },
  };
  assert.equal(await nativeCheckout(order), paid);
  // The currency is not handed on, and the missing email arrives as an empty string.
  assert.deepEqual(asked[0], {
    key: 'rzp_test',
    order_id: 'order_1',
    amount: 19900,
    name: 'Kavro',
    email: '',
    contact: '9000000007',
  });

  Plugins.RzpNative = { open: failing('CANCELLED') };
  assert.equal(await nativeCheckout(order), 'cancelled');
  Plugins.RzpNative = { open: failing('UNIMPLEMENTED') };
  assert.equal(await nativeCheckout(order), 'unavailable');
  Plugins.RzpNative = { open: failing() };
  await assert.rejects(nativeCheckout(order), /Card refused/);
});
