/*
 * Draws a row of numbered circles joined by lines, coloured by comparing each step's place with
 * `at`, which counts from zero. The step's text is also its key, so no two steps may read the
 * same.
 */
import { Check, type LucideIcon } from 'lucide-react';
import { cx } from './cx.ts';

interface Props {
  steps: readonly string[];
  /** In the place of the steps' numbers. */
  icons?: readonly LucideIcon[];
  /** Those before it are done. */
  at: number;
  /** The present one went wrong. */
  failed?: boolean;
  label?: string;
}

/** How far somebody has come. */
export const Steps = ({ steps, icons = [], at, failed, label = 'Steps' }: Props) => (
  <ol aria-label={label} className="flex text-center text-xs">
    {steps.map((step, place) => {
      // With `at` 1 of three steps, the first is done, the second is present and the third is
      // ahead. An `at` equal to the number of steps marks all of them done.
      const [done, here] = [place < at, place === at];
      const present = failed ? 'bg-bad text-card' : 'bg-brand text-on-brand';
      // A done step shows the tick even where it has an icon.
      const Sign = done ? Check : icons[place];
      return (
        <li
          key={step}
          aria-current={here ? 'step' : undefined}
          className="relative grid flex-1 justify-items-center gap-1"
        >
          {place > 0 && (
            <span
              className={cx(
                'absolute top-[15px] right-[calc(50%+20px)] h-0.5 w-[calc(100%-40px)]',
                place <= at ? 'bg-brand' : 'bg-line',
              )}
            />
          )}
          <span
            aria-hidden
            className={cx(
              'grid size-8 place-items-center rounded-full font-semibold text-dense',
              done ? 'bg-brand-tint text-brand' : here ? present : 'bg-sunk text-soft',
            )}
          >
            {Sign ? <Sign className="size-4" strokeWidth={2.5} /> : here && failed ? '!' : place + 1}
          </span>
          <span className={here ? 'font-semibold' : 'text-soft'}>{step}</span>
        </li>
      );
    })}
  </ol>
);
