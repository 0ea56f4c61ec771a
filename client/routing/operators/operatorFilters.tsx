/*
 * Builds the filter controls of the operator list as data, which the list then draws. Each `key`
 * is a field of `Filter`, so a choice lands where `shownOperators` reads it.
 */
import { type DeskOperator, OPERATOR_TYPES } from '../../../contract/routing-desk.ts';
import type { Control } from '../../office/controls.ts';
import { Figures } from '../Figures.tsx';
import { type ApiOption, FIGURES, type Filter } from './operatorList.ts';

/**
 * The values must be keys that `shownOperators` knows; an unknown or empty one sorts by most
 * orders.
 */
const SORTS = [
  { value: 'name', label: 'Name A-Z' },
  { value: 'type', label: 'By type' },
];

/** `all` is every operator, for the counts. */
export function operatorFilters(
  all: readonly DeskOperator[],
  apis: readonly ApiOption[],
  figure: { chosen: string; onChoose: (figure: string) => void },
): Control<keyof Filter>[] {
  const figures = Object.entries(FIGURES).map(([key, [label, counts]]) => ({
    key,
    label,
    value: all.filter(counts).length,
  }));
  // Types without operators are dropped after counting, so no chip leads to an empty list by
  // itself.
  const types = Object.entries(OPERATOR_TYPES)
    .map(([value, label]) => ({
      value,
      label,
      count: all.filter((one) => one.operator_type === value).length,
    }))
    .filter(({ count }) => count > 0);
  // Uses the plain name, not the label with the off mark: a provider that is off can still have
  // operators.
  const served = apis.map(({ value, name }) => ({ value, label: name }));
  // The figures are a ready node, so `figure` brings their chosen value and callback along; the
  // other controls are only described.
  return [
    {
      kind: 'own',
      key: 'figure',
      label: 'Operators',
      node: <Figures label="Operators" figures={figures} {...figure} />,
    },
    {
      kind: 'chips',
      key: 'type',
      label: 'Type',
      options: [{ value: '', label: 'All', count: all.length }, ...types],
    },
    { kind: 'select', key: 'api', label: 'Served by API', any: 'Any API', options: served },
    { kind: 'select', key: 'sort', label: 'Sort', any: 'Busiest first', options: SORTS },
  ];
}
