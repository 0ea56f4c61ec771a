/*
 * Holds the Aadhaar check digit and the PAN pattern against near misses made from valid numbers.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { valid_aadhaar, valid_pan } from './numbers.ts';

const DIGITS = [...'0123456789'];

test('an Aadhaar number is refused after any wrong digit or swap of neighbours', () => {
  for (const right of ['234123412346', '999941057058', '499118665246']) {
    assert.ok(valid_aadhaar(right), right);
    for (let at = 0; at < 12; at++) {
      const typed = (part: string) => right.slice(0, at) + part + right.slice(at + part.length);
      const swapped = [...right.slice(at, at + 2)].reverse().join('');
      // One of the ten digits is the right one, and swapping equal neighbours changes nothing, so
      // such a slip must still pass.
      for (const slip of [...DIGITS, swapped].map(typed))
        assert.equal(valid_aadhaar(slip), slip === right, slip);
    }
  }
  // Trying all ten endings shows that the first digit or the length causes the refusal, not the
  // check digit.
  for (const start of ['03412341234', '13412341234', '2341234123', '234123412341'])
    assert.ok(!DIGITS.some((last) => valid_aadhaar(start + last)), start);
});

test('a PAN names a kind of holder that exists', () => {
  assert.deepEqual(['ABCPE1234F', 'ABCDE1234F', 'abcpe1234f', 'ABC'].filter(valid_pan), ['ABCPE1234F']);
});
