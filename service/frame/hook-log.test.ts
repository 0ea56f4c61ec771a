/*
 * Stores one webhook call in the database and then its reply, and checks the row after each. The
 * id from hooklog_start ties the two together.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { start_world } from '../../test/world.ts';
import { hooklog_finish, hooklog_start } from './hook-log.ts';
import { as_request } from './request.ts';

const world = await start_world();

test('a call is kept with its reply, without secrets, identity numbers or endless depth', async () => {
  const call = {
    e: 'uti_debit',
    order_id: 'A1',
    payout_amount: 'none',
    amount: '-12.5',
    hookToken: { any: 'shape' },
    results: { t_pin: 1234, adhaarNo: 999941057058, list: [{ deep: { lost: 1 }, api_key: 'k' }] },
  };
  const id = await as_request(() => hooklog_start('uti_debit', call));
  const row = () => world.sql.fetch_one('SELECT * FROM api_hook_log WHERE id = ?', [id]);
  const { ok, order_id, amount, request } = (await row())!;
  // ok stays null until the reply is noted. payout_amount holds no sum here, so amount counts,
  // without its sign.
  assert.deepEqual([ok, order_id, amount], [null, 'A1', '12.50']);
  // results is cleaned at level 1, list at 2 and its entry at 3, where deep is not opened any
  // more.
  assert.deepEqual(JSON.parse(String(request)), {
    order_id: 'A1',
    payout_amount: 'none',
    amount: '-12.5',
    hookToken: '***',
    results: { t_pin: '***', adhaarNo: 'XXXXXXXX7058', list: [{ deep: '...', api_key: '***' }] },
  });
  await hooklog_finish(id, false, 'Refund Failed', { secret: 's' });
  assert.equal((await row())!.ok, 0);
  assert.equal(
    (await row())!.response,
    '{"status":"Failed","message":"Refund Failed","results":{"secret":"***"}}',
  );
});
