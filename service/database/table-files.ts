import { readdirSync, readFileSync } from 'node:fs';

const FOLDER = new URL('./', import.meta.url);

/** The text of each file, in the order in which they are run. */
export const table_files = (): string[] =>
  readdirSync(FOLDER)
    .filter((file) => file.endsWith('.sql'))
    .sort()
    .map((file) => readFileSync(new URL(file, FOLDER), 'utf8'));

/** What our files write between the brackets of each table. */
export function our_tables(): Array<{ table: string; body: string }> {
  const text = table_files().join('\n');
  return [...text.matchAll(/CREATE TABLE IF NOT EXISTS (\w+) \(([^;]*)\)/g)].map(
    ([, table = '', body = '']) => ({ table, body }),
  );
}

/** A column with what our files say of it: "VARCHAR(60) NOT NULL DEFAULT ''". */
export type OurColumn = { table: string; name: string; definition: string };

export const our_columns = (): OurColumn[] =>
  our_tables().flatMap(({ table, body }) =>
    [...body.matchAll(/^ {2}(\w+) ((?!KEY)[A-Z]+\b.*?),?$/gm)].map(([, name = '', definition = '']) => ({
      table,
      name,
      definition,
    })),
  );
