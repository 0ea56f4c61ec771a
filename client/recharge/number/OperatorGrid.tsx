/*
 * Draws the operators as a grid of buttons and reports the id of the one that is pressed. It keeps
 * no choice of its own: the caller passes the chosen id back in, and the marked button follows
 * from that. The logo is a component by itself, so that it can stand outside the grid with the
 * same picture and colour.
 */
import { CLASS } from '../../frame/classes.ts';
import { cx } from '../../kit/cx.ts';
import { Logo } from '../../kit/Icon.tsx';
import type { Operator } from '../answers.ts';
import { operatorPicture, operatorTheme } from './offered-operators.ts';

export const OperatorLogo = ({ operator, size }: { operator: Operator; size?: number }) => (
  <Logo
    name={operator.operator_name}
    src={operatorPicture(operator)}
    size={size}
    color={operatorTheme(operator.operator_name).from}
  />
);

interface Props {
  operators: readonly Operator[];
  /**
   * An operator_id. One that no listed operator has marks no button, which suits a first choice.
   */
  chosen: string;
  /**
   * Also called when the operator that is already chosen is pressed again.
   */
  onChoose: (operator: string) => void;
}

export function OperatorGrid({ operators, chosen, onChoose }: Props) {
  return (
    <fieldset className="min-w-0 grid grid-cols-3 gap-2 wide:grid-cols-6">
      <legend className="sr-only">Operator</legend>
      {operators.map((operator) => {
        const selected = operator.operator_id === chosen;
        return (
          <button
            key={operator.operator_id}
            type="button"
            aria-pressed={selected}
            onClick={() => onChoose(operator.operator_id)}
            className={cx(
              CLASS.operator,
              'grid min-h-22 content-center justify-items-center gap-1.5 rounded-field border bg-card px-1 py-2.5 text-center font-medium text-dense transition',
              selected ? 'border-brand bg-brand-tint ring-1 ring-brand' : 'border-line hover:border-edge',
            )}
          >
            <OperatorLogo operator={operator} size={40} />
            {operator.operator_name}
          </button>
        );
      })}
    </fieldset>
  );
}
