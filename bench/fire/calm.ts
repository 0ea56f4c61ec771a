// After the fire: the jobs finish what they can, and then everything is counted.

import { readFileSync } from 'node:fs';
import { setTimeout as sleep } from 'node:timers/promises';
import { broken_rules } from '../../service/books.ts';
import { fetch_value } from '../../service/database/sql.ts';
import { now, seconds_since, today } from '../../service/frame/clock.ts';
import { offences } from '../../service/money/books.ts';
import type { Road } from '../roads/road.ts';
import { let_scheduler_stay_away, set_times_back } from './clocks.ts';
import { forget_limits, run_job } from './load.ts';
import { LOSSES } from './losses.ts';
import type { Scene } from './scene.ts';
import { above_the_shown_price, wrong_shares } from './shares.ts';
import type { Stage } from './stage.ts';
import { judge, type Verdict } from './verdict.ts';

/**
 * The jobs draw a few waiting orders by chance, and those that can never end take places too. So one run without
 * news proves nothing, and what looks like a fault gets many more.
 */
const QUIET_RUNS = { usual: 6, with_faults: 30 };

/** A top-up cannot be set back beyond its day, and the job leaves it alone for three minutes. */
const after_midnight = () => sleep(Math.max(0, 200 - seconds_since(`${today()} 00:00:00`)) * 1000);

export async function let_jobs_finish(scene: Scene, stage: Stage, roads: Road[]) {
  await after_midnight();
  await let_scheduler_stay_away(stage);
  let [quiet, before] = [0, ''];
  for (let runs = 1; ; runs++) {
    await forget_limits();
    await set_times_back(now(Date.now() + 1000));
    await run_job(scene, stage.cron_token, 'all');
    const verdicts = new Map<Road, Verdict>();
    for (const road of roads) verdicts.set(road, judge(await road.audit(), scene.rulings));

    const all = [...verdicts.values()];
    const state = JSON.stringify([
      await fetch_value('SELECT COUNT(*) FROM paymentreq'),
      all.map(({ orders }) => orders),
    ]);
    [quiet, before] = [state === before ? quiet + 1 : 0, state];
    const has_faults = all.some(({ faults }) => faults.length > 0);
    if (quiet >= QUIET_RUNS[has_faults ? 'with_faults' : 'usual']) return { verdicts, runs };
  }
}

/** An order that somebody has heard of exists, and an end that he was told is its end. */
function untruths({ told, refused }: Scene, verdicts: Verdict[]): string[] {
  const orders = verdicts.flatMap(({ orders }) => orders);
  const denied = orders.filter(({ customer, state }) => refused.has(customer) && state !== 'failed');
  const states = new Map(orders.map(({ id, state }) => [id, state]));
  return [
    ...denied.map(({ id, state }) => `${id} is ${state}, and its customer was told that there is no order`),
    ...[...told].flatMap(([id, word]) => {
      const state = states.get(id);
      const is_true = state === word || (state && word !== 'success' && word !== 'failed');
      return is_true ? [] : [`${id} was answered as ${word}, and is ${state ?? 'gone'}`];
    }),
  ];
}

/** We kill with one signal only. */
const crashes = ({ log }: Stage): string[] =>
  readFileSync(log, 'utf8').match(/Worker \d+ ended \((?!SIGKILL).*?\)/g) ?? [];

export const faults_of_the_whole = async (scene: Scene, stage: Stage, verdicts: Verdict[]) => [
  ...(await broken_rules()),
  ...(await offences(LOSSES)),
  ...(await wrong_shares(scene.market)),
  ...(await above_the_shown_price(scene)),
  ...untruths(scene, verdicts),
  ...scene.decided_twice.map((id) => `${id} was decided by two desks`),
  ...crashes(stage),
];
