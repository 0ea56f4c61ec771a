/*
 * Makes the demo world once, keeps it on disk as an SQL dump, a home folder and a JSON of facts,
 * and loads copies of it for single worlds. The stored folder is named after a hash of its
 * sources, so a change in them leads to a new one. The stored text still holds the addresses from
 * the time it was made, and copying replaces them with those of the new world.
 */
import { execFileSync } from 'node:child_process';
import { cpSync, existsSync, globSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Connection } from 'mariadb';
import { close_database, open_database } from '../service/database/connection.ts';
import { is_shared } from '../service/database/shared-tables.ts';
import { our_tables } from '../service/database/table-files.ts';
import { make_tables } from '../service/database/tables.ts';
import type { DemoAccount } from '../service/demo/accounts.ts';
import type { DemoFacts } from '../service/demo/part.ts';
import { make_demo_world } from '../service/demo/world.ts';
import { choose_home, home_folder } from '../service/frame/config.ts';
import { new_token, stored_session } from '../service/frame/passwords.ts';
import { make_home_folder, write_private } from '../service/house/home.ts';
import type { PrivateDatabase } from '../service/house/mariadb-server.ts';
import { moved, start_outside_world, write_demo_settings } from '../service/house/outside-world.ts';
import type { Simulators } from '../simulators/main.ts';
import { alone, FOLDER } from './database.ts';
import { hash_of_sources } from './sources.ts';

/** An account of the demo world that is signed in. */
export type ReadyAccount = DemoAccount & { id: number; app_token: string };

export type ReadyFacts = Omit<DemoFacts, 'accounts'> & { accounts: ReadyAccount[] };

/** Where the service stood when the template was made. Nothing listens there. */
const SERVICE = 'http://localhost:65534';

/** Also the files that are read instead of imported: tables, pictures, documents. */
const SOURCES = [
  'test/template.ts',
  'test/older-portal.sql',
  'service/database/*.sql',
  'service/demo/**',
  'simulators/**',
];

/** The demo world as prepared SQL with the home folder that belongs to it, made once for each state of its sources. */
async function template(server: PrivateDatabase, older_portal: boolean): Promise<string> {
  const folder = join(FOLDER, `world-${hash_of_sources(SOURCES)}${older_portal ? '-older' : ''}`);
  await alone(async () => {
    // The folder gets this name only when it is complete, so its existence is proof enough that
    // nothing needs preparing.
    if (!existsSync(folder)) await prepare(server, folder, older_portal);
  });
  return folder;
}

async function prepare(server: PrivateDatabase, folder: string, older_portal: boolean): Promise<void> {
  // All work goes into a draft. A run that breaks off leaves only that, and the next one deletes
  // it first.
  const draft = `${folder}.draft`;
  const home = join(draft, 'home');
  const name = 'world_template';
  const db = { name, user: server.user, socket: server.socket };
  rmSync(draft, { recursive: true, force: true });
  make_home_folder(home);
  // PINs stand there as the older portal reads them.
  if (older_portal) write_private(join(home, 'local.json'), { shared_database: true });

  const admin = await server.connect({ multipleStatements: true });
  // USE keeps this connection in the new database, where the following steps make their tables.
  // The name is fixed, so two preparations at one server would destroy each other's work.
  for (const statement of [`DROP DATABASE IF EXISTS ${name}`, `CREATE DATABASE ${name}`, `USE ${name}`])
    await admin.query(statement);
  if (older_portal) await make_older_tables(admin);
  await make_tables(admin);
  // The caller has chosen its own home folder already. It is remembered here and chosen again
  // below, whether the demo world succeeds or not.
  const home_of_world = home_folder();
  choose_home(home);
  const simulators = await start_outside_world(home, SERVICE);
  write_demo_settings(home, SERVICE, simulators, db);
  await open_database(db);
  try {
    const facts = await make_demo_world(admin, SERVICE, simulators);
    writeFileSync(
      join(draft, 'facts.json'),
      JSON.stringify({ ...facts, accounts: await sign_in(admin, facts.accounts) }),
    );
  } catch (error) {
    // The lines that end this connection after the dump are not reached on a failure, so it ends
    // here.
    await admin.end();
    throw error;
  } finally {
    await simulators.stop();
    await close_database();
    choose_home(home_of_world);
  }
  // The client accepts --no-defaults only as the first option. Binary values are written as hex,
  // because the dump is later read and changed as UTF-8 text.
  const options = [
    '--no-defaults',
    `--socket=${server.socket}`,
    `--user=${server.user}`,
    '--compact',
    '--hex-blob',
    name,
  ];
  // Sessions were stored before this, so the dump fits the tokens in facts.json. Node's default
  // buffer of 1 MiB would make a longer dump fail.
  writeFileSync(join(draft, 'world.sql'), execFileSync('mariadb-dump', options, { maxBuffer: 1e9 }));
  await admin.query(`DROP DATABASE ${name}`);
  await admin.end();
  renameSync(draft, folder);
}

