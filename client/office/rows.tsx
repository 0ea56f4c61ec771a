import type { MouseEvent, ReactNode } from 'react';
import { Checkbox } from '../kit/Checkbox.tsx';
import type { DrawnColumn } from './columns.tsx';
import type { Ticks } from './useTicks.ts';

/** What the table and the lines of a phone are both drawn from. */
export interface RowsProps<Row> {
  label: string;
  columns: readonly DrawnColumn<Row>[];
  /** Null while they load. */
  rows: readonly Row[] | null;
  keyOf: (row: Row) => string | number;
  onOpen: ((row: Row) => void) | undefined;
  /** The key of the row whose story is open. */
  opened: string;
  controls: ((row: Row) => ReactNode) | undefined;
  ticks: Ticks | undefined;
  /** Of all rows, also those that are not drawn yet. */
  keys: readonly (string | number)[];
}

export const WAITING_ROWS = [1, 2, 3, 4, 5, 6];

/** A click on the row itself: not on a control in it, nor in a dialog that one of them opened. */
export const isOnRow = ({ currentTarget, target }: MouseEvent) =>
  currentTarget.contains(target as Node) &&
  !(target as Element).closest('a, button, input, label, select, textarea');

export const Tick = ({
  ticks,
  of,
  label,
}: {
  ticks: Ticks;
  of: RowsProps<never>['keys'];
  label: ReactNode;
}) => (
  <Checkbox
    label={label}
    checked={of.length > 0 && of.every((key) => ticks.keys.has(key))}
    onChange={(ticked) => ticks.set(of, ticked)}
  />
);
