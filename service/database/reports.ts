// Reports read on a small pool of their own, so that no customer waits behind one. Nobody has to ask for it:
// an action of the console is a report from its start, any other once it asks for a span of days or a page.
// The shops' own lists have a second such pool, for they are short and somebody at a counter waits for them.

import { AsyncLocalStorage } from 'node:async_hooks';
import type { Pool } from 'mariadb';
import { database } from './connection.ts';
import { lines } from './turns.ts';

/** Who waits for what is read. */
type Caller = {
  /** His account; 0 for the office and for jobs. */
  member: number;
  /** His lists are short. */
  small: boolean;
};

type Reader = { reporting: boolean; caller: Caller };

const readers = new AsyncLocalStorage<Reader>();

/** Runs what one caller asks for, which may turn out to be a report. */
export const as_one_reader = <T>(
  reporting: boolean,
  work: () => T,
  caller: Caller = { member: 0, small: false },
): T => readers.run({ reporting, caller }, work);

function set_reporting(reporting: boolean): void {
  const reader = readers.getStore();
  if (reader) reader.reporting = reporting;
}

export const begin_report = (): void => set_reporting(true);

/** An action that has begun to change things must get to its end, however many reports are waiting. */
export const end_report = (): void => set_reporting(false);

/** Sums, searches and lists, also by many keys. A row that is looked up by its key, or the newest one, is none of them. */
const READS_MANY =
  /\b(SUM|COUNT|AVG)\(|\b(CHECKSUM|GROUP BY|LIKE|BETWEEN|OFFSET|DESC(?! LIMIT 1\b))\b|(\?, ?){20}/;

export const is_report = (sql: string): boolean =>
  readers.getStore()?.reporting === true && READS_MANY.test(sql);

const one_by_one = lines(1);

/** The reads of a member, or of one call of the office, follow each other: together they would take the whole pool. */
export function in_turn<T>(read: (pool: Pool) => Promise<T>): Promise<T> {
  const reader = readers.getStore()!;
  const { member, small } = reader.caller;
  return one_by_one(member || reader, async () => read(database().pools[small ? 'lists' : 'reports']));
}
