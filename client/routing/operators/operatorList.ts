import { type CsvColumn, csvText } from '../../../contract/csv.ts';
import { AMOUNT_TYPES, type DeskOperator, OPERATOR_TYPES } from '../../../contract/routing-desk.ts';

export const isOn = ({ is_active }: DeskOperator) => is_active === '1';
export const typeLabel = (type: string) => OPERATOR_TYPES[type] ?? type;

/** A provider that can be chosen; `label` also tells when it is off. */
export type ApiOption = { value: string; name: string; label: string; off: boolean };

/** The figures above the list, each with what it counts. */
export const FIGURES = {
  on: ['Switched ON', isOn],
  off: ['Switched OFF', (operator) => !isOn(operator)],
  nomain: ['Without a main API', ({ api_id }) => !api_id],
  nobackup: ['ON, without a backup', (operator) => isOn(operator) && !operator.backup_api_id],
} as const satisfies Record<string, readonly [string, (operator: DeskOperator) => boolean]>;

type FigureKey = keyof typeof FIGURES;

/**
 * What the address of the list may say. `ids` are the operators of an earlier change, `main` those that send their
 * orders to this provider first.
 */
export const NO_FILTER = { figure: '', type: '', api: '', sort: '', q: '', ids: '', main: '' } as const;
export type Filter = Record<keyof typeof NO_FILTER, string>;

const byName = (one: DeskOperator, other: DeskOperator) =>
  one.operator_name.localeCompare(other.operator_name);

const SORTS: Record<string, (one: DeskOperator, other: DeskOperator) => number> = {
  name: byName,
  type: (one, other) => one.operator_type.localeCompare(other.operator_type) || byName(one, other),
  busy: (one, other) => other.orders_30d - one.orders_30d || byName(one, other),
};

export function shownOperators(
  all: readonly DeskOperator[],
  { figure, type, api, sort, q, ids, main }: Filter,
): DeskOperator[] {
  const wanted = q.trim().toLowerCase();
  const counted = Object.hasOwn(FIGURES, figure) ? FIGURES[figure as FigureKey][1] : () => true;
  return all
    .filter(
      (one) =>
        counted(one) &&
        (!ids || ids.split(',').includes(String(one.id))) &&
        (!main || one.api_id === Number(main)) &&
        (!type || one.operator_type === type) &&
        (!api || [one.api_id, one.backup_api_id].includes(Number(api))) &&
        [one.operator_name, one.operator_type, one.api_name, one.backup_api_name]
          .join(' ')
          .toLowerCase()
          .includes(wanted),
    )
    .sort(SORTS[sort] ?? SORTS.busy);
}

/** What stands in the file, column by column. */
const CSV: CsvColumn<DeskOperator>[] = [
  ['Operator', ({ operator_name }) => operator_name],
  ['Type', ({ operator_type }) => operator_type],
  ['Status', (operator) => (isOn(operator) ? 'ON' : 'OFF')],
  ['Main API', ({ api_name }) => api_name],
  ['Backup API', ({ backup_api_name }) => backup_api_name],
  ['Commission type', ({ amount_type }) => AMOUNT_TYPES[amount_type] ?? 'not set'],
  ['Orders 30d', ({ orders_30d }) => orders_30d],
  ['Success 30d', ({ success_30d }) => success_30d],
  ['Failed 30d', ({ failed_30d }) => failed_30d],
];

export const operatorsCsv = (operators: readonly DeskOperator[]) => csvText(operators, CSV);
