import type { DataColumn } from '../../kit/DataTable.tsx';
import { dateText } from '../../kit/format.ts';

export type Entry = {
  id: number;
  date_time: string;
  username: string;
  /** "v:" stands before what was only looked at. */
  action: string;
  /** Whom or what it was done to. */
  detail: string;
  changes: [label: string, value: string][];
  ip: string;
};

export const entryColumns: readonly DataColumn<Entry>[] = [
  {
    head: 'Time',
    phone: 'under',
    cell: ({ date_time }) => <span className="whitespace-nowrap text-soft">{dateText(date_time)}</span>,
  },
  { head: 'User', phone: 'under', cell: ({ username }) => username },
  { head: 'Action', phone: 'head', cell: ({ action }) => <b className="font-semibold">{action}</b> },
  {
    head: 'Detail',
    phone: 'end',
    cell: ({ detail }) => <span className="block max-w-40 truncate">{detail}</span>,
  },
  {
    head: 'Data',
    cell: ({ changes }) => (
      <span className="block max-w-56 truncate text-soft">
        {changes.map(([label, value]) => `${label}: ${value}`).join(', ')}
      </span>
    ),
  },
];
