import { spawn } from 'node:child_process';
import { mkdtempSync, readFileSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { type Connection, createConnection } from 'mariadb';
import type { Login } from '../service/database/connection.ts';
import { write_private } from '../service/house/home.ts';
import { port_is_free } from '../service/house/place.ts';

export type RunningHome = {
  url: string;
  simulators: string;
  cron: string;
  folder: string;
  /** The service's first process, which starts the others. */
  readonly process: number;
  login: Login;
  connect(): Promise<Connection>;
  /** Ends it and starts it again on the same home. */
  restart(): Promise<void>;
  stop(): Promise<void>;
};

/** Starts a whole service, as `npm start` does, on a home that is thrown away afterwards unless it is `kept`. */
export async function start_home({ kept = '', past = false } = {}): Promise<RunningHome> {
  const port = await free_place();
  const folder = kept || mkdtempSync(join(tmpdir(), 'kavro-bench-'));
  let service = await launch(folder, port, past);
  const read = (file: string) => JSON.parse(readFileSync(join(folder, file), 'utf8'));
  const { url, simulators, cron } = read('demo.json');
  const settings = read('local.json');
  const login: Login = settings.db;
  // The crowd's PINs stand there in digits, as an older portal's do.
  write_private(join(folder, 'local.json'), { ...settings, shared_database: false });
  const ended = () =>
    new Promise<void>((done) => {
      service.once('exit', () => done());
      service.kill();
    });
  return {
    url,
    simulators,
    cron,
    folder,
    login,
    connect: () =>
      createConnection({
        socketPath: login.socket,
        user: login.user,
        database: login.name,
        dateStrings: true,
        bigIntAsNumber: true,
        insertIdAsNumber: true,
      }),
    get process() {
      return service.pid!;
    },
    async restart() {
      await ended();
      service = await launch(folder, port, past);
    },
    async stop() {
      await ended();
      if (!kept) rmSync(folder, { recursive: true, force: true });
    },
  };
}

/** The companies outside take the ports a thousand and two thousand above. */
export async function free_place(): Promise<number> {
  for (;;) {
    const port = 12_000 + Math.floor(Math.random() * 10_000);
    const free = await Promise.all([0, 1000, 2000].map((above) => port_is_free(port + above)));
    if (free.every(Boolean)) return port;
  }
}

/** Ready once it says how to sign in. */
async function launch(folder: string, port: number, past: boolean) {
  const main = join(import.meta.dirname, '../service/main.ts');
  // A group of its own: a kill reaches the workers too, and Ctrl-C only us.
  const service = spawn(
    process.execPath,
    [main, '--home', folder, '--port', String(port), ...(past ? [] : ['--no-past'])],
    {
      detached: true,
      stdio: ['ignore', 'pipe', 'inherit'],
    },
  );
  await new Promise<void>((ready, failed) => {
    service.stdout.on('data', (text) => /is ready/.test(String(text)) && ready());
    service.once('exit', () => failed(new Error('The service did not start')));
  });
  return service;
}
