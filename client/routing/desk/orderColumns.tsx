/*
 * Describes the columns of the order list, each with its heading, its place on a phone and, where
 * the bare field is not enough, its cell. Status stacks the order's state and its dispute, if
 * there is one.
 */
import type { DeskOrder } from '../../../contract/order-desk.ts';
import { Badge, StatusPill } from '../../kit/Badge.tsx';
import { cx } from '../../kit/cx.ts';
import { formatFigure } from '../../kit/format.ts';
import { GroupedNumber } from '../../kit/GroupedNumber.tsx';
import { type Column, Who } from '../../office/columns.tsx';
import { DISPUTES } from './orderWords.ts';

/**
 * A dispute value without an entry in DISPUTES gets no badge. Only an open dispute, "Yes", is
 * coloured as waiting; a decided one stays neutral.
 */
const Status = ({ status, is_dispute }: DeskOrder) => (
  <span
    className={cx(
      'inline-flex flex-col items-end gap-1 wide:items-start',
      // The longer words would take the room of the names.
      is_dispute === 'Yes' && '@3xl/table:flex-row',
    )}
  >
    <StatusPill s={status} />
    {DISPUTES[is_dispute] && (
      <Badge tone={is_dispute === 'Yes' ? 'wait' : 'none'}>{DISPUTES[is_dispute]}</Badge>
    )}
  </span>
);

/**
 * For staff the last entry is false and not a column, so whoever walks through this list has to
 * skip it.
 */
export const orderColumns = (admin: boolean): (Column<DeskOrder> | false)[] => [
  { head: 'Time', key: 'date_time', phone: 'under' },
  {
    head: 'User',
    phone: 'head',
    fills: true,
    // Two fields of the order share this cell, so the column has no key of its own.
    cell: (order) => <Who name={order.owner_name} username={order.username} />,
  },
  { head: 'Number', key: 'number', phone: 'under', cell: ({ number }) => <GroupedNumber number={number} /> },
  {
    head: 'Operator',
    key: 'operator',
    phone: 'under',
    minor: true,
    cell: ({ operator }) => <span className="wide:block wide:max-w-40 wide:truncate">{operator}</span>,
  },
  { head: 'Amount', phone: 'end', figures: true, cell: ({ amount }) => formatFigure(amount) },
  { head: 'Status', phone: 'end', cell: Status },
  // Staff are not told who the provider is.
  admin && {
    head: 'Provider',
    minor: true,
    cell: ({ api_name }) => <span className="block max-w-36 truncate text-soft">{api_name}</span>,
  },
];
