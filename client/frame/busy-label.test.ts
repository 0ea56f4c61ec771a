/*
 * Runs one table of module and action pairs through busyLabel and compares the exact words. Pairs
 * that differ only in the action show where a rule stops holding and a later one, or the fallback,
 * takes over.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { busyLabel } from './busy-label.ts';

test('a call is named after what it does to the money', () => {
  const cases = [
    ['recharge', 'submit', 'Processing your recharge'],
    ['recharge', 'history', 'Loading'],
    ['bbps', 'pay_bill', 'Processing your bill payment'],
    ['bbps', 'bill_fetch', 'Loading'],
    ['mkbill', 'pay', 'Processing your bill payment'],
    ['mkbill', 'pay_again', 'Processing, please wait'],
    ['tokens', 'purchase', 'Submitting your PAN request'],
    ['pan', 'nsdl_history', 'Loading'],
    ['wallet', 'payout_request', 'Processing your payment'],
    ['auth', 'verify_otp', 'Please wait'],
    ['team', 'transfer', 'Processing, please wait'],
    ['shop', 'go', 'Opening the shop'],
  ] as const;
  // The message names the pair, because the first mismatch ends the loop.
  for (const [module, action, label] of cases)
    assert.equal(busyLabel(module, action), label, `${module} ${action}`);
});
