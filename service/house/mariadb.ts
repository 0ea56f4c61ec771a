import { existsSync, renameSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import type { Connection } from 'mariadb';
import { answers, door, files, install, type PrivateDatabase, start, stop } from './mariadb-server.ts';

type Begin = (connection: Connection) => Promise<void>;

const SETTINGS = [
  '--no-defaults',
  '--skip-networking',
  '--skip-name-resolve',
  '--skip-log-bin',
  '--character-set-server=utf8mb4',
  '--collation-server=utf8mb4_unicode_ci',
  '--transaction-isolation=READ-COMMITTED',
  '--innodb-lock-wait-timeout=5',
  '--max-connections=500',
  // For whoever switches the general log on: it shows the statements inside a compound one too.
  '--log-disabled-statements=',
];
const DURABLE = [
  '--innodb-flush-log-at-trx-commit=1',
  '--innodb-buffer-pool-size=512M',
  '--innodb-log-file-size=128M',
];
/** For databases that are thrown away: nothing waits for the disk, and all tables share one file. */
const THROW_AWAY = [
  '--innodb-flush-log-at-trx-commit=0',
  '--innodb-flush-method=nosync',
  '--innodb-doublewrite=0',
  '--innodb-file-per-table=0',
  '--innodb-log-file-size=64M',
  '--innodb-buffer-pool-size=256M',
  '--sync-frm=0',
];

/** While the files are made: thousands of waits for a slow disk take minutes, and who loses them begins again. */
const UNSYNCED = [
  '--innodb-flush-log-at-trx-commit=0',
  '--innodb-flush-method=nosync',
  '--innodb-file-per-table=0',
  '--debug-no-sync',
];

/**
 * Starts the database in `folder`, makes it there first when it is new, or takes over one that still runs. What `begin`
 * writes into a new one is there before it counts as made.
 */
export async function start_private_database(
  folder: string,
  { durable, begin }: { durable: boolean; begin?: Begin },
): Promise<PrivateDatabase> {
  const { socket, user, connect } = door(folder);
  const settings = [...SETTINGS, ...(durable ? DURABLE : THROW_AWAY)];
  if (!(await answers(connect))) {
    if (!existsSync(files(folder))) await make(folder, settings, begin);
    await start(folder, settings);
  }
  return { socket, user, connect, stop: () => stop(folder) };
}

/** Makes the files in a folder of their own, so that those of `folder` are whole from the first moment. */
async function make(folder: string, settings: string[], begin?: Begin): Promise<void> {
  const draft = join(folder, 'new');
  // Somebody may have broken off the start before this one.
  await stop(draft);
  rmSync(draft, { recursive: true, force: true });
  const hurried = [...settings, ...UNSYNCED];
  install(draft, hurried);
  if (begin) {
    await start(draft, hurried);
    const connection = await door(draft).connect();
    await begin(connection);
    await connection.end();
    await stop(draft);
  }
  renameSync(files(draft), files(folder));
  rmSync(draft, { recursive: true });
}
