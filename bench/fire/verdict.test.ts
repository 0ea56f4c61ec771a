/*
 * Tries judge on small made-up audits, one table row for each way in which orders and sales can
 * agree or quarrel. The two builders put their records under the same 'A', so they meet in one
 * group unless a row says otherwise. Each row's pattern is then held against what judge reports,
 * and an empty report means that the books agree.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import type { OrderState } from '../../service/money/order-kind.ts';
import type { Audit, Order, Sale } from '../roads/road.ts';
import { judge } from './verdict.ts';

const ours = (state: OrderState, more: Partial<Order> = {}): Order => ({ id: 'A', state, ...more });
const theirs = (state: OrderState, more: Partial<Sale> = {}): Sale => ({
  key: 'A',
  state,
  times: 1,
  ...more,
});

// biome-ignore format: a table
const CASES: Array<[what: string, audit: Audit, found: RegExp]> = [
  ['refused, then sold by the backup', { orders: [ours('success')], sales: [theirs('failed'), theirs('success')] }, /^$/],
  ['delivered, and waiting in a list', { orders: [ours('pending')], sales: [theirs('success')], listed: ['A'] }, /^$/],
  ['waiting unseen', { orders: [ours('pending')], listed: [] }, /no list/],
  ['sent twice', { orders: [ours('success')], sales: [theirs('success', { times: 2 })] }, /twice/],
  ['delivered by two providers', { orders: [ours('success')], sales: [theirs('success'), theirs('success')] }, /not paid for/],
  ['delivered and refunded', { orders: [ours('failed')], sales: [theirs('success')] }, /not paid for/],
  ['the same, with an excuse', { orders: [ours('failed')], sales: [theirs('success', { excuse: 'silence' })] }, /^silence$/],
  ['delivered without any order', { orders: [], sales: [theirs('success', { excuse: 'silence' })] }, /not paid for/],
  ['charged for nothing', { orders: [ours('success')], sales: [] }, /not at its provider/],
  ['paid to us, and still open', { orders: [ours('pending')], sales: [theirs('success')], money_comes_in: true }, /not settled/],
  ['two taps, two orders', { orders: [ours('success', { customer: '9' }), ours('pending', { id: 'B', customer: '9' })] }, /charged twice/],
];

test('the verdict finds what is wrong between our books and the provider’s, and nothing else', () => {
  // The first row that fails ends the loop, so the rows after it stay untried.
  for (const [what, audit, found] of CASES) {
    const { faults, apart } = judge(audit);
    // Both lists become one string: /^$/ demands that neither holds anything, and /^silence$/ that
    // the excuse stands alone, with no fault before it.
    assert.match([...faults, ...apart].join(), found, what);
  }
});
