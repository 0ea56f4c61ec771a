// Statements that are no reports take less than a millisecond each, or should. Some take long for a member with many rows,
// or while a row is held, and two such members would hold up everybody.

import { database, took_too_long } from './connection.ts';
import { whose_turn } from './reports.ts';

/** What takes so long in milliseconds never has all connections when it comes again. */
const LONG = 200;
const REMEMBERED = 600_000;

/** By such a statement, whose it was: it may take no time for others. */
let [long_ones, since] = [new Map<string, Set<string>>(), 0];

function remember(sql: string, caller: string): void {
  if (Date.now() - since > REMEMBERED) [long_ones, since] = [new Map(), Date.now()];
  long_ones.set(sql, (long_ones.get(sql) ?? new Set()).add(caller));
}

/** Sends a statement when it is its caller's turn. What only reads has a second: beyond that it is read as a report. */
export async function in_plain_turn<T>(
  sql: string,
  send: (in_time: string) => Promise<T>,
  as_report: () => Promise<T>,
): Promise<T> {
  const caller = whose_turn();
  const only_reads = /^\s*SELECT/.test(sql);
  const timed = async () => {
    const notice = setTimeout(remember, LONG, sql, caller);
    try {
      return await send(only_reads ? `SET STATEMENT max_statement_time=1 FOR ${sql}` : sql);
    } finally {
      clearTimeout(notice);
    }
  };
  const { lines } = database();
  const in_line = () => lines.plain(caller, timed);
  try {
    return await (long_ones.get(sql)?.has(caller) ? lines.long(caller, in_line) : in_line());
  } catch (error) {
    if (only_reads && took_too_long(error)) return as_report();
    throw error;
  }
}
