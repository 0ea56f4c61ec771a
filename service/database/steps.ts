import { execute, type Value } from './sql.ts';

const STEP = 500;

/**
 * Changes or deletes many rows in steps so short that nobody waits for one, and tells how many they were.
 * A row that was changed must no longer meet the statement's condition. With `over`, the rest waits for another time.
 */
export async function in_steps(
  sql: string,
  args: readonly Value[] = [],
  over?: AbortSignal,
): Promise<number> {
  for (let done = 0; ; done += STEP) {
    const changed = await execute(`${sql} LIMIT ${STEP}`, args);
    if (changed < STEP || over?.aborted) return done + changed;
  }
}
