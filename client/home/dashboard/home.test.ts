/*
 * Checks which kept figures `holding` lets through on the same day, in a new month and on the next
 * day of one month.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { type Home, holding } from './home.ts';

test('figures that were kept stand only for their own day and month', () => {
  const home: Home = { balance: '5.00', today_sele_amt: '3.00', monthly_margin: '2.00', day: '2026-01-31' };
  const shown = (today: string) => {
    const { balance, today_sele_amt, monthly_margin } = holding(home, today);
    return [balance, today_sele_amt, monthly_margin];
  };
  assert.deepEqual(shown('2026-01-31'), ['5.00', '3.00', '2.00']);
  // One day later, but '2026-02' is no longer '2026-01', so the month's margin goes as well.
  assert.deepEqual(shown('2026-02-01'), ['5.00', undefined, undefined]);
  // `shown` reads `home` at each call, so the changed day counts.
  home.day = '2026-01-30';
  assert.deepEqual(shown('2026-01-31'), ['5.00', undefined, '2.00']);
});
