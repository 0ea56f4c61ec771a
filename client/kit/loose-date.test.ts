/*
 * Runs one table of stored values through `formatDocDate`, in the short and the long form. Besides
 * the spellings it covers a `Date` passed as it is, and values that must come out empty both
 * times, such as 31 February or a year before 1920.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { formatDocDate } from './loose-date.ts';

// West of Greenwich a date that is read as a moment falls on the day before.
process.env.TZ = 'America/New_York';

test('a stored date is read in any of its forms, and what is no day stays empty', () => {
  const cases: [stored: unknown, short: string, long: string][] = [
    ['05-Jan-2025 03:04:05 PM', '05 Jan 2025', '5 January 2025'],
    ['5 SEPTEMBER, 2025', '05 Sep 2025', '5 September 2025'],
    [' 1990-9-1 ', '01 Sep 1990', '1 September 1990'],
    ['1990-09-01', '01 Sep 1990', '1 September 1990'],
    ['02/03/1988', '02 Mar 1988', '2 March 1988'],
    ['March 2, 1988', '02 Mar 1988', '2 March 1988'],
    [new Date(2026, 11, 12, 23, 59), '12 Dec 2026', '12 December 2026'],
    ...['1900-01-01', '0000-00-00', '1990-00-00', '31-02-1990', '5 Foo 2025', 'soon', '', null].map(
      (stored): [unknown, string, string] => [stored, '', ''],
    ),
  ];
  for (const [stored, short, long] of cases) {
    // The stored value is the message, since the cases share this one assertion.
    assert.deepEqual([formatDocDate(stored), formatDocDate(stored, true)], [short, long], String(stored));
  }
});
