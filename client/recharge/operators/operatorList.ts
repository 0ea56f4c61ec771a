/*
 * Decides which operators the desk shows and in what order, and writes them as CSV. A row must
 * pass the figure, the ids, the type, the API and the search together; an empty filter field lets
 * every row through. The figures use the same tests for their counts and for filtering, so the
 * number and the filter agree.
 */
import { AMOUNT_TYPES, type DeskOperator, OPERATOR_TYPES } from '../../../contract/routing-desk.ts';

export const isOn = ({ is_active }: DeskOperator) => is_active === '1';
export const typeLabel = (type: string) => OPERATOR_TYPES[type] ?? type;
/**
 * A type without an entry reads "not set", whereas `typeLabel` falls back to the raw type.
 */
export const amountTypeLabel = (type: string) => AMOUNT_TYPES[type] ?? 'not set';

/** The figures above the list, each with what it counts. */
export const FIGURES = {
  on: ['Switched ON', isOn],
  off: ['Switched OFF', (operator) => !isOn(operator)],
  nomain: ['Without a main API', ({ api_id }) => !api_id],
  nobackup: ['ON, without a backup', (operator) => isOn(operator) && !operator.backup_api_id],
} as const satisfies Record<string, readonly [string, (operator: DeskOperator) => boolean]>;

export type FigureKey = keyof typeof FIGURES;

/** What the address of the list may say; `ids` are the operators of an earlier change. */
export const NO_FILTER = { figure: '', type: '', api: '', sort: '', q: '', ids: '' } as const;
/**
 * Plain strings, because the address can hold values that no control here offers.
 */
export type Filter = Record<keyof typeof NO_FILTER, string>;

const byName = (one: DeskOperator, other: DeskOperator) =>
  one.operator_name.localeCompare(other.operator_name);

const SORTS: Record<string, (one: DeskOperator, other: DeskOperator) => number> = {
  name: byName,
  type: (one, other) => one.operator_type.localeCompare(other.operator_type) || byName(one, other),
  // Orders of 12, 40 and 40 give both 40s first, by name among themselves, then 12.
  busy: (one, other) => other.orders_30d - one.orders_30d || byName(one, other),
};

export function shownOperators(
  all: DeskOperator[],
  { figure, type, api, sort, q, ids }: Filter,
): DeskOperator[] {
  const wanted = q.trim().toLowerCase();
  // An empty or unknown figure has no test of its own and counts every row.
  const counted = Object.hasOwn(FIGURES, figure) ? FIGURES[figure as FigureKey][1] : () => true;
  return all
    .filter(
      (one) =>
        counted(one) &&
        (!ids || ids.split(',').includes(String(one.id))) &&
        (!type || one.operator_type === type) &&
        (!api || [one.api_id, one.backup_api_id].includes(Number(api))) &&
        [one.operator_name, one.operator_type, one.api_name, one.backup_api_name]
          .join(' ')
          .toLowerCase()
          .includes(wanted),
    )
    .sort(SORTS[sort] ?? SORTS.busy);
}

const HEAD = [
  ...['Operator', 'Type', 'Status', 'Main API', 'Backup API', 'Commission type'],
  ...['Orders 30d', 'Success 30d', 'Failed 30d'],
];

/**
 * Cells must keep the order of HEAD. Each is quoted with inner quotes doubled, so commas stay
 * inside their cell; null becomes an empty cell.
 */
export const operatorsCsv = (rows: DeskOperator[]): string =>
  [
    HEAD,
    ...rows.map((row) => [
      ...[row.operator_name, row.operator_type, isOn(row) ? 'ON' : 'OFF', row.api_name, row.backup_api_name],
      ...[amountTypeLabel(row.amount_type), row.orders_30d, row.success_30d, row.failed_30d],
    ]),
  ]
    .map((line) => line.map((value) => `"${String(value ?? '').replaceAll('"', '""')}"`).join(','))
    .join('\n');
