import { createHash } from 'node:crypto';
import { execute, exists, holds_connection } from '../database/sql.ts';
import { in_steps } from '../database/steps.ts';
import { ApiException } from './errors.ts';

const hashed = (key: string) => createHash('sha256').update(key).digest('hex');

/**
 * Counts one call of the key and says no when the window holds `most` already.
 * One statement counts and decides, so parallel guesses are counted one by one.
 */
export async function within_limit(key: string, most: number, seconds: number): Promise<boolean> {
  // A rollback would forget the attempt.
  if (holds_connection())
    throw new Error(`The limit ${key.replace(/:.*/, '')} was asked inside a transaction`);
  const counted = await execute(
    `INSERT INTO api_throttle (k, hits, reset_at) VALUES (?, 1, NOW() + INTERVAL ? SECOND)
     ON DUPLICATE KEY UPDATE
       hits = IF(reset_at < NOW(), 1, IF(hits < ?, hits + 1, hits)),
       reset_at = IF(reset_at < NOW(), VALUES(reset_at), reset_at)`,
    [hashed(key), seconds, most],
  );
  return counted > 0;
}

/** Counts one call of the key and refuses the one too many. */
export async function throttle(
  key: string,
  most: number,
  seconds: number,
  words = 'Too many attempts. Please wait and try again.',
): Promise<void> {
  if (!(await within_limit(key, most, seconds))) throw new ApiException(words, 'RATE_LIMIT', 429);
}

/** Whether the key's window holds `most` calls already; asking counts nothing. */
export const limit_reached = (key: string, most: number): Promise<boolean> =>
  exists('api_throttle WHERE k = ? AND hits >= ? AND reset_at >= NOW()', [hashed(key), most]);

const places = (keys: string[]): string => keys.map(() => '?').join();

/** Takes back one counted call of each key, and every call of those that are also in `all_of`. */
export const uncount = (keys: string[], all_of: string[]): Promise<number> =>
  execute(
    `UPDATE api_throttle SET hits = IF(k IN (${places(all_of) || 'NULL'}), 0, hits - 1)
     WHERE k IN (${places(keys)}) AND hits > 0 AND reset_at >= NOW()`,
    [...all_of, ...keys].map(hashed),
  );

/** Forgives the earlier calls of the keys. */
export const throttle_clear = (...keys: string[]): Promise<number> =>
  execute(`DELETE FROM api_throttle WHERE k IN (${places(keys)})`, keys.map(hashed));

/** Removes the windows that are over. */
export async function remove_old_limits(): Promise<void> {
  await in_steps('DELETE FROM api_throttle WHERE reset_at < NOW()');
}
