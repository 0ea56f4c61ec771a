/*
 * Shows the heading and the three numbered steps of adding money, marked up to the one the caller
 * says is current.
 */
import { Check } from 'lucide-react';
import { cx } from '../../kit/cx.ts';

const STEPS = ['Amount', 'Method', 'Pay'];

/**
 * Steps count from 1 but at counts from 0. With current 2, the first step is filled and ticked,
 * the second is filled with its number and marked as current for screen readers, and the third
 * stays grey.
 */
export const StepsHead = ({ current }: { current: number }) => (
  <header className="flex flex-wrap items-center justify-between gap-x-6 gap-y-2 px-1">
    <div className="max-wide:hidden">
      <h2 className="font-semibold text-xl">Add money</h2>
      <p className="dotted text-sm text-soft">
        <span>Top up your wallet</span>
        <span>Credited in seconds</span>
      </p>
    </div>
    <ol className="flex gap-4 py-1">
      {STEPS.map((name, at) => (
        <li
          key={name}
          aria-current={at + 1 === current ? 'step' : undefined}
          className="flex items-center gap-1.5 text-sm text-soft aria-[current]:font-semibold aria-[current]:text-ink"
        >
          <span
            aria-hidden
            className={cx(
              'grid size-6 place-items-center rounded-full font-semibold text-xs',
              at < current ? 'bg-brand text-on-brand' : 'bg-line',
            )}
          >
            {at + 1 < current ? <Check className="size-3.5" strokeWidth={3} /> : at + 1}
          </span>
          {name}
        </li>
      ))}
    </ol>
  </header>
);
