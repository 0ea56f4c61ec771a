/*
 * Shows the state of a print job as a headline, a line of advice and a drawing, with any error
 * below. It keeps no state: everything comes from the job that is passed in, and each new status
 * scrolls the box into view.
 */
import { useEffect, useRef } from 'react';
import { scrollBehavior } from '../../frame/motion.ts';
import { ErrorBox } from '../../kit/MessageBox.tsx';
import './printer.css';
import type { PrintJob } from './usePrintJob.ts';

/**
 * There is no entry for `idle`: the lookup happens only after the render has ruled that status
 * out.
 */
const HEADLINES = { sending: 'Sending to the printer...', done: 'Print sent!', fail: 'Could not print' };

/** What the printer is doing, for eyes and ears. */
export function PrintStatus({ status, told, error }: PrintJob) {
  const box = useRef<HTMLDivElement>(null);
  // Runs after the first render and when `status` changes, not when only `told` or `error` does.
  // With `nearest` the page moves just as far as needed, and not at all if the box is already in
  // view.
  useEffect(() => {
    if (status !== 'idle') box.current?.scrollIntoView({ behavior: scrollBehavior(), block: 'nearest' });
  }, [status]);

  // An empty or missing `told` falls back to the general sentence. The keys must match those of
  // `HEADLINES`, as one status picks from both.
  const lines = {
    sending: 'Keep the printer on and close to you',
    done: told || 'Please take your receipt from the printer',
    fail: 'See the reason below, then try again',
  };
  // The status element stays in the page while idle; having no content then, it is hidden by
  // `empty:hidden` and takes no gap in the grid.
  return (
    <div ref={box} className="grid scroll-mb-5 gap-3">
      <div role="status" className="empty:hidden">
        {status !== 'idle' && (
          <div className="flex items-center gap-4 overflow-hidden rounded-field bg-sunk p-4">
            <Drawing status={status} />
            <div className="min-w-0 flex-1">
              <p className="font-semibold">{HEADLINES[status]}</p>
              <p className="text-dense text-soft">{lines[status]}</p>
              {status === 'sending' && (
                <span aria-hidden className="mt-2.5 block h-1 overflow-hidden rounded-full bg-line">
                  <span className="printer-bar block h-full w-2/5 rounded-full bg-brand" />
                </span>
              )}
            </div>
          </div>
        )}
      </div>
      <ErrorBox msg={error} />
    </div>
  );
}

/** A small printer with paper coming out. */
const Drawing = ({ status }: { status: PrintJob['status'] }) => (
  <svg viewBox="0 0 56 64" className={`printer-${status} w-14 shrink-0`} aria-hidden="true">
    <defs>
      <clipPath id="printer-mouth">
        <rect x="0" y="27" width="56" height="37" />
      </clipPath>
    </defs>
    <rect x="4" y="8" width="48" height="27" rx="7" className="fill-ink" />
    <circle
      cx="43"
      cy="16"
      r="2.5"
      className={status === 'fail' ? 'fill-bad' : status === 'done' ? 'fill-ok' : 'fill-brand'}
    />
    <rect x="11" y="25" width="34" height="4" rx="2" className="fill-card" />
    <g clipPath="url(#printer-mouth)">
      <g className="printer-paper">
        <path
          d="M14 27h28v32l-3.5-3-3.5 3-3.5-3-3.5 3-3.5-3-3.5 3-3.5-3-3.5 3z"
          className="fill-white stroke-edge"
        />
        <path
          d="M19 35h18M19 41h18M19 47h11"
          className="stroke-edge"
          strokeWidth="2.5"
          strokeLinecap="round"
        />
      </g>
    </g>
  </svg>
);
