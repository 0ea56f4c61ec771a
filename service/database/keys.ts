import type { Connection } from 'mariadb';
import { modified, present_columns } from './present-columns.ts';
import { is_shared } from './shared-tables.ts';
import { our_columns, our_tables } from './table-files.ts';

/** Payments rely on the unique keys: "paid once", "one account a number". Without the others a large table is slow. */
export type Key = {
  table: string;
  name: string;
  unique: boolean;
  columns: string[];
  /** One of this name is there, which refuses rows that an older portal writes, or too little. */
  replaces?: 'too strict' | 'too loose';
};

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

/** Two accounts of one name would share a wallet, on either side. */
const ALWAYS_UNIQUE = 'uq_lu_username';

/**
 * The key as an older portal beside us can live with it, which may have two accounts without a mail address. An
 * order's id stays unique among ours; what the other unique keys guard is looked up under a lock as well.
 */
function bearable(key: Key): Key {
  if (!key.unique || !is_shared(key.table) || key.name === ALWAYS_UNIQUE) return key;
  const [column = ''] = key.columns;
  return /^order_?id$/.test(column) ? { ...key, columns: [column, 'ours'] } : { ...key, unique: false };
}

type Present = { in_table: string; name: string; columns: string; non_unique: number };

/** The keys that this database lacks. An older portal may have one of ours under another name. */
export async function missing_keys(connection: Connection, older_portal: boolean): Promise<Key[]> {
  const present = await connection.query<Present[]>(
    `SELECT table_name AS in_table, index_name AS name, non_unique,
       GROUP_CONCAT(column_name ORDER BY seq_in_index) AS columns
     FROM information_schema.statistics WHERE table_schema = DATABASE()
     GROUP BY table_name, index_name, non_unique`,
  );
  const wanted = older_portal ? our_keys().map(bearable) : our_keys();
  return wanted.flatMap((key): Key[] => {
    const columns = key.columns.join().toLowerCase();
    const there = present.filter(({ in_table }) => in_table.toLowerCase() === key.table.toLowerCase());
    const same_name = there.find(({ name }) => name === key.name);
    const is_wanted = (one: Present) => {
      const known = one.columns.toLowerCase();
      return key.unique ? !one.non_unique && known === columns : `${known},`.startsWith(`${columns},`);
    };
    // A unique key that we added before is in that portal's way; one of its own is not.
    const too_strict = same_name && !same_name.non_unique && !(key.unique && is_wanted(same_name));
    if (there.some(is_wanted) && !too_strict) return [];
    return [same_name ? { ...key, replaces: too_strict ? 'too strict' : 'too loose' } : key];
  });
}

export const key_words = ({ table, columns }: Key): string => `${table} (${columns.join(', ')})`;

/** Where an older portal wrote '' for nothing, ours have NULL: a unique key allows that many times. */
export async function empty_nothing(connection: Connection, { table, columns, unique }: Key): Promise<void> {
  const [name = ''] = columns;
  const of_key = our_columns().find((one) => one.table === table && one.name === name);
  if (!unique || columns.length > 1 || !of_key || of_key.definition.includes('NOT NULL')) return;
  const column = (await present_columns(connection)).find(
    (one) => one.in_table === table && one.name === name,
  );
  if (column?.nullable === 'NO')
    await connection.query(`ALTER TABLE ${table} ${modified(column, { nullable: 'YES', standard: null })}`);
  await connection.query(`UPDATE ${table} SET ${name} = NULL WHERE ${name} = ''`);
}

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

export const add_key = (
  connection: Connection,
  { table, name, unique, columns, replaces }: Key,
): Promise<unknown> =>
  connection.query(
    `ALTER TABLE ${table} ${replaces ? `DROP KEY ${name}, ` : ''}ADD ${unique ? 'UNIQUE KEY' : 'KEY'} ${name} (${columns.join(', ')})`,
  );
