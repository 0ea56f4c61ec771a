import { execFileSync } from 'node:child_process';
import { createHash } from 'node:crypto';
import { cpSync, existsSync, globSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Connection } from 'mariadb';
import { close_database, open_database } from '../service/database/connection.ts';
import { make_tables } from '../service/database/tables.ts';
import { type DemoAccount, make_demo_world } from '../service/demo/world.ts';
import { new_token, stored_pin } from '../service/frame/passwords.ts';
import { make_home_folder } from '../service/house/home.ts';
import type { PrivateDatabase } from '../service/house/mariadb.ts';
import { write_demo_settings } from '../service/house/outside-world.ts';
import { alone, FOLDER } from './database.ts';

/** An account of the demo world that is signed in. */
export type ReadyAccount = DemoAccount & { id: number; app_token: string };

/** These stand in the prepared tables where each world has its own simulators. */
const SIMULATORS = 'http://simulators.invalid';
const MAIL = { host: 'localhost', port: 65_535 };

const SOURCES = ['service/database/*.sql', 'service/demo/**/*.ts', 'service/frame/passwords.ts', 'test/*.ts'];

/** The demo world as prepared SQL with the home folder that belongs to it, made once for each state of its sources. */
async function template(server: PrivateDatabase): Promise<string> {
  const root = join(import.meta.dirname, '..');
  const hash = createHash('sha256');
  for (const file of globSync(SOURCES, { cwd: root }).sort()) hash.update(readFileSync(join(root, file)));
  const folder = join(FOLDER, `world-${hash.digest('hex').slice(0, 12)}`);
  await alone(async () => {
    if (!existsSync(folder)) await prepare(server, folder);
  });
  return folder;
}

async function prepare(server: PrivateDatabase, folder: string): Promise<void> {
  const draft = `${folder}.draft`;
  const home = join(draft, 'home');
  const name = 'world_template';
  const db = { name, user: server.user, socket: server.socket };
  rmSync(draft, { recursive: true, force: true });
  make_home_folder(home);
  write_demo_settings(home, 1, { url: SIMULATORS, mail_port: MAIL.port }, db);

  const admin = await server.connect();
  for (const statement of [`DROP DATABASE IF EXISTS ${name}`, `CREATE DATABASE ${name}`, `USE ${name}`])
    await admin.query(statement);
  await make_tables(admin);
  const home_of_world = process.env.KAVRO_HOME;
  process.env.KAVRO_HOME = home;
  open_database(db);
  const accounts = await make_demo_world(admin, {
    simulators: SIMULATORS,
    mail: MAIL,
    host: 'localhost',
    hash_pin: stored_pin,
  });
  await close_database();
  process.env.KAVRO_HOME = home_of_world;
  writeFileSync(join(draft, 'accounts.json'), JSON.stringify(await sign_in(admin, accounts)));
  const options = ['--no-defaults', `--socket=${server.socket}`, `--user=${server.user}`, '--compact', name];
  writeFileSync(join(draft, 'world.sql'), execFileSync('mariadb-dump', options, { maxBuffer: 1e9 }));
  await admin.query(`DROP DATABASE ${name}`);
  await admin.end();
  renameSync(draft, folder);
}

async function sign_in(connection: Connection, accounts: DemoAccount[]): Promise<ReadyAccount[]> {
  return Promise.all(
    accounts.map(async (account) => {
      const app_token = new_token();
      await connection.query('UPDATE loginusers SET app_token = ? WHERE username = ?', [
        app_token,
        account.username,
      ]);
      const [row] = await connection.query('SELECT id FROM loginusers WHERE username = ?', [
        account.username,
      ]);
      return { ...account, id: row.id, app_token };
    }),
  );
}

/** Makes a home folder and a database of their own, filled with the demo world. */
export async function copy_template(
  server: PrivateDatabase,
  home: string,
  name: string,
  simulators: { url: string; mail_port: number },
): Promise<ReadyAccount[]> {
  const folder = await template(server);
  cpSync(join(folder, 'home'), home, { recursive: true });
  const sql = readFileSync(join(folder, 'world.sql'), 'utf8')
    .replaceAll(SIMULATORS, simulators.url)
    .replace(`_port\\":${MAIL.port}`, `_port\\":${simulators.mail_port}`);
  const connection = await server.connect({ multipleStatements: true });
  await connection.query(`DROP DATABASE IF EXISTS ${name}; CREATE DATABASE ${name}; USE ${name}; ${sql}`);
  await connection.end();
  return JSON.parse(readFileSync(join(folder, 'accounts.json'), 'utf8'));
}
