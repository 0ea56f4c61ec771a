/*
 * Lays out figures with their labels as a description list, passing each figure to CountUpStat and
 * its position to the styles as --i.
 */
import type { CSSProperties } from 'react';
import { CountUpStat } from './CountUpStat.tsx';

/**
 * The label stands first in the markup, as dt must precede dd, and flex-col-reverse shows the
 * figure above it. Labels are keys and must differ.
 */
export const Stats = ({ of }: { of: readonly (readonly [figure: string, label: string])[] }) => (
  <dl className="flex flex-wrap gap-3 *:flex-1 side:gap-4">
    {of.map(([figure, label], place) => (
      <div
        key={label}
        style={{ '--i': place } as CSSProperties}
        className="lp-rv flex flex-col-reverse justify-end rounded-card bg-card px-2 py-5 text-center shadow-card"
      >
        <dt className="text-dense text-soft">{label}</dt>
        <dd className="whitespace-nowrap font-semibold text-3xl text-brand tracking-tight wide:text-4xl">
          <CountUpStat text={figure} />
        </dd>
      </div>
    ))}
  </dl>
);
