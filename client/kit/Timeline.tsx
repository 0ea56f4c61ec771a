/*
 * Draws a list of steps in the order given, joined by a line that stops at the last one. Each dot
 * is coloured by its step's tone, filled for what has happened and hollow for what is ahead.
 */
import type { ReactNode } from 'react';
import type { Tone } from './records.ts';

interface TimelineStep {
  title: ReactNode;
  note?: ReactNode;
  tone?: Tone;
  /** Has not happened yet. */
  ahead?: boolean;
}

const DOTS: Record<Tone, string> = {
  ok: 'border-brand bg-brand',
  none: 'border-brand bg-brand',
  wait: 'border-wait bg-wait',
  bad: 'border-bad bg-bad',
};
/**
 * Only borders, since the dot is filled with the card's colour. A step without a tone counts as
 * `none`: grey while ahead, the brand's colour once it has happened.
 */
const AHEAD: Record<Tone, string> = {
  ok: 'border-brand',
  none: 'border-edge',
  wait: 'border-wait',
  bad: 'border-bad',
};

/** What happened to an order, oldest first. */
export function Timeline({ steps }: { steps: readonly TimelineStep[] }) {
  return (
    <ol className="text-dense">
      {steps.map(({ title, note, tone = 'none', ahead }, at) => (
        <li
          key={at}
          className="relative pb-5 pl-6 before:absolute before:top-2 before:-bottom-2 before:left-[5px] before:w-0.5 before:bg-line last:pb-0 last:before:hidden"
        >
          <span
            aria-hidden
            className={`absolute top-1 left-0 size-3 rounded-full border-2 ${ahead ? `bg-card ${AHEAD[tone]}` : DOTS[tone]}`}
          />
          <p className="font-semibold">{title}</p>
          {note && <p className="text-faint text-sm tabular-nums">{note}</p>}
        </li>
      ))}
    </ol>
  );
}
