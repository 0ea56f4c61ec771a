/*
 * Checks how rateGroups sorts a plan's columns and narrows them by text.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { rateGroups } from './rateGroups.ts';

test('rates stand in groups, in the order of their first columns', () => {
  const plan = Object.fromEntries(
    ['id', 'name', 'insurance', 'Vi', 'airtel_postpaid', 'panfind', 'Vivo', 'service', 'status'].map(
      (name) => [name, 0],
    ),
  );
  // airtel_postpaid fits Bills too, but Recharge is tried first. Vivo is no match for vi, as a
  // letter follows.
  assert.deepEqual(rateGroups(plan, ''), [
    ['Bills', ['insurance']],
    ['Recharge', ['Vi', 'airtel_postpaid']],
    ['PAN & coupons', ['panfind']],
    ['Other', ['Vivo', 'service']],
  ]);
  assert.deepEqual(rateGroups(plan, ' AIR'), [['Recharge', ['airtel_postpaid']]]);
});
