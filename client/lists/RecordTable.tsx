/*
 * Shows records as a table, with a column for each entry of cols and a last one for the actions
 * and the receipt. For each cell, cellOf decides what stands in it and cellLook how it is aligned
 * and coloured. RecordList cuts the rows to the page beforehand and supplies their keys, so
 * nothing is counted or remembered here.
 */
import type { ReactNode } from 'react';
import { CLASS } from '../frame/classes.ts';
import { StatusPill } from '../kit/Badge.tsx';
import { cx } from '../kit/cx.ts';
import { isDateKey, isMoneyKey, ledgerSide, movedSide, type RecordColumn, type Row } from '../kit/records.ts';
import { RowShareButton } from '../receipt/RowShareButton.tsx';
import { folded, hasReceipt, SideBadge, tintOf } from './recordParts.tsx';

interface Props {
  cols: RecordColumn[];
  rows: Row[];
  /**
   * The position counts within the rows given here, while RecordList subtracts it from the length
   * of the whole list. Without an id, the first of 50 rows gets 50, and still gets 50 as the
   * second of 51.
   */
  keyOf: (row: Row, at: number) => string | number;
  actions?: (row: Row) => ReactNode;
}

export function RecordTable({ cols, rows, keyOf, actions }: Props) {
  // Cells are keyed by field and heading together, so two columns may show the same field under
  // different headings. The sticky last cell inherits the row's background; without one, the cells
  // scrolled beneath it would show through.
  return (
    <div className={cx(CLASS.tableWrap, 'relative overflow-x-auto rounded-card bg-card shadow-card')}>
      <table className="w-full text-left text-dense">
        <thead>
          <tr className="border-line border-b text-faint text-sm">
            {cols.map((column) => (
              <th
                key={column.k + column.h}
                className={cx(
                  'whitespace-nowrap px-2 py-3 font-medium first:pl-4',
                  isMoneyKey(column.k) && 'text-right',
                )}
              >
                {column.h || <span className="sr-only">Actions</span>}
              </th>
            ))}
            <th>
              <span className="sr-only">Receipt</span>
            </th>
          </tr>
        </thead>
        <tbody>
          {rows.map((row, at) => (
            <tr key={keyOf(row, at)} className={`${tintOf(row)} border-line border-b last:border-0`}>
              {cols.map((column) => (
                <td key={column.k + column.h} className={cx('px-2 py-3 first:pl-4', cellLook(column.k, row))}>
                  {cellOf(column, row)}
                </td>
              ))}
              {/* In reach however wide the table is. */}
              <td className="sticky right-0 bg-inherit px-3 py-1.5">
                <span className="flex items-center justify-end gap-1">
                  {actions?.(row)}
                  {hasReceipt(row) && <RowShareButton row={row} cols={cols} label={false} />}
                </span>
              </td>
            </tr>
          ))}
        </tbody>
      </table>
    </div>
  );
}

function cellOf(column: RecordColumn, row: Row): ReactNode {
  // A column's own renderer goes before the badge.
  if (!column.r && column.k === 'type' && ledgerSide(row)) return <SideBadge row={row} />;
  const cell = column.r ? column.r(row) : String(row[column.k] ?? '');
  // Elements from a renderer stay as they are, but its text goes on through the steps below like
  // the field's own.
  if (typeof cell !== 'string') return cell;
  // An empty status leaves the cell empty instead of drawing a pill without a word.
  if (column.k === 'status' && cell) return <StatusPill s={cell} />;
  const text = folded(cell);
  // Up to 40 characters folded returns the very same string. A longer text comes back wrapped, and
  // the minimum width keeps its column from being squeezed.
  return text === cell ? cell : <div className="min-w-40">{text}</div>;
}

function cellLook(key: string, row: Row) {
  // False for other fields, so that only the amount is coloured, and only where the row has a
  // side.
  const side = key === 'amount' && movedSide(row);
  return cx(
    isMoneyKey(key) ? 'figures text-right' : 'tabular-nums',
    isDateKey(key) && 'whitespace-nowrap',
    key === 'amount' && 'font-semibold',
    side && (side === 'credit' ? 'text-ok' : 'text-bad'),
  );
}
