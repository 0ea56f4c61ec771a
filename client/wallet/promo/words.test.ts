/*
 * Checks the state a code is shown in and the dates of the "Last month" range.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import type { ListedPromo } from '../../../contract/promo-desk.ts';
import { promoRangeDates } from './report.ts';
import { promoCodeState } from './words.ts';

test('a code is off, ended, scheduled or full, in that order', () => {
  // These lie so far off that the result does not depend on the day the test runs.
  const [past, future] = ['2020-01-01 00:00:00', '2999-01-01 00:00:00'];
  // The early cases also meet a later condition, so they fail if the checks change places: the
  // second is both past its end and used up, yet must be "ended".
  const cases: Array<[Partial<ListedPromo>, string]> = [
    [{ active: 0, ends_at: past }, 'off'],
    [{ ends_at: past, total_limit: 9 }, 'ended'],
    [{ starts_at: future, total_limit: 9 }, 'soon'],
    [{ total_limit: 9 }, 'full'],
    [{ budget: '90.00' }, 'full'],
    [{ starts_at: past, ends_at: future, total_limit: 10, budget: '100.00' }, 'on'],
  ];
  // Limits of 0 mean none. With 9 uses and 90.00 given, a case that sets 9 or 90.00 is exactly at
  // its limit, which already counts as full.
  const usual = { active: 1, uses: 9, given: '90.00', total_limit: 0, budget: '0.00' };
  for (const [code, state] of cases)
    assert.equal(promoCodeState({ ...usual, ...code } as ListedPromo), state);
});

test('the last month of a 31st is the whole month before it', () => {
  // Months count from 0, so this is 31 March. February has no 31st, and 2028 is a leap year.
  const ranges = promoRangeDates(new Date(2028, 2, 31));
  assert.deepEqual(ranges['Last month'], { from: '2028-02-01', to: '2028-02-29' });
});
