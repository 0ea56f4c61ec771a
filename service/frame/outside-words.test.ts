/*
 * Checks that `outside_words` removes company names while sentences still read well and addresses
 * stay whole.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { outside_words } from './outside-words.ts';

test('a sentence stays one when it no longer names who stands behind a service', () => {
  // "An" turns into "A" before "service". A name after `@`, or before a dot and a letter, belongs
  // to an address.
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
