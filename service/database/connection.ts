import {
  type Connection,
  createConnection,
  createPool,
  type Pool,
  type PoolConfig,
  type SqlError,
} from 'mariadb';
import { learn_columns } from './columns.ts';

export type Login = {
  name: string;
  user: string;
  pass?: string;
  host?: string;
  port?: number;
  /** A local server's socket, in place of host and port. */
  socket?: string;
  /** Connections of this process, half for transactions. Those for reports and lists come on top. */
  connections?: number;
};

type Database = { name: string; pools: { plain: Pool; transactions: Pool; reports: Pool; lists: Pool } };

let open: Database | null = null;

const driver_options = (login: Login) => ({
  ...(login.socket
    ? { socketPath: login.socket }
    : { host: login.host ?? 'localhost', port: login.port ?? 3306 }),
  user: login.user,
  password: login.pass ?? '',
  database: login.name,
  charset: 'utf8mb4',
  collation: 'utf8mb4_unicode_ci',
  // Amounts and times arrive as text, counts and ids as numbers.
  dateStrings: true,
  bigIntAsNumber: true,
  insertIdAsNumber: true,
  // Guarded updates decide by the rows that really changed.
  foundRows: false,
  connectTimeout: 10_000,
});

/** A sale that waits for a wallet gives up while its customer is still there. */
const session = (autocommit: 0 | 1) =>
  `SET time_zone='+05:30', wait_timeout=600, innodb_lock_wait_timeout=5, autocommit=${autocommit},
     tx_isolation='READ-COMMITTED'`;

/** Opened when a report needs them. */
const FOR_REPORTS = {
  connectionLimit: 2,
  minimumIdle: 0,
  idleTimeout: 300,
  // Made a table of, a list of a thousand accounts would no longer lead into a key.
  initSql: `${session(1)}, in_predicate_conversion_threshold=0, max_statement_time=30`,
};

export async function open_database(login: Login): Promise<void> {
  const half = Math.max(2, Math.round((login.connections ?? 6) / 2));
  const usual = { connectionLimit: half, minimumIdle: half };
  const pool = (autocommit: 0 | 1, size: PoolConfig = usual) =>
    createPool({ ...driver_options(login), acquireTimeout: 10_000, initSql: session(autocommit), ...size });
  open = {
    name: login.name,
    pools: {
      plain: pool(1),
      transactions: pool(0),
      reports: pool(1, FOR_REPORTS),
      lists: pool(1, FOR_REPORTS),
    },
  };
  await learn_columns(open.pools.plain);
}

export async function close_database(): Promise<void> {
  const closing = open;
  open = null;
  await Promise.all(Object.values(closing?.pools ?? {}).map((pool) => pool.end()));
}

/** For a process that needs the pools for a moment only. */
export async function with_database<T>(login: Login, work: () => Promise<T>): Promise<T> {
  await open_database(login);
  try {
    return await work();
  } finally {
    await close_database();
  }
}

export function database(): Database {
  if (!open) throw new Error('The database is not open');
  return open;
}

/** A connection of its own, for work that must not take one from the pools. */
export async function connect_apart(login: Login): Promise<Connection> {
  const connection = await createConnection({ ...driver_options(login), initSql: session(1) }).catch(
    ({ sqlMessage, message, code }: SqlError) => {
      // Where a name has several addresses and none answers, there is no message.
      throw new Error(`No way into the database ${login.name}: ${sqlMessage ?? (message || code)}`);
    },
  );
  // Without a listener, an idle connection that the server closes would end the process.
  connection.on('error', () => {});
  return connection;
}

const is_one_of =
  (...numbers: number[]) =>
  (error: unknown): boolean =>
    numbers.includes((error as SqlError | null)?.errno ?? 0);

/** A deadlock, or a row that changed after the transaction had read it: either way the work can run again. */
export const is_deadlock = is_one_of(1213, 1020);
export const is_duplicate = is_one_of(1062);
/** The statement had a time limit. */
export const took_too_long = is_one_of(1969);
/** The login lacks the right to it. */
export const is_denied = is_one_of(1044, 1142);

/** With the connection the answer to a COMMIT may be lost: nobody knows whether the transaction was kept. */
export const lost_connection = (error: unknown): boolean => (error as SqlError | null)?.fatal === true;

/** The server ended the whole transaction: what follows would be kept without what came before. */
export const ended_transaction = (error: unknown): boolean => is_deadlock(error) || lost_connection(error);
