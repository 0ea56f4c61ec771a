/*
 * Builds the shop's steps for the scheduled job: one for each network, then one that clears out
 * old clicks. A network's step runs its reads in order, skips daily ones done within the last day,
 * and keeps the last error under a key that the office can read. Each step catches its own errors,
 * so a failure in one does not keep the following ones from running.
 */
import { in_steps } from '../database/steps.ts';
import { now, seconds_since, today } from '../frame/clock.ts';
import { failure_line, type Step } from '../frame/cron.ts';
import { error_text, log } from '../frame/log.ts';
import { cut } from '../frame/text.ts';
import { cl_get, cl_put, type Secret, secret } from './kept.ts';
import { cl_sync_campaigns } from './networks/cuelinks.ts';
import { cl_sync_txns } from './networks/cuelinks-sales.ts';
import { vc_sync_campaigns } from './networks/vcommission.ts';
import { vc_sync_deals } from './networks/vcommission-deals.ts';
import { vc_sync_txns } from './networks/vcommission-sales.ts';
import { cl_settings } from './rules.ts';

/** Its name in the job's answer; with `daily`, the key of the time when it was last done. */
type Read = { name: string; read: (over: AbortSignal) => Promise<object | number>; daily?: string };

/**
 * A read without `daily` is due on every run, and so is a daily one that has no time kept yet.
 * Otherwise more than 86,400 seconds, a full day, must have passed.
 */
async function is_due({ daily }: Read): Promise<boolean> {
  const last = daily ? await cl_get(daily) : '';
  return !last || seconds_since(last) > 86_400;
}

/** One network's reads, the sales first. What goes wrong is kept for the office, and stops no other network. */
const network =
  (key: Secret, error_key: string, reads: [Read, ...Read[]]): Step =>
  async (over) => {
    const results: Record<string, string | object> = {};
    try {
      // With the shop off or no key kept, nothing is read, but the old error is still cleared
      // below.
      if (cl_settings().on && (await secret(key)))
        for (const one of reads) {
          if (!(await is_due(one))) continue;
          const done = await one.read(over);
          // Makes every result an object: a plain 12 becomes { kept: 12 }.
          results[one.name] = typeof done === 'number' ? { kept: done } : done;
          // Asked only after a read has finished, so its result is kept. Reads that are left out
          // stay due and get their turn in a later run.
          if (over.aborted) break;
        }
      await cl_put(error_key, '');
    } catch (error) {
      // The failure is put under the first read's name whichever read failed, and replaces that
      // one's result; results of other reads stay.
      results[reads[0].name] = failure_line(error, reads[0].name);
      // If even this write fails, the error is dropped, because throwing here would break out of
      // the step.
      await cl_put(error_key, `${now()} ${cut(error_text(error), 200)}`).catch(() => {});
    }
    return results;
  };

/**
 * Used by both deletes, so they agree on what is old: more than 400 days, and no sale points to
 * the click.
 */
const OLD_CLICK = `created_at < NOW() - INTERVAL 400 DAY
  AND NOT EXISTS(SELECT 1 FROM cl_txn WHERE cl_txn.click_id = cl_clicks.id)`;

/** Once a day: clicks that no sale has come of. */
const forget_old_clicks: Step = async () => {
  try {
    if ((await cl_get('clean_at')) === today()) return {};
    // The day is noted before the work, so a cleaning that fails is not tried again until
    // tomorrow.
    await cl_put('clean_at', today());
    // The share rows go first, since they are found through cl_clicks. The other way round they
    // would stay behind with no click to find them by.
    await in_steps(
      `DELETE FROM cl_share_clicks WHERE click_id IN (SELECT id FROM cl_clicks WHERE ${OLD_CLICK})`,
    );
    await in_steps(`DELETE FROM cl_clicks WHERE ${OLD_CLICK}`);
  } catch (error) {
    log('shop clean', error);
  }
  return {};
};

/**
 * The sales reads have no `daily` and run each time, the store and deal reads once a day. The
 * error keys differ, so one network's success does not wipe out the other's error.
 */
export const shop_steps: Step[] = [
  network('api_key', 'cl_err', [
    { name: 'shop', read: cl_sync_txns },
    { name: 'shop_campaigns', read: cl_sync_campaigns, daily: 'campaigns_at' },
  ]),
  network('vc_key', 'vc_err', [
    { name: 'vc', read: vc_sync_txns },
    { name: 'vc_campaigns', read: vc_sync_campaigns, daily: 'vc_campaigns_at' },
    { name: 'vc_deals', read: vc_sync_deals, daily: 'vc_deals_at' },
  ]),
  forget_old_clicks,
];
