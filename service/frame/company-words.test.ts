/*
 * Feeds typical sentences of companies through the functions that read them. First it is checked
 * what a shop gets to read, then which later "failed" ends an order, where may_be_about_us
 * supplies the doubt that failure_counts takes into account.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { company_reason, failure_counts, may_be_about_us } from './company-words.ts';

const HIDDEN = 'The service is not available right now.';

test('a shop reads why its customer was refused, and nothing of our account at a company', () => {
  const ours = [
    'Invalid Api Key',
    'Your IP is not whitelisted',
    'IP address 10.1.2.3 is not allowed',
    'Curl Error: 7',
    'No token from MobiKwik: Timed out',
  ];
  // These match the patterns that apply whatever kind of company is named, so "company" is enough
  // to hide them.
  for (const said of ours) assert.equal(company_reason(said, 'company'), HIDDEN, said);
  // Near misses of those patterns, which must reach the shop unchanged. "Plan expired" is among
  // them because it is ours only at a gateway, and the kind left out here means a wallet.
  const customers = [
    ...['Operator server down, try after 30 minutes', 'Invalid username or VC number', 'Invalid client name'],
    ...['Aadhaar token expired, capture again', 'Merchant PAN is invalid', 'Plan expired', 'गलत नंबर', ''],
  ];
  for (const said of customers) assert.equal(company_reason(said), said);
  assert.equal(company_reason('Hubble says: ask PAY2NEW'), 'the service says: ask the service');
});

test('an empty balance is ours only where a wallet of ours pays', () => {
  assert.equal(company_reason('Insufficient Balance'), HIDDEN);
  assert.equal(company_reason('Insufficient Balance', 'company'), 'Insufficient Balance');
  assert.equal(company_reason('Account is not active', 'gateway'), HIDDEN);
  assert.equal(company_reason('Account is not active'), 'Account is not active');
});

test('a later "failed" counts, unless it may be about us, and never against a delivered order that was forgotten', () => {
  const minutes = 360;
  const day = 86_400;
  // Each row holds the sentence, the HTTP status, the order's age in seconds, whether it was
  // delivered, and whether the failure ends it. In the last row 11 days are 950,400 seconds, above
  // the 864,000 after which a delivered order stays as it is.
  const cases = [
    ['Merchant not allowed by operator', 200, minutes, false, true],
    ['Session token expired', 200, minutes, false, true],
    ['No such transaction', 200, minutes, false, true],
    ['Failed', 503, minutes, false, false],
    ['Failed', 408, minutes, false, false],
    ['Invalid API key', 200, 9 * day, false, false],
    ['Invalid username or token.', 200, minutes, false, false],
    ['UNAUTHORIZED', 200, minutes, false, false],
    ['Invalid token quantity', 200, minutes, false, true],
    ['Failed', 200, minutes, true, true],
    ['No such transaction', 200, minutes, true, false],
    ['Failed', 401, 2 * day, true, false],
    ['Failed', 200, 11 * day, true, false],
  ] as const;
  for (const [said, http, age, delivered, ends] of cases)
    assert.equal(
      failure_counts({ delivered, age }, said, may_be_about_us(said, http)),
      ends,
      `${said} ${http}`,
    );
  // When the answer names the order, neither the status 500 nor the token sentence raises a doubt;
  // only words about our key or address still would.
  assert.equal(may_be_about_us('Invalid token', 500, true), false, 'it names the order');
});
