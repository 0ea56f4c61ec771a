import { LongLocks } from '../database/locks.ts';
import { ApiException, out } from './answer.ts';
import { db_credentials } from './config.ts';
import type { Handler } from './endpoint.ts';
import { param, raw_param } from './input.ts';
import { error_text } from './log.ts';
import { same_text } from './passwords.ts';
import { cron_token } from './secrets.ts';

/** One entry in the table of background jobs. */
export type Job = {
  /** What `job=` in the scheduler's address asks for; several entries may share it. */
  name: string;
  /** Two runs never do the same job at once. */
  lock: string;
  /** Gives what it did, by its name in the answer. A long job looks between two orders whether the run is over. */
  run(over: AbortSignal): Promise<Record<string, string[] | string>>;
};

/** A failure as a job tells it in the answer. */
export const failure_line = (error: unknown): string => `error ${error_text(error)}`;

const RUN_SECONDS = 110;

const stop = new AbortController();

/** For a stop of the service, which would otherwise wait for a long list of orders. */
export const end_runs = (): void => stop.abort();

export const job_lock = (lock: string): string => `kavro_cron_${lock}`;

/** The address that the scheduler calls every few minutes. */
export const cron_endpoint =
  (jobs: Job[]): Handler =>
  async () => {
    const token = await cron_token();
    if (!token || !same_text(raw_param('token'), token))
      throw new ApiException('Access denied.', 'FORBIDDEN', 403);
    const over = AbortSignal.any([stop.signal, AbortSignal.timeout(RUN_SECONDS * 1000)]);
    const wanted = param('job', 'all');
    const lines: Record<string, string[] | string> = {};
    const locks = new LongLocks(db_credentials());
    try {
      for (const job of jobs)
        if ((wanted === 'all' || wanted === job.name) && (await locks.take(job_lock(job.lock))))
          Object.assign(lines, await job.run(over));
    } finally {
      await locks.end();
    }
    return out(true, 'done', Object.keys(lines).length > 0 ? lines : []);
  };
