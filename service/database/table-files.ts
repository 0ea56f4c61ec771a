import { readdirSync, readFileSync } from 'node:fs';

const FOLDER = new URL('./', import.meta.url);

/** What our files write between the brackets of each table. */
export function our_tables(): Array<{ table: string; body: string }> {
  const text = readdirSync(FOLDER)
    .filter((file) => file.endsWith('.sql'))
    .map((file) => readFileSync(new URL(file, FOLDER), 'utf8'))
    .join('\n');
  return [...text.matchAll(/CREATE TABLE IF NOT EXISTS (\w+) \(([^;]*)\)/g)].map(
    ([, table = '', body = '']) => ({ table, body }),
  );
}
