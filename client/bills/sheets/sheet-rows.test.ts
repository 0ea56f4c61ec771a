/*
 * Pins down how operator sheets become rows and how rows are split into parts: header matching,
 * blank rows, the missing key column, and both limits of a part.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { inParts, operatorRows } from './sheet-rows.ts';

// "Param_10_Name" stands first on purpose: input 1 must not take it, and the inputs must come out
// in number order. The absent category column reads as empty text.
test('columns are found by the beginning of their headers, and blank rows are dropped', () => {
  const [row, ...others] = operatorRows([
    [
      'OpId',
      'Biller Name (as shown)',
      'Param_10_Name',
      'Param_1_Name',
      'param_1_id(key name)',
      'Param_10_Optional',
    ],
    ['', '', '', '', '', ''],
    ['7', 'City Gas', 'Ward', 'Number', 'cn', 'TRUE'],
  ]);
  assert.deepEqual([others, row?.op_id, row?.name, row?.category], [[], '7', 'City Gas', '']);
  assert.deepEqual(
    row?.params.map(({ n, fk, opt }) => [n, fk, opt]),
    [
      ['Number', 'cn', false],
      ['Ward', '', true],
    ],
  );
});

test('a sheet without the column that names its billers says which one is missing', () => {
  assert.throws(() => operatorRows([['Biller Name'], ['City Gas']]), /no column "OpId"/);
});

test('a part is closed by its rows or by its size, and a huge row goes alone', () => {
  const sizes = (rows: string[]) => inParts(rows).map(({ length }) => length);
  // Each 'x' is three characters as JSON, so only the row limit closes these parts.
  assert.deepEqual(sizes(Array(2000).fill('x')), [800, 800, 400]);
  // Quotes add two characters each: 400,002 exceeds the limit alone, 190,002 + 189,002 = 379,004
  // fits, and 2,002 more would make 381,006.
  assert.deepEqual(sizes([400_000, 190_000, 189_000, 2000].map((length) => 'x'.repeat(length))), [1, 2, 1]);
});
