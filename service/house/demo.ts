import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import type { Connection } from 'mariadb';
import type { Simulators } from '../../simulators/main.ts';
import { with_database } from '../database/connection.ts';
import { make_tables } from '../database/tables.ts';
import type { DemoFacts } from '../demo/part.ts';
import { make_demo_world, NOTHING_ON } from '../demo/world.ts';
import { log } from '../frame/log.ts';
import { as_request } from '../frame/request.ts';
import { cron_token } from '../frame/secrets.ts';
import { draw_photo_salt, known_outside_world, write_private } from './home.ts';
import { start_private_database } from './mariadb.ts';
import { moved, start_outside_world, write_demo_settings } from './outside-world.ts';
import { options, port_is_free } from './place.ts';

/** What `demo.json` tells programs about a demo home. */
export type Demo = DemoFacts & {
  url: string;
  /** The page of the outside world. */
  simulators: string;
  cron: string;
  /** Where the owners of white-label sites sign in, by their user names. */
  sites: Record<string, string>;
};

/** What stops the parts that are running, in the order in which they were started. */
export type Endings = Array<() => Promise<unknown>>;

const SCHEDULE = 60_000;

/** Everything around the service that a real installation has elsewhere: database, companies, scheduler. */
export async function start_demo(
  home: string,
  port: number,
  endings: Endings,
  give_up: (why: Error) => void,
): Promise<Demo> {
  const server = await start_private_database(join(home, 'database'), { durable: true, begin: make_kavro });
  const connection = await server.connect();
  // Nobody starts this database again, and the home's lock went with it.
  connection.on('error', () =>
    give_up(
      new Error(`The demo's database has gone away; ${join(home, 'database', 'mariadb.log')} may say why.`),
    ),
  );
  await take_home(connection, home);
  endings.push(server.stop, () => connection.end());
  await make_kavro(connection);

  const url = `http://localhost:${port}`;
  // The providers' addresses stand in the database, so the outside world keeps its ports for good.
  const known = known_outside_world();
  const simulators = await start_outside_world(home, url, {
    port: known ? Number(new URL(known.url).port) : await usual_or_any(port + 1000),
    mail_port: known?.mail_port ?? (await usual_or_any(port + 2000)),
    devices: true,
  });
  endings.push(simulators.stop);
  const db = { name: 'kavro', user: server.user, socket: server.socket };
  write_demo_settings(home, url, simulators, db);
  draw_photo_salt();

  const is_new = !existsSync(join(home, 'demo.json'));
  const facts = await with_database(db, () => demo_facts(connection, home, url, simulators));
  const token = await with_database(db, () => as_request(() => cron_token(true)));
  const cron = `${url}/portal_api/cron.php?token=${token}&job=all`;
  const demo: Demo = {
    ...facts,
    url,
    simulators: simulators.url,
    cron,
    sites: await own_sites(connection, port),
  };
  const keep_passwords = async () => write_private(join(home, 'demo.json'), demo);
  if (is_new && !options()['no-past']) {
    // Who stops it meanwhile has a demo with a shorter past.
    endings.push(keep_passwords);
    await with_database(db, () => live_through_past(connection, facts, simulators));
    endings.pop();
  }
  await keep_passwords();
  setInterval(() => call_cron(cron), SCHEDULE);
  return demo;
}

async function make_kavro(connection: Connection): Promise<void> {
  await connection.query('CREATE DATABASE IF NOT EXISTS kavro');
  await connection.query('USE kavro');
  await make_tables(connection);
}

/** The usual port, or 0 for any free one. */
const usual_or_any = async (port: number): Promise<number> =>
  port < 65_536 && (await port_is_free(port)) ? port : 0;

const A_YEAR = 365 * 86_400;

/** Two services on one home would work on the same orders. The lock ends with its connection, however we end. */
async function take_home(connection: Connection, home: string): Promise<void> {
  await connection.query(`SET SESSION wait_timeout = ${A_YEAR}`);
  const [{ taken }] = await connection.query("SELECT GET_LOCK('house', 0) AS taken");
  if (!taken)
    throw new Error(`Another service uses ${home} already. Start this one with --home and another folder.`);
}

/** The accounts of the demo world and what its rooms tell of it. A new home gets that world now. */
async function demo_facts(
  connection: Connection,
  home: string,
  url: string,
  simulators: Simulators,
): Promise<DemoFacts> {
  const known = join(home, 'demo.json');
  if (existsSync(known)) {
    const text = readFileSync(known, 'utf8');
    return JSON.parse(moved(text, (JSON.parse(text) as Demo).url, url));
  }
  const [{ people }] = await connection.query('SELECT COUNT(*) AS people FROM loginusers');
  if (Number(people) > 0)
    throw new Error(`${known} with the passwords is gone. Delete ${home} to begin with a new demo.`);
  write_private(join(home, 'private', 'services.json'), NOTHING_ON);
  return make_demo_world(connection, url, simulators);
}

/** A demo is of use without its past, so a fault in it stops nothing. */
async function live_through_past(connection: Connection, facts: DemoFacts, simulators: Simulators) {
  const { make_past } = await import('../demo/past/past.ts');
  // Thousands of commits need not each wait for the disk.
  await connection.query('SET GLOBAL innodb_flush_log_at_trx_commit = 2');
  // What was logged in those two weeks is no news to somebody who has just started us.
  const { error: write_log } = console;
  console.error = () => {};
  const fault = await make_past(facts, simulators).catch((error: Error) => error);
  console.error = write_log;
  if (fault) log('demo', fault, 'The past is not whole:');
  await connection.query('SET GLOBAL innodb_flush_log_at_trx_commit = 1');
}

async function own_sites(connection: Connection, port: number): Promise<Demo['sites']> {
  const sites = await connection.query<Array<{ username: string; weburl: string }>>(
    "SELECT username, weburl FROM settings s JOIN loginusers u ON u.id = s.users WHERE usertype = 'wluser'",
  );
  return Object.fromEntries(sites.map(({ username, weburl }) => [username, `http://${weburl}:${port}`]));
}

async function call_cron(address: string): Promise<void> {
  try {
    const { status } = await fetch(address);
    if (status !== 200) log('cron', `The background jobs answered ${status}`);
  } catch (error) {
    log('cron', error);
  }
}
