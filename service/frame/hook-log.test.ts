import assert from 'node:assert/strict';
import test from 'node:test';
import { start_world } from '../../test/world.ts';
import { deployment } from './config.ts';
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
  assert.deepEqual([ok, order_id, amount], [null, 'A1', '12.50']);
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

test('refused calls are all answered, and from however many networks they come, few are kept', async () => {
  deployment().front_servers.push('127.0.0.1', '::1');
  const call = (network: number, hook = 'razorpay') =>
    fetch(`${world.url}/portal_api/${hook}_hook.php`, {
      method: 'POST',
      headers: { 'x-forwarded-for': `2001:db8:0:${network}::1` },
      body: '{"event":"order.paid"}',
    });
  const answers = await Promise.all(Array.from({ length: 70 }, (_, at) => call(at + 1)));
  assert.deepEqual(new Set(answers.map(({ status }) => status)), new Set([401]));
  // The office still reads why another company is refused.
  await call(71, 'hubble');
  const kept = (hook: string) =>
    world.sql.fetch_value('SELECT COUNT(*) FROM api_hook_log WHERE hook = ?', [hook]);
  assert.deepEqual([await kept('razorpay'), await kept('hubble')], [60, 1]);
});
