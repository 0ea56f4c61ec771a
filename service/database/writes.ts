// Changes that are described before they are sent, so that one description serves both ways of sending them.

import type { SqlError } from 'mariadb';
import { ended_transaction } from './connection.ts';
import { atomic, execute, holds_connection, together, type Value } from './sql.ts';

export type Write = {
  sql: string;
  values: readonly Value[];
  /** It must change exactly one row; this is the error when it does not. */
  missed?: () => Error;
  /** It may fail alone; this is told in place of the caller. */
  failed?: (error: unknown) => void;
};

async function write({ sql, values, missed, failed }: Write): Promise<void> {
  try {
    const changed = await execute(sql, values);
    if (missed && changed !== 1) throw missed();
  } catch (error) {
    if (!failed) throw error;
    failed(error);
  }
}

/** Sends them in their order without waiting between them, in whatever transaction is open. */
export async function write_all(writes: readonly Write[]): Promise<void> {
  await together(writes.map(write));
}

/** Among the error numbers that the server leaves to its users. */
const MISSED = 31_001;

const ONE_ROW = `IF ROW_COUNT() <> 1 THEN SIGNAL SQLSTATE '45000' SET MYSQL_ERRNO = ${MISSED}; END IF;`;

/**
 * Sends a whole transaction with its COMMIT as one statement, so that no row stays locked while an answer travels
 * or this process is busy. The guard must change one row, and never again once it has.
 *
 * It knows only the case in which all goes well. False means that the caller must go step by step, from the
 * guard on: that way knows what each mishap means. `refused` hears of those that are the database's errors.
 */
export async function commit_at_once(
  guard: Write,
  writes: readonly Write[],
  refused: (error: unknown) => void,
): Promise<boolean> {
  // Its COMMIT would end the caller's transaction.
  if (holds_connection()) return false;
  const steps = writes.map(({ sql, missed }) => `${sql}; ${missed ? ONE_ROW : ''}`);
  const sql = `BEGIN NOT ATOMIC ${guard.sql}; ${ONE_ROW} ${steps.join(' ')} COMMIT; END`;
  const values = [guard, ...writes].flatMap(({ values }) => values);
  let sent = false;
  try {
    // The first error ends the statement; `atomic` rolls back, and sends it again after a deadlock.
    await atomic(() => {
      sent = true;
      return execute(sql, values);
    });
    return true;
  } catch (error) {
    // With the connection the answer is lost, and nobody knows whether it was committed.
    if (!sent || ended_transaction(error)) throw error;
    if ((error as SqlError).errno !== MISSED) refused(error);
    return false;
  }
}
