import type { ReactNode } from 'react';
import { StatusPill } from '../kit/Badge.tsx';
import { listDate } from '../kit/dates.ts';
import { personName } from '../kit/people.ts';
import { cellText, isBlank, isDateKey, isMoneyKey } from '../kit/records.ts';
import { RowShareButton } from '../receipt/RowShareButton.tsx';

export interface Column<Row> {
  head: string;
  /** The row's key. Without `cell` it says how the value reads: money, a time, a status or text. */
  key?: keyof Row & string;
  cell?: (row: Row) => ReactNode;
  /** Stands at the right, so that figures can be compared. Money does by itself. */
  figures?: boolean;
  /** Takes the room that the others leave, and is cut off where that is too little. */
  fills?: boolean;
  /** Its place in a row's two lines on a phone; other columns wait until the row is opened. */
  phone?: 'head' | 'under' | 'end';
  /** Gives way while a story stands beside the list, and where the columns have too little room. */
  minor?: boolean;
}

export type DrawnColumn<Row> = Column<Row> & { cell: (row: Row) => ReactNode };

const isStatus = (key = '') => /(^|_)status$|^state$/.test(key);
const isTime = (key = '') => isDateKey(key) || key.endsWith('_at');

/** In a table that is short of room the clock goes under the day, and on a phone where both find none beside the amount. */
function Time({ value }: { value: unknown }) {
  const [day, ...clock] = listDate(value).split(', ');
  return (
    <span className="text-soft *:whitespace-nowrap @2xl/table:whitespace-nowrap">
      <span>
        {day}
        {clock.length > 0 && ','}
      </span>{' '}
      <span className="@max-2xl/table:block">{clock.join(', ')}</span>
    </span>
  );
}

function plainCell(key: string, value: unknown): ReactNode {
  if (isBlank(value)) return '';
  if (isStatus(key)) return <StatusPill s={value} />;
  if (isTime(key)) return <Time value={value} />;
  if (key === 'owner_name') return personName(String(value));
  const text = cellText(key, value);
  // A remark of some sentences must not push the other columns off the screen.
  return text.length > 40 ? <span className="wrap-anywhere wide:block wide:min-w-48">{text}</span> : text;
}

/** Where no column names its place on a phone: amount and status at the end, the first other one above the time. */
function placesOf<Row>(columns: readonly Column<Row>[]): Column<Row>['phone'][] {
  if (columns.some(({ phone }) => phone)) return columns.map(({ phone }) => phone);
  const amount = columns.find(({ key }) => key === 'amount') ?? columns.find(({ figures }) => figures);
  const status = columns.find(({ key }) => isStatus(key));
  const time = columns.find(({ key }) => isTime(key));
  const [title, second] = columns.filter((one) => ![amount, status, time].includes(one) && one.key !== 'id');
  return columns.map((column) => {
    if (column === amount || column === status) return 'end';
    if (column === time || column === second) return 'under';
    return column === title ? 'head' : undefined;
  });
}

export function drawnColumns<Row>(columns: readonly Column<Row>[]): DrawnColumn<Row>[] {
  const places = placesOf(columns);
  return columns.map(({ key, cell, figures, ...column }, at) => ({
    ...column,
    key,
    phone: places[at],
    figures: figures ?? (key !== undefined && isMoneyKey(key)),
    cell: cell ?? ((row) => key && plainCell(key, row[key])),
  }));
}

/** For a row with an amount or a status. Its receipt lists the columns that name a key. */
export function receiptButton<Row>(row: Row, columns: readonly (Column<Row> | false)[], label: boolean) {
  const record = row as Record<string, unknown>;
  if (isBlank(record.amount) && isBlank(record.status)) return null;
  const cols = columns.flatMap((column) =>
    column !== false && column.key ? [{ k: column.key, h: column.head }] : [],
  );
  return <RowShareButton row={record} cols={cols} label={label} />;
}

/** A person as the office reads one: the name, and the user name that is never cut. */
export const Who = ({ name, username }: { name?: string | null; username?: string | null }) => (
  <span className="flex flex-wrap items-baseline gap-x-1.5">
    <b className="max-w-full truncate font-semibold">{personName(name) || username || '?'}</b>{' '}
    {name && <span className="font-normal text-faint">{username}</span>}
  </span>
);