/** The shared tables as an older portal leaves them, with none of our keys. */
async function make_older_tables(connection: Connection): Promise<void> {
  // Takes out plain and unique keys but leaves the primary one: "id INT, PRIMARY KEY (id), UNIQUE
  // KEY u (a, b)" becomes "id INT, PRIMARY KEY (id)".
  for (const { table, body } of our_tables().filter(({ table }) => is_shared(table)))
    await connection.query(
      `CREATE TABLE ${table} (${body.replace(/,\s*(UNIQUE )?KEY \w+ \([^)]*\)/g, '')}) COLLATE utf8mb4_general_ci`,
    );
  await connection.query(readFileSync(join(import.meta.dirname, 'older-portal.sql'), 'utf8'));
}

/**
 * The database gets only what stored_session makes of a token. The token itself goes into the
 * facts, for tests to send.
 */
async function sign_in(connection: Connection, accounts: DemoAccount[]): Promise<ReadyAccount[]> {
  return Promise.all(
    accounts.map(async (account) => {
      const app_token = new_token();
      await connection.query('UPDATE loginusers SET app_token = ? WHERE username = ?', [
        stored_session(app_token),
        account.username,
      ]);
      const [row] = await connection.query('SELECT id FROM loginusers WHERE username = ?', [
        account.username,
      ]);
      return { ...account, id: row.id, app_token };
    }),
  );
}

/**
 * The name goes into SQL without quotes, so it must be a plain identifier.
 */
type Place = { home: string; name: string; url: string; devices: boolean; older_portal: boolean };

/** Makes a home folder, a database and an outside world of their own, filled with the demo world. */
export async function copy_template(
  server: PrivateDatabase,
  { home, name, url, devices, older_portal }: Place,
): Promise<{ simulators: Simulators; facts: ReadyFacts }> {
  const folder = await template(server, older_portal);
  const read = (file: string) => readFileSync(join(folder, file), 'utf8');
  cpSync(join(folder, 'home'), home, { recursive: true });
  const simulators = await start_outside_world(home, url, { devices });

  const then = JSON.parse(read('home/local.json')).demo;
  // Two addresses move: that of the template's outside world, and the placeholder for the service.
  const here = (text: string) => moved(moved(text, then.url, simulators.url), SERVICE, url);
  for (const file of globSync('private/**/*.json', { cwd: home }))
    writeFileSync(join(home, file), here(read(join('home', file))));
  // The mail port stands without its address in JSON inside an SQL string, where quotes are
  // escaped: `_port\":2525` becomes `_port\":2530`. Only the first such place is replaced.
  const sql = here(read('world.sql')).replace(
    `_port\\":${then.mail_port}`,
    `_port\\":${simulators.mail_port}`,
  );
  const connection = await server.connect({ multipleStatements: true });
  // The whole dump runs as one query, which needs multipleStatements.
  await connection.query(`DROP DATABASE IF EXISTS ${name}; CREATE DATABASE ${name}; USE ${name}; ${sql}`);
  await connection.end();
  return { simulators, facts: JSON.parse(here(read('facts.json'))) };
}
