import type { Connection } from 'mariadb';
import { insertion } from '../database/insertion.ts';
import type { Row } from '../database/sql.ts';

/** Writes one row and gives its number. */
export async function insert(connection: Connection, table: string, row: Row): Promise<number> {
  const { insertId } = await connection.query(...insertion(table, row));
  return Number(insertId);
}
