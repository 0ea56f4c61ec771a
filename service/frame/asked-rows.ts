import { all_of, type Condition } from '../database/conditions.ts';
import { found_in, param, report_days, search_param } from './input.ts';

/** The rows of the asked days that hold the asked text in one of these columns, and meet the rest. */
export function asked_rows(
  time: string,
  searched: readonly string[],
  ...rest: Array<Condition | false>
): Condition {
  const { from, to } = report_days();
  return all_of([
    [`${time} BETWEEN ? AND ?`, `${from} 00:00:00`, `${to} 23:59:59`],
    found_in(searched, search_param('search_input')),
    ...rest.filter((condition) => condition !== false),
  ]);
}

/** The asked status, where the request names one. */
export const asked_status = (column: string): Condition | false =>
  /^(pending|success|failed)$/i.test(param('status')) && [`${column} = ?`, param('status')];
