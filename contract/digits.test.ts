import assert from 'node:assert/strict';
import test from 'node:test';
import { digits_of, latin_digits } from './digits.ts';

test('a phone in an Indian language types the same numbers', () => {
  const numbers = ['९८७६५ ४३२१०', '۹۸۷۶۵ ۴۳۲۱۰', '৯৮৭৬৫ ৪৩২১০', '௯௮௭௬௫ ௪௩௨௧௦', '൯൮൭൬൫ ൪൩൨൧൦'];
  for (const typed of numbers) assert.equal(digits_of(typed), '9876543210', typed);
  assert.equal(latin_digits('दुकान ४२, PAN1'), 'दुकान 42, PAN1');
});
