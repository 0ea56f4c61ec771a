/*
 * Draws small rounded labels whose colours come from a tone; a status pill derives both its tone
 * and its words from the same raw status value.
 */
import type { ReactNode } from 'react';
import { cx } from './cx.ts';
import { statusTone, type Tone } from './records.ts';
import { inWords } from './words.ts';

/**
 * Being a Record, it won't compile until a tone newly added to the type has its colours here.
 */
const TONES: Record<Tone | 'brand', string> = {
  ok: 'bg-ok-tint text-ok',
  wait: 'bg-wait-tint text-wait',
  bad: 'bg-bad-tint text-bad',
  none: 'bg-sunk text-soft',
  brand: 'bg-brand-tint text-brand',
};

export function Badge({ tone = 'none', children }: { tone?: Tone | 'brand'; children: ReactNode }) {
  return (
    <span
      translate="no"
      className={cx(
        'inline-flex min-h-6 items-center gap-1 whitespace-nowrap rounded-full px-2.5 font-semibold text-xs',
        TONES[tone],
      )}
    >
      {children}
    </span>
  );
}

/** A status in words, in the colour of what it means. */
export const StatusPill = ({ s }: { s: unknown }) => (
  <Badge tone={statusTone(s)}>
    <span className="first-letter:uppercase">{inWords(s)}</span>
  </Badge>
);
