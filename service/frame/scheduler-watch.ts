import { execute, exists } from '../database/sql.ts';
import { watch } from './watch.ts';

/** So long without a run, and the scheduler has stopped or calls with a wrong token. */
const SILENCE_MINUTES = 10;

export const note_run = (job: string): Promise<number> =>
  execute('REPLACE INTO job_runs (job, ended_at) VALUES (?, NOW())', [job]);

/** Whether pending orders wait in vain. Several machines share one scheduler, so its runs stand in the database. */
export const scheduler_is_silent = async (): Promise<boolean> =>
  !(await exists(
    `job_runs WHERE job = 'recharge' AND ended_at > NOW() - INTERVAL ${SILENCE_MINUTES} MINUTE`,
  ));

export const watch_scheduler = (): (() => void) =>
  watch(
    'cron',
    scheduler_is_silent,
    `No run has looked at pending orders for ${SILENCE_MINUTES} minutes. Does the scheduler call?`,
  );
