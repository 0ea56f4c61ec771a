import { mkdtempSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { type AddressInfo, setDefaultAutoSelectFamilyAttemptTimeout } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { after, afterEach, beforeEach } from 'node:test';
import { setTimeout as sleep } from 'node:timers/promises';
import type { UserType } from '../contract/account.ts';
import type { ApiAnswer } from '../contract/answer.ts';
import { broken_rules } from '../service/books.ts';
import { close_database, open_database } from '../service/database/connection.ts';
import * as sql from '../service/database/sql.ts';
import { seconds_since, today } from '../service/frame/clock.ts';
import { choose_home, local_config } from '../service/frame/config.ts';
import { refused_calls } from '../service/frame/http.ts';
import { as_request } from '../service/frame/request.ts';
import { cron_token } from '../service/frame/secrets.ts';
import { serve_client } from '../service/house/client-files.ts';
import { write_demo_settings } from '../service/house/outside-world.ts';
import { port_is_free, THIS_COMPUTER } from '../service/house/place.ts';
import { make_server } from '../service/server.ts';
import type { Outcome } from '../simulators/outcomes.ts';
import type { Call, Message } from '../simulators/world.ts';
import { test_database } from './database.ts';
import { copy_template, type ReadyAccount, type ReadyFacts } from './template.ts';

// biome-ignore lint/suspicious/noExplicitAny: every action has results of its own, and tests read a few fields
type Results = any;

export type Envelope = ApiAnswer & { http: number; results: Results; [extra: string]: Results };

/** A service with its own database, home folder and outside world, in this process. */
export interface World {
  url: string;
  /** The outside world's own address. */
  simulators: string;
  home: string;
  /** The first account of each type, and a second retailer of the same distributor. */
  accounts: Record<UserType | 'second_retailer', ReadyAccount>;
  /** What a demo has in `demo.json`: every account, and the rooms' own fields. */
  demo: ReadyFacts;
  sql: typeof sql;
  /** Calls /portal_api/<module>.php and gives the answer's envelope with the HTTP status. */
  call(
    module: string,
    action: string,
    fields?: Record<string, unknown>,
    who?: ReadyAccount | string,
  ): Promise<Envelope>;
  /** Text messages and mails to a mobile number or address, newest first. */
  messages(to: string): Promise<Message[]>;
  /** Calls to providers that hold the text, newest first. */
  calls(about: string): Promise<Call[]>;
  /** Chooses how a company, or one call of it ("one/status"), answers next. */
  next(provider: string, outcome: Outcome | '', times?: number): Promise<void>;
  /** Posts to a control of the simulators, such as "/callback", and gives its answer. A refusal is thrown. */
  control(path: string, fields?: Record<string, unknown>): Promise<Results>;
  /** Reads what a control of the simulators tells, such as "/orders?about=…". */
  look(path: string): Promise<Results>;
  /** Runs a background job, or "all", as the scheduler does. */
  job(name: string): Promise<Envelope>;
  /** Happens by itself after the file's last test. */
  close(): Promise<void>;
}

// "localhost" may have two addresses, and we listen at one. After half a second Node would give that up for the other.
setDefaultAutoSelectFamilyAttemptTimeout(30_000);

/** With a busy machine's delays. */
const LONGEST_FILE_SECONDS = 240;
/** So much older some files make what has happened in them. */
const AGED_SECONDS = 120;

let made = 0;

/**
 * Call it once at the top of a test file: `const world = await start_world();`
 * After the last test it looks whether the books balance and nobody outside was called.
 * `devices` starts those at fixed ports too, where the browser of any other test can find them.
 * With `older_portal` the database is one that such a portal made and uses too.
 */
export async function start_world({ devices = false, older_portal = false } = {}): Promise<World> {
  // Tests ask for what happened today, so no file begins that might run into tomorrow, or back into yesterday.
  const left = 86_400 - seconds_since(`${today()} 00:00:00`);
  const waits = left < LONGEST_FILE_SECONDS ? left + AGED_SECONDS : left + AGED_SECONDS - 86_400;
  if (waits > 0) await sleep(waits * 1000);

  const server = await test_database();
  const name = `world_${process.pid}_${++made}`;
  const home = mkdtempSync(join(tmpdir(), 'kavro-home-'));
  choose_home(home);
  const service = await make_server();
  await serve_client(service);
  // Before the rest, which needs its address: a port that was only looked up could be taken meanwhile.
  await service.listen({ port: 0, host: THIS_COMPUTER });
  const { port } = service.server.address() as AddressInfo;
  const url = `http://localhost:${port}`;
  const { simulators, facts } = await copy_template(server, { home, name, url, devices, older_portal });

  const db = { name, user: server.user, socket: server.socket };
  write_demo_settings(home, url, simulators, db);
  await open_database(db);

  const ask = async (path: string) => (await fetch(simulators.url + path)).json();
  let closed: Promise<void> | undefined;
  const close = async () => {
    await service.close();
    const faults = [
      ...(await broken_rules()),
      ...refused_calls.map((call) => `Called somebody outside: ${call}`),
    ];
    await simulators.stop();
    await close_database();
    const connection = await server.connect();
    await connection.query(`DROP DATABASE ${name}`);
    await connection.end();
    rmSync(home, { recursive: true, force: true });
    if (faults.length) throw new Error(faults.join('\n'));
  };
  const chosen = new Set<string>();
  const world: World = {
    url,
    simulators: simulators.url,
    home,
    accounts: by_type(facts.accounts),
    demo: facts,
    sql,
    async call(module, action, fields = {}, who) {
      const token = typeof who === 'object' ? who.app_token : who;
      const response = await fetch(`${url}/portal_api/${module}.php`, {
        method: 'POST',
        headers: { 'content-type': 'application/json', ...(token && { authorization: `Bearer ${token}` }) },
        body: JSON.stringify({ action, ...fields }),
      });
      return { ...((await response.json()) as ApiAnswer), http: response.status } as Envelope;
    },
    messages: (to) => ask(`/messages?to=${encodeURIComponent(to)}`),
    calls: (about) => ask(`/calls?about=${encodeURIComponent(about)}`),
    async next(provider, outcome, times = 1) {
      chosen.add(provider);
      await simulators.control('/next', { provider, outcome, times });
    },
    control: simulators.control,
    look: ask,
    job: async (job) => world.call('cron', '', { job, token: await as_request(() => cron_token(true)) }),
    close: () => (closed ??= close()),
  };
  // What a test has set for itself must not fail the next one, also when it got no further.
  const switches = join(home, 'private', 'services.json');
  let settings: Record<string, unknown>;
  let switched: string;
  beforeEach(() => {
    settings = { ...local_config() };
    switched = readFileSync(switches, 'utf8');
  });
  afterEach(async () => {
    const config = local_config();
    for (const name of Object.keys(config)) delete config[name];
    Object.assign(config, settings);
    if (closed) return;
    writeFileSync(switches, switched);
    for (const provider of chosen) await simulators.control('/next', { provider, outcome: '' });
    chosen.clear();
  });
  // A hook that throws keeps the later ones from running, and a browser that stays open would never let the file end.
  after(() =>
    world.close().catch((fault) => {
      console.error(fault);
      process.exitCode = 1;
    }),
  );
  return world;
}

function by_type(accounts: ReadyAccount[]): World['accounts'] {
  const [, second_retailer] = accounts.filter(({ usertype }) => usertype === 'retailer');
  const firsts = accounts.toReversed().map((account) => [account.usertype, account]);
  return { ...Object.fromEntries(firsts), second_retailer };
}

/** Asks again until there is something to give: for what comes a moment after an answer. */
export async function until<T>(ask: () => Promise<T | undefined>, seconds = 10): Promise<T> {
  const end = performance.now() + seconds * 1000;
  do {
    const found = await ask();
    if (found !== undefined) return found;
    await sleep(20);
  } while (performance.now() < end);
  throw new Error(`Waited ${seconds} seconds in vain for ${ask}`);
}

const WAITING =
  'information_schema.processlist WHERE db = DATABASE() AND id <> CONNECTION_ID() AND info LIKE ?';

/** Until a request has come to a row that the test holds, with a statement like this. */
export const somebody_waits = ({ sql }: World, statement = '%FOR UPDATE') =>
  until(async () => (await sql.exists(WAITING, [statement])) || undefined);

/** Not from the range that outgoing connections use, or one of them could take it before we listen. */
export async function free_port(): Promise<number> {
  for (;;) {
    const port = 12_000 + Math.floor(Math.random() * 18_000);
    if (await port_is_free(port)) return port;
  }
}
