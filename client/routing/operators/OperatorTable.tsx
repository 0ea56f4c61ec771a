/*
 * Sets the operators out under one head that shares the grid of its rows. Ticks live in `ticks`,
 * which the head and the rows both read and write, while changes to an operator pass through to
 * `onChange` untouched.
 */
import type { DeskOperator } from '../../../contract/routing-desk.ts';
import { Tick } from '../../office/rows.tsx';
import type { Ticks } from '../../office/useTicks.ts';
import { type ChangeOperator, OperatorRow, ROW } from './OperatorRow.tsx';
import type { ApiOption } from './operatorList.ts';

interface Props {
  /** Those of the shown ones that are drawn. */
  operators: readonly DeskOperator[];
  /**
   * The head's tick box works on these, not just on the drawn rows: with 200 shown and 50 drawn,
   * it stands for 200, as its label says.
   */
  shown: readonly DeskOperator[];
  apis: readonly ApiOption[];
  /** The busiest operator's orders. */
  most: number;
  /**
   * Keyed by the operator's `id`, not by its `operator_id`, which the row shows as the code.
   */
  ticks: Ticks;
  disabled: boolean;
  onChange: ChangeOperator;
}

export function OperatorTable({ operators, shown, apis, most, ticks, disabled, onChange }: Props) {
  return (
    <div className="rounded-card bg-card shadow-card">
      <div
        className={`${ROW} top-0 z-2 rounded-t-card border-line border-b bg-card py-0! text-faint text-sm @4xl:sticky`}
      >
        <div className="@4xl:col-span-3">
          <Tick ticks={ticks} of={shown.map(({ id }) => id)} label={`Select all ${shown.length} shown`} />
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
            ticked={ticks.keys.has(operator.id)}
            disabled={disabled}
            onTick={(ticked) => ticks.set([operator.id], ticked)}
            onChange={onChange}
          />
        ))}
      </ul>
    </div>
  );
}
