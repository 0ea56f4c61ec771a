import { formatCount } from '../../kit/format.ts';
import type { Row } from '../../kit/records.ts';
import { inWords } from '../../kit/words.ts';
import type { Column } from '../../office/columns.tsx';

export const count = (head: string, key: string): Column<Row> => ({
  head,
  figures: true,
  cell: (row) => formatCount(row[key]),
});

/** The one count that a phone shows under a row's name, where no header says what it counts. */
export const mainCount = (head: string, key: string, thing: string): Column<Row> => ({
  ...count(head, key),
  phone: 'under',
  cell: (row) => (
    <>
      {formatCount(row[key])}
      <span className="wide:hidden"> {row[key] === 1 ? thing : `${thing}s`}</span>
    </>
  ),
});

export const USER_TYPE: Column<Row> = { head: 'Type', cell: ({ usertype }) => inWords(usertype) };

export const DAYS = [{ kind: 'days', label: 'Days' }] as const;
