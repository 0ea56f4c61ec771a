import { changed_row, new_row, type Row, type Value } from './columns.ts';

/** The statement that writes one row, and its values. Table and columns are names of ours, never of a request. */
export function insertion(table: string, row: Row): [sql: string, values: Value[]] {
  const whole = new_row(table, row);
  const columns = Object.keys(whole);
  const places = columns.map(() => '?');
  return [`INSERT INTO ${table} (${columns.join(', ')}) VALUES (${places.join(', ')})`, Object.values(whole)];
}

/** The same for changing columns of the row with this number. */
export function update_of(
  table: string,
  id: number | string,
  row: Row,
  key = 'id',
): [sql: string, values: Value[]] {
  const columns = Object.keys(row).map((column) => `${column} = ?`);
  const values = Object.values(changed_row(table, row));
  return [`UPDATE ${table} SET ${columns.join(', ')} WHERE ${key} = ?`, [...values, id]];
}
