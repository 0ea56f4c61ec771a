/*
 * Draws stages as a row of bars coloured by their tone, and says the tone in words for screen
 * readers, which do not tell the colour. The names serve as React keys, so they must differ within
 * one track.
 */
import type { Tone } from '../../kit/records.ts';

export type Stage = readonly [name: string, tone: Tone];

const LOOKS: Record<Tone, [classes: string, said: string]> = {
  ok: ['border-brand text-ink', 'done'],
  wait: ['border-wait text-wait', 'under way'],
  bad: ['border-bad text-bad', 'stopped'],
  none: ['border-line text-faint', 'to come'],
};

/** How far an application has come, in one line. */
export const Track = ({ stages }: { stages: readonly Stage[] }) => (
  <ol className="flex gap-1.5 font-medium text-xs">
    {stages.map(([name, tone]) => (
      <li key={name} className={`flex-1 border-t-4 pt-1.5 ${LOOKS[tone][0]}`}>
        {name}
        <span className="sr-only">, {LOOKS[tone][1]}</span>
      </li>
    ))}
  </ol>
);
