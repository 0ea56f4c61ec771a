import assert from 'node:assert/strict';
import test from 'node:test';
import { partner_api } from '../../test/partner.ts';
import { start_world } from '../../test/world.ts';
import { ACTIONS } from './endpoint.ts';

const world = await start_world();
const { api, order } = partner_api(world);

const WRONG = [[[1]], 'long '.repeat(14_000), '9'.repeat(23), 'a\0ß🙂\ud83d', '2026-02-31'];
const OF_QUESTIONS = {
  number: '9820012345',
  operator: '1',
  type: '',
  vle_id: '',
  vle_mob: '',
  from_date: '',
};

test('no field of the wrong shape breaks an action, or leaves an order in doubt', async () => {
  const broken: string[] = [];
  for (const action of Object.keys(ACTIONS)) {
    const good = () => ({ ...OF_QUESTIONS, ...order(action) });
    const orders = Object.keys(order(action)).length > 1;
    for (const name of Object.keys(orders ? order(action) : good()))
      for (const wrong of WRONG) {
        await world.sql.execute('DELETE FROM api_throttle');
        const { http, status, message } = await api(action, { ...good(), [name]: wrong });
        if (http !== 200 || status === 'Pending') broken.push(`${action} ${name}: ${message}`);
      }
  }
  assert.deepEqual(broken, []);
});
