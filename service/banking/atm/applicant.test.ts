/*
 * Pins down which dates of birth are accepted and how town and state are read from an address.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { imb_dob } from '../accounts/agents.ts';
import { p2n_address, p2n_dob } from './applicant.ts';

test('a date of birth is a real day of an adult', () => {
  // Seen from 2026-12-26, 2008-12-26 is exactly 18 years ago and passes, while the next day is too
  // young and 1926-12-25 is one day too old.
  const dates = {
    '5/7/1990': '1990-07-05',
    '26-12-2008': '2008-12-26',
    '27-12-2008': '',
    '1990-02-30': '',
    '1990-13-01': '',
    '1970-01-01': '',
    '1926-12-25': '',
  };
  for (const [text, date] of Object.entries(dates)) assert.equal(p2n_dob(text, '2026-12-26'), date, text);
  for (const text of ['15/08/1990', '1990/08/15', '15-Aug-1990', '1990-08-15 00:00:00'])
    assert.equal(imb_dob(text), '1990-08-15', text);
  assert.equal(imb_dob('0000-00-00'), '');
});

test('town and state are guessed from the end of an address', () => {
  const guess = (line: string) => [p2n_address(line).city, p2n_address(line).state];
  assert.deepEqual(guess('12, Rampur, Rampur PO, Bareilly, Uttar Pradesh, 243001'), [
    'Rampur PO',
    'Uttar Pradesh',
  ]);
  // A lone part is taken as the town, never as the state.
  assert.deepEqual(guess('Rampur'), ['Rampur', '']);
  assert.deepEqual(guess('Main Road,, Ward 7'), ['Ward 7', '']);
});
