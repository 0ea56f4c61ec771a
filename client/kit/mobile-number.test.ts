/*
 * Checks how a mobile number is recognised in saved text and while it is being typed, with and
 * without its country or a leading zero.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { mobile_in } from '../../contract/numbers.ts';
import { mobileAfterPlus, typedMobile } from './mobile-number.ts';

test('one person has one number, however it was saved', () => {
  for (const saved of ['98765 43210', '+91 98765-43210', '0091 9876543210', '091-9876543210', '09876543210'])
    assert.equal(mobile_in(saved), '9876543210', saved);
  for (const other of ['033 2243 1000', '5876543210', '9187654321099', '+1 415 555 0100', ''])
    assert.equal(mobile_in(other), '', other);
  assert.deepEqual(['+91 98765-43210', '919876543210'].map(mobileAfterPlus), ['9876543210', '']);
});

test('a number with its country is taken whole, pasted or typed key by key', () => {
  // Plays one key at a time and feeds back what the field then holds, because `typedMobile` tells
  // a paste by how much the text has grown.
  const typed = (text: string) => [...text].reduce((before, key) => typedMobile(before + key, before), '');
  for (const text of ['+91 98123 45678', '+91 098123 45678', '919812345678', '9812345678', '98123456789'])
    assert.equal(typed(text), '9812345678', text);
  // Ten digits may still be a country and the start of a number, so nothing is cut yet.
  assert.equal(typed('9198123456'), '9198123456');
  assert.equal(typed('91234567899'), '9123456789', 'a key too much');
  assert.equal(typedMobile('+91 98123-45678', ''), '9812345678');
});
