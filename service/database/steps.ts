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

/** What passed between us and others is looked up for half a year. */
export const forget_old_calls = (log: 'api_hook_log' | 'hubble_log' | 'mk_log'): Promise<number> =>
  in_steps(`DELETE FROM ${log} WHERE created_at < NOW() - INTERVAL 180 DAY`);
