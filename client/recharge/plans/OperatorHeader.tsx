/*
 * Draws the banner above the plans: a back arrow, the operator's logo, the number with a line
 * about it, and a button for choosing another operator. It keeps no state of its own. Both buttons
 * only call the handlers that the parent passes in, so the parent decides what going back or
 * changing leads to.
 */
import { ArrowLeft } from 'lucide-react';
import { CLASS } from '../../frame/classes.ts';
import { IconButton } from '../../kit/IconButton.tsx';
import type { Operator } from '../answers.ts';
import { OperatorLogo } from '../number/OperatorGrid.tsx';
import { operatorTheme } from '../number/offered-operators.ts';

interface Props {
  operator: Operator;
  number: string;
  /** Whose number it is. */
  about: string;
  /**
   * The arrow has no visible text and is announced as "Change number", so this handler has to lead
   * back to choosing one.
   */
  onBack: () => void;
  onChangeOperator: () => void;
}

/** Whom the money goes to, in his operator's colours. The words stand on the darker one. */
export function OperatorHeader({ operator, number, about, onBack, onChangeOperator }: Props) {
  // The colours are looked up by the operator's name, not by an id. The first one stays flat up to
  // 72% of the width and only then runs into the second, so most of the white text lies on `from`.
  const { from, to } = operatorTheme(operator.operator_name);
  return (
    <header
      style={{ background: `linear-gradient(100deg, ${from} 72%, ${to})` }}
      className="flex items-center gap-1.5 rounded-card py-3 pr-2.5 pl-1 text-white"
    >
      <IconButton
        icon={ArrowLeft}
        label="Change number"
        onClick={onBack}
        className={`${CLASS.stepBack} reach size-8! text-white hover:bg-white/15`}
      />
      <OperatorLogo operator={operator} size={36} />
      <div className="min-w-0 flex-1">
        <h2 className="figures font-semibold text-base max-[350px]:text-sm">{number}</h2>
        {/* Beside the operator, for that is what it changes. */}
        <p className="flex items-center justify-between gap-2 text-sm">
          {about}
          <button
            type="button"
            onClick={onChangeOperator}
            className={`${CLASS.button} reach min-h-7 shrink-0 rounded-full bg-black/35 px-2.5 font-semibold text-sm transition hover:bg-black/50`}
          >
            Change
          </button>
        </p>
      </div>
    </header>
  );
}
