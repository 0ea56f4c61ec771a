import assert from 'node:assert/strict';
import test from 'node:test';
import { callLink, whatsAppLink } from './contact-links.ts';

test('the office is reached however its number is written', () => {
  for (const written of ['98200 10001', '+91 98200-10001', '098200 10001'])
    assert.equal(whatsAppLink(written), 'https://wa.me/919820010001', written);
  assert.equal(whatsAppLink('+977 980 1234567'), 'https://wa.me/9779801234567');
  assert.equal(callLink('+91 98200-10001'), 'tel:+919820010001');
});
