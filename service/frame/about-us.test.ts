import assert from 'node:assert/strict';
import test from 'node:test';
import { companys_reason, is_in_trouble, knows_no_order } from './about-us.ts';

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
  const unknown = [
    ...['Order not found', 'No such transaction', 'No record found', 'Invalid Order Id', 'Not Found.'],
    ...['Transaction details not found', 'Record Not Exist', 'Reqid not found', 'Data not found'],
  ];
  for (const said of unknown) assert.ok(knows_no_order(said), said);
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

test('trouble at a company is told from the reason why an order has failed', () => {
  for (const said of [
    'Technical error',
    'Request timed out',
    'Time out',
    'Server busy, please try after 5 min',
  ])
    assert.ok(is_in_trouble(said), said);
  for (const said of [
    'Recharge failed',
    'Refunded',
    'International numbers are not served',
    'Invalid amount',
  ])
    assert.ok(!is_in_trouble(said), said);
});
