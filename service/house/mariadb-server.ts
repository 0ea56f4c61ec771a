// The server's process and the files that it serves, both in one folder.

import { spawn, spawnSync } from 'node:child_process';
import { existsSync, mkdirSync, openSync, readFileSync, statSync } from 'node:fs';
import { userInfo } from 'node:os';
import { dirname, join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { type Connection, createConnection } from 'mariadb';

/** A MariaDB of our own: its files in one folder, reached through a socket there and by no network. */
export interface PrivateDatabase {
  socket: string;
  user: string;
  connect(options?: { database?: string; multipleStatements?: boolean }): Promise<Connection>;
  stop(): Promise<void>;
}

/** The system cuts longer addresses off. */
const LONGEST_SOCKET = 103;

/** Where the database in this folder is reached. */
export function door(folder: string): Omit<PrivateDatabase, 'stop'> {
  const socket = join(folder, 'mariadb.sock');
  if (Buffer.byteLength(socket) > LONGEST_SOCKET)
    throw new Error(`The folder's path is too long for a database, choose another with --home: ${folder}`);
  const user = userInfo().username;
  const connect: PrivateDatabase['connect'] = (options) =>
    createConnection({ socketPath: socket, user, connectTimeout: 10_000, ...options });
  return { socket, user, connect };
}

export const files = (folder: string) => join(folder, 'data');

/** A server clears its place for temporary files when it starts, so two must not share one. */
const temporary_files = (folder: string) => join(folder, 'tmp');

function make_places(folder: string): void {
  for (const place of [folder, temporary_files(folder)]) mkdirSync(place, { recursive: true, mode: 0o700 });
}

/** Not an option on the command line: mariadb-install-db takes those apart at a blank. */
const environment = (folder: string) => ({ ...process.env, TMPDIR: temporary_files(folder) });

export async function answers(connect: PrivateDatabase['connect']): Promise<boolean> {
  try {
    const connection = await connect();
    await connection.end();
    return true;
  } catch {
    return false;
  }
}

/** Started by root, the database runs as the system's own user for it, where that one can reach the folder. */
function server_user(folder: string): string {
  const me = userInfo().username;
  if (process.getuid?.() !== 0 || spawnSync('id', ['mysql']).status !== 0) return me;
  for (let parent = dirname(folder); parent !== '/'; parent = dirname(parent))
    if (!(statSync(parent).mode & 0o001)) return me;
  return 'mysql';
}

/** Makes the files of an empty database. */
export function install(folder: string, settings: string[]): void {
  make_places(folder);
  const { user } = door(folder);
  const made = spawnSync(
    program('mariadb-install-db'),
    [
      ...settings,
      `--datadir=${files(folder)}`,
      '--skip-test-db',
      '--auth-root-authentication-method=socket',
      `--auth-root-socket-user=${user}`,
    ],
    { encoding: 'utf8', env: environment(folder) },
  );
  if (made.status !== 0)
    throw new Error(`MariaDB could not make its files in ${folder}:\n${made.stderr || made.stdout}`);
}

/** Recovering a large database after a crash takes its time. */
const START_SECONDS = 120;

/** Starts the server, or finds it running. */
export async function start(folder: string, settings: string[]): Promise<void> {
  const { user, connect } = door(folder);
  make_places(folder);
  const runs_as = server_user(folder);
  if (runs_as !== user) spawnSync('chown', ['-R', runs_as, folder]);
  const until = Date.now() + START_SECONDS * 1000;
  /** Waits for the database to answer; false when its process ends first. */
  const answers_while = async (lives: () => boolean): Promise<boolean> => {
    while (!(await answers(connect))) {
      if (!lives()) return false;
      if (Date.now() > until) throw did_not_start(folder);
      await sleep(15);
    }
    return true;
  };
  // One from before may still be starting, or stopping.
  if (await answers_while(() => live_process(folder) !== undefined)) return;
  if (!(await answers_while(launch(folder, [...settings, `--user=${runs_as}`])))) throw did_not_start(folder);
}

const log_file = (folder: string) => join(folder, 'mariadb.log');

const did_not_start = (folder: string) =>
  new Error(
    `MariaDB did not start:\n${readFileSync(log_file(folder), 'utf8').split('\n').slice(-12).join('\n')}`,
  );

/** Starts the server's process; gives what tells whether it lives. */
function launch(folder: string, settings: string[]): () => boolean {
  const output = openSync(log_file(folder), 'a');
  // In a group of its own, so that Ctrl-C in the terminal reaches the service only, which stops it last.
  const server = spawn(
    program('mariadbd'),
    [
      ...settings,
      `--datadir=${files(folder)}`,
      `--socket=${join(folder, 'mariadb.sock')}`,
      `--pid-file=${join(folder, 'mariadb.pid')}`,
    ],
    { stdio: ['ignore', output, output], detached: true, env: environment(folder) },
  );
  let lives = true;
  for (const event of ['exit', 'error'])
    server.on(event, () => {
      lives = false;
    });
  server.unref();
  return () => lives;
}

export async function stop(folder: string): Promise<void> {
  const id = live_process(folder);
  if (!id) return;
  process.kill(id, 'SIGTERM');
  while (live_process(folder) === id) await sleep(15);
}

/** The number of the server's process that serves this folder, if it lives. */
function live_process(folder: string): number | undefined {
  try {
    const id = Number(readFileSync(join(folder, 'mariadb.pid'), 'utf8'));
    process.kill(id, 0);
    // After a restart of the machine the number may belong to anybody.
    const command = `/proc/${id}/cmdline`;
    return existsSync(command) && !readFileSync(command, 'utf8').includes(folder) ? undefined : id;
  } catch {
    return undefined;
  }
}

/** Debian keeps servers in /usr/sbin, which is not on everybody's path. */
function program(name: string): string {
  const folders = [...(process.env.PATH ?? '').split(':'), '/usr/sbin', '/usr/local/sbin'];
  const found = folders.map((folder) => join(folder, name)).find((file) => existsSync(file));
  if (!found)
    throw new Error(
      "MariaDB is missing. Install it from the system's packages: apt-get install mariadb-server-core mariadb-client",
    );
  return found;
}
