import { type ChildProcess, spawn, spawnSync } from 'node:child_process';
import { once } from 'node:events';
import { openSync } from 'node:fs';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';

const MAIN = join(import.meta.dirname, '../../service/main.ts');
const IMPATIENT = join(import.meta.dirname, 'impatient.ts');

/** Far more than a busy machine needs: who takes longer will never answer. */
const PATIENCE_MS = 180_000;

export function kill(id: number): void {
  try {
    process.kill(id, 'SIGKILL');
  } catch {
    // It was dead already.
  }
}

/** One service as in production: a first process with its workers. */
export class Service {
  readonly url: string;
  readonly #arguments: string[];
  readonly #log: number;
  #first: ChildProcess | undefined;

  constructor(home: string, port: number, log: string) {
    this.url = `http://localhost:${port}`;
    this.#arguments = ['--import', IMPATIENT, MAIN, '--home', home, '--port', String(port)];
    this.#log = openSync(log, 'a');
  }

  /** A start that loses its connection to the database gives up, and is repeated as a supervisor would. */
  async start(tries = 10): Promise<void> {
    // A group of its own, so that one kill reaches the workers too.
    const first = spawn(process.execPath, this.#arguments, {
      detached: true,
      stdio: ['ignore', 'pipe', this.#log],
    });
    this.#first = first;
    const is_ready = await new Promise<boolean>((done) => {
      first.stdout!.once('data', () => done(true));
      first.once('exit', () => done(false));
    });
    if (is_ready) return;
    if (tries === 1) throw new Error(`The service at ${this.url} does not start`);
    await this.start(tries - 1);
  }

  workers(): number[] {
    const found = spawnSync('pgrep', ['-P', String(this.#first?.pid)], { encoding: 'utf8' });
    return found.stdout.split('\n').filter(Boolean).map(Number);
  }

  /** The signal leaves at once, before anything is waited for. */
  async kill(): Promise<void> {
    const first = this.#first;
    if (!first?.pid || first.exitCode !== null || first.signalCode) return;
    kill(-first.pid);
    await once(first, 'exit');
  }

  /** Waits until a worker answers and reaches the database. */
  async answers(): Promise<void> {
    const ask = () =>
      fetch(`${this.url}/portal_api/wallet.php?action=balance`, {
        headers: { authorization: `Bearer ${'0'.repeat(40)}` },
        signal: AbortSignal.timeout(20_000),
      }).then(
        ({ status }) => status < 500,
        () => false,
      );
    for (const end = Date.now() + PATIENCE_MS; !(await ask()); await sleep(100))
      if (Date.now() > end) throw new Error(`The service at ${this.url} never answered again`);
  }
}
