import { once } from 'node:events';
import { mkdirSync, rmSync } from 'node:fs';
import { createServer, type Server } from 'node:net';
import { tmpdir, userInfo } from 'node:os';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import type { Connection } from 'mariadb';
import { start_private_database } from '../service/house/mariadb.ts';
import type { PrivateDatabase } from '../service/house/mariadb-server.ts';

export const FOLDER = join(tmpdir(), `kavro-test-${userInfo().username}`);

/** The database server that all test files share. It ends by itself a quarter of an hour after the last one. */
export const test_database = (): Promise<PrivateDatabase> =>
  alone(async () => {
    const server = await start_private_database(FOLDER, { durable: false }).catch(() => {
      // Nothing here is written safely, so after a crash of the machine the files may be broken.
      rmSync(join(FOLDER, 'data'), { recursive: true, force: true });
      return start_private_database(FOLDER, { durable: false });
    });
    const connection = await server.connect();
    for (const statement of END_WHEN_IDLE) await connection.query(statement);
    await drop_left_worlds(connection);
    await connection.end();
    return server;
  });

const END_WHEN_IDLE = [
  'CREATE DATABASE IF NOT EXISTS house',
  'CREATE TABLE IF NOT EXISTS house.last_use (at DATETIME NOT NULL)',
  'DELETE FROM house.last_use',
  'INSERT INTO house.last_use VALUES (NOW())',
  `CREATE EVENT IF NOT EXISTS house.end_when_idle ON SCHEDULE EVERY 1 MINUTE DO
   BEGIN
     IF EXISTS (SELECT 1 FROM information_schema.processlist WHERE db LIKE 'world%') THEN
       UPDATE house.last_use SET at = NOW();
     ELSEIF EXISTS (SELECT 1 FROM house.last_use WHERE at < NOW() - INTERVAL 15 MINUTE) THEN
       SHUTDOWN;
     END IF;
   END`,
  'SET GLOBAL event_scheduler = ON',
];

/** A test file that was killed could not drop its database; the name holds its process. */
async function drop_left_worlds(connection: Connection): Promise<void> {
  const left = await connection.query<Array<{ name: string }>>(
    "SELECT schema_name AS name FROM information_schema.schemata WHERE schema_name REGEXP '^world_[0-9]+_'",
  );
  for (const { name } of left)
    if (!process_lives(Number(name.split('_')[1]))) await connection.query(`DROP DATABASE IF EXISTS ${name}`);
}

/**
 * Test files start side by side: one of them makes what they share, the others wait and find it.
 * The lock is an address without a file (it begins with \0), which ends with its process, however that one ends.
 */
export async function alone<T>(work: () => Promise<T>): Promise<T> {
  const lock = createServer();
  while (!(await takes(lock, `\0${FOLDER}`))) await sleep(20);
  try {
    mkdirSync(FOLDER, { recursive: true, mode: 0o711 });
    return await work();
  } finally {
    lock.close();
  }
}

async function takes(lock: Server, address: string): Promise<boolean> {
  try {
    await once(lock.listen(address), 'listening');
    return true;
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === 'EADDRINUSE') return false;
    throw error;
  }
}

function process_lives(id: number): boolean {
  try {
    process.kill(id, 0);
    return true;
  } catch {
    return false;
  }
}
