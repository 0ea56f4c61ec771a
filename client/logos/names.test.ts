/*
 * Checks how names.ts chooses pictures and badges, with tables of inputs and expected results that
 * a loop runs through. The functions are pure, so nothing is set up and the order of the cases
 * doesn't matter.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import {
  gatewayBadgeOf,
  gatewayKey,
  type LogoRow,
  ledgerLogoName,
  operatorLogoName,
  serviceLogoUrl,
} from './names.ts';

test('an operator is recognised by his name and type, not by a part of another word', () => {
  // Name, type, picture. The first two cases show that either the name or the type alone can turn
  // the picture into the DTH one.
  const cases: Array<[string, string, string | undefined]> = [
    ['Airtel Digital TV', 'MOBILE', 'airtel dth'],
    ['Airtel', 'dth', 'airtel dth'],
    ['AIRTEL', 'MOBILE', 'airtel'],
    ['Vi', '', 'vodafone'],
    ['Vivo', '', undefined],
    ['Tata Play', 'DTH', 'tata sky'],
    ['Sunday Store', '', undefined],
    ['', 'GOOGLEPLAY', 'google play'],
  ];
  for (const [name, type, picture] of cases) assert.equal(operatorLogoName(name, type), picture, name);
});

test('a gateway text gives the badge by rank and the picture by position', () => {
  // Text, badge, key. In the cashfree case the two disagree: the badge list tries upi before
  // cashfree, while the key is whatever stands first in the text.
  const cases: Array<[string, string | undefined, string]> = [
    ['Razorpay UPI', 'Rzp', 'razorpay'],
    ['Cashfree UPI', 'UPI', 'cashfree'],
    ['Phone  Pe', 'Pe', 'phonepe'],
    ['Google Pay', 'G', 'googlepay'],
    ['Bank transfer', undefined, ''],
  ];
  for (const [words, badge, key] of cases) {
    assert.equal(gatewayBadgeOf(words)?.label, badge, words);
    assert.equal(gatewayKey(words), key, words);
  }
});

test('receipts and ledger rows find their picture in whichever field names the service', () => {
  // Row, context, address. The context decides only where the row itself names nothing.
  const receipts: Array<[LogoRow, string, string | undefined]> = [
    [{ logo: 'https://x/y.png', operator: 'Jio' }, '', 'https://x/y.png'],
    [{ gateway: 'PhonePe' }, '', '/upiapps/phonepe.png'],
    [{ gateway: 'Razorpay' }, '', undefined],
    [{ mode: 'ONLINE', remark: 'Smart UPI top-up' }, '', '/upiapps/bhim.png'],
    [{ mode: 'RECHARGE', remark: 'Refund 9876543210, Opt: Jio, Rs 299' }, '', '/operators/jio.png'],
    [{ order_id: '1' }, '/user/reports?tab=bills', '/operators/biller.png'],
    [{ mode: 'COUPON' }, '', '/operators/uti%20coupon.png'],
    [{ operator: 'Gasoline' }, '', undefined],
  ];
  for (const [row, context, url] of receipts)
    assert.equal(serviceLogoUrl(row, context), url, JSON.stringify(row));

  // No space follows the colon here, unlike in the receipt above.
  assert.equal(ledgerLogoName({ mode: 'RECHARGE', remark: 'Refund 98765,Opt:Jio,299' }), 'jio');
  assert.equal(ledgerLogoName({ mode: 'INSURANCEPAY' }), 'insurance');
  assert.equal(ledgerLogoName({ mode: 'PORTAL' }), undefined);
});
