/*
 * Checks that search_text brings differently written mobile numbers to the same ten digits,
 * without spoiling other searches.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { search_text } from './text.ts';

test('a mobile number is found however a phone writes it, and other texts stay as they are', () => {
  const own = ['98200 10005', '+91 98200-10005', '09820010005', '\u202a+91 98200 10005\u202c', '९८२०० १०००५'];
  for (const typed of own) assert.equal(search_text(typed), '9820010005', typed);
  // The date looks like a number, but its hyphens keep it as typed; the twelve digits lose only
  // their spaces.
  for (const [typed, looked_for] of [
    ['@RT1000003\u200b', 'RT1000003'],
    ['8893 5508 3646', '889355083646'],
    ['05-01-2026', '05-01-2026'],
    ['Jadhav & Sons', 'Jadhav & Sons'],
  ] as const)
    assert.equal(search_text(typed), looked_for);
});
