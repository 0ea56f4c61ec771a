import cluster, { type Worker } from 'node:cluster';
import { once } from 'node:events';
import { setTimeout as sleep } from 'node:timers/promises';
import { number_of_workers } from '../frame/config.ts';
import { log } from '../frame/log.ts';

/** Large blocks go back to the system when they are free. Else a worker keeps what its largest pictures took. */
const MEMORY = { MALLOC_MMAP_THRESHOLD_: String(1024 * 1024) };

let stopping = false;

/** Starts the processes that answer. The first one loads while the home is prepared and is enough to begin. */
export async function start_workers(home: Promise<unknown>): Promise<void> {
  const first = start_worker(home);
  await Promise.all([first, home]);
  for (let more = 1; more < number_of_workers(); more++) start_worker(home).catch(() => {});
}

/** Starts one that is replaced when it dies; resolves when it answers. */
function start_worker(home: Promise<unknown>): Promise<void> {
  const worker = cluster.fork(MEMORY);
  hang_up_with(worker);
  const started_at = Date.now();
  worker.on('error', () => {}); // a message to one that just died; its exit tells the rest
  home.then(
    () => worker.send('open'),
    () => {},
  );
  return new Promise((answers, failed) => {
    worker.once('listening', () => answers());
    worker.once('exit', async (code, signal) => {
      failed(new Error('The service did not start'));
      // One that dies at once would keep the processor busy with starting.
      if (Date.now() - started_at < 5000) await sleep(2000);
      if (stopping) return;
      log('house', `Worker ${worker.process.pid} ended (${signal ?? code}); another one takes its place`);
      start_worker(home).catch(() => {});
    });
  });
}

/**
 * Node hands each new connection to one worker, and forgets it when that one dies before it takes it: its client
 * would wait until he gives up. Closed, he knows at once, like everybody whom the worker was answering.
 */
function hang_up_with(worker: Worker): void {
  const child = worker.process;
  const send = child.send.bind(child) as (...given: unknown[]) => boolean;
  // One at a time is on its way.
  let offered: { close(): void } | undefined;
  child.send = (...given: unknown[]) => {
    const [, connection] = given as [unknown, { close(): void }?];
    offered = connection ?? offered;
    return send(...given);
  };
  worker.once('exit', () => offered?.close());
}

/** Ends them all; each one first finishes what it has begun. */
export async function stop_workers(): Promise<void> {
  stopping = true;
  // A killed one stays in the list while a connection was on its way to it.
  const workers = Object.values(cluster.workers ?? {}).filter((worker) => worker && !worker.isDead());
  await Promise.all(
    workers.map(async (worker, at) => {
      const ended = once(worker!, 'exit');
      // One takes what the others refuse from now on: a caller whom nobody takes is lost with his request.
      if (at === 0) await sleep(300);
      worker!.process.kill('SIGTERM');
      await ended;
    }),
  );
}
