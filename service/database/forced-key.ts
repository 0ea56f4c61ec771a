import { exists, fetch_value } from './sql.ts';

/**
 * What to write behind a table's name so that it is read by this key, where the database would guess wrong.
 * Nothing while an older portal's database lacks the key: forcing it there would be an error.
 */
export async function forced_key(table: string, key: string): Promise<string> {
  const present = await exists(
    'information_schema.statistics WHERE table_schema = DATABASE() AND table_name = ? AND index_name = ?',
    [table, key],
  );
  return present ? `FORCE INDEX (${key})` : '';
}

/** The same for whichever key begins with this column: asked for a month out of a few, it may read the whole table. */
export async function key_from(table: string, column: string): Promise<string> {
  const key = await fetch_value<string>(
    `SELECT index_name FROM information_schema.statistics
     WHERE table_schema = DATABASE() AND table_name = ? AND column_name = ? AND seq_in_index = 1 LIMIT 1`,
    [table, column],
  );
  return key ? `FORCE INDEX (\`${key}\`)` : '';
}
