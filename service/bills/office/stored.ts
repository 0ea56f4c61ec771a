/*
 * Reads and updates `mkb_billers` for the imports of this folder. Lookups by OpId and updates
 * split their keys into batches and bind each value to a placeholder. Billers are matched by
 * `key_of`, so a sheet row and a stored one meet whatever their case.
 */
import type { Biller } from '../../../contract/biller-desk.ts';
import { execute, fetch_all, type Value } from '../../database/sql.ts';
import { in_blocks } from '../../frame/blocks.ts';
import { key_of, type SheetRow } from './sheet-row.ts';

const AT_ONCE = 500;

/** Work on many billers goes in short statements. */
export const in_batches = <T>(all: T[]): T[][] => in_blocks(all, AT_ONCE);

/**
 * Three values give `(?,?,?)`, which serves an IN list as well as one row of an INSERT.
 */
export const places = (values: unknown[]): string => `(${values.map(() => '?').join()})`;

type Named = Pick<Biller, 'id' | 'op_id' | 'variant' | 'name' | 'category'>;
export type Stored = Named & Pick<Biller, 'params' | 'sheet_hash' | 'in_sheet'>;

/** The billers with these rows' OpIds, by their keys. */
export async function stored_billers(rows: Array<Pick<SheetRow, 'op_id'>>): Promise<Map<string, Stored>> {
  // The query asks by OpId alone, so variants that the rows do not name come along; the key tells
  // them apart.
  const stored = new Map<string, Stored>();
  for (const ids of in_batches(rows.map(({ op_id }) => op_id)))
    for (const biller of await fetch_all<Stored>(
      `SELECT id, op_id, variant, name, category, params, sheet_hash, in_sheet FROM mkb_billers WHERE op_id IN ${places(ids)}`,
      ids,
    ))
      stored.set(key_of(biller), biller);
  return stored;
}

/** The billers of the last sheet that a new one lacks. */
export async function unseen_billers(seen: Set<string>): Promise<Named[]> {
  const all = await fetch_all<Named>(
    'SELECT id, op_id, variant, name, category FROM mkb_billers WHERE in_sheet = 1',
  );
  return all.filter((biller) => !seen.has(key_of(biller)));
}

/** Tells how many billers it changed. */
export async function set_billers(
  column: 'id' | 'op_id',
  keys: Value[],
  set: string,
  values: Value[] = [],
): Promise<number> {
  // `set` goes into the statement as it stands, so it must be fixed text with a placeholder for
  // each of `values`. These are bound before the keys, as SET precedes WHERE.
  let changed = 0;
  for (const some of in_batches(keys))
    changed += await execute(`UPDATE mkb_billers SET ${set} WHERE ${column} IN ${places(some)}`, [
      ...values,
      ...some,
    ]);
  return changed;
}
