import { createHash } from 'node:crypto';
import { execute, fetch_all, holds_connection } from '../database/sql.ts';
import { in_steps } from '../database/steps.ts';
import { ApiException } from './errors.ts';

const hashed = (key: string) => createHash('sha256').update(key).digest('hex');

/** A rollback would forget the attempt. */
function refuse_transaction(key: string): void {
  if (holds_connection())
    throw new Error(`The limit ${key.replace(/:.*/, '')} was asked inside a transaction`);
}

/**
 * Counts one call of the key and says no when the window holds `most` already.
 * One statement counts and decides, so parallel guesses are counted one by one.
 */
export async function within_limit(key: string, most: number, seconds: number): Promise<boolean> {
  refuse_transaction(key);
  const counted = await execute(
    `INSERT INTO api_throttle (k, hits, reset_at) VALUES (?, 1, NOW() + INTERVAL ? SECOND)
     ON DUPLICATE KEY UPDATE
       hits = IF(reset_at < NOW(), 1, IF(hits < ?, hits + 1, hits)),
       reset_at = IF(reset_at < NOW(), VALUES(reset_at), reset_at)`,
    [hashed(key), seconds, most],
  );
  return counted > 0;
}

export const too_many = (words: string): ApiException => new ApiException(words, 'RATE_LIMIT', 429);

const UNITS = [
  [86_400, 'a day', 'days'],
  [3600, 'an hour', 'hours'],
  [60, 'a minute', 'minutes'],
] as const;

/** A window begins with its first call, so the next one may pass sooner. */
export function wait_words(seconds: number): string {
  const [unit, one, many] = UNITS.find(([unit]) => seconds >= unit) ?? UNITS[2];
  const count = Math.ceil(seconds / unit);
  return `Too many attempts. Please wait up to ${count === 1 ? one : `${count} ${many}`} and try again.`;
}

/** Counts one call of the key and refuses the one too many. */
export async function throttle(
  key: string,
  most: number,
  seconds: number,
  words = wait_words(seconds),
): Promise<void> {
  if (!(await within_limit(key, most, seconds))) throw too_many(words);
}

const places = (keys: string[]): string => keys.map(() => '?').join();

/** How many calls the window of each key holds, also of those that are just being counted. Asking counts nothing. */
export async function calls_counted(...keys: string[]): Promise<number[]> {
  keys.forEach(refuse_transaction);
  const hashes = keys.map(hashed);
  const windows = await fetch_all<{ k: string; hits: number }>(
    `SELECT k, hits FROM api_throttle WHERE k IN (${places(keys)}) AND reset_at >= NOW() LOCK IN SHARE MODE`,
    hashes,
  );
  return hashes.map((hash) => windows.find(({ k }) => k === hash)?.hits ?? 0);
}

/** Whether the key's window holds `most` calls already. */
export const limit_reached = async (key: string, most: number): Promise<boolean> =>
  (await calls_counted(key))[0]! >= most;

/** Takes back one counted call of each key. */
export const uncount = (...keys: string[]): Promise<number> =>
  execute(
    `UPDATE api_throttle SET hits = hits - 1 WHERE k IN (${places(keys)}) AND hits > 0 AND reset_at >= NOW()`,
    keys.map(hashed),
  );

/** Forgives the earlier calls of the keys. */
export const throttle_clear = (...keys: string[]): Promise<number> =>
  execute(`DELETE FROM api_throttle WHERE k IN (${places(keys)})`, keys.map(hashed));

/** Removes the windows that are over. */
export async function remove_old_limits(): Promise<void> {
  await in_steps('DELETE FROM api_throttle WHERE reset_at < NOW()');
}
