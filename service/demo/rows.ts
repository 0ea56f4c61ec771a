import type { Connection } from 'mariadb';
import type { Row } from '../database/sql.ts';

/** Writes one row and gives its number. The names are our own, the values are bound. */
export async function insert(connection: Connection, table: string, row: Row): Promise<number> {
  const places = Object.keys(row).map(() => '?');
  const { insertId } = await connection.query(
    `INSERT INTO ${table} (${Object.keys(row).join(', ')}) VALUES (${places.join(', ')})`,
    Object.values(row),
  );
  return Number(insertId);
}
