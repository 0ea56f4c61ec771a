import assert from 'node:assert/strict';
import test from 'node:test';
import { mobile_in } from '../../contract/numbers.ts';
import { mobileAfterPlus } from './mobile-number.ts';

test('one person has one number, however it was saved', () => {
  for (const saved of ['98765 43210', '+91 98765-43210', '0091 9876543210', '091-9876543210', '09876543210'])
    assert.equal(mobile_in(saved), '9876543210', saved);
  for (const other of ['033 2243 1000', '5876543210', '9187654321099', '+1 415 555 0100', ''])
    assert.equal(mobile_in(other), '', other);
  assert.deepEqual(['+91 98765-43210', '919876543210'].map(mobileAfterPlus), ['9876543210', '']);
});
