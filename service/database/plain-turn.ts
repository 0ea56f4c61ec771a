// Statements that are no reports take less than a millisecond each, or should. Some take long for a member with many rows,
// or while a row is held, and two such members would hold up everybody.

import { database } from './connection.ts';
import { whose_turn } from './reports.ts';

/** So long in milliseconds, and a statement has no more claim to the last free connection. */
const LONG = 200;
const REMEMBERED = 600_000;

/** Until when that is remembered, by the statement. */
const long_ones = new Map<string, number>();

const is_long = (sql: string): boolean => (long_ones.get(sql) ?? 0) > Date.now();

/** Sends a statement when it is its caller's turn. What only reads has a second: beyond that it is a report. */
export function in_plain_turn<T>(sql: string, send: (in_time: string) => Promise<T>): Promise<T> {
  const timed = async () => {
    const notice = setTimeout(() => long_ones.set(sql, Date.now() + REMEMBERED), LONG);
    try {
      return await send(sql.replace(/^\s*SELECT/, 'SET STATEMENT max_statement_time=1 FOR SELECT'));
    } finally {
      clearTimeout(notice);
    }
  };
  return database().lines.plain(whose_turn(), timed, is_long(sql));
}
