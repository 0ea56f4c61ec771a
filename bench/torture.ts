// Drives every road that moves money while workers, services and the database are killed, and asks afterwards whether
// a rupee is missing. SEED=… gives the same customers and blows again, though never the same races;
// FIRE=… is the fire's length in seconds; KEEP=1 leaves database and logs behind, as a run with faults does.

import { mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { faults_of_the_whole, let_jobs_finish } from './fire/calm.ts';
import { burn, done } from './fire/fire.ts';
import { leave_payment_pages } from './fire/left-pages.ts';
import { open_market } from './fire/market.ts';
import { make_people } from './fire/people.ts';
import { counted, table, turns } from './fire/report.ts';
import { make_scene } from './fire/scene.ts';
import { build_stage } from './fire/stage.ts';
import { ROADS } from './roads/all.ts';
import type { Road } from './roads/road.ts';

const seed = Number(process.env.SEED ?? Math.floor(Math.random() * 2 ** 31));
const seconds = Number(process.env.FIRE ?? 90);

const begun = performance.now();
const say = (news: string) =>
  console.log(`${((performance.now() - begun) / 1000).toFixed().padStart(4)} s  ${news}`);
for (const signal of ['SIGINT', 'SIGTERM']) process.on(signal, () => process.exit(130));

console.log(`SEED=${seed}`);
const home = mkdtempSync(join(tmpdir(), 'kavro-torture-'));
const stage = await build_stage(home, seed);
const people = await make_people();
await leave_payment_pages(stage.outside, people.shops[0]!);
const scene = make_scene(stage, people, await open_market());
const roads = (await Promise.all(ROADS.map((open) => open(scene)))).flat();
await Promise.all(stage.services.map((service) => service.start()));

say(`Two services answer on ${home}. Fire.`);
const { tallies, blows } = await burn(stage, scene, roads, seed, seconds);
writeFileSync(join(home, 'turns.log'), `${turns(tallies)}\n${counted(scene.unheeded, '\n')}\n`);
say(`Killed: ${counted(blows)}, ${stage.line.cuts} × a connection.`);
say(`The office decided: ${counted(scene.decided)}.`);
say(`Refused because the price had risen since it was shown: ${scene.raised.times} sales.`);

const { verdicts, runs } = await let_jobs_finish(scene, stage, roads);
say(`Nothing changes any more after ${runs} runs of the jobs.\n\n${table(verdicts, tallies)}\n`);
/** A few turns can all end without an order; many cannot, unless the road itself is broken. */
function is_idle(road: Road): boolean {
  const turns = done(tallies.get(road));
  return turns === 0 || (turns > 15 && verdicts.get(road)!.orders.length === 0);
}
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
