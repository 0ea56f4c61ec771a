import type { ReactNode } from 'react';
import { cx } from '../kit/cx.ts';

type Tile = readonly [label: string, value: ReactNode, note?: string, warns?: boolean];

/** A few figures in one row, which scrolls sideways on a phone so that the list below stays in sight. */
export const Tiles = ({ tiles }: { tiles: readonly Tile[] }) => (
  <dl tabIndex={0} className="scroll-strip -m-1 flex gap-2 p-1 wide:flex-wrap">
    {tiles.map(([label, value, note, warns]) => (
      <div
        key={label}
        className={cx(
          'flex-1 whitespace-nowrap rounded-card px-4 py-2.5 shadow-card',
          warns ? 'bg-wait-tint' : 'bg-card',
        )}
      >
        <dt className="text-sm text-soft">{label}</dt>
        <dd className={cx('figures font-semibold text-xl', warns && 'text-wait')}>{value}</dd>
        {note && <dd className="text-soft text-xs">{note}</dd>}
      </div>
    ))}
  </dl>
);
