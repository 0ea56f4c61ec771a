import type { ReactNode } from 'react';
import { asWritten } from './words.ts';

/**
 * Labels at the left, values at the right, a line between them. Facts without a value are left out, and one with a paragraph
 * in it has the whole width below its label.
 */
export function Facts({ rows }: { rows: readonly (readonly [label: string, value: ReactNode])[] }) {
  return (
    <dl className="divide-y divide-line">
      {rows
        .filter(([, value]) => value !== null && value !== undefined && value !== '' && value !== false)
        .map(([label, value], at) => (
          <div key={at} className="flex items-baseline justify-between gap-5 py-2.5 has-[>dd>p]:block">
            <dt className="max-w-1/2 shrink-0 text-soft">{label}</dt>
            <dd
              translate={asWritten(value)}
              className="wrap-anywhere min-w-0 text-right font-semibold tabular-nums has-[>p]:text-left"
            >
              {value}
            </dd>
          </div>
        ))}
    </dl>
  );
}
