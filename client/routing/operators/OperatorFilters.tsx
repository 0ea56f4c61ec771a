/*
 * Draws the filter controls above the operators: figures, search, API, sorting and type chips. It
 * holds no state; each control shows a value from `filter` and reports just its own key through
 * `change`. Counts are taken over `all`, so they do not shrink as filters are set.
 */
import { type DeskOperator, OPERATOR_TYPES } from '../../../contract/routing-desk.ts';
import { Chip, Chips } from '../../kit/Chips.tsx';
import { SearchField } from '../../kit/SearchField.tsx';
import { SelectChip } from '../../kit/SelectChip.tsx';
import { Figures } from '../Figures.tsx';
import { type ApiOption, FIGURES, type FigureKey, type Filter } from './operatorList.ts';

/**
 * Busiest first is missing here because it is the order for an empty `sort`, which
 * `shownOperators` falls back to; the select names it as its `any` text.
 */
const SORTS = [
  { value: 'name', label: 'Name A-Z' },
  { value: 'type', label: 'By type' },
];

interface Props {
  /** Every operator, for the counts. */
  all: readonly DeskOperator[];
  apis: readonly ApiOption[];
  filter: Filter;
  /**
   * Takes only the keys that change. The search field alone passes `aside`.
   */
  change: (changes: Partial<Filter>, how?: { aside?: boolean }) => void;
}

export const OperatorFilters = ({ all, apis, filter, change }: Props) => (
  <>
    <Figures
      label="Operators"
      chosen={filter.figure as FigureKey | ''}
      onChoose={(figure) => change({ figure })}
      figures={Object.entries(FIGURES).map(([key, [label, counts]]) => ({
        key: key as FigureKey,
        label,
        value: all.filter(counts).length,
      }))}
    />
    <div className="grid grid-cols-1 gap-1">
      <div className="flex flex-wrap items-center gap-2">
        <SearchField
          placeholder="Search operator, type or API"
          value={filter.q}
          onChange={(q) => change({ q }, { aside: true })}
          className="min-w-60 flex-1"
        />
        <SelectChip
          label="Served by API"
          any="Any API"
          value={filter.api}
          onChange={(api) => change({ api })}
          options={apis.map(({ value, name }) => ({ value, label: name }))}
        />
        <SelectChip
          label="Sort"
          any="Busiest first"
          value={filter.sort}
          onChange={(sort) => change({ sort })}
          options={SORTS}
        />
      </div>
      <Chips label="Type">
        <Chip selected={!filter.type} count={all.length} onClick={() => change({ type: '' })}>
          All
        </Chip>
        {Object.entries(OPERATOR_TYPES).map(([type, label]) => {
          // Counted by the raw type key, not its label. A type without operators gets no chip.
          const count = all.filter((one) => one.operator_type === type).length;
          // A click on the selected chip sets the type back to empty, the same as a click on All.
          const selected = filter.type === type;
          return (
            count > 0 && (
              <Chip
                key={type}
                selected={selected}
                count={count}
                onClick={() => change({ type: selected ? '' : type })}
              >
                {label}
              </Chip>
            )
          );
        })}
      </Chips>
    </div>
  </>
);
