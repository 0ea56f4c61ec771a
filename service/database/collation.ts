// Texts of two tables can be compared only when both sort their letters by the same rule. An older portal chose one
// for its tables, so ours follow it.

import type { Connection } from 'mariadb';
import { modified, type PresentColumn, present_columns } from './present-columns.ts';
import { is_shared } from './shared-tables.ts';
import { our_tables } from './table-files.ts';

const USUAL = 'utf8mb4_unicode_ci';

/** That of the ledger, or else of most other columns. Another character set than utf8mb4 would lose letters. */
export async function our_collation(connection: Connection): Promise<string> {
  const shared = our_tables().filter(({ table }) => is_shared(table));
  const [found] = await connection.query<Array<{ collation: string }>>(
    `SELECT collation_name AS collation FROM information_schema.columns
     WHERE table_schema = DATABASE() AND character_set_name = 'utf8mb4' AND table_name IN (?)
     GROUP BY collation_name ORDER BY MAX(table_name = 'paymentreq') DESC, COUNT(*) DESC LIMIT 1`,
    [shared.map(({ table }) => table)],
  );
  return found?.collation ?? USUAL;
}

/** By their tables, the statements that give the columns which are meant the collation of the rest. */
async function changes(
  connection: Connection,
  is_meant: (column: PresentColumn) => boolean,
): Promise<Map<string, string>> {
  const collation = await our_collation(connection);
  const known = new Set(our_tables().map(({ table }) => table));
  const strange = (await present_columns(connection)).filter(
    (column) =>
      known.has(column.in_table) &&
      column.charset !== null &&
      column.collation !== collation &&
      is_meant(column),
  );
  const by_table = Map.groupBy(strange, ({ in_table }) => in_table);
  return new Map(
    [...by_table].map(([table, columns]) => [
      table,
      `ALTER TABLE ${table} DEFAULT CHARACTER SET utf8mb4 COLLATE ${collation}, ${columns
        .map((column) => modified(column, { charset: 'utf8mb4', collation }))
        .join(', ')};`,
    ]),
  );
}

/** Those for every text of ours. Tokens and keys keep their own. */
export const our_changes = (connection: Connection, older_portal: boolean): Promise<Map<string, string>> =>
  changes(
    connection,
    ({ in_table, charset }) => charset !== 'ascii' && !(older_portal && is_shared(in_table)),
  );

/** Those that somebody must run himself. Of one character set, only a binary collation can be compared with another. */
export const their_changes = (connection: Connection): Promise<Map<string, string>> =>
  changes(
    connection,
    ({ in_table, charset, collation }) =>
      is_shared(in_table) && charset === 'utf8mb4' && !collation?.endsWith('_bin'),
  );
