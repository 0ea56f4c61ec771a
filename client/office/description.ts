import type { ReactNode } from 'react';
import type { Column } from './columns.tsx';
import type { Choice, Control, Search } from './controls.ts';
import type { Total } from './Summary.tsx';
import type { List } from './useList.ts';
import type { Ticks } from './useTicks.ts';
import type { Story } from './WithStory.tsx';

/** What a page says about its list. */
export interface Description<Row, Key extends string> {
  /** What the rows are: "Payouts". */
  label: string;
  /** What `useList` gave. */
  of?: List<Row, Key>;
  /** In its place, rows that the page has already; null while they load. */
  rows?: readonly Row[] | null;
  /** For those: their `id`, else their place, unless told. */
  keyOf?: (row: Row) => string | number;

  /** What is false is left out. */
  columns?: readonly (Column<Row> | false)[];
  /** In place of columns, for rows that are cards or forms. */
  draw?: (rows: readonly Row[]) => ReactNode;
  /** The buttons of a row. */
  actions?: (row: Row) => ReactNode;
  /** Gives each row with an amount or a status the button to its receipt, which has these lines besides. */
  receipt?: readonly Column<Row>[];
  /** All about one row: beside the list, or over it where there is no room. */
  story?: (row: Row) => Story;
  /** In its place, for rows that lead elsewhere. */
  onOpen?: ((row: Row) => void) | undefined;
  /** What `useTicks` gave: each row can be ticked. */
  ticks?: Ticks;

  /** The filter that stays in sight on a phone too. */
  tabs?: { key: NoInfer<Key>; options: readonly (Omit<Choice, 'count'> & { count?: number | null })[] };
  search?: Search<NoInfer<Key>>;
  filters?: readonly (Control<NoInfer<Key>> | false)[];

  /** In place of "45 records"; false where a heading counts them. */
  count?: ReactNode;
  totals?: readonly Total[] | null;
  /** Small buttons for the whole list: export, add. */
  tools?: ReactNode;
  /** Between the totals and the rows: a notice, what is done with the ticked rows. */
  children?: ReactNode;
  empty?: string;
  /** How many rows are drawn at a time. */
  step?: number;
}
