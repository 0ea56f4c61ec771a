import { formatCount } from '../../kit/format.ts';
import type { Row } from '../../kit/records.ts';
import { inWords } from '../../kit/words.ts';
import type { Column } from '../../office/columns.tsx';

export const count = (head: string, key: string): Column<Row> => ({
  head,
  figures: true,
  cell: (row) => formatCount(row[key]),
});

export const USER_TYPE: Column<Row> = { head: 'Type', cell: ({ usertype }) => inWords(usertype) };

export const DAYS = [{ kind: 'days', label: 'Days' }] as const;
