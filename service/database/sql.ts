import { AsyncLocalStorage } from 'node:async_hooks';
import { setImmediate, setTimeout } from 'node:timers/promises';
import type { PoolConnection, UpsertResult } from 'mariadb';
import { tasks_if_done } from './after.ts';
import { in_our_form, type Row, type Value } from './columns.ts';
import { database, ended_transaction, is_deadlock } from './connection.ts';
import { end_report, in_turn, is_report } from './reports.ts';

export type { Row, Value };

/** The connection that a transaction or a named lock holds; every statement inside uses it. */
type Held = {
  connection: PoolConnection;
  transaction: boolean;
  /** Rows written so far: tells whether a failed piece left something half done. */
  written: number;
  /** Why this transaction can only be rolled back. */
  spoiled: unknown;
  /** How many were set, which gives each its name. */
  savepoints: number;
  over: boolean;
};

const held = new AsyncLocalStorage<Held>();

const holding = (connection: PoolConnection, transaction: boolean): Held => ({
  connection,
  transaction,
  written: 0,
  spoiled: null,
  savepoints: 0,
  over: false,
});

/** True where a slow outside call would make others wait: in a transaction or under a named lock. */
export const holds_connection = (): boolean => held.getStore() !== undefined;

/**
 * A sale with all its commissions has some hundred places. Each connection keeps what it has prepared, and a list of each
 * length would fill the server's memory.
 */
const MOST_PREPARED_PLACES = 150;

async function run<T>(sql: string, args: readonly Value[]): Promise<T> {
  const here = held.getStore();
  if (here?.over) throw new Error('A statement came after its transaction had ended');
  if (here && ended_transaction(here.spoiled)) throw here.spoiled;
  const send = args.length > MOST_PREPARED_PLACES ? 'query' : 'execute';
  try {
    // Not prepared: run again, a prepared statement may forget that a key holds all its columns, and read the whole
    // table; and to prepare it anew each time would cost a shop's list more than its rows do.
    if (!here && is_report(sql)) return in_our_form(await in_turn((pool) => pool.query<T>(sql, args)));
    return in_our_form(await (here?.connection ?? database().pools.plain)[send]<T>(sql, args));
  } catch (error) {
    if (here && ended_transaction(error)) here.spoiled = error;
    // The driver's own trace begins at its socket; from here it names who sent the statement.
    if (error instanceof Error) Error.captureStackTrace(error);
    throw error;
  }
}

async function change(sql: string, args: readonly Value[]): Promise<UpsertResult> {
  end_report();
  const result = await run<UpsertResult>(sql, args);
  const here = held.getStore();
  if (here?.transaction) here.written += result.affectedRows;
  // Under a named lock every statement stands for itself, on a connection that commits nothing by itself.
  else if (here) await here.connection.commit();
  return result;
}

export const fetch_all = <T = Row>(sql: string, args: readonly Value[] = []): Promise<T[]> =>
  run<T[]>(sql, args);

export const fetch_one = async <T = Row>(sql: string, args: readonly Value[] = []): Promise<T | undefined> =>
  (await run<T[]>(sql, args))[0];

export async function fetch_value<T = Value>(
  sql: string,
  args: readonly Value[] = [],
): Promise<T | undefined> {
  const row = await fetch_one<Record<string, T>>(sql, args);
  return row && Object.values(row)[0];
}

/** Whether the database holds such a row: `exists('plans WHERE name = ?', [name])`. */
export const exists = async (rows: string, args: readonly Value[] = []): Promise<boolean> =>
  (await fetch_one(`SELECT 1 FROM ${rows} LIMIT 1`, args)) !== undefined;

/** Runs a changing statement and tells how many rows it really changed. */
export const execute = async (sql: string, args: readonly Value[] = []): Promise<number> =>
  (await change(sql, args)).affectedRows;

/** Runs a guarded change of one row. True when it was this call that changed it: of many at once, one. */
export const changes_row = async (sql: string, args: readonly Value[] = []): Promise<boolean> =>
  (await execute(sql, args)) === 1;

