// Statements that are no reports take less than a millisecond each, or should. Some take long for a member with many rows,
// or while a row is held, and two such members would hold up everybody.

import { database, took_too_long } from './connection.ts';
import { whose_turn } from './reports.ts';

/** So long in milliseconds, and a statement leaves a connection to all that take less. */
const LONG = 200;
const REMEMBERED = 600_000;

/** Until when that is remembered, by the statement. */
const long_ones = new Map<string, number>();

const is_long = (sql: string): boolean => (long_ones.get(sql) ?? 0) > Date.now();

/** Sends a statement when it is its caller's turn. What only reads has a second: beyond that it is read as a report. */
export async function in_plain_turn<T>(
  sql: string,
  send: (in_time: string) => Promise<T>,
  as_report: () => Promise<T>,
): Promise<T> {
  const only_reads = /^\s*SELECT/.test(sql);
  const timed = async (takes_long: () => void) => {
    const notice = setTimeout(() => {
      long_ones.set(sql, Date.now() + REMEMBERED);
      takes_long();
    }, LONG);
    try {
      return await send(only_reads ? `SET STATEMENT max_statement_time=1 FOR ${sql}` : sql);
    } finally {
      clearTimeout(notice);
    }
  };
  try {
    return await database().lines.plain(whose_turn(), timed, is_long(sql));
  } catch (error) {
    if (only_reads && took_too_long(error)) return as_report();
    throw error;
  }
}
