import { randomBytes } from 'node:crypto';
import { compact_time } from '../frame/clock.ts';
import { param } from '../frame/input.ts';
import { token_hash } from '../frame/passwords.ts';

/** The prefix, the time to the second, and chance: GC250105150405A1B2C3. */
export const new_order_id = (prefix = ''): string => prefix + compact_time() + chance();

/** Six characters of which one is a letter other than E: a spreadsheet takes 2501051504051234E5 for a number. */
function chance(): string {
  const drawn = randomBytes(3).toString('hex').toUpperCase();
  return /[A-DF]/.test(drawn) ? drawn : chance();
}

/** The id of what the request asks for: the same one when an `attempt` comes again, because its answer was lost. */
export function id_of_attempt(...what: Array<string | number>): string {
  const attempt = param('attempt');
  return attempt ? token_hash([attempt, ...what].join('\n')).slice(0, 24) : new_order_id();
}
