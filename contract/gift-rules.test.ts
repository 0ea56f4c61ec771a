/*
 * Checks the rounding of a shared discount, and how a pool is divided along a chain.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { gc_earning, share_pool } from './gift-rules.ts';
import { paise } from './money.ts';

test('a share of the discount is rounded once', () => {
  // The pool is 0.165: rounded first, half of it would be 9 paise.
  assert.equal(gc_earning({ rtype: 'share_pct', val: '50' }, paise(11), '1.50'), 8);
});

test('each one above earns what he has more than the one right below', () => {
  const shared = (...earnings: number[]) => share_pool(paise(50), earnings.map(paise));
  // In paise, 10 is not above 20 and gets nothing; 30 is compared with that 10, not with 20, and
  // gets 2000. The company keeps 5000 - 2000 - 2000.
  assert.deepEqual(shared(20, 10, 30), { earn: 2000, above: [0, 2000], company: 1000 });
  // A buyer's charge enlarges what is left: 5000 + 1000 - 1500.
  assert.deepEqual(shared(-10, 5), { earn: -1000, above: [1500], company: 4500 });
});
