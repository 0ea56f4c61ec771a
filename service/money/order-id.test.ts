/*
 * Draws a thousand ids without a prefix and checks that `Number` can read none, as it would
 * 250105150405123E45.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { new_order_id } from './order-id.ts';

test('no spreadsheet takes an order id for a number', () => {
  // One in thirteen would be.
  for (let drawn = 0; drawn < 1000; drawn++) {
    const id = new_order_id();
    assert.match(id, /^\d{12}[\dA-F]{6}$/);
    assert.ok(Number.isNaN(Number(id)), id);
  }
});
