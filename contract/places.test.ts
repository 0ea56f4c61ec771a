/*
 * Checks that `address_line` joins its parts in order and skips one that the line already
 * contains.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { address_line } from './places.ts';

test('an address names its state and PIN code once', () => {
  // Case is ignored: MAHARASHTRA in the second address keeps Maharashtra from being added again.
  const cases: Array<[parts: string[], line: string]> = [
    [['4 Marine Lines, Mumbai', 'Maharashtra', '400020'], '4 Marine Lines, Mumbai, Maharashtra, 400020'],
    [
      ['14, Tilak Road, Pune, MAHARASHTRA, 411030', 'Maharashtra', '411030'],
      '14, Tilak Road, Pune, MAHARASHTRA, 411030',
    ],
    [['', 'Kerala', ''], 'Kerala'],
  ];
  for (const [parts, line] of cases) assert.equal(address_line(parts), line);
});
