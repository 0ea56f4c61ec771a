// The past is lived through, not written in afterwards: ids, limits and waiting times all come from these clocks.

import type { Pool } from 'mariadb';
import { database } from '../../database/connection.ts';

/** The database knows a time of its own only for one connection. 0 is the true time again. */
async function set_time(pool: Pool, seconds: number): Promise<void> {
  // A pool that was just opened may still be making its second.
  const count = Math.max(2, pool.totalConnections());
  const all = await Promise.all(Array.from({ length: count }, () => pool.getConnection()));
  try {
    await Promise.all(all.map((connection) => connection.query(`SET timestamp = ${seconds}`)));
  } finally {
    await Promise.all(all.map((connection) => connection.release()));
  }
}

async function set_database_time(seconds: number): Promise<void> {
  const { plain, transactions } = database().pools;
  await Promise.all([set_time(plain, seconds), set_time(transactions, seconds)]);
}

/** Moves on to a moment that has passed; never backwards. */
type GoTo = (moment: number) => Promise<void>;

/** Sets back the clock of this whole process and of its connections, so nobody else may be served meanwhile. */
export async function with_clocks_set_back(work: (go_to: GoTo) => Promise<void>): Promise<void> {
  const TrueDate = Date;
  let behind: number | undefined;
  const now = () => TrueDate.now() - (behind ?? 0);
  globalThis.Date = new Proxy(TrueDate, {
    construct: (_, given) => Reflect.construct(TrueDate, given.length > 0 ? given : [now()]),
    get: (_, name) => (name === 'now' ? now : Reflect.get(TrueDate, name)),
  });
  try {
    await work((moment) => {
      behind = Math.min(behind ?? Number.POSITIVE_INFINITY, TrueDate.now() - moment);
      return set_database_time(Math.floor(now() / 1000));
    });
  } finally {
    globalThis.Date = TrueDate;
    await set_database_time(0);
  }
}
