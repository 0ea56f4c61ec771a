import { parsed } from '../../frame/storage.ts';
import { flattenJson } from '../../kit/json.ts';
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

export type StoredEntry = Omit<Entry, 'changes' | 'operators'> & { data: string | null };

/** What was changed stands in the log as JSON. The values of a list come under one label. */
function changesOf(data: unknown): Entry['changes'] {
  const changes = new Map<string, string>();
  for (const [label, value] of flattenJson(data))
    changes.set(label, changes.has(label) ? `${changes.get(label)}, ${value}` : value);
  return [...changes];
}

export const entryOf = ({ data, ...entry }: StoredEntry): Entry => {
  const { operators = [], ...changed } = (parsed(data) ?? {}) as { operators?: number[] };
  return { ...entry, changes: changesOf(changed), operators };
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
    cell: ({ detail }) => (
      <span className="wrap-anywhere block text-right wide:max-w-44 wide:truncate wide:text-left">
        {detail}
      </span>
    ),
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
