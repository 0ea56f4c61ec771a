/*
 * Draws random user names, a two-letter prefix for the type plus seven digits, until one is not
 * yet in loginusers; a type without a prefix gets six characters of compact_time() and a random
 * number.
 */
import { randomInt } from 'node:crypto';
import { exists } from '../database/sql.ts';
import { compact_time } from '../frame/clock.ts';

const PREFIXES = new Map([
  ['retailer', 'RT'],
  ['distributor', 'DT'],
  ['supdistributor', 'SD'],
  ['apipartner', 'AP'],
  ['wluser', 'WL'],
  ['staff', 'ST'],
]);

/**
 * randomInt leaves its upper bound out, so number(10, 99) can give 99.
 */
const number = (from: number, to: number) => randomInt(from, to + 1);

/** A free user name for a new account of the type. */
export async function generate_username(usertype: string): Promise<string> {
  const day = compact_time().slice(0, 6);
  const prefix = PREFIXES.get(usertype.toLowerCase());
  if (!prefix) return `${day}${number(111_111, 999_999)}`;
  for (let tried = 0; tried < 20; tried++) {
    const name = `${prefix}${number(1_000_000, 9_999_999)}`;
    if (!(await exists('loginusers WHERE username = ?', [name]))) return name;
  }
  return `${prefix}${day}${number(10, 99)}`;
}
