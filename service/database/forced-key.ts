import { exists } from './sql.ts';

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
