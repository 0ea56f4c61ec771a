import { ChevronRight } from 'lucide-react';
import { memo, type ReactNode, useCallback, useRef } from 'react';
import { CLASS } from '../frame/classes.ts';
import { cx } from './cx.ts';
import { EmptyState } from './EmptyState.tsx';
import { Skeleton } from './Skeleton.tsx';
import { useNarrow } from './useMedia.ts';

export interface DataColumn<T> {
  head: string;
  cell: (row: T) => ReactNode;
  /** Figures stand at the right, so that they can be compared. */
  figures?: boolean;
  /** Takes the room that the others leave, and is cut off where that is too little. */
  fills?: boolean;
  /** Its place in the two lines that a row has on a phone; other columns wait in the row's story. */
  phone?: 'head' | 'under' | 'end';
}

interface Props<T> {
  /** What the rows are, for a screen reader. */
  label: string;
  /** Best the same list each time: other columns draw every row again. */
  columns: readonly DataColumn<T>[];
  /** Null while they load. */
  rows: readonly T[] | null;
  keyOf: (row: T) => string | number;
  onOpen?: (row: T) => void;
  /** The key of the row whose story is open. */
  opened?: string | number | null;
  empty?: string;
}

/** The operator's dense list: a line for each row, and a row opens its story (`WithStory`). */
export function DataTable<T>(props: Props<T>) {
  const narrow = useNarrow();
  if (props.rows && !props.rows.length) return <EmptyState title={props.empty ?? 'Nothing here'} />;
  return (
    <div
      className={cx(
        CLASS.tableWrap,
        'relative overflow-x-auto overflow-y-hidden rounded-card bg-card shadow-card',
      )}
    >
      {narrow ? <Lines {...props} /> : <Table {...props} />}
    </div>
  );
}

function Table<T>({ label, columns, rows, keyOf, onOpen, opened }: Props<T>) {
  // One function for all rows and for as long as the list stands, so that only changed rows are drawn again.
  const newest = useRef(onOpen);
  newest.current = onOpen;
  const open = useCallback((row: T) => newest.current?.(row), []);
  return (
    <table aria-label={label} aria-busy={!rows} className="w-full text-left text-dense">
      <thead className="text-faint text-sm">
        <tr>
          {columns.map(({ head, figures }) => (
            <th
              key={head}
              className={cx('whitespace-nowrap px-3 py-3 font-medium first:pl-4', figures && 'text-right')}
            >
              {head}
            </th>
          ))}
          {onOpen && (
            <th className="w-11">
              <span className="sr-only">Open</span>
            </th>
          )}
        </tr>
      </thead>
      <tbody className="divide-y divide-line border-line border-t">
        {rows?.map((row) => {
          const key = keyOf(row);
          return (
            <TableRow
              key={key}
              row={row}
              columns={columns as readonly DataColumn<unknown>[]}
              opened={key === opened}
              onOpen={onOpen && (open as (row: unknown) => void)}
            />
          );
        }) ??
          Array.from({ length: 6 }, (_, at) => (
            <tr key={at}>
              {columns.map(({ head }) => (
                <td key={head} className="h-11 px-3 first:pl-4">
                  <Skeleton className="h-4 w-4/5" />
                </td>
              ))}
            </tr>
          ))}
      </tbody>
    </table>
  );
}

interface RowProps {
  row: unknown;
  columns: readonly DataColumn<unknown>[];
  opened: boolean;
  onOpen: ((row: unknown) => void) | undefined;
}

/** The chevron is the button; the rest of the line only makes it easier to hit. */
const TableRow = memo(({ row, columns, opened, onOpen }: RowProps) => (
  <tr
    onClick={onOpen && (() => onOpen(row))}
    className={cx('transition', onOpen && 'cursor-pointer hover:bg-sunk', opened && 'bg-brand-tint/50!')}
  >
    {columns.map(({ head, cell, figures, fills }) => (
      <td
        key={head}
        className={cx(
          'h-11 px-3 py-1.5 tabular-nums first:pl-4',
          figures && 'figures text-right font-semibold',
          fills && 'w-full min-w-28 max-w-0 truncate',
        )}
      >
        {cell(row)}
      </td>
    ))}
    {onOpen && (
      <td className="pr-3 text-right">
        <button type="button" aria-expanded={opened} className="reach rounded-full align-middle text-soft">
          <ChevronRight aria-hidden className="size-5" />
          <span className="sr-only">Open</span>
        </button>
      </td>
    )}
  </tr>
));

function Lines<T>({ label, columns, rows, keyOf, onOpen, opened }: Props<T>) {
  const at = (place: DataColumn<T>['phone']) => columns.filter(({ phone }) => phone === place);
  return (
    <ul aria-label={label} aria-busy={!rows} className="divide-y divide-line text-dense">
      {rows?.map((row) => {
        const key = keyOf(row);
        const line = (
          <>
            <span className="min-w-0 flex-1 basis-28">
              {at('head').map(({ head, cell }) => (
                <span key={head} className="block font-semibold">
                  {cell(row)}
                </span>
              ))}
              <span className="dotted text-faint text-sm tabular-nums">
                {at('under').map(({ head, cell }) => (
                  <span key={head}>{cell(row)}</span>
                ))}
              </span>
            </span>
            <span className="ml-auto grid justify-items-end gap-1">
              {at('end').map(({ head, cell, figures }) => (
                <span key={head} className={figures ? 'figures font-semibold text-base' : ''}>
                  {cell(row)}
                </span>
              ))}
            </span>
          </>
        );
        const look = cx(
          'flex min-h-14 w-full flex-wrap items-center gap-x-3 gap-y-1 px-4 py-3 text-left',
          key === opened && 'bg-brand-tint/50',
        );
        return (
          <li key={key}>
            {onOpen ? (
              <button type="button" onClick={() => onOpen(row)} className={look}>
                {line}
              </button>
            ) : (
              <div className={look}>{line}</div>
            )}
          </li>
        );
      }) ??
        Array.from({ length: 6 }, (_, line) => (
          <li key={line} className="grid gap-2 px-4 py-3.5">
            <Skeleton className="h-4 w-2/5" />
            <Skeleton className="h-3 w-3/5" />
          </li>
        ))}
    </ul>
  );
}
