// Reports read on a small pool of their own, so that no customer waits behind one. Nobody has to ask for it:
// an action of the console is a report from its start, any other once it asks for a span of days or a page.
// The shops' own lists have a second such pool, for they are short and somebody at a counter waits for them.

import { AsyncLocalStorage } from 'node:async_hooks';
import type { Pool } from 'mariadb';
import { database } from './connection.ts';

type Reader = { reporting: boolean; small_account: () => number };

const readers = new AsyncLocalStorage<Reader>();

/** Runs one action, which may turn out to be a report. `small_account` tells, once known, which small account asks. */
export const as_one_reader = <T>(reporting: boolean, action: () => T, small_account = () => 0): T =>
  readers.run({ reporting, small_account }, action);

function set_reporting(reporting: boolean): void {
  const reader = readers.getStore();
  if (reader) reader.reporting = reporting;
}

export const begin_report = (): void => set_reporting(true);

/** An action that has begun to change things must get to its end, however many reports are waiting. */
export const end_report = (): void => set_reporting(false);

/** Sums, searches and lists. A row that is looked up by its key, or the newest one, is none of them. */
const READS_MANY = /\b(SUM|COUNT|AVG)\(|\b(CHECKSUM|GROUP BY|LIKE|BETWEEN|OFFSET|DESC(?! LIMIT 1\b))\b/;

export const is_report = (sql: string): boolean =>
  readers.getStore()?.reporting === true && READS_MANY.test(sql);

/** The end of each line that somebody reads in. */
const last_reads = new Map<Reader | number, Promise<unknown>>();

/**
 * The reads of one report go one after another, and so do all lists of a small account: sent together they would take
 * the whole pool from the others.
 */
export function in_turn<T>(read: (pool: Pool) => Promise<T>): Promise<T> {
  const reader = readers.getStore()!;
  const small = reader.small_account();
  const line = small || reader;
  const answer = Promise.resolve(last_reads.get(line)).then(() =>
    read(database()[small ? 'lists' : 'reports']),
  );
  const ended = answer
    .catch(() => {})
    .then(() => {
      if (last_reads.get(line) === ended) last_reads.delete(line);
    });
  last_reads.set(line, ended);
  return answer;
}
