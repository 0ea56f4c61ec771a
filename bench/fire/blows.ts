// What can happen to the machines. Each blow ends when both services answer again.

import { setTimeout as sleep } from 'node:timers/promises';
import { execute } from '../../service/database/sql.ts';
import { now } from '../../service/frame/clock.ts';
import { set_times_back, skipped } from './clocks.ts';
import type { Dice } from './dice.ts';
import { change_and_take_back } from './office.ts';
import { kill } from './service.ts';
import type { Stage } from './stage.ts';

const recovered = ({ services }: Stage) => Promise.all(services.map((service) => service.answers()));

/** No request outlives it, so the earlier orders can be made old enough for the jobs without a lie. */
export async function kill_every_worker(stage: Stage): Promise<void> {
  const moment = now();
  skipped.hours += 1;
  for (const service of stage.services) service.workers().forEach(kill);
  await recovered(stage);
  // It may lose a deadlock against the new workers; the calm makes up for that.
  await set_times_back(moment).catch(() => {});
}

/** A port at which nobody listens, and a host that nobody knows. */
export const DEAD_ENDS = ['http://localhost:1/', 'http://nobody.invalid/'];

export const BLOWS: Record<string, (stage: Stage, dice: Dice) => Promise<unknown>> = {
  'one worker'(stage, { pick }) {
    kill(pick(pick(stage.services).workers()));
    return recovered(stage);
  },

  'every worker': kill_every_worker,

  async 'a whole service'({ services }, { pick }) {
    const service = pick(services);
    await service.kill();
    await service.start();
  },

  'what the office had set': (_stage, dice) => change_and_take_back(dice),

  async 'a provider'(_stage, { pick, below }) {
    const [api_id, dead_end] = [pick([1, 2]), pick(DEAD_ENDS)];
    await execute('UPDATE apis SET api_url = CONCAT(?, api_url) WHERE api_id = ?', [dead_end, api_id]);
    await sleep(3000 + below(3000));
    await execute("UPDATE apis SET api_url = REPLACE(api_url, ?, '') WHERE api_id = ?", [dead_end, api_id]);
  },

  async 'the database'(stage, { below }) {
    stage.kill_database();
    await sleep(below(1500));
    await stage.start_database();
    await recovered(stage);
  },
};
