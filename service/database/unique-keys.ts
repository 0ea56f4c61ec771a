import { readdirSync, readFileSync } from 'node:fs';
import type { Connection } from 'mariadb';

/** A unique key on which "paid once" and "one account a number" rest. */
type UniqueKey = { table: string; name: string; columns: string[] };

const FOLDER = new URL('./', import.meta.url);

/** The unique keys as the table files write them. */
function relied_on(): UniqueKey[] {
  const text = readdirSync(FOLDER)
    .filter((file) => file.endsWith('.sql'))
    .map((file) => readFileSync(new URL(file, FOLDER), 'utf8'))
    .join('\n');
  return [...text.matchAll(/CREATE TABLE IF NOT EXISTS (\w+) \(([^;]*)\)/g)].flatMap(
    ([, table = '', body = '']) =>
      [...body.matchAll(/UNIQUE KEY (\w+) \(([^)]*)\)/g)].map(([, name = '', columns = '']) => ({
        table,
        name,
        columns: columns.split(',').map((column) => column.trim()),
      })),
  );
}

/** What a database that an older portal made lacks of them. */
export async function missing_keys(connection: Connection): Promise<UniqueKey[]> {
  const present = await connection.query<Array<{ key: string }>>(
    `SELECT CONCAT(table_name, ' ', GROUP_CONCAT(column_name ORDER BY seq_in_index)) AS \`key\`
     FROM information_schema.statistics WHERE table_schema = DATABASE() AND non_unique = 0
     GROUP BY table_name, index_name`,
  );
  const known = new Set(present.map(({ key }) => key.toLowerCase()));
  return relied_on().filter(({ table, columns }) => !known.has(`${table} ${columns}`.toLowerCase()));
}

export const key_words = ({ table, columns }: UniqueKey): string => `${table} (${columns.join(', ')})`;

/** Values that stand more than once, where each must stand once. */
export const duplicates = (
  connection: Connection,
  { table, columns }: UniqueKey,
): Promise<Array<Record<string, unknown>>> =>
  connection.query(
    `SELECT ${columns.join(', ')}, COUNT(*) AS times FROM ${table}
     WHERE ${columns.map((column) => `${column} IS NOT NULL`).join(' AND ')}
     GROUP BY ${columns.join(', ')} HAVING COUNT(*) > 1 LIMIT 100`,
  );

export const add_key = (connection: Connection, { table, name, columns }: UniqueKey): Promise<unknown> =>
  connection.query(`ALTER TABLE ${table} ADD UNIQUE KEY ${name} (${columns.join(', ')})`);
