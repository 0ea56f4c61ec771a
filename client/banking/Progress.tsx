/*
 * Draws numbered steps in a row and derives the look of each from its place compared with the
 * current position.
 */
import { Check } from 'lucide-react';
import { cx } from '../kit/cx.ts';

interface Props {
  /**
   * The labels serve as React keys too, so they must differ from one another.
   */
  steps: readonly string[];
  /** Those before it are done. */
  at: number;
  /** The present one went wrong. */
  failed?: boolean;
}

/** How far a shop has come. */
export const Progress = ({ steps, at, failed }: Props) => (
  <ol aria-label="Steps" className="flex text-center text-xs">
    {steps.map((step, place) => {
      // With three steps and `at` 1, the first gets a check mark, the second is present and the
      // third still shows its number. An `at` of 3 matches no place, so all three are done.
      const [done, here] = [place < at, place === at];
      // A failure recolours just the present step, whose number becomes '!'. The line leading into
      // that step stays coloured, for it has been reached.
      const present = failed ? 'bg-bad text-card' : 'bg-brand text-on-brand';
      return (
        <li
          key={step}
          aria-current={here ? 'step' : undefined}
          className="relative grid flex-1 justify-items-center gap-1"
        >
          {place > 0 && (
            <span
              className={cx(
                'absolute top-[11px] right-[calc(50%+16px)] h-0.5 w-[calc(100%-32px)]',
                place <= at ? 'bg-brand' : 'bg-line',
              )}
            />
          )}
          <span
            aria-hidden
            className={cx(
              'grid size-6 place-items-center rounded-full font-semibold',
              done ? 'bg-brand-tint text-brand' : here ? present : 'bg-sunk text-soft',
            )}
          >
            {done ? <Check className="size-3.5" strokeWidth={3} /> : here && failed ? '!' : place + 1}
          </span>
          <span className={here ? 'font-semibold' : 'text-soft'}>{step}</span>
        </li>
      );
    })}
  </ol>
);
