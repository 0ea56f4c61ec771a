/*
 * Runs texts and numbers through `paise` and back out through `rupees`, `money` or `short_rupees`,
 * so reading, rounding and printing are checked together. The rate test also covers `percent_of`
 * and `flat`; the last one limits the time spent on oversized input.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { flat, maybe_paise, money, paise, percent_of, rate, rupees, short_rupees } from './money.ts';

test('amounts are read exactly and rounded away from zero', () => {
  // Numbers are read by their shortest decimal text, so 1.005 behaves like '1.005': 100.5 paise,
  // which rounds to 101.
  const cases: Array<[unknown, string]> = [
    ['1.005', '1.01'],
    [1.005, '1.01'],
    ['-1.005', '-1.01'],
    [0.1 + 0.2, '0.30'],
    ['1e3', '1000.00'],
    [5e-7, '0.00'],
    ['.5', '0.50'],
    ['9999999999.99', '9999999999.99'],
  ];
  for (const [given, expected] of cases) assert.equal(rupees(paise(given)), expected, String(given));
});

test('what is no amount is refused, or 0.00 where a text is wanted', () => {
  // '1e300' fits the pattern but exceeds the safe integers.
  for (const bad of ['', '.', 'abc', '1,000', NaN, Infinity, null, undefined, [], '1e300', '0x10']) {
    assert.throws(() => paise(bad), RangeError);
    assert.equal(maybe_paise(bad), null);
    assert.equal(money(bad), '0.00');
  }
});

test('remarks spell amounts in their shortest form', () => {
  assert.deepEqual(
    ['199.00', '199.50', '0.07'].map((text) => short_rupees(paise(text))),
    ['199', '199.5', '0.07'],
  );
});

test('half a percent of 201 rupees is 1.01', () => {
  // 20100 paise × 5000 / 1,000,000 = 100.5, hence 101.
  assert.equal(rupees(percent_of(paise('201'), rate('0.5'))), '1.01');
  assert.equal(rupees(percent_of(paise('201'), rate('-0.5'))), '-1.01');
  assert.equal(rupees(flat(rate('3.0050'))), '3.01');
});

test('the longest text is refused at once', () => {
  const begun = performance.now();
  for (const long of [`${' '.repeat(100_000)}x`, '9'.repeat(1_000_000)])
    assert.equal(maybe_paise(long), null);
  assert.ok(performance.now() - begun < 500);
});
