import { appendFileSync } from 'node:fs';
import { join } from 'node:path';
import { setTimeout as sleep } from 'node:timers/promises';
import { after_response } from '../service/database/after.ts';
import { modules } from '../service/endpoints.ts';
import { out } from '../service/frame/answer.ts';
import { home_folder } from '../service/frame/config.ts';
import { endpoint } from '../service/frame/endpoint.ts';
import { param } from '../service/frame/input.ts';

const note = (what: string) => appendFileSync(join(home_folder(), `${what}.log`), `${param('id')}\n`);

/** Loaded into a service under test: work that takes a while and queues something for after its answer. */
modules.trial = endpoint({
  async work() {
    note('begun');
    after_response(async () => {
      await sleep(50);
      note('finished');
    });
    await sleep(Number(param('ms')));
    return out(true, 'OK');
  },
});
