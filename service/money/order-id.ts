import { randomBytes } from 'node:crypto';
import { compact_time } from '../frame/clock.ts';

/** The prefix, the time to the second, and chance: GC250105150405A1B2C3. */
export const new_order_id = (prefix = ''): string =>
  prefix + compact_time() + randomBytes(3).toString('hex').toUpperCase();
