/*
 * Draws how far a registration has come from one number, `step`, counted from 1. It keeps no
 * state, so the caller alone decides what is shown.
 */
import { Check } from 'lucide-react';
import { cx } from '../../kit/cx.ts';

/**
 * The 3 in the aria values and the 2 that divides the line's scale follow from this length;
 * another name here means changing both.
 */
const STEPS = ['Mobile', 'About you', 'Identity'];

/**
 * The line grows from its left end by (step - 1) / 2: 0 at step 1, 0.5 at step 2, 1 at step 3.
 * `at` counts from 0, hence at + 1.
 */
export const StepBar = ({ step }: { step: number }) => (
  <div
    role="progressbar"
    aria-label={`Step ${step} of 3`}
    aria-valuemin={1}
    aria-valuemax={3}
    aria-valuenow={step}
    className="relative flex justify-between text-sm"
  >
    <span className="absolute inset-x-8 top-3.5 h-0.5 bg-line">
      <span
        className="block h-full origin-left bg-brand transition-transform duration-300"
        style={{ transform: `scaleX(${(step - 1) / 2})` }}
      />
    </span>
    {STEPS.map((name, at) => (
      <span key={name} className="relative grid w-18 justify-items-center gap-1">
        <span
          className={cx(
            'grid size-7 place-items-center rounded-full border-2 font-semibold transition-colors',
            at + 1 <= step ? 'border-brand' : 'border-line',
            at + 1 < step ? 'bg-brand text-on-brand' : 'bg-card',
            at + 1 === step && 'text-brand',
          )}
        >
          {at + 1 < step ? <Check aria-hidden className="size-4" strokeWidth={3} /> : at + 1}
        </span>
        <span className={at + 1 === step ? 'font-semibold' : 'text-faint'}>{name}</span>
      </span>
    ))}
  </div>
);
