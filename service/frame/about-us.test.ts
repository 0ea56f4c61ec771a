/*
 * Holds the word patterns of `about-us.ts` to sample sentences, sorted by what each must be taken
 * for. The patterns overlap, so a change that catches one more sentence can easily catch one from
 * a neighbouring list; the lists of near misses are there to show that. Each loop passes the
 * sentence as the failure message, which tells which one went wrong.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { companys_reason, is_in_trouble, knows_no_order, turns_us_away } from './about-us.ts';

test('a shop reads what is wrong with its customer’s papers, and nothing of our account at a company', () => {
  const ours = [
    'Insufficient Balance',
    'Your wallet balance is low, please add money',
    'Invalid Api Key',
    'Invalid username or token',
    'Invalid client credentials',
    'Token expired',
    'IP address 10.1.2.3 is not allowed',
    'CURL Error: connect ECONNREFUSED 10.1.2.3:443',
  ];
  for (const said of ours) assert.match(companys_reason(said), /^The service is not available/, said);
  // "Invalid PIN code for this district" has "invalid" in it, but a PIN is not among the words for
  // our access, so the shop reads it unchanged.
  const customers = [
    'PAN and Aadhaar do not match',
    'No PAN is linked to this Aadhaar',
    'Invalid mobile number',
    'Invalid PIN code for this district',
    'The name is missing in the application',
    'VLE is not approved',
    'Description of the shop is too long',
    '',
  ];
  for (const said of customers) assert.equal(companys_reason(said), said);
});

test('an order that a company does not know is told from one that it refuses', () => {
  // "Data not found" and "Not Found." count only when they are the whole message.
  const unknown = [
    ...['Order not found', 'No such transaction', 'No record found', 'Invalid Order Id', 'Not Found.'],
    ...['Transaction details not found', 'Record Not Exist', 'Reqid not found', 'Data not found'],
  ];
  for (const said of unknown) assert.ok(knows_no_order(said), said);
  // "Customer data not found" ends like an unknown order, but the word in front makes it a
  // refusal. "Invalid transaction" lacks the "id" that would make it one about an unknown order.
  const refused = [
    ...['Transaction failed', 'Invalid transaction', 'Number not found', 'Order refused'],
    ...[
      'Customer data not found',
      'Recharge not available for this number',
      'Plan not available',
      'Not available',
    ],
  ];
  for (const said of refused) assert.ok(!knows_no_order(said), said);
});

test('trouble at a company and a refusal of our question are told from the reason why a sale has failed', () => {
  const turned_away = ['Invalid API key', 'IP mismatch', 'Your IP is not authorised', 'Token expired'];
  for (const said of turned_away) assert.ok(turns_us_away(said), said);
  // In "Invalid mobile number or PIN" the "or" keeps the number from counting as a reason, so
  // "PIN" decides. "Customer care" is likewise no customer.
  const trouble = [
    ...['Technical error', 'Request timed out', 'Time out', 'Server busy, please try after 5 min'],
    ...[
      'Authentication failed',
      'Access denied',
      'Invalid mobile number or PIN',
      'Missing parameter',
      'Server error. Call customer care',
    ],
  ];
  for (const said of trouble) assert.ok(is_in_trouble(said), said);
  // Many of these contain a word of trouble too: "later" in "Operator down, please try later" is
  // outweighed by "operator". "API error: invalid mobile number" is not about our key, because a
  // number follows "invalid".
  const reasons = [
    ...['Recharge failed', 'Refunded', 'International numbers are not served', 'Insufficient balance'],
    ...[
      'Invalid amount',
      'API error: invalid mobile number',
      'Client number is invalid',
      'Number is inactive',
    ],
    ...['Operator down, please try later', 'Operator temporarily unavailable', 'Operator timeout'],
    ...[
      'Insufficient balance, please try later',
      'Plan temporarily unavailable',
      'Number not active, try later',
    ],
    ...['Transaction has been failed. Please try again', 'Same recharge already done, try after 10 minutes'],
    ...['Duplicate transaction', 'Denomination not available', 'Recharge failed due to a technical issue'],
  ];
  for (const said of reasons) assert.ok(!is_in_trouble(said) && !turns_us_away(said), said);
});
