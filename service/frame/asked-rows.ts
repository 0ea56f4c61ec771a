import { all_of, any_of, type Condition } from '../database/conditions.ts';
import { like, param, report_days, search_param } from './input.ts';

/** The rows of the asked days that hold the asked text in one of these columns, and meet the rest. */
export function asked_rows(
  time: string,
  searched: readonly string[],
  ...rest: Array<Condition | false>
): Condition {
  const { from, to } = report_days();
  const text = search_param('search_input');
  return all_of([
    [`${time} BETWEEN ? AND ?`, `${from} 00:00:00`, `${to} 23:59:59`],
    ...(text ? [any_of(searched.map((column) => [`${column} LIKE ?`, like(text)]))] : []),
    ...rest.filter((condition) => condition !== false),
  ]);
}

/** The asked status, where the request names one. */
export const asked_status = (column: string): Condition | false =>
  /^(pending|success|failed)$/i.test(param('status')) && [`${column} = ?`, param('status')];
