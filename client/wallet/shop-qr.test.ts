/*
 * Checks the exact payment link built from what a shop types, including input that must be cut,
 * ignored or refused.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { type ShopQr, upiLink } from './shop-qr.ts';

test('the shop’s link holds what was typed, and nothing without a UPI id', () => {
  const plain = 'upi://pay?pa=shop%40okaxis&pn=Shop&cu=INR';
  // The emoji takes two code units, so the cut at 40 leaves half of it after the 39 letters, and
  // that half must go. The last two ids fail because the part after the "@" needs two characters
  // and must start with a letter.
  const cases: Array<[Partial<ShopQr>, string]> = [
    [
      { name: 'City Stores', amount: '150', note: 'Table 4' },
      'upi://pay?pa=shop%40okaxis&pn=City%20Stores&cu=INR&am=150.00&tn=Table%204',
    ],
    [{ id: ' shop@okaxis ', amount: '0' }, plain],
    [{ amount: '1.2.3' }, plain],
    [{ note: `${'a'.repeat(39)}🙂` }, `${plain}&tn=${'a'.repeat(39)}`],
    [{ note: 'x&am=1' }, `${plain}&tn=x%26am%3D1`],
    [{ id: 'shop@o' }, ''],
    [{ id: 'shop@9axis' }, ''],
  ];
  for (const [typed, link] of cases)
    assert.equal(upiLink({ id: 'shop@okaxis', name: '', amount: '', note: '', ...typed }), link);
});
