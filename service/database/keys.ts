import type { Connection } from 'mariadb';
import { our_tables } from './table-files.ts';

/** Payments rely on the unique keys: "paid once", "one account a number". Without the others a large table is slow. */
type Key = { table: string; name: string; unique: boolean; columns: string[] };

/** The keys as the table files write them. */
const our_keys = (): Key[] =>
  our_tables().flatMap(({ table, body }) =>
    [...body.matchAll(/(UNIQUE )?KEY (\w+) \(([^)]*)\)/g)].map(([, unique, name = '', columns = '']) => ({
      table,
      name,
      unique: unique !== undefined,
      columns: columns.split(',').map((column) => column.trim()),
    })),
  );

type Present = { in_table: string; columns: string; non_unique: number };

/** The keys that an older portal's database lacks. It may have one of ours under another name. */
export async function missing_keys(connection: Connection): Promise<Key[]> {
  const present = await connection.query<Present[]>(
    `SELECT table_name AS in_table, GROUP_CONCAT(column_name ORDER BY seq_in_index) AS columns, non_unique
     FROM information_schema.statistics WHERE table_schema = DATABASE()
     GROUP BY table_name, index_name, non_unique`,
  );
  return our_keys().filter(({ table, columns, unique }) => {
    const wanted = columns.join().toLowerCase();
    return !present.some((key) => {
      const known = key.columns.toLowerCase();
      const serves = unique ? key.non_unique === 0 && known === wanted : `${known},`.startsWith(`${wanted},`);
      return serves && key.in_table.toLowerCase() === table.toLowerCase();
    });
  });
}

export const key_words = ({ table, columns }: Key): string => `${table} (${columns.join(', ')})`;

/** Values that stand more than once, which keeps a unique key from being added. */
export const duplicates = async (
  connection: Connection,
  { table, columns, unique }: Key,
): Promise<Array<Record<string, unknown>>> =>
  unique
    ? connection.query(
        `SELECT ${columns.join(', ')}, COUNT(*) AS times FROM ${table}
         WHERE ${columns.map((column) => `${column} IS NOT NULL`).join(' AND ')}
         GROUP BY ${columns.join(', ')} HAVING COUNT(*) > 1 LIMIT 100`,
      )
    : [];

export const add_key = (connection: Connection, { table, name, unique, columns }: Key): Promise<unknown> =>
  connection.query(
    `ALTER TABLE ${table} ADD ${unique ? 'UNIQUE KEY' : 'KEY'} ${name} (${columns.join(', ')})`,
  );
