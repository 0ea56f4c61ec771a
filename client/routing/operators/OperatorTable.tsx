import { type Dispatch, type SetStateAction, useCallback } from 'react';
import type { DeskOperator } from '../../../contract/routing-desk.ts';
import { Checkbox } from '../../kit/Checkbox.tsx';
import { type ChangeOperator, OperatorRow, ROW } from './OperatorRow.tsx';
import type { ApiOption } from './operatorList.ts';

interface Props {
  operators: readonly DeskOperator[];
  apis: readonly ApiOption[];
  /** The busiest operator's orders. */
  most: number;
  ticked: ReadonlySet<number>;
  onTick: Dispatch<SetStateAction<ReadonlySet<number>>>;
  disabled: boolean;
  onChange: ChangeOperator;
}

export function OperatorTable({ operators, apis, most, ticked, onTick, disabled, onChange }: Props) {
  // The same function each time, so that only changed rows are drawn again.
  const tick = useCallback(
    (id: number) =>
      onTick((before) => (before.has(id) ? before.difference(new Set([id])) : new Set([...before, id]))),
    [onTick],
  );
  return (
    <div className="rounded-card bg-card shadow-card">
      <div className={`${ROW} border-line border-b text-faint text-sm`}>
        <div className="@4xl:col-span-3">
          <Checkbox
            checked={operators.every(({ id }) => ticked.has(id))}
            onChange={(all) => onTick(new Set(all ? operators.map(({ id }) => id) : []))}
            label={`Select all ${operators.length} shown`}
          />
        </div>
        {['Main API', 'Backup API', 'Commission type', 'Use'].map((head) => (
          <span key={head} aria-hidden className="hidden font-medium @4xl:block">
            {head}
          </span>
        ))}
      </div>
      <ul aria-label="Operators" className="divide-y divide-line">
        {operators.map((operator) => (
          <OperatorRow
            key={operator.id}
            operator={operator}
            apis={apis}
            most={most}
            ticked={ticked.has(operator.id)}
            disabled={disabled}
            onTick={tick}
            onChange={onChange}
          />
        ))}
      </ul>
    </div>
  );
}
