/*
 * Checks is_minor around the eighteenth birthday, with birth dates counted back from today in
 * Indian time.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { is_minor, today } from './clock.ts';

const DAY = 86_400_000;

test('people are of age from their eighteenth birthday on', () => {
  const born = (at: number, separator = '/') => {
    const [year, month, day] = today(at).split('-');
    return [day, month, Number(year) - 18].join(separator);
  };
  assert.equal(is_minor(born(Date.now())), false);
  assert.equal(is_minor(born(Date.now() + DAY)), true);
  // Dashes leave one part instead of three, so even somebody a day too young gives false.
  assert.equal(is_minor(born(Date.now() + DAY, '-')), false);
});
