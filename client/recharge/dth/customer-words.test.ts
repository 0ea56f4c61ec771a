/*
 * Checks how raw company values become facts to show and a monthly amount.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { knownFacts, monthlyAmount } from './customer-words.ts';

test('what a DTH company has to say is shown, and nothing else', () => {
  const info = {
    status: 'N/A',
    plan: 'null',
    balance: 'Rs.170.80',
    customer_name: ' Asha Verma ',
    monthly: 'NA',
    next_recharge_date: '03-04-2027',
    last_recharge_date: '3 days ago',
    last_recharge_amount: 'paid online',
    serial: '77',
  };
  // The order is that of the field table. Placeholders and the unlisted serial are gone, while
  // text without a figure stays as written.
  assert.deepEqual(knownFacts(info), [
    ['Customer', 'Asha Verma'],
    ['Balance', '₹170.80'],
    ['Next recharge', '03 Apr 2027'],
    ['Last recharge', '3 days ago'],
    ['Last recharge amount', 'paid online'],
  ]);
  assert.deepEqual(['Rs.299.50', 'NA', undefined].map(monthlyAmount), [300, 0, 0]);
});
