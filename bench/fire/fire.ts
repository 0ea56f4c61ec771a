// Blow after blow, while customers, jobs and the office go on and the outside world has a bad day.

import { setTimeout as sleep } from 'node:timers/promises';
import type { Road } from '../roads/road.ts';
import { BLOWS, kill_every_worker } from './blows.ts';
import { dice } from './dice.ts';
import { start_load, type Tally } from './load.ts';
import type { Scene } from './scene.ts';
import type { Stage } from './stage.ts';

/** On a slow machine the fire lasts longer, up to so many times, until every road has had these turns. */
const ENOUGH = { turns: 3, times_longer: 8 };

/** How many turns of a road came to their end. */
export const done = (tally?: Tally): number => tally?.get('done') ?? 0;

/** Gives how the turns ended, and the names of the blows. */
export async function burn(stage: Stage, scene: Scene, roads: Road[], seed: number, seconds: number) {
  const be_rough = (is_rough: boolean) => {
    stage.outside.has_bad_day = is_rough;
    stage.line.is_loose = is_rough;
  };
  be_rough(true);
  const { tallies, stop } = start_load(scene, roads, seed, stage.cron_token);

  const lit = performance.now();
  const burnt = () => (performance.now() - lit) / 1000 / seconds;
  const too_few = () => roads.some((road) => done(tallies.get(road)) < ENOUGH.turns);
  const goes_on = () => burnt() < 1 || (too_few() && burnt() < ENOUGH.times_longer);
  const fate = dice(seed, 'blows');
  const blows: string[] = [];
  while (goes_on())
    for (const [name, strike] of fate.shuffled(Object.entries(BLOWS))) {
      if (!goes_on() && blows.includes(name)) continue;
      await sleep(1000 + fate.below(5000));
      await strike(stage, fate);
      blows.push(name);
    }

  be_rough(false);
  await stop();
  await kill_every_worker(stage);
  return { tallies, blows };
}
