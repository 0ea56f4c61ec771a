/*
 * Checks csvText with a single column: each sample becomes one row, and the whole text is
 * compared, with its byte order mark, heading and line ends.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { type CsvColumn, csvText } from './csv.ts';

const ONE: CsvColumn<unknown>[] = [['Remark', (value) => value]];

test('no cell breaks out of its place, runs as a formula or loses a digit, and figures stay figures', () => {
  const cases: [unknown, string][] = [
    ['plain', 'plain'],
    [null, ''],
    ['a, "b"', '"a, ""b"""'],
    ['a\rb', '"a\rb"'],
    ['=1+1', "'=1+1"],
    [' @SUM(A1)', "' @SUM(A1)"],
    ['-2+3', "'-2+3"],
    ['+cmd|x', "'+cmd|x"],
    ['\t1', "'\t1"],
    ['a;=1', '"a;=1"'],
    [-12.5, '-12.5'],
    ['-', '-'],
    ['0.50', '0.50'],
    ['0020161803398', "'0020161803398"],
    ['6512345678901234', "'6512345678901234"],
  ];
  // Under 'needed' the quotes come from the content alone. The figure -12.5 begins like a formula,
  // yet HARMLESS lets it through without an apostrophe.
  for (const [value, written] of cases)
    assert.equal(csvText([value], ONE, { quote: 'needed' }), `\uFEFFRemark\n${written}`);
  // The default quotes even the heading and an empty cell, and CR LF stands between lines, not
  // after the last.
  assert.equal(csvText(['', '=1'], ONE, { crlf: true }), `\uFEFF"Remark"\r\n""\r\n"'=1"`);
  assert.equal(csvText([1], ONE, { quote: 'values' }), '\uFEFFRemark\n"1"');
});
