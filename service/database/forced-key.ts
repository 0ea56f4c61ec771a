import { database } from './connection.ts';
import { fetch_value } from './sql.ts';

const found = new Map<string, string>();

/** One that is there is asked for once; one that is missing may be added while the service runs. */
async function hint(table: string, column: 'index_name' | 'column_name', name: string): Promise<string> {
  const asked = [database().name, table, column, name].join();
  const key =
    found.get(asked) ??
    (await fetch_value<string>(
      `SELECT index_name FROM information_schema.statistics
       WHERE table_schema = DATABASE() AND table_name = ? AND ${column} = ? AND seq_in_index = 1 LIMIT 1`,
      [table, name],
    ));
  if (!key) return '';
  found.set(asked, key);
  return `FORCE INDEX (\`${key}\`)`;
}

/**
 * What to write behind a table's name so that it is read by this key, where the database would guess wrong.
 * Nothing while an older portal's database lacks the key: forcing it there would be an error.
 */
export const forced_key = (table: string, key: string): Promise<string> => hint(table, 'index_name', key);

/** The same for whichever key begins with this column: asked for a month out of a few, it may read the whole table. */
export const key_from = (table: string, column: string): Promise<string> =>
  hint(table, 'column_name', column);
