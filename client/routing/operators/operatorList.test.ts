/*
 * Checks filtering, sorting and the CSV text on three made-up operators. Expected names stand in
 * sorted order, so each case tests the order as well.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import type { DeskOperator } from '../../../contract/routing-desk.ts';
import { NO_FILTER, operatorsCsv, shownOperators } from './operatorList.ts';

const operator = (operator_name: string, more: Partial<DeskOperator>): DeskOperator => ({
  id: 1,
  operator_id: '1',
  operator_name,
  operator_type: 'MOBILE',
  is_active: '1',
  amount_type: '',
  api_id: 1,
  api_name: 'One',
  backup_api_id: 2,
  backup_api_name: 'Two',
  orders_30d: 0,
  success_30d: 0,
  failed_30d: 0,
  ...more,
});

/**
 * Beta and Alpha tie at 5 orders, so the default order must fall back to the name. Gamma has none
 * and comes last; its quotes are there for the CSV check.
 */
const all = [
  operator('Beta', { orders_30d: 5 }),
  operator('Alpha', { orders_30d: 5, backup_api_id: null, backup_api_name: null }),
  operator('Gamma "4G"', { is_active: '0', backup_api_id: null, operator_type: 'DTH', api_id: null }),
];

test('operators are found by each filter, and by all of them at once', () => {
  // Gamma has no backup either but is off, so `nobackup` finds Alpha alone. API 2 is only ever a
  // backup here: `api` finds Beta by it, `main` finds nobody.
  const cases: Array<[Partial<typeof NO_FILTER | Record<string, string>>, string[]]> = [
    [{}, ['Alpha', 'Beta', 'Gamma "4G"']],
    [{ figure: 'nobackup' }, ['Alpha']],
    [{ figure: 'nomain' }, ['Gamma "4G"']],
    [{ api: '2' }, ['Beta']],
    [{ main: '2' }, []],
    [{ main: '1' }, ['Alpha', 'Beta']],
    [{ q: 'DTH' }, ['Gamma "4G"']],
    [{ q: 'mobile one two' }, ['Beta']],
    [{ sort: 'type' }, ['Gamma "4G"', 'Alpha', 'Beta']],
    [{ figure: 'on', type: 'DTH' }, []],
  ];
  for (const [filter, names] of cases) {
    const shown = shownOperators(all, { ...NO_FILTER, ...filter }).map(({ operator_name }) => operator_name);
    // The filter is the message, so a failure tells which case broke.
    assert.deepEqual(shown, names, JSON.stringify(filter));
  }
  // Skips the heading line and takes Gamma's, where each quote in the name must come out doubled.
  const [, line] = operatorsCsv(all.slice(2)).split('\n');
  assert.equal(line, '"Gamma ""4G""","DTH","OFF","One","Two","not set","0","0","0"');
});
