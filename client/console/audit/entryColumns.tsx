import type { Column } from '../../office/columns.tsx';
import { actionWords } from './actionWords.ts';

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
  /** Those that were changed together. */
  operators: readonly number[];
};

export const ENTRY_COLUMNS: Column<Entry>[] = [
  { head: 'Time', key: 'date_time', phone: 'under' },
  { head: 'User', key: 'username', phone: 'under' },
  {
    head: 'Action',
    phone: 'head',
    cell: ({ action }) => <b className="block font-semibold wide:min-w-36">{actionWords(action)}</b>,
  },
  {
    head: 'Detail',
    phone: 'end',
    cell: ({ detail }) => <span className="block max-w-36 truncate">{detail}</span>,
  },
  {
    head: 'Data',
    fills: true,
    minor: true,
    cell: ({ changes }) => (
      <span className="text-soft">{changes.map(([label, value]) => `${label}: ${value}`).join(', ')}</span>
    ),
  },
];
