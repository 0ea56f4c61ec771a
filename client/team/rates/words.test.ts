/*
 * Checks the wording of rateExample against a table of cases. Each case changes a few fields of
 * one base row and lists the tag, the big figure and, where there is one, the example sentence.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import type { PlanRateRow } from '../../../contract/team.ts';
import { rateExample } from './words.ts';

/**
 * The base is a 2 percent commission without an example of its own, so cases fall back to the
 * default amount of ₹1,000 unless they bring one.
 */
const JIO: PlanRateRow = {
  service: 'MOBILE',
  name: 'Jio',
  operator_id: '4',
  rate: 2,
  effect: 'commission',
  mode: 'percent',
  note: '',
};

test('a rate is told with what it does to an order', () => {
  const same = 'On ₹1,000.00 you pay ₹1,000.00: nothing is added or cut.';
  const cases: Array<[Partial<PlanRateRow>, string, string, string?]> = [
    [{ rate: null }, 'Not set', '—'],
    [{ rate: 0 }, 'No margin', '₹0', same],
    [{ effect: 'none', mode: 'none' }, 'No margin', '₹0', same],
    [{ rate: 0.333 }, 'Commission', '0.33%', 'On ₹1,000.00 you earn ₹3.33, so you pay only ₹996.67.'],
    [
      { rate: 2.999, mode: 'flat' },
      'Commission',
      '₹3',
      'On ₹1,000.00 you earn ₹3.00, so you pay only ₹997.00.',
    ],
    [
      { rate: 2.5, effect: 'charge' },
      'Charge',
      '2.50%',
      'On ₹1,000.00 a charge of ₹25.00 is added, so you pay ₹1,025.00.',
    ],
    [
      { rate: 2.12, example: { amount: 100, margin: '2.13' } },
      'Commission',
      '2.12%',
      'On ₹100.00 you earn ₹2.13, so you pay only ₹97.87.',
    ],
  ];
  // The first item of a case is the change, and the rest is what must come out, in order.
  for (const [changes, ...wanted] of cases) {
    const { tag, big, example } = rateExample({ ...JIO, ...changes });
    // A rate that is not set has no example, and filter drops that undefined so the two-item case
    // can match.
    assert.deepEqual([tag, big, example].filter(Boolean), wanted);
  }
});
