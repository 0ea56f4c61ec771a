// Beside an older portal, some rows that local.json fills are that portal's own: it writes them too.

import { createHash } from 'node:crypto';
import type { Connection } from 'mariadb';
import { has_older_portal } from '../frame/config.ts';
import { log } from '../frame/log.ts';

export type Texts = Record<string, string>;

/** What belongs together: half ours and half another's would send or take nothing. */
export type Place = {
  /** As local.json calls it. */
  name: string;
  given: Texts;
  /** While all of these are empty it is nobody's; every column, where nothing is said. */
  filled?: string[];
  /** What to do while it is another's. */
  advice?: string;
};

/** Whether we may write there: what is empty, what is the same, and what still is as we last wrote it. */
export async function is_ours(connection: Connection, place: Place, present?: Texts): Promise<boolean> {
  if (!has_older_portal() || !present) return true;
  const { name, given, filled = Object.keys(present), advice = 'Change it over there.' } = place;
  if (filled.every((column) => !present[column]?.trim())) return true;
  if (Object.entries(given).every(([column, value]) => present[column] === value)) return true;
  const [last] = await connection.query('SELECT digest FROM configured_rows WHERE name = ?', [name]);
  if (last?.digest === digest(present)) return true;
  log('house', `${name} of local.json is not used: the older portal has its own in the database. ${advice}`);
  return false;
}

/** So that a change in local.json counts at the next start, unless that portal changes the row before. */
export async function remember(connection: Connection, { name }: Place, written: Texts = {}): Promise<void> {
  if (has_older_portal())
    await connection.query('REPLACE INTO configured_rows (name, digest) VALUES (?, ?)', [
      name,
      digest(written),
    ]);
}

const digest = (row: Texts): string => {
  const sorted = Object.entries(row).toSorted(([one], [other]) => (one < other ? -1 : 1));
  return createHash('sha256').update(JSON.stringify(sorted)).digest('hex');
};
