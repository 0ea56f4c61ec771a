/*
 * Runs the cron endpoint with small tables of jobs made for each test, and checks how time is
 * shared out, how failures are contained and when the scheduler counts as silent. Each test puts
 * its own endpoint into the shared modules table before it calls a job, so the tests depend on
 * running one after another.
 */
import assert from 'node:assert/strict';
import { once } from 'node:events';
import { test } from 'node:test';
import { start_world } from '../../test/world.ts';
import { modules } from '../endpoints.ts';
import { ApiException } from './answer.ts';
import { cron_endpoint, in_time, step } from './cron.ts';
import { scheduler_is_silent } from './scheduler-watch.ts';

const world = await start_world();

/** Its first order takes until the step's time is over. */
const slow = (key: string) =>
  step(key, async (over) => {
    // A signal that is already aborted fires no further event, so waiting for one would hang.
    if (!over.aborted) await once(over, 'abort');
    // The time is over by now, and in_time still yields the first order before it looks at the
    // signal: one of three is begun.
    return { begun: [...in_time([1, 2, 3], over)] };
  });

test('a job leaves time to those behind it, and begins one order even when it has none', async () => {
  const quick = step('last', async (over) => ({ begun: [...in_time([1, 2, 3], over)] }));
  const jobs = [
    { name: 'first', steps: [slow('a'), slow('b')] },
    { name: 'last', steps: [quick] },
  ];
  // The first job must leave 99,950 of 100,000 milliseconds to the one behind it. Its own 50 are
  // split into about 25 for each step, while the last job has plenty for all three orders.
  modules.cron = cron_endpoint(jobs, { run: 100_000, kept_for_each: 99_950 });
  assert.deepEqual((await world.job('all')).results, {
    a: { begun: [1] },
    b: { begun: [1] },
    last: { begun: [1, 2, 3] },
  });
});

test('a step that fails stops no other, and the call then fails', async () => {
  const ran: string[] = [];
  // The result is the new length of the list, so it tells how many noted steps have run so far:
  // "3" in the last call.
  const note = (key: string) => step(key, async () => String(ran.push(key)));
  const broken = () => Promise.reject(new ApiException('No key.', 'FORBIDDEN', 403));
  modules.cron = cron_endpoint([
    { name: 'bank', steps: [broken, note('same job')] },
    { name: 'upiatm', steps: [note('later job')] },
  ]);
  const { http, code } = await world.job('all');
  // The step's own 403 does not reach the caller: run_jobs logs it, goes on, and the endpoint
  // answers 500 at the end.
  assert.deepEqual([http, code, ran], [500, 'SERVER_ERROR', ['same job', 'later job']]);
  assert.deepEqual((await world.job('upiatm')).results, { 'later job': '3' });
});

test('a scheduler that has stopped or is refused does not go unnoticed', async (context) => {
  const { mock } = context.mock.method(console, 'error');
  const refusals = () =>
    mock.calls.filter(({ arguments: [line] }) => String(line).includes('refused')).length;
  for (const token of ['wrong', '']) await fetch(`${world.url}/portal_api/cron.php?token=${token}`);
  // Both calls are refused, but the limit of one line in 600 seconds lets only the first into the
  // log.
  assert.equal(refusals(), 1);

  // Both entries answer to the same name but have locks of their own. A run is noted by lock, so
  // the failure of the second does not undo the note of the first.
  modules.cron = cron_endpoint([
    { name: 'recharge', steps: [step('recharge', async () => 'looked')] },
    { name: 'recharge', lock: 'broken', steps: [() => Promise.reject(new Error('broken'))] },
  ]);
  // Runs of other jobs were noted by the tests before, and still the watch is expected to call the
  // scheduler silent.
  assert.equal(await scheduler_is_silent(), true);
  await world.job('recharge');
  assert.equal(await scheduler_is_silent(), false);
  await world.sql.execute('UPDATE job_runs SET ended_at = ended_at - INTERVAL 11 MINUTE');
  assert.equal(await scheduler_is_silent(), true);
});
