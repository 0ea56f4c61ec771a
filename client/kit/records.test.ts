/*
 * Checks the path from a service's answer to readable text: values formatted by their key, the
 * side of a ledger row, the roles that columns play on a card, nested answers flattened to labels,
 * and date ranges. Most cases are plain pairs of input and expected output, with no state shared
 * between the tests.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { quickRanges } from './dates.ts';
import { dateText, formatMoney } from './format.ts';
import { flattenJson, keyToWords } from './json.ts';
import { cellText, movedSide, type RecordColumn, type Row, statusTone } from './records.ts';
import { amountOf, rolesOf } from './roles.ts';

// An empty string converts to the number 0 and reads "₹0.00", while undefined and "abc" are no
// numbers and read "₹0". Of the times, 12 AM must become hour 00 and 12 PM stay 12, hence the
// remainder by 12 before the afternoon's 12 is added.
test('values read as money, dates and states', () => {
  const cases: [unknown, unknown][] = [
    [formatMoney('2500075.5'), '₹25,00,075.50'],
    [formatMoney(''), '₹0.00'],
    [formatMoney(undefined), '₹0'],
    [formatMoney('abc'), '₹0'],
    [dateText('2026-01-05 15:04:05'), '05 Jan 2026, 15:04'],
    [dateText('2026-01-05'), '05 Jan 2026'],
    [dateText('yesterday'), 'yesterday'],
    [cellText('dob', '1990-02-03'), '03 Feb 1990'],
    [cellText('dob', '03/02/1990'), '03 Feb 1990'],
    [dateText('05-Jan-2026 12:04:05 AM'), '05 Jan 2026, 00:04'],
    [dateText('05-Jan-2026 12:04:05 PM'), '05 Jan 2026, 12:04'],
    [dateText('31-Dec-2025 03:04:05 PM'), '31 Dec 2025, 15:04'],
    [dateText('0000-00-00 00:00:00'), '0000-00-00 00:00:00'],
    [statusTone('Success'), 'ok'],
    [statusTone('PROCESSING'), 'wait'],
    [statusTone('no'), 'bad'],
    [statusTone('not sent'), 'none'],
    [statusTone(null), 'none'],
    [keyToWords('panStatus'), 'Pan Status'],
    [keyToWords('ack.no'), 'Ack no'],
  ];
  for (const [is, expected] of cases) assert.equal(is, expected);
});

// Only a credit can lose its side through its status; a debit keeps it even when failed.
test('only money that has moved has a side', () => {
  const cases: [Row, 'credit' | 'debit' | null][] = [
    [{ type: 'credit', status: 'success' }, 'credit'],
    [{ type: 'credit', status: 'process' }, null],
    [{ type: 'credit', status: 'failed' }, null],
    // Here the status is the sale's, and a sale that fails has been paid for and refunded.
    [{ type: 'credit', status: 'failed', sale_page: 'recharge' }, 'credit'],
    [{ type: 'debit', status: 'failed' }, 'debit'],
  ];
  for (const [row, side] of cases) assert.equal(movedSide(row), side, JSON.stringify(row));
});

test('a card finds its title, number, date and amount among the columns of any list', () => {
  const columns: RecordColumn[] = [
    { k: 'date_time', h: 'Date' },
    { k: 'number', h: 'Number' },
    { k: 'operator', h: 'Operator' },
    { k: 'amount', h: 'Amount', r: () => '₹500.00 · ₹5.00 fee' },
    { k: 'status', h: 'Status' },
    { k: 'open', h: '' },
  ];
  const keys = (row: object) => {
    const { title, sub, date, status, rest } = rolesOf(columns, row);
    return [title?.k, sub?.k, date?.k, status?.k, rest.length];
  };
  // The 2 counts operator and number: status, date and amount have roles of their own, and "open"
  // has no header.
  assert.deepEqual(keys({ operator: 'Jio', number: '98' }), ['operator', 'number', 'date_time', 'status', 2]);
  // A "-" is blank, so the number moves up to the title and nothing is left for the line below.
  assert.deepEqual(keys({ operator: '-', number: '98' }), ['number', undefined, 'date_time', 'status', 2]);
  // The row is empty, yet there is an amount, because the column's renderer supplies it.
  assert.deepEqual(amountOf(rolesOf(columns, {}), {}), { amount: '₹500.00', split: true });
});

test('an answer of any shape reads as labels and values', () => {
  const answer = { status: null, result: { pan: 'X', docs: ['a', '', 'b'], people: [{ name: 'Asha' }] } };
  // A status at the top is kept even when null. Plain elements of a list share its label, while
  // objects in it are numbered from 1.
  assert.deepEqual(flattenJson(answer), [
    ['Status', 'null'],
    ['Result pan', 'X'],
    ['Result docs', 'a'],
    ['Result docs', 'b'],
    ['Result people 1 name', 'Asha'],
  ]);
  // The object that holds `d` is at depth 3, the last one whose values are read; in the next case
  // `e` lies one deeper and is dropped.
  assert.deepEqual(flattenJson({ a: { b: { c: { d: 1 } } } }), [['A b c d', '1']]);
  assert.deepEqual(flattenJson({ a: { b: { c: { d: { e: 1 } } } } }), []);
});

test('quick ranges follow the calendar', () => {
  // Month 2 is March, so yesterday falls in February. The seven days include today: 23 February to
  // 1 March.
  assert.deepEqual(quickRanges(new Date(2026, 2, 1, 0, 30)), [
    ['Today', '2026-03-01', '2026-03-01'],
    ['Yesterday', '2026-02-28', '2026-02-28'],
    ['7 days', '2026-02-23', '2026-03-01'],
    ['This month', '2026-03-01', '2026-03-01'],
  ]);
});

test('a key tells of money only where one of its words does', () => {
  // "corporate_id" contains "rate" and "recharged_by" contains "charge", but not at the start of a
  // word, so both stay plain.
  for (const [key, text] of [
    ['debit_amount', '₹12.00'],
    ['charges', '₹12.00'],
    ['corporate_id', '12'],
    ['recharged_by', '12'],
  ] as const)
    assert.equal(cellText(key, 12), text, key);
});
