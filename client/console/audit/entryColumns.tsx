import type { DataColumn } from '../../kit/DataTable.tsx';
import { dateText } from '../../kit/format.ts';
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

type Column = DataColumn<Entry>;

const TIME: Column = {
  head: 'Time',
  phone: 'under',
  cell: ({ date_time }) => <span className="whitespace-nowrap text-soft">{dateText(date_time)}</span>,
};
const USER: Column = { head: 'User', phone: 'under', cell: ({ username }) => username };
const ACTION: Column = {
  head: 'Action',
  phone: 'head',
  cell: ({ action }) => <b className="font-semibold wide:whitespace-nowrap">{actionWords(action)}</b>,
};
const DETAIL: Column = {
  head: 'Detail',
  phone: 'end',
  cell: ({ detail }) => <span className="block max-w-40 truncate">{detail}</span>,
};
const DATA: Column = {
  head: 'Data',
  fills: true,
  cell: ({ changes }) => (
    <span className="text-soft">{changes.map(([label, value]) => `${label}: ${value}`).join(', ')}</span>
  ),
};

const SHORT = [TIME, USER, ACTION, { ...DETAIL, fills: true }];
const WHOLE = [TIME, USER, ACTION, DETAIL, DATA];

/** What was changed stands whole in an entry's story. */
export const entryColumns = (besideStory: boolean): readonly Column[] => (besideStory ? SHORT : WHOLE);
