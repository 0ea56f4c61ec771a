/*
 * Checks which wallet movements count as refunds and how lists title them, with rows that hold
 * only the fields in question.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { is_refund, movement_title } from './ledger-modes.ts';

test('money that came back is a refund, and no name in a remark makes one', () => {
  // NOREFUND and Refundable both match the pattern, so only their modes, which stand in EARNINGS,
  // keep those credits from being refunds. The repeated charge fails by being a debit.
  const cases = [
    ['credit', 'RECHARGE', 'Recharge Failed, Refund 9830012310, Opt:Airtel, Amt Rs.199', true],
    ['credit', 'NSDLPAN', 'NSDL EKYC PAN REFUND: Aadhaar e-KYC failed', true],
    ['debit', 'RECHARGE', 'Recharge charged again (admin) after a refund', false],
    ['credit', 'PROMO', 'Promo bonus NOREFUND, Mobile recharge of Rs.100', false],
    ['credit', 'COMMISSION', 'Refundable Deposits bill Commission', false],
    ['credit', 'ONLINE', 'Received Razorpay', false],
  ] as const;
  for (const [type, mode, remark, expected] of cases)
    assert.equal(is_refund({ type, mode, remark }), expected, remark);
});

test('what the office adds or takes by hand is no transfer', () => {
  // A reference that begins with ADJ decides before the mode is read, so PORTAL shows only in the
  // first title.
  const titles = [
    ['credit', 'TXN1', 'Wallet transfer'],
    ['credit', 'ADJ1', 'Loaded by office'],
    ['debit', 'ADJ2', 'Corrected by office'],
  ] as const;
  for (const [type, reference, title] of titles)
    assert.equal(movement_title({ type, mode: 'PORTAL', reference }), title);
});
