import type { ReactNode } from 'react';
import { cx } from './cx.ts';
import { asWritten } from './words.ts';

export type Count = readonly [label: string, value: ReactNode, note?: string];

/** Figures side by side, each under its name. `className` says how many stand in a row. */
export const Counts = ({ counts, className }: { counts: readonly Count[]; className: string }) => (
  <dl className={cx('grid gap-x-3 gap-y-4', className)}>
    {counts.map(([label, value, note]) => (
      <div key={label} className="min-w-0">
        <dt className="text-sm text-soft">{label}</dt>
        <dd
          translate={asWritten(value)}
          className="wrap-anywhere font-semibold text-lg tabular-nums wide:text-xl"
        >
          {value}
        </dd>
        {note && <dd className="text-faint text-xs">{note}</dd>}
      </div>
    ))}
  </dl>
);
