import assert from 'node:assert/strict';
import test from 'node:test';
import { companys_reason, outside_words } from './outside-words.ts';

test('a sentence stays one when it no longer names who stands behind a service', () => {
  const cases = [
    ['TezExchange: completed', 'Completed'],
    ['Your Pay2New id was just created', 'Your service id was just created'],
    ['Please wait. mobikwik did not answer.', 'Please wait. The service did not answer.'],
    ['An UPIGateway order, said Hubble’s desk', 'A service order, said the service’s desk'],
    ['gender must be M or F.', 'gender must be M or F.'],
    ['Ask api.mobikwik.com or help@hubble.example', 'Ask api.mobikwik.com or help@hubble.example'],
  ] as const;
  for (const [said, told] of cases) assert.equal(outside_words(said), told);
});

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
