// The customers on their roads and the scheduler, while the blows fall.

import { setTimeout as sleep } from 'node:timers/promises';
import { execute } from '../../service/database/sql.ts';
import { text_in } from '../../service/frame/json.ts';
import { jobs } from '../../service/jobs.ts';
import type { Road, Turn } from '../roads/road.ts';
import { office_decides } from './decisions.ts';
import { dice } from './dice.ts';
import type { Scene } from './scene.ts';
import { Refused } from './tries.ts';

const CUSTOMERS = 32;

/** About half of them ask the provider for trouble. */
const ENDINGS = '10 11 12 13 14 15 16 17 18 19 20 21 91 92 93 93 94 94 95 96 97 98 99'.split(' ');

/** How a road's turns ended: "done", "cut off" or the words of a refusal. */
export type Tally = Map<string, number>;

/** One job, or "all". Fails when a job did. */
export async function run_job({ post }: Scene, token: string, job: string): Promise<void> {
  const { status, message } = await post('cron.php', { token, job });
  if (!status) throw new Error(`The job "${job}" answered: ${message}`);
}

/** The limits would stop people who do in a minute what shops do in a day. */
export const forget_limits = () => execute('DELETE FROM api_throttle');

export function start_load(scene: Scene, roads: Road[], seed: number, cron_token: string) {
  const tallies = new Map(roads.map((road): [Road, Tally] => [road, new Map()]));
  const deck = dice(seed, 'roads').shuffled(
    roads.flatMap((road) => Array<Road>(road.weight ?? 1).fill(road)),
  );
  let turns = 0;
  let over = false;

  function turn_of(number: number): Turn {
    const throws = dice(seed, 'turn', number);
    const ending = throws.pick(ENDINGS);
    const { shops, poor } = scene.people;
    const mobile = `${90_000_000 + number}${ending}`;
    return {
      ...throws,
      number,
      ending,
      mobile,
      shop: throws.one_in(10) ? throws.pick(poor) : shops[number % shops.length]!,
      taps: 1 + throws.below(2),
    };
  }

  async function visit(road: Road, turn: Turn) {
    const order_id = text_in(await road.drive(turn), 'order_id');
    for (let odds = 5; order_id && turn.one_in(odds); odds = 2) await office_decides(order_id, scene, turn);
  }

  async function customer() {
    const turn = turn_of(++turns);
    const road = deck[turn.number % deck.length]!;
    const end = await visit(road, turn).then(
      () => 'done',
      (error) => (error instanceof Refused ? error.message : is_cut_off(error) ? 'cut off' : String(error)),
    );
    const tally = tallies.get(road)!;
    tally.set(end, (tally.get(end) ?? 0) + 1);
    if (end === 'cut off') await sleep(500);
  }

  const [scheduler, trader] = [dice(seed, 'jobs'), dice(seed, 'prices')];
  const job = () => run_job(scene, cron_token, scheduler.pick(jobs).name);
  async function again(pause: number, work: () => Promise<unknown>) {
    while (!over) {
      await work().catch(() => {});
      await sleep(pause);
    }
  }
  const working = Promise.all([
    ...Array.from({ length: CUSTOMERS }, () => again(0, customer)),
    ...Array.from({ length: 3 }, () => again(200, job)),
    again(2000, forget_limits),
    again(250, () => scene.market.change(trader)),
  ]);

  return {
    tallies,
    async stop() {
      over = true;
      await working;
    },
  };
}

/** The line broke, as it does when a worker dies with the question in its hands. */
const is_cut_off = (error: Error) =>
  ['fetch failed', 'terminated'].includes(error.message) || ['TimeoutError', 'SqlError'].includes(error.name);
