/*
 * Draws rows as a table that measures itself against the element around it. `useFit` reports two
 * things: `cramped`, on which `Table` drops the minor columns, and `tooWide`, on which the wrapper
 * begins to scroll. Dropping columns changes the width and so brings a new measurement, which is
 * why the hook remembers the width that the full table wanted. Rows that are null give skeleton
 * lines under the real head.
 */
import { ChevronRight } from 'lucide-react';
import { useLayoutEffect, useRef, useState } from 'react';
import { CLASS } from '../frame/classes.ts';
import { cx } from '../kit/cx.ts';
import { Skeleton } from '../kit/Skeleton.tsx';
import { isOnRow, type RowsProps, Tick, WAITING_ROWS } from './rows.tsx';

/** Where the columns want more than their place, the minor ones give way; where that is not enough, the table scrolls. */
function useFit() {
  const table = useRef<HTMLTableElement>(null);
  // `wanted` is 0 while no lack of room is known. 0 < 0 is false, so the first render has all the
  // columns and can be measured in full.
  const [{ place, wanted, tooWide }, setFit] = useState({ place: 0, wanted: 0, tooWide: false });
  useLayoutEffect(() => {
    const inner = table.current!;
    // The place is read from the direct parent, so the table has to remain the immediate child of
    // the wrapper.
    const outer = inner.parentElement!;
    // An observer also reports once when it starts to observe, so the first measurement needs no
    // resize.
    const sizes = new ResizeObserver(() =>
      setFit((before) => {
        const [place, width] = [outer.offsetWidth, inner.offsetWidth];
        // One pixel of difference is let pass: in a place of 800 a table of 801 fits and one of
        // 802 does not.
        const tooWide = width > place + 1;
        // Without its minor columns the table does not tell how much it wants with them.
        const known = before.place < before.wanted;
        // A table of 950 in a place of 800 sets `wanted` to 950 and loses its minor columns. It
        // may then measure 800, but 800 < 950 keeps the 950. Once the place grows to 960 the
        // columns return, and the next measurement starts afresh. Taking the smaller width as
        // `wanted` would bring the columns back at once, and the table would flip to and fro.
        return { place, tooWide, wanted: known ? before.wanted : tooWide ? width : 0 };
      }),
    );
    // Both are watched: the wrapper changes with the window, the table also with its columns and
    // contents.
    sizes.observe(inner);
    sizes.observe(outer);
    return () => sizes.disconnect();
  }, []);
  return { table, tooWide, cramped: place < wanted };
}

/**
 * The `z-2` keeps the head above the sticky end cells, which come later in the document and would
 * otherwise be painted over it.
 */
const HEAD =
  'sticky top-0 z-2 h-11 whitespace-nowrap bg-card px-3 font-medium shadow-[inset_0_-1px_var(--line)] first:pl-4 @max-5xl/table:not-first:px-2';

/** A line for each row. Its head stays in sight: at the window's top, or at its own where it has to scroll sideways. */
export function Table<Row>(props: RowsProps<Row>) {
  const { label, rows, keyOf, onOpen, opened, controls, ticks, keys } = props;
  const { table, tooWide, cramped } = useFit();
  // Even with the minor columns gone the table can be too wide; `tooWide` then stays true and it
  // scrolls.
  const columns = props.columns.filter(({ minor }) => !(minor && cramped));
  // The head and the rows both go by this, so that the end column has a heading wherever it has
  // cells.
  const hasEnd = Boolean(controls || onOpen);
  // `overflow-clip` makes no scroll container, so the sticky head holds to the window;
  // `overflow-auto` makes one, and the head holds to the wrapper. The tab stop lets the keyboard
  // scroll it sideways.
  return (
    <div
      tabIndex={tooWide ? 0 : undefined}
      className={cx(
        CLASS.tableWrap,
        '@container/table relative isolate rounded-card bg-card shadow-card',
        tooWide ? 'scroll-thin max-h-[85dvh] overflow-auto print:max-h-none' : 'overflow-clip',
      )}
    >
      <table ref={table} aria-label={label} aria-busy={!rows} className="w-full text-left text-dense">
        <thead className="text-faint text-sm">
          <tr>
            {ticks && (
              <th className={cx(HEAD, 'w-10 pr-0!')}>
                <Tick
                  ticks={ticks}
                  of={keys}
                  label={<span className="sr-only">Select all {keys.length}</span>}
                />
              </th>
            )}
            {columns.map(({ head, figures }) => (
              <th key={head} className={cx(HEAD, figures && 'text-right')}>
                {head}
              </th>
            ))}
            {hasEnd && (
              <th className={cx(HEAD, 'w-11')}>
                <span className="sr-only">Actions</span>
              </th>
            )}
          </tr>
        </thead>
        <tbody className="divide-y divide-line">
          {rows?.map((row) => {
            // Ticks are looked up by this key as it is, while `opened` is compared with its
            // string.
            const key = keyOf(row);
            const isOpen = String(key) === opened;
            // The sticky end cell inherits the row's background, so a row without one would let
            // the cells that scroll beneath it show through.
            return (
              <tr
                key={key}
                onClick={onOpen && ((event) => isOnRow(event) && onOpen(row))}
                className={cx(
                  'scroll-mt-12 transition',
                  isOpen || ticks?.keys.has(key) ? 'tint-chosen' : cx('bg-card', onOpen && 'hover:bg-sunk'),
                  onOpen && 'cursor-pointer',
                )}
              >
                {ticks && (
                  <td className="pl-4">
                    <Tick ticks={ticks} of={[key]} label={<span className="sr-only">Select {key}</span>} />
                  </td>
                )}
                {columns.map(({ head, cell, figures, fills }) => (
                  <td
                    key={head}
                    className={cx(
                      'h-11 px-3 py-1.5 tabular-nums first:pl-4 @max-5xl/table:not-first:px-2',
                      figures && 'figures text-right font-semibold',
                      fills && 'w-full min-w-32 max-w-0 truncate',
                    )}
                  >
                    {cell(row)}
                  </td>
                ))}
                {hasEnd && (
                  // In reach however wide the table is.
                  <td
                    className={cx(
                      'sticky right-0 bg-inherit pr-3',
                      tooWide && 'pl-3 shadow-[-1px_0_var(--line)]',
                    )}
                  >
                    <div className="flex items-center justify-end gap-1.5 whitespace-nowrap">
                      {controls?.(row)}
                      {onOpen && (
                        <button
                          type="button"
                          data-opens
                          aria-expanded={isOpen}
                          onClick={() => onOpen(row)}
                          className="reach ml-2 rounded-full text-soft first:ml-0"
                        >
                          <ChevronRight aria-hidden className="size-5" />
                          <span className="sr-only">Open</span>
                        </button>
                      )}
                    </div>
                  </td>
                )}
              </tr>
            );
          }) ??
            WAITING_ROWS.map((line) => (
              <tr key={line}>
                {ticks && <td />}
                {columns.map(({ head }) => (
                  <td key={head} className="h-11 px-3 first:pl-4">
                    <Skeleton className="h-4 w-4/5" />
                  </td>
                ))}
              </tr>
            ))}
        </tbody>
      </table>
    </div>
  );
}
