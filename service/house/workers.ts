import cluster, { type Worker } from 'node:cluster';
import { once } from 'node:events';
import { availableParallelism } from 'node:os';
import { setTimeout as sleep } from 'node:timers/promises';
import { local_config } from '../frame/config.ts';
import { log } from '../frame/log.ts';

/** The rest of the processor is for the database. */
const usual_number = () => Math.max(2, availableParallelism() - 2);

let stopping = false;

/** Starts the processes that answer, and from then on replaces each one that dies. */
export async function start_workers(): Promise<void> {
  const number = Number(local_config().workers ?? usual_number());
  await Promise.all(Array.from({ length: number }, start_worker));
  for (const worker of all()) replace_when_dead(worker, Date.now());
}

async function start_worker(): Promise<Worker> {
  const worker = cluster.fork();
  await new Promise<void>((listens, failed) => {
    worker.once('listening', () => listens());
    worker.once('exit', () => failed(new Error('The service did not start')));
  });
  return worker;
}

function replace_when_dead(worker: Worker, started_at: number): void {
  worker.once('exit', async (code, signal) => {
    while (!stopping) {
      log('house', `Worker ${worker.process.pid} ended (${signal ?? code}); another one takes its place`);
      // One that dies at once would keep the processor busy with starting.
      if (Date.now() - started_at < 5000) await sleep(2000);
      if (stopping) return;
      const next_start = Date.now();
      const next = await start_worker().catch(() => undefined);
      if (next) return replace_when_dead(next, next_start);
      started_at = next_start;
    }
  });
}

/** Ends them all; each one first finishes what it has begun. */
export async function stop_workers(): Promise<void> {
  stopping = true;
  await Promise.all(
    all().map((worker) => {
      const ended = once(worker, 'exit');
      worker.process.kill('SIGTERM');
      return ended;
    }),
  );
}

const all = (): Worker[] => Object.values(cluster.workers ?? {}).filter((worker) => worker !== undefined);
