/*
 * Tries the rules of Hubble orders that need neither network nor database, by handing plain values
 * to the functions. It covers which baskets are refused and in what words, which HTTP answers
 * count as a refusal, and what is masked before an exchange is logged.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { hbl_clean } from './client.ts';
import { go_lines } from './lines.ts';
import { refusal_in } from './orders.ts';

test('lines are held against the amounts that a brand is sold in', () => {
  const cases: Array<[rules: object, lines: unknown[][], words: string]> = [
    [{}, [], 'Choose the amount of the gift card.'],
    [{}, Array(31).fill([10, 1]), 'Choose the amount of the gift card.'],
    [{}, [[99.5, 1]], 'Check the amount and quantity.'],
    [{}, [[100, 201]], 'Check the amount and quantity.'],
    [{}, [[100, 1.5]], 'Check the amount and quantity.'],
    [{ denominations: ['500'] }, [[1500, 1]], 'Rs.1,500 is not sold for this gift card.'],
    [{ minVoucherAmount: 50 }, [[49, 1]], 'Choose an amount between Rs.50 and Rs.1,000,000.'],
    [
      { maxVouchersPerDenomination: 4 },
      [
        [500, 2],
        ['500', 3],
      ],
      'You can buy at most 4 of the same amount in one order.',
    ],
    [
      { maxDenominationsPerOrder: 1 },
      [
        [10, 1],
        [20, 1],
      ],
      'You can choose at most 1 different amounts in one order.',
    ],
    [
      { maxVouchersPerOrder: 2, maxOrderAmount: 0 },
      [[10, 3]],
      'You can buy at most 2 gift cards in one order.',
    ],
    [{ minOrderAmount: 100 }, [[99, 1]], 'The smallest order is Rs.100.'],
    [{ maxOrderAmount: 1000 }, [[501, 2]], 'The biggest order is Rs.1,000.'],
  ];
  for (const [rules, lines, message] of cases) {
    const asked = lines.map(([denomination, quantity]) => ({ denomination, quantity }));
    // The rules go in as JSON text, the form in which a brand carries them, and the whole message
    // has to match.
    assert.throws(() => go_lines({ amounts: JSON.stringify(rules) }, asked), { message });
  }
});

test('only an answer that leaves no doubt refuses an order', () => {
  // With empty data no answer holds a record, so the HTTP code alone decides. 408, 409 and 429 are
  // left out because Hubble may have the order all the same.
  const refusing = [0, 200, 400, 401, 408, 409, 422, 429, 500].filter((http) =>
    refusal_in({ http, data: {}, connected: true, error: '' }),
  );
  assert.deepEqual(refusing, [400, 401, 422]);
});

test('the log keeps no card, token or secret, however the answer is written', () => {
  // Covers a space before the colon, a name in capitals, an escaped quote, a number without quotes
  // and a PIN that breaks off before its closing quote.
  assert.equal(
    hbl_clean('{"clientSecret" : "abcdefgh","TOKEN":"a\\"b","cardNumber":6001220011,"cardPin":"4417'),
    '{"clientSecret" : "abcd********","TOKEN":"***","cardNumber":"***","cardPin":"***"',
  );
  // The sign takes 3 bytes, so 4,000 bytes hold 1,333 of them and one byte over, which must not
  // show up as a broken character.
  assert.equal(hbl_clean('₹'.repeat(2000)), '₹'.repeat(1333));
});
