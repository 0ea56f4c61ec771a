/*
 * Runs the sample backup script against a test portal, goes on using the database, and restores
 * the backup beside it. A row then added to the restored copy must get a higher number than those
 * handed out after the backup. The order matters: backup first, then the two clicks, then the
 * restore.
 */
import assert from 'node:assert/strict';
import { execFileSync } from 'node:child_process';
import { mkdtempSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { test } from 'node:test';
import { start_world } from '../../test/world.ts';
import { connect_apart } from '../database/connection.ts';
import { db_credentials } from '../frame/config.ts';

const world = await start_world();
const SAMPLE = join(import.meta.dirname, '../../docs/samples/kavro-backup');

test('a restored database gives no number again that somebody got after the backup', async (t) => {
  const { name, socket } = db_credentials();
  const folder = mkdtempSync(join(tmpdir(), 'kavro-backups-'));
  const connection = await connect_apart(db_credentials());
  t.after(async () => {
    await connection.query(`DROP DATABASE IF EXISTS ${name}_restored`);
    await connection.end();
    rmSync(folder, { recursive: true });
  });
  // Where the database's own programs look for it.
  writeFileSync(join(folder, '.my.cnf'), `[client]\nsocket=${socket}\n`);
  // HOME points to the temporary folder, so the database programs started by the script find the
  // .my.cnf written above.
  const run = (script: string) =>
    execFileSync('bash', ['-c', script], { env: { ...process.env, HOME: folder } });

  const sample = readFileSync(SAMPLE, 'utf8');
  // The sample names fixed folders; both are replaced, so that the test touches only its own.
  run(sample.replaceAll('/var/backups/kavro', folder).replaceAll('/var/lib/kavro', world.home));
  const click = async (database: string) => {
    const sql = `INSERT INTO ${database}.cl_clicks (user_id, campaign_id, created_at) VALUES (1, 1, NOW())`;
    return (await connection.query(sql)).insertId as number;
  };
  // If the backup's next number were n, these two get n and n + 1. A copy that simply counted on
  // would give n again.
  const after_it = [await click(name), await click(name)];

  await connection.query(`CREATE DATABASE ${name}_restored`);
  // The folder also holds .my.cnf; the backup is the entry whose name begins with a 2.
  const backup = readdirSync(folder).find((name) => name.startsWith('2'));
  run(`gunzip <${folder}/${backup}/database.sql.gz | mariadb ${name}_restored`);
  assert.ok((await click(`${name}_restored`)) > Math.max(...after_it));
});
