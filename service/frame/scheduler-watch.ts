import { execute, exists } from '../database/sql.ts';
import { within_limit } from './limits.ts';
import { log } from './log.ts';

/** So long without a run, and the scheduler has stopped or calls with a wrong token. */
const SILENCE_MINUTES = 10;

export const note_run = (job: string): Promise<number> =>
  execute('REPLACE INTO job_runs (job, ended_at) VALUES (?, NOW())', [job]);

/** Whether pending orders wait in vain. Several machines share one scheduler, so its runs stand in the database. */
export const scheduler_is_silent = async (): Promise<boolean> =>
  !(await exists(
    `job_runs WHERE job = 'recharge' AND ended_at > NOW() - INTERVAL ${SILENCE_MINUTES} MINUTE`,
  ));

/** Says so in the log, once for all processes. Gives the end of the watch. */
export function watch_scheduler(): () => void {
  const look = async () => {
    if ((await scheduler_is_silent()) && (await within_limit('cron:silent', 1, SILENCE_MINUTES * 60)))
      log(
        'cron',
        `No run has looked at pending orders for ${SILENCE_MINUTES} minutes. Does the scheduler call?`,
      );
  };
  const timer = setInterval(() => look().catch((error) => log('cron', error)), SILENCE_MINUTES * 60_000);
  return () => clearInterval(timer);
}
