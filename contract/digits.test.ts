/*
 * Checks that digits of several Indian scripts become 0 to 9, and that blanks are dropped only
 * from a text that is otherwise all digits.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { digits_of, latin_digits, without_groups } from './digits.ts';

test('a phone in an Indian language types the same numbers', () => {
  const numbers = ['९८७६५ ४३२१०', '۹۸۷۶۵ ۴۳۲۱۰', '৯৮৭৬৫ ৪৩২১০', '௯௮௭௬௫ ௪௩௨௧௦', '൯൮൭൬൫ ൪൩൨൧൦'];
  for (const typed of numbers) assert.equal(digits_of(typed), '9876543210', typed);
  assert.equal(latin_digits('दुकान ४२, PAN1'), 'दुकान 42, PAN1');
});

test('a number in groups is one number, a text keeps its blanks', () => {
  // The first mixes Latin and Devanagari digits; the letters of the second keep its blanks.
  assert.deepEqual([' 8893 5508 ३६४६ ', 'MH 12 AB 1234'].map(without_groups), [
    '889355083646',
    'MH 12 AB 1234',
  ]);
});
