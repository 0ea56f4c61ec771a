import { setTimeout } from 'node:timers/promises';
import type { Connection, PoolConnection } from 'mariadb';
import { connect_apart, database, type Login } from './connection.ts';
import { holding_connection, on_one_connection } from './sql.ts';

/** Two installations on one server must not wait for each other. */
const full_name = (name: string, of = database().name) => `${name}_${of}`;

async function take(connection: Connection | PoolConnection, name: string): Promise<boolean> {
  const [row] = await connection.execute<Array<{ taken: number }>>('SELECT GET_LOCK(?, 0) AS taken', [name]);
  return row?.taken === 1;
}

const HELD_BY_ANOTHER = Symbol();

/**
 * Runs the work while nobody else holds the name. Whoever waits holds no connection,
 * or forty taps on one number would stop everybody.
 */
export async function with_lock<T>(
  name: string,
  wait_seconds: number,
  work: () => Promise<T>,
  busy: () => T | Promise<T>,
): Promise<T> {
  const lock = full_name(name);
  const until = Date.now() + wait_seconds * 1000;
  for (;;) {
    const result = await on_one_connection(async (connection) => {
      if (!(await take(connection, lock))) return HELD_BY_ANOTHER;
      try {
        return await holding_connection(connection, work);
      } finally {
        // Were it still under way when the connection returns, the pool would spend a rollback on every sale.
        await connection.execute('DO RELEASE_LOCK(?)', [lock]).catch(() => {});
      }
    });
    if (result !== HELD_BY_ANOTHER) return result as T;
    if (Date.now() >= until) return busy();
    await setTimeout(10 + Math.random() * 30);
  }
}

/** Locks that are held across slow outside calls, on one connection beside the pools. */
export class LongLocks {
  #connection: Promise<Connection> | null = null;
  #login: Login;

  constructor(login: Login) {
    this.#login = login;
  }

  async take(name: string): Promise<boolean> {
    this.#connection ??= connect_apart(this.#login);
    return take(await this.#connection, full_name(name, this.#login.name));
  }

  /** Ends the connection. Left to the server, its locks would be held for a moment longer. */
  async end(): Promise<void> {
    const connection = await this.#connection;
    this.#connection = null;
    await connection?.execute('DO RELEASE_ALL_LOCKS()').catch(() => {});
    await connection?.end();
  }
}

/** Like `with_lock`, for work that calls somebody outside. */
export async function with_long_lock<T>(
  login: Login,
  name: string,
  wait_seconds: number,
  work: () => Promise<T>,
  busy: () => T,
): Promise<T> {
  const locks = new LongLocks(login);
  try {
    const until = Date.now() + wait_seconds * 1000;
    while (!(await locks.take(name))) {
      if (Date.now() >= until) return busy();
      await setTimeout(100);
    }
    return await work();
  } finally {
    await locks.end();
  }
}
