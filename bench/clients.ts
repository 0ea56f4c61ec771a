import { availableParallelism } from 'node:os';
import { Worker } from 'node:worker_threads';

export type Result = { rate: number; p50: number; p99: number; failures: string[] };

/** What one thread is told to do: so many clients, each beginning its next piece when the last has ended. */
export type Order = { module: string; data: unknown; clients: number; seconds: number };

export type Report = { times: Float64Array; failures: string[] };

const THREADS = Math.max(1, Math.floor(availableParallelism() / 4));

/**
 * Measures a piece of work done by many clients at once. The module exports `make_client(data, number)`,
 * which gives the function that does one piece.
 */
export async function measure(
  module: string,
  data: unknown,
  clients: number,
  seconds = 5,
  threads = THREADS,
): Promise<Result> {
  const order: Order = { module, data, clients: clients / threads, seconds };
  const reports = await Promise.all(
    Array.from({ length: threads }, (_, thread) => {
      const worker = new Worker(new URL('thread.ts', import.meta.url), { workerData: { ...order, thread } });
      return new Promise<Report>((done, failed) =>
        worker.once('error', failed).once('message', async (report) => {
          await worker.terminate(); // and with it its connections
          done(report);
        }),
      );
    }),
  );
  const times = Float64Array.from(reports.flatMap((report) => [...report.times])).sort();
  const at = (share: number) => times[Math.floor(times.length * share)] ?? Number.NaN;
  return {
    rate: times.length / seconds,
    p50: at(0.5),
    p99: at(0.99),
    failures: reports.flatMap(({ failures }) => failures),
  };
}
