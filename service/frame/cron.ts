import { LongLocks } from '../database/locks.ts';
import { ApiException, out } from './answer.ts';
import { db_credentials } from './config.ts';
import type { Handler } from './endpoint.ts';
import { param, raw_param } from './input.ts';
import { within_limit } from './limits.ts';
import { error_text, log } from './log.ts';
import { same_text } from './passwords.ts';
import { client_ip } from './request.ts';
import { note_run } from './scheduler-watch.ts';
import { cron_token } from './secrets.ts';

type Results = Record<string, string | object>;

/** One room's work in a job. Gives what it did, by its name in the answer; `over` says when to begin no more. */
export type Step = (over: AbortSignal) => Promise<Results>;

/** One entry in the table of background jobs. */
export type Job = {
  /** What `job=` in the scheduler's address asks for; several entries may share it. */
  name: string;
  /** Two runs never do the same job at once. The name, when missing. */
  lock?: string;
  steps: Step[];
};

/** A step with one entry in the answer. */
export const step =
  (key: string, work: (over: AbortSignal) => Promise<string | object>): Step =>
  async (over) => ({ [key]: await work(over) });

/** A failure that stops no job, as it stands in the answer. Nobody may read that, so the log tells it too. */
export function failure_line(error: unknown, about = ''): string {
  log('cron', error, about && `${about}:`);
  return `error ${error_text(error)}`;
}

const stop = new AbortController();

/** For a stop of the service, which would otherwise wait for a long list of orders. */
export const end_runs = (): void => stop.abort();

/** Aborted from then on. */
export const at_stop = stop.signal;

/** The orders that there is time to begin. The first is begun however late it is, so that every list moves. */
export function* in_time<T>(orders: Iterable<T>, over: AbortSignal): Generator<T> {
  if (stop.signal.aborted) return;
  for (const order of orders) {
    yield order;
    if (over.aborted) return;
  }
}

/** Looks at the orders, so many at once, and tells what became of each. One that fails stops no other. */
export async function lines_about<Order extends { order_id: string }>(
  orders: Order[],
  over: AbortSignal,
  look: (order: Order) => Promise<string | undefined>,
  at_once = 1,
): Promise<string[]> {
  const lines: string[] = [];
  const waiting = in_time(orders, over);
  const work = async () => {
    for (const order of waiting) {
      const told = await look(order).catch((error) => failure_line(error, order.order_id));
      if (told) lines.push(`${order.order_id}: ${told}`);
    }
  };
  await Promise.all(Array.from({ length: at_once }, work));
  return lines;
}

/** How many orders of one company a run may ask about: they shut out who asks too often. */
export const MOST_ASKED = 300;

/** In SQL, by chance and the newer the likelier: what has just ended must not wait behind thousands that never end. */
export const by_chance = (time: string): string => `RAND() * TIMESTAMPDIFF(SECOND, ${time}, NOW())`;

export const AT_ONCE = 8;

/**
 * The same for orders of several companies, eight at a time of each, so that a silent one holds up only its own. What
 * is left when the run is over comes in a later one.
 */
export async function lines_by_company<Order extends { order_id: string }>(
  orders: Order[],
  company: (order: Order) => unknown,
  over: AbortSignal,
  look: (order: Order) => Promise<string | undefined>,
): Promise<string[]> {
  const apart = [...Map.groupBy(orders, company).values()];
  return (await Promise.all(apart.map((some) => lines_about(some, over, look, AT_ONCE)))).flat();
}

export const job_lock = (lock: string): string => `kavro_cron_${lock}`;

/** Milliseconds: for a whole run, and what a job leaves to each one behind it. */
const TIME = { run: 110_000, kept_for_each: 5000 };

async function run_until(end: number, work: Step): Promise<Results> {
  const time_up = new AbortController();
  const timer = setTimeout(() => time_up.abort(), Math.max(0, end - performance.now()));
  try {
    return await work(AbortSignal.any([stop.signal, time_up.signal]));
  } finally {
    clearTimeout(timer);
  }
}

/** A step that fails stops no other: there is money waiting behind it. */
async function run_jobs(jobs: Job[], locks: LongLocks, time: typeof TIME) {
  const run_end = performance.now() + time.run;
  const results: Results = {};
  let failed = false;
  for (const [index, { name, lock = name, steps }] of jobs.entries()) {
    if (stop.signal.aborted || !(await locks.take(job_lock(lock)))) continue;
    const job_end = run_end - (jobs.length - 1 - index) * time.kept_for_each;
    let job_failed = false;
    for (const [done, work] of steps.entries())
      try {
        // Each step gets an equal part of what its job has left.
        const now = performance.now();
        Object.assign(results, await run_until(now + (job_end - now) / (steps.length - done), work));
      } catch (error) {
        log('cron', error, `${lock}:`);
        job_failed = true;
      }
    if (job_failed) failed = true;
    else await note_run(lock);
  }
  return { results, failed };
}

/** The address that the scheduler calls every few minutes. */
export const cron_endpoint =
  (jobs: Job[], time = TIME): Handler =>
  async () => {
    const token = await cron_token();
    if (!token || !same_text(raw_param('token'), token)) {
      // Anybody can call, but a scheduler with a wrong token must not go unnoticed.
      if (await within_limit('cron:refused', 1, 600))
        log('cron', `A call of the scheduler from ${client_ip()} was refused: its token is wrong.`);
      throw new ApiException('Access denied.', 'FORBIDDEN', 403);
    }
    const wanted = param('job', 'all');
    const due = jobs.filter(({ name, steps }) => steps.length > 0 && (wanted === 'all' || wanted === name));
    const locks = new LongLocks(db_credentials());
    const { results, failed } = await run_jobs(due, locks, time).finally(() => locks.end());
    if (failed) throw new ApiException('Server error. Please try again.', 'SERVER_ERROR', 500);
    return out(true, 'done', Object.keys(results).length > 0 ? results : []);
  };
