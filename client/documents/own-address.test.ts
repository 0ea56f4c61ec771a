/*
 * Checks ownAddress with the origin passed in, so no browser location is needed: relative and
 * www-less addresses come back on that origin, while another host, another port, a malformed
 * address and an empty one give undefined.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { ownAddress } from './own-address.ts';

test('only files of our own site are fetched, under the name that the person came by', () => {
  // A row without a second entry expects undefined.
  const cases: [address: string, fetched?: string][] = [
    ['/brand/logo.png', 'https://www.kavro.example/brand/logo.png'],
    ['http://kavro.example/media/p1.jpg?v=2', 'https://www.kavro.example/media/p1.jpg?v=2'],
    ['https://www.kavro.example.evil.example/p1.jpg'],
    ['//evil.example/p1.jpg'],
    ['https://kavro.example:8443/p1.jpg'],
    ['https://'],
    [''],
  ];
  for (const [address, fetched] of cases) {
    assert.equal(ownAddress(address, 'https://www.kavro.example'), fetched, address);
  }
});
