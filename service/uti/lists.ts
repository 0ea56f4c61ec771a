import { all_of, any_of, type Condition } from '../database/conditions.ts';
import { found } from '../frame/answer.ts';
import { date_range, like, param } from '../frame/input.ts';

/** The rows of the asked days that hold the asked text in one of these columns, and meet the rest. */
export function asked_rows(date: string, searched: string[], ...rest: Array<Condition | false>): Condition {
  const { from, to } = date_range();
  const text = param('search_input');
  return all_of([
    [`${date} BETWEEN ? AND ?`, `${from} 00:00:00`, `${to} 23:59:59`],
    ...(text ? [any_of(searched.map((column) => [`${column} LIKE ?`, like(text)]))] : []),
    ...rest.filter((condition) => condition !== false),
  ]);
}

export const listed = (rows: unknown[], extra = {}) => found(rows, { count: rows.length, ...extra });
