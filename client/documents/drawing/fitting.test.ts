/*
 * Checks how long texts are cut, with a measure that counts each letter as 1, so the widths in the
 * cases are simply numbers of letters.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { letters } from '../../receipt/wrapped-lines.ts';
import { addressLines, sentenceLines, shortened } from './fitting.ts';

const measure = (text: string) => letters(text).length;

test('a value loses whole letters, two at a time, and never all of them', () => {
  // With room for 9, ten letters drop to 8. With room for 1, the floor stops the loss at 6. In the
  // Hindi name a vowel sign goes with its consonant, so 7 letters become 5.
  const cases: [text: string, width: number, floor: number, kept: string][] = [
    ['ASHA VERMA', 10, 6, 'ASHA VERMA'],
    ['ASHA VERMA', 9, 6, 'ASHA VER'],
    ['ASHA RANI VERMA', 5, 4, 'ASHA'],
    ['ASHA VERMA', 1, 6, 'ASHA V'],
    ['सुनीता कुमारी', 6, 4, 'सुनीता कु'],
  ];
  for (const [text, width, floor, kept] of cases) assert.equal(shortened(text, width, measure, floor), kept);
});

test('an address keeps three lines whole, a sentence only two', () => {
  const three = '12 Station Road, Pune MH 411001';
  assert.deepEqual(addressLines(three, 10, measure), ['12 Station', 'Road, Pune', 'MH 411001']);
  assert.deepEqual(sentenceLines(three, 10, measure), ['12 Station', 'Road, Pune', 'MH…']);
  assert.deepEqual(sentenceLines('12 Station Road', 10, measure), ['12 Station', 'Road']);
  // Five lines are too many, so the third gives up letters until the ellipsis fits too: nine
  // letters and the sign make 10.
  assert.deepEqual(addressLines(`Old market Back lanes ${three}`, 10, measure), [
    'Old market',
    'Back lanes',
    '12 Statio…',
  ]);
});
