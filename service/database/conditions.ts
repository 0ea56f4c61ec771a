import type { Value } from './sql.ts';

/** A condition with the values that fill its places. */
export type Condition = readonly [sql: string, ...values: Value[]];

const joined =
  (word: string, of_none: string) =>
  (conditions: readonly Condition[]): Condition => [
    conditions.map(([sql]) => `(${sql})`).join(` ${word} `) || of_none,
    ...conditions.flatMap(([, ...values]) => values),
  ];

/** One condition that holds where all of these do. */
export const all_of = joined('AND', 'TRUE');

/** One condition that holds where any of these does. */
export const any_of = joined('OR', 'FALSE');

/** Holds where the column has one of these values. */
export const among = (column: string, values: readonly Value[]): Condition =>
  values.length > 0 ? [`${column} IN (${values.map(() => '?').join()})`, ...values] : ['FALSE'];
