// Drives every road that moves money while workers, services and the database are killed, and asks afterwards whether
// a rupee is missing. SEED=… gives the same customers and blows again, though never the same races;
// FIRE=… is the fire's length in seconds; KEEP=1 leaves database and logs behind, as a run with faults does.

import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { BLOWS, kill_every_worker } from './fire/blows.ts';
import { faults_of_the_whole, let_jobs_finish } from './fire/calm.ts';
import { dice } from './fire/dice.ts';
import { start_load } from './fire/load.ts';
import { make_people } from './fire/people.ts';
import { counted, table, turns } from './fire/report.ts';
import { make_scene } from './fire/scene.ts';
import { build_stage } from './fire/stage.ts';
import { ROADS } from './roads/all.ts';
import type { Road } from './roads/road.ts';

const seed = Number(process.env.SEED ?? Math.floor(Math.random() * 2 ** 31));
const seconds = Number(process.env.FIRE ?? 90);

/** On a slow machine the fire lasts longer, up to so many times, until every road has had these turns. */
const ENOUGH = { turns: 3, times_longer: 8 };

const begun = performance.now();
const say = (news: string) =>
  console.log(`${((performance.now() - begun) / 1000).toFixed().padStart(4)} s  ${news}`);
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => process.exit(130));

console.log(`SEED=${seed}`);
const home = mkdtempSync(join(tmpdir(), 'kavro-torture-'));
const stage = await build_stage(home, seed);
const scene = make_scene(stage, await make_people());
const roads = (await Promise.all(ROADS.map((open) => open(scene)))).flat();
await Promise.all(stage.services.map((service) => service.start()));

say(`Two services answer on ${home}. Fire.`);
stage.outside.has_bad_day = true;
stage.line.is_loose = true;
const load = start_load(scene, roads, seed, stage.cron_token);
const lit = performance.now();
const burnt = () => (performance.now() - lit) / 1000 / seconds;
const done = (road: Road) => load.tallies.get(road)!.get('done') ?? 0;
const too_few = () => roads.some((road) => done(road) < ENOUGH.turns);
const fate = dice(seed, 'blows');
const blows: string[] = [];
const goes_on = () => burnt() < 1 || (too_few() && burnt() < ENOUGH.times_longer);
while (goes_on())
  for (const [name, strike] of fate.shuffled(Object.entries(BLOWS))) {
    if (!goes_on() && blows.includes(name)) continue;
    await sleep(1000 + fate.below(5000));
    await strike(stage, fate);
    blows.push(name);
  }
stage.outside.has_bad_day = false;
stage.line.is_loose = false;
await load.stop();
await kill_every_worker(stage);
say(`Killed: ${counted(blows)}, ${stage.line.cuts} × a connection.`);
writeFileSync(join(home, 'turns.log'), `${turns(load.tallies)}\n${counted(scene.unheeded, '\n')}\n`);

const { verdicts, runs } = await let_jobs_finish(scene, stage, roads);
say(`The office decided: ${counted(scene.decided)}.`);
say(`Nothing changes any more after ${runs} runs of the jobs.\n\n${table(verdicts, load.tallies)}\n`);
/** A few turns can all end without an order; many cannot, unless the road itself is broken. */
const is_idle = (road: Road) =>
  done(road) === 0 || (done(road) > 15 && verdicts.get(road)!.orders.length === 0);
const faults = [
  ...roads.filter(is_idle).map(({ name }) => `${name}: nobody got through; turns.log tells why`),
  ...[...verdicts].flatMap(([{ name }, { faults }]) =>
    faults.slice(0, 10).map((fault) => `${name}: ${fault}`),
  ),
  ...(await faults_of_the_whole(scene, stage, [...verdicts.values()])),
];
await stage.end();

if (faults.length > 0)
  console.log(`${faults.join('\n')}\n\nSEED=${seed} failed. Its database and logs are in ${home}.`);
else {
  if (!process.env.KEEP) rmSync(home, { recursive: true, force: true, maxRetries: 10 });
  console.log(`SEED=${seed}: nothing was lost or sent twice, and the books balance.`);
}
process.exit(faults.length > 0 ? 1 : 0);
