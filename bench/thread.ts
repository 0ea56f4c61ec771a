/*
 * Runs several clients side by side in one worker thread and posts their times and distinct
 * failures to the parent at the end. All clients are made before the clock is set, so slow
 * connecting costs no measured time.
 */
import { parentPort, workerData } from 'node:worker_threads';
import type { Order, Report } from './clients.ts';

const { module, data, clients, seconds, thread } = workerData as Order & { thread: number };
const { make_client } = (await import(module)) as {
  make_client(data: unknown, number: number): Promise<() => Promise<void>>;
};

const WARM_UP = 1000;
const times: number[] = [];
const failures = new Set<string>();
/**
 * With 16 clients a thread, thread 1 numbers its own 16 to 31, so no two threads share a number.
 */
const ready = await Promise.all(
  Array.from({ length: clients }, (_, client) => make_client(data, thread * clients + client)),
);
const start = performance.now() + WARM_UP;
const end = start + seconds * 1000;

await Promise.all(
  ready.map(async (piece) => {
    for (let began = performance.now(); began < end; began = performance.now()) {
      try {
        await piece();
        // Pieces begun in the warm-up or finished after the end are not counted.
        if (began >= start && performance.now() < end) times.push(performance.now() - began);
      } catch (error) {
        failures.add(String(error));
      }
    }
  }),
);
parentPort!.postMessage({ times: Float64Array.from(times), failures: [...failures] } satisfies Report);
