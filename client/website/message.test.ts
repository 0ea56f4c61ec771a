/*
 * Checks the exact addresses that messageAddress builds and the limits at which canSend changes
 * its answer. The expected texts rely on PRODUCT being "Kavro".
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { canSend, messageAddress } from './message.ts';

/**
 * The outer spaces must be trimmed, the empty mobile must leave out its line, and "&" and "?" must
 * be encoded.
 */
const message = { name: ' Asha ', mobile: '', text: 'Need 1 & 2?' };

test('a message opens the chat, or the mail program where there is none', () => {
  assert.equal(
    messageAddress(message, { wa: 'https://wa.me/919820010001', email: 'help@kavro.example' }),
    'https://wa.me/919820010001?text=Hello%20Kavro%2C%0AName%3A%20Asha%0A%0ANeed%201%20%26%202%3F',
  );
  assert.equal(
    messageAddress({ ...message, mobile: '9820010005' }, { wa: '', email: 'help@kavro.example' }),
    'mailto:help@kavro.example?subject=Message%20from%20Asha&body=Hello%20Kavro%2C%0AName%3A%20Asha%0AMobile%3A%209820010005%0A%0ANeed%201%20%26%202%3F',
  );
});

test('only a message that says something, to somebody, can be sent', () => {
  const reach = { wa: '', email: 'help@kavro.example' };
  // Lengths count after trimming: "Al" and "hello" just reach 2 and 5, "four" has 4, and "A "
  // shrinks to 1.
  for (const [change, to, able] of [
    [{ name: 'Al', text: 'hello' }, reach, true],
    [{ text: 'four' }, reach, false],
    [{ name: 'A ' }, reach, false],
    [{}, { wa: '' }, false],
  ] as const) {
    assert.equal(canSend({ ...message, ...change }, to), able, JSON.stringify([change, to]));
  }
});
