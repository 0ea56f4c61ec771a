/*
 * Draws rows as a list in which each column's `phone` decides where its cell goes: 'head' and
 * 'under' on the left, 'end' on the right, and those without a place in the part that unfolds.
 * `Lines` draws the frame, the tick for all rows and the waiting lines, and passes its props on to
 * a `Line` for each row. A press there either calls `onOpen` or toggles state that belongs to that
 * line alone.
 */
import { ChevronDown } from 'lucide-react';
import { useState } from 'react';
import { cx } from '../kit/cx.ts';
import { Facts } from '../kit/Facts.tsx';
import { Skeleton } from '../kit/Skeleton.tsx';
import { isOnRow, type RowsProps, Tick, WAITING_ROWS } from './rows.tsx';

/** The rows on a phone, two lines each. A tap opens the story, or unfolds the other columns and the buttons. */
export function Lines<Row>(props: RowsProps<Row>) {
  // Null `rows` means waiting and gives the skeletons, while an empty array gives an empty list.
  // `keys` may reach beyond `rows`: with 50 loaded and 20 drawn, the tick says "Select all 50" and
  // covers all 50.
  const { label, rows, keyOf, ticks, keys } = props;
  return (
    <div className="overflow-clip rounded-card bg-card text-dense shadow-card">
      {ticks && rows && (
        <div className="border-line border-b px-4 text-soft">
          <Tick ticks={ticks} of={keys} label={`Select all ${keys.length}`} />
        </div>
      )}
      <ul aria-label={label} aria-busy={!rows} className="divide-y divide-line">
        {rows?.map((row) => <Line key={keyOf(row)} {...props} row={row} />) ??
          WAITING_ROWS.map((line) => (
            <li key={line} className="grid gap-2 px-4 py-3.5">
              <Skeleton className="h-4 w-2/5" />
              <Skeleton className="h-3 w-3/5" />
            </li>
          ))}
      </ul>
    </div>
  );
}

function Line<Row>({ row, columns, keyOf, onOpen, opened, controls, ticks }: RowsProps<Row> & { row: Row }) {
  // The state hangs on the list key from `keyOf`, so a line stays unfolded when its row moves, and
  // folds again if the row leaves the list and returns.
  const [unfolded, setUnfolded] = useState(false);
  const key = keyOf(row);
  // Asking for `undefined` yields the columns that name no place, which are the ones to unfold. A
  // column with a `phone` that is not asked for below is not drawn.
  const at = (place: string | undefined) => columns.filter(({ phone }) => phone === place);
  const buttons = controls?.(row);
  // A line folds only where no story opens and there is something to unfold. Otherwise `press`
  // stays undefined, and the line gets neither a click handler nor the arrow button.
  const folds = !onOpen && (at(undefined).length > 0 || Boolean(buttons));
  const press = onOpen ? () => onOpen(row) : folds ? () => setUnfolded(!unfolded) : undefined;
  // `opened` is a string while `keyOf` may give a number, so 7 has to become '7' to match. The
  // ticks are asked for the key as it is.
  const isOpen = onOpen ? String(key) === opened : unfolded;
  // Unfolding alone does not tint the line; being opened or ticked does.
  return (
    <li className={cx('relative', (String(key) === opened || ticks?.keys.has(key)) && 'tint-chosen')}>
      {/* biome-ignore lint/a11y: the line holds links and fields, so its button stands beside them */}
      <div
        onClick={press && ((event) => isOnRow(event) && press())}
        className="flex min-h-14 items-center gap-2 py-2.5 pr-3 pl-4"
      >
        {ticks && <Tick ticks={ticks} of={[key]} label={<span className="sr-only">Select {key}</span>} />}
        <div className="flex min-w-0 flex-1 flex-wrap items-center gap-x-3 gap-y-1">
          <div className="min-w-0 flex-1 basis-28">
            {at('head').map(({ head, cell }) => (
              <div key={head} className="font-semibold">
                {cell(row)}
              </div>
            ))}
            <div className="dotted text-faint text-sm tabular-nums">
              {at('under').map(({ head, cell }) => (
                <span key={head} className="min-w-0 empty:hidden">
                  {cell(row)}
                </span>
              ))}
            </div>
          </div>
          <div className="ml-auto grid justify-items-end gap-1">
            {at('end').map(({ head, cell, figures }) => (
              <span key={head} className={figures ? 'figures font-semibold text-base' : ''}>
                {cell(row)}
              </span>
            ))}
          </div>
        </div>
        {press && (
          <button
            type="button"
            aria-expanded={isOpen}
            onClick={press}
            className="reach rounded-full text-faint"
          >
            <ChevronDown
              aria-hidden
              className={cx('size-4 transition', onOpen ? '-rotate-90' : unfolded && 'rotate-180')}
            />
            <span className="sr-only">Open</span>
          </button>
        )}
      </div>
      {(onOpen || unfolded) && (
        <div className="grid grid-cols-1 gap-1 px-4 pb-3 empty:hidden">
          {unfolded && <Facts rows={at(undefined).map(({ head, cell }) => [head, cell(row)])} />}
          {buttons && <div className="flex flex-wrap items-center gap-2">{buttons}</div>}
        </div>
      )}
    </li>
  );
}
