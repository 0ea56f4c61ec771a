/*
 * Describes the columns of the withdrawal tables and turns the same rows into CSV text. Small
 * builders make the columns that recur, and VIEWS puts them together under the keys by which the
 * report names its arrays. On screen the rows view merges several values into one cell, so its
 * file takes the columns from IN_FILE instead. The two summary views have one value per column,
 * and viewAsCsv reuses their heads and keys.
 */
import type { ReactNode } from 'react';
import { csvText } from '../../../contract/csv.ts';
import { dotted } from '../../kit/dotted.ts';
import { dateText, formatMoney } from '../../kit/format.ts';
import { formatDocDate } from '../../kit/loose-date.ts';
import type { Row } from '../../kit/records.ts';
import { type Column, Who } from '../../office/columns.tsx';

/**
 * A column of plain numbers. Given phone, the cell also carries the head in lower case, hidden on
 * wide screens: count('Requests', 'n', 'under') with n = 12 reads "12 requests" on a phone and
 * "12" on a desk.
 */
export const count = (head: string, key: string, phone?: 'under'): Column<Row> => ({
  head,
  key,
  figures: true,
  phone,
  cell: (row) => (
    <>
      {row[key]}
      {phone && <span className="wide:hidden"> {head.toLowerCase()}</span>}
    </>
  ),
});

/**
 * The head is fixed to Date, and the key says which field holds the day. The value is formatted
 * for the screen only; the CSV takes row[key] as it came.
 */
export const day = (key: string): Column<Row> => ({
  head: 'Date',
  key,
  phone: 'head',
  fills: true,
  cell: (row) => formatDocDate(row[key]),
});

/**
 * Money is formatted in the cell alone, so the key still leads to the bare figure, which is what
 * viewAsCsv writes.
 */
export const rupees = (head: string, key: string, phone?: 'end'): Column<Row> => ({
  head,
  key,
  figures: true,
  phone,
  cell: (row) => formatMoney(row[key]),
});

/**
 * The cell shows name and username together, but the key is username, so a by_user file holds just
 * the username under Shop. IN_FILE gives the name a column of its own.
 */
const SHOP: Column<Row> = {
  head: 'Shop',
  key: 'username',
  phone: 'head',
  cell: ({ owner_name, username }) => <Who name={owner_name} username={username} />,
};

/** Two values in one column: a row of ten would not fit a desk's screen. */
export const stacked = (upper: ReactNode, lower: ReactNode) => (
  <>
    {upper} <span className="block text-soft text-xs">{lower}</span>
  </>
);

/** A file has room for each value by itself. */
const IN_FILE = {
  Date: 'created_at',
  Shop: 'username',
  Name: 'owner_name',
  Customer: 'customer_mobile',
  Amount: 'amount',
  'Pay2New pool': 'pool',
  'Shop commission': 'commission',
  Request: 'request_id',
  'Pay2New order': 'p2n_order_id',
  Note: 'remark',
  Status: 'status',
};

/** The three ways to look at the same withdrawals, by their keys in the report. */
export const VIEWS = {
  rows: {
    label: 'Every withdrawal',
    empty: 'No withdrawals for these filters.',
    step: 25,
    columns: [
      {
        head: 'Date',
        phone: 'under',
        cell: (row) => <span className="wide:block wide:w-23">{dateText(row.created_at)}</span>,
      },
      SHOP,
      { head: 'Customer', key: 'customer_mobile', phone: 'under' },
      rupees('Amount', 'amount', 'end'),
      {
        head: 'Commission',
        figures: true,
        // Without a key this column has no single field behind it. That does no harm to the file,
        // because the rows view is exported through IN_FILE, where pool and commission stand
        // apart.
        cell: (row) => stacked(formatMoney(row.commission), `pool ${formatMoney(row.pool)}`),
      },
      {
        head: 'Request, order, note',
        // A remark that only repeats the status would say the same thing twice in a row: with both
        // 'Failed', the comparison yields false and dotted gets false in place of the text.
        cell: ({ request_id, p2n_order_id, remark, status }) =>
          stacked(request_id, dotted(p2n_order_id, remark !== status && remark)),
      },
      { head: 'Status', key: 'status', phone: 'end' },
    ] as Column<Row>[],
  },
  by_user: {
    label: 'User-wise',
    empty: 'No withdrawals.',
    step: 25,
    columns: [
      SHOP,
      count('Requests', 'n', 'under'),
      count('Success', 'ok', 'under'),
      count('Pending', 'pending'),
      count('Failed', 'failed'),
      rupees('Cash paid', 'amount', 'end'),
      rupees('Commission', 'commission'),
      { head: 'Last withdrawal', key: 'last_at' },
    ] as Column<Row>[],
  },
  by_day: {
    label: 'Date-wise',
    empty: 'No withdrawals.',
    step: 31,
    columns: [
      day('day'),
      count('Requests', 'n', 'under'),
      count('Success', 'ok', 'under'),
      rupees('Cash paid', 'amount', 'end'),
      rupees('Commission', 'commission'),
    ],
  },
};

/**
 * Rows must belong to the view that is named, since the columns are looked up by its key. Values
 * are written raw, without the formatting of the cells.
 */
export function viewAsCsv(view: keyof typeof VIEWS, rows: Row[]): string {
  // Both branches yield pairs of head and key. The as const keeps each pair a tuple, and the
  // default '' satisfies columns that declare no key.
  const columns =
    view === 'rows'
      ? Object.entries(IN_FILE)
      : VIEWS[view].columns.map(({ head, key = '' }) => [head, key] as const);
  // Only null and undefined turn into an empty cell; a count of 0 is kept as 0, which || would
  // have lost.
  return csvText(
    rows,
    columns.map(([head, key]) => [head, (row: Row) => row[key] ?? '']),
  );
}
