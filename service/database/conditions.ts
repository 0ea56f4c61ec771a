import type { Value } from './sql.ts';

/** A condition with the values that fill its places. */
export type Condition = readonly [sql: string, ...values: Value[]];

/** One condition that holds where all of these do. */
export const all_of = (conditions: readonly Condition[]): Condition => [
  conditions.map(([sql]) => `(${sql})`).join(' AND ') || 'TRUE',
  ...conditions.flatMap(([, ...values]) => values),
];
