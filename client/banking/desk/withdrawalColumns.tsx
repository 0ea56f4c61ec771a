/*
 * Describes the columns of three withdrawal tables: single withdrawals, sums by user and sums by
 * day. Builders for counts, days, money and small print each return a column with its head, key
 * and cell, and VIEWS arranges them under the keys of the report. Each value has a column of its
 * own here, and every column names the field it shows.
 */
import { formatMoney } from '../../kit/format.ts';
import { formatDocDate } from '../../kit/loose-date.ts';
import type { Row } from '../../kit/records.ts';
import { type Column, Who } from '../../office/columns.tsx';

/**
 * With phone set, the lower-case head follows the figure on narrow screens only: count('Success',
 * 'ok', 'under') with ok = 7 reads "7 success" there and "7" on a wide one.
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
 * The key is passed in because it names the field with the day, while the head is the same for all
 * uses.
 */
export const day = (key: string): Column<Row> => ({
  head: 'Date',
  key,
  phone: 'head',
  fills: true,
  cell: (row) => formatDocDate(row[key]),
});

/**
 * Formatting happens in the cell, so row[key] itself stays the figure that the service sent.
 */
export const rupees = (head: string, key: string, phone?: 'end'): Column<Row> => ({
  head,
  key,
  figures: true,
  phone,
  cell: (row) => formatMoney(row[key]),
});

/**
 * Shared by the rows and by_user views, so both need owner_name and username in their rows; the
 * key names only the second.
 */
const SHOP: Column<Row> = {
  head: 'Shop',
  key: 'username',
  phone: 'head',
  cell: ({ owner_name, username }) => <Who name={owner_name} username={username} />,
};

/**
 * For long references and notes, which are set smaller and softer so that they take less room and
 * do not compete with the amounts.
 */
const small = (head: string, key: string): Column<Row> => ({
  head,
  key,
  cell: (row) => <span className="text-soft text-xs">{row[key]}</span>,
});

/** The three ways to look at the same withdrawals, by their keys in the report. */
export const VIEWS = {
  rows: {
    label: 'Every withdrawal',
    empty: 'No withdrawals for these filters.',
    step: 25,
    columns: [
      { head: 'Date', key: 'created_at', phone: 'under' },
      SHOP,
      { head: 'Customer', key: 'customer_mobile', phone: 'under' },
      rupees('Amount', 'amount', 'end'),
      rupees('Pay2New pool', 'pool'),
      rupees('Shop commission', 'commission'),
      small('Request', 'request_id'),
      small('Pay2New order', 'p2n_order_id'),
      small('Note', 'remark'),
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
