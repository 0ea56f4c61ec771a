// Reports read on a small pool of their own, so that no customer waits behind one. Nobody has to ask for it:
// an action of the console is a report from its start, any other once it asks for a span of days or a page.
// The shops' own lists have a second such pool, for they are short and somebody at a counter waits for them.

import { AsyncLocalStorage } from 'node:async_hooks';
import type { Pool } from 'mariadb';
import { database } from './connection.ts';

type Reader = { reporting: boolean; small: () => boolean; last_read: Promise<unknown> };

const readers = new AsyncLocalStorage<Reader>();

/** Runs one action, which may turn out to be a report. `small` tells, once known, that a small account asks. */
export const as_one_reader = <T>(reporting: boolean, action: () => T, small = () => false): T =>
  readers.run({ reporting, small, last_read: Promise.resolve() }, action);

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

/** The reads of one report go one after another: sent together they would take the whole pool from the others. */
export function in_turn<T>(read: (pool: Pool) => Promise<T>): Promise<T> {
  const reader = readers.getStore()!;
  const answer = reader.last_read.then(() => read(database()[reader.small() ? 'lists' : 'reports']));
  reader.last_read = answer.catch(() => {});
  return answer;
}
