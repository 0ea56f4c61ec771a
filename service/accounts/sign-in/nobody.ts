import { createHash } from 'node:crypto';

/** No account has a number from here on. */
const NOBODY = 2 ** 31;

/** A number for the limits and codes of a name that no account has: who asks must not learn that it has none. */
export const stand_in_for = (typed: string): number =>
  NOBODY + (createHash('sha256').update(typed.toLowerCase()).digest().readUInt32BE() % NOBODY);
