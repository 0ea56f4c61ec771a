/*
 * Checks that four spellings of one mobile number give the same links and text.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { callLink, phoneText, whatsAppLink } from './contact-links.ts';

test('the office is reached however its number is written', () => {
  for (const written of ['98200 10001', '+91 98200-10001', '098200 10001', '919820010001'])
    assert.deepEqual(
      [whatsAppLink(written), callLink(written), phoneText(written)],
      ['https://wa.me/919820010001', 'tel:+919820010001', '+91 9820010001'],
      written,
    );
  // A toll-free number can be dialled but has no chat, and its text stays as typed.
  const free = '1800 123 4567';
  assert.deepEqual([whatsAppLink(free), callLink(free), phoneText(free)], ['', 'tel:18001234567', free]);
  assert.equal(whatsAppLink('+977 980 1234567'), 'https://wa.me/9779801234567');
});
