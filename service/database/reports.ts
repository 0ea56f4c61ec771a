// Reports read on a small pool of their own, so that no customer waits behind one. Nobody has to ask for it:
// an action of the console is a report from its start, any other once it asks for a span of days or a page, and
// whatever has read for a second.
// The shops' own lists have a second such pool, for they are short and somebody at a counter waits for them.

import { AsyncLocalStorage } from 'node:async_hooks';
import type { Pool } from 'mariadb';
import { database, took_too_long } from './connection.ts';

/** Who waits for what is read. */
type Caller = {
  /** His account; 0 for the office and for jobs. */
  member: number;
  /** His lists are short. */
  small: boolean;
  /** Throws once he has hung up. */
  require_caller: () => void;
  /** Whose turn it is when he reads or writes: his own, or that of his network. */
  whose_turn: () => string;
};

type Reader = { reporting: boolean; caller: Caller };

const readers = new AsyncLocalStorage<Reader>();

const NOBODY: Caller = { member: 0, small: false, require_caller: () => {}, whose_turn: () => '' };
/** Where the house itself works, as at its start. */
const HOUSE: Reader = { reporting: false, caller: NOBODY };

/** Runs what one caller asks for, which may turn out to be a report. */
export const as_one_reader = <T>(reporting: boolean, work: () => T, caller = NOBODY): T =>
  readers.run({ reporting, caller }, work);

export const whose_turn = (): string => (readers.getStore()?.caller ?? NOBODY).whose_turn();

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

/** Of one report, of one member, or of all their lists in a pool that take long. */
type Line = Reader | number | 'lists' | 'reports';

/** The end of each line that somebody reads in. */
const last_reads = new Map<Line, Promise<unknown>>();

/** Reads one after another: sent together, those of one line would take the whole pool from the others. */
function in_line<T>(line: Line, read: () => Promise<T>): Promise<T> {
  const answer = Promise.resolve(last_reads.get(line)).then(read);
  const ended = answer
    .catch(() => {})
    .then(() => {
      if (last_reads.get(line) === ended) last_reads.delete(line);
    });
  last_reads.set(line, ended);
  return answer;
}

/** In milliseconds, how long a list is read among the short ones, and how long at all. */
const SHORT = 1_000;
const LONGEST = 30_000;

/**
 * The reads of one report stand in a line, and so do all lists of a member. Of all members' lists one at a time may take
 * long: however many search through years, the others and the office have room. Another one that turns out to be long is
 * read again in its turn.
 */
export function in_turn<T>(read: (pool: Pool, most?: number) => Promise<T>): Promise<T> {
  const reader = readers.getStore() ?? HOUSE;
  const { member, small, require_caller } = reader.caller;
  if (!member) return in_line(reader, () => read(database().pools.reports));
  const pool = small ? 'lists' : 'reports';
  const list = async (most: number) => {
    // What is no report may belong to an order.
    if (reader.reporting) require_caller();
    return read(database().pools[pool], most);
  };
  const long_list = () => in_line(pool, () => list(LONGEST));
  return in_line(member, () => {
    if (!last_reads.has(pool)) return long_list();
    return list(SHORT).catch((error) => {
      if (!took_too_long(error)) throw error;
      return long_list();
    });
  });
}
