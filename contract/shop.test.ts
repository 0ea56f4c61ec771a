/*
 * Guards the vehicles pattern: "Credit Card" contains "car" but must end as 'other'.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { category_kind } from './shop.ts';

test('a card is no car', () => {
  assert.deepEqual(['Credit Card', 'Cars', 'Car Rental'].map(category_kind), [
    'other',
    'vehicles',
    'vehicles',
  ]);
});