/** Inserts a row and gives its number. */
export const insert = async (sql: string, args: readonly Value[] = []): Promise<number> =>
  Number((await change(sql, args)).insertId);

/**
 * Waits for statements that were sent without waiting for each other. All of them have answered
 * before the first failure is thrown, so none is still under way when the transaction ends.
 */
export async function together<T extends readonly unknown[]>(
  flight: readonly [...{ [K in keyof T]: Promise<T[K]> }],
): Promise<T> {
  const answers = await Promise.allSettled(flight);
  for (const answer of answers) if (answer.status === 'rejected') throw answer.reason;
  return answers.map((answer) => (answer as PromiseFulfilledResult<unknown>).value) as unknown as T;
}

const MOST_TRIES = 10;

/**
 * Runs the work in one transaction, or joins the one that is open: only the outermost commits.
 * After a deadlock the whole work runs again, so it must do nothing but database work.
 */
export async function atomic<T>(work: () => Promise<T>): Promise<T> {
  const here = held.getStore();
  if (here?.transaction) return joined(here, work);
  for (let tried = 1; ; tried++) {
    let spoiled: unknown;
    const once = async (connection: PoolConnection) => {
      const mine = holding(connection, true);
      try {
        return await tasks_if_done(async () => {
          const result = await held.run(mine, work);
          if (mine.spoiled) throw mine.spoiled;
          mine.over = true;
          await connection.commit();
          return result;
        });
      } catch (error) {
        ({ spoiled } = mine);
        mine.over = true;
        await connection.rollback().catch(() => {});
        throw error;
      }
    };
    try {
      return await (here ? once(here.connection) : on_own_connection(once));
    } catch (error) {
      if (!is_deadlock(spoiled) || tried === MOST_TRIES) throw error;
    }
    await setTimeout(Math.random() * 8 * tried);
  }
}

/** Work that fails after it has written something spoils the whole transaction, even if its caller goes on. */
async function joined<T>(here: Held, work: () => Promise<T>): Promise<T> {
  const written = here.written;
  try {
    return await work();
  } catch (error) {
    if (here.written !== written) here.spoiled ??= error;
    throw error;
  }
}

/**
 * Work that must not fail its caller: it is kept whole or undone, with what it queued, and then `failed` answers
 * in its place while the transaction goes on. Only an error that ended the transaction passes through.
 */
export async function savepoint<T>(work: () => Promise<T>, failed: (error: unknown) => T): Promise<T> {
  const here = held.getStore();
  if (!here?.transaction) return atomic(work).catch(failed);
  const { written, spoiled } = here;
  const name = `point_${++here.savepoints}`;
  await run(`SAVEPOINT ${name}`, []);
  try {
    return await tasks_if_done(async () => {
      const result = await work();
      if (here.spoiled !== spoiled) throw here.spoiled;
      return result;
    });
  } catch (error) {
    // The savepoint has gone with the transaction, and the complaint about that would hide the reason.
    if (ended_transaction(here.spoiled)) throw here.spoiled;
    here.spoiled ??= error;
    await run(`ROLLBACK TO SAVEPOINT ${name}`, []);
    Object.assign(here, { written, spoiled });
    return failed(error);
  }
}

async function on_own_connection<T>(work: (connection: PoolConnection) => Promise<T>): Promise<T> {
  const connection = await database().pools.transactions.getConnection();
  try {
    return await work(connection);
  } finally {
    await connection.release();
    // The pool serves whoever asks first; the pause lets those who wait ask before the one who returns.
    await setImmediate();
  }
}

/** Runs the work on one connection that it keeps, outside a transaction (for named locks). */
export async function on_one_connection<T>(work: (connection: PoolConnection) => Promise<T>): Promise<T> {
  if (held.getStore()) throw new Error('Take the lock before the transaction, and one at a time');
  return on_own_connection(work);
}

export const holding_connection = <T>(connection: PoolConnection, work: () => Promise<T>): Promise<T> =>
  held.run(holding(connection, false), work);
