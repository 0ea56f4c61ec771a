import { RotateCw } from 'lucide-react';
import type { ReactNode } from 'react';
import { cx } from '../kit/cx.ts';
import { IconButton } from '../kit/IconButton.tsx';

/** One without a value is left out. */
export type Total = readonly [label: string, value: ReactNode];

interface Props {
  count: ReactNode;
  /** The chosen days, where their chips are out of sight. */
  days: string;
  totals: readonly Total[];
  tools: ReactNode;
  dimmed: string;
  reload: (() => void) | undefined;
}

/** What the filters find, counted and added up, and what can be done with all of it. */
export const Summary = ({ count, days, totals, tools, dimmed, reload }: Props) => (
  <div className={cx('flex min-h-9 items-center justify-between gap-2', Boolean(tools) && 'flex-wrap')}>
    <div
      className={`flex min-w-0 flex-wrap gap-x-4 text-sm tabular-nums wide:gap-x-6 wide:text-dense ${dimmed}`}
    >
      {days && <span className="font-semibold">{days}</span>}
      {count && <span className="text-soft">{count}</span>}
      {totals.map(
        ([label, value]) =>
          (value || value === 0) && (
            <span key={label}>
              <span className="text-faint">{label}</span> <b className="figures font-semibold">{value}</b>
            </span>
          ),
      )}
    </div>
    <div className="ml-auto flex max-w-full shrink-0 flex-wrap items-center justify-end gap-2 print:hidden">
      {tools}
      {reload && (
        <IconButton icon={RotateCw} label="Reload" onClick={reload} className="-my-1 -mr-2 text-soft" />
      )}
    </div>
  </div>
);
