import assert from 'node:assert/strict';
import test, { beforeEach } from 'node:test';
import { start_world, until } from '../../../test/world.ts';
import { within_limit } from '../../frame/limits.ts';
import type { Order } from '../orders.ts';
import { tzx_code_for } from './codes.ts';

const world = await start_world();
const { execute, fetch_one, fetch_value } = world.sql;
const { retailer, second_retailer, distributor, mainadmin } = world.accounts;
const tez = (await fetch_value<number>("SELECT api_id FROM apis WHERE api_name = 'TezExchange'"))!;

beforeEach(() => execute('DELETE FROM api_throttle'));

const by_number = async (number: string) =>
  (await fetch_one<Order>('SELECT * FROM recharges WHERE number = ?', [number]))!;

async function recharge(number: string, shop = retailer): Promise<Order> {
  await world.call('recharge', 'submit', { number, operator: '6', amount: 49, t_pin: shop.t_pin }, shop);
  return by_number(number);
}

const older = ({ id }: Order, minutes = 6) =>
  execute('UPDATE recharges SET time = time - INTERVAL ? MINUTE WHERE id = ?', [minutes, id]);

const end = ({ order_id }: Order, status: string, quiet = '') =>
  world.control('/callback', { provider: 'tezexchange', order: order_id, status, quiet });

const unsigned = (body: object) =>
  fetch(`${world.url}/portal_api/callback.php/${tez}`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify(body),
  });

const refunds = ({ order_id }: Order) =>
  fetch_value(
    "SELECT COUNT(*) FROM paymentreq WHERE reference = ? AND mode = 'RECHARGE' AND type = 'credit'",
    [`TXN${order_id}`],
  );

async function disputed(number: string): Promise<Order> {
  const order = await recharge(number);
  await older(order);
  assert.equal((await world.call('recharge', 'dispute', order, retailer)).status, true);
  const heard = async () => (await by_number(number)).response_log.includes('complaint_id') || undefined;
  await until(heard);
  return order;
}

test('operators get their codes', () => {
  for (const [name, type, code] of [
    ['Special BSNL', 'MOBILE', 'BP'],
    ['BSNL', 'PREPAID', 'BT'],
    ['Vi (Idea)', 'MOBILE', 'VI'],
    ['Virgin', 'MOBILE', ''],
    ['Airtel Postpaid', 'MOBILE', ''],
    ['Airtel', 'DTH', 'AD'],
    ['Airtel', 'BROADBAND', ''],
    ['Play', 'GOOGLEPLAY', 'GPAY'],
  ] as const)
    assert.equal(tzx_code_for(name, type), code, name);
});

test('a refused order, and the fifteenth of a minute unsent, go to the backup', async () => {
  const refused = await recharge('9410000092');
  assert.equal(refused.api_id, 1);
  for (let sent = 1; sent < 13; sent++) await within_limit('tez:order', 14, 60);
  const [last, over] = [await recharge('9410000010'), await recharge('9410000011')];
  assert.deepEqual([last.api_id, last.status, over.api_id, over.status], [tez, 'success', 1, 'success']);
  assert.deepEqual(await world.look('/tezexchange-orders?about=9410000011'), []);
});

test('shops that send one order after another leave room for the first one of others, however theirs end', async () => {
  const asked = async ({ order_id }: Order) =>
    (await world.calls(order_id)).some(({ provider }: { provider: string }) => provider === 'tezexchange');
  const send = async (ending: string, times: number) => {
    let sent = 0;
    for (let at = 0; at < times; at++)
      if (
        await asked(await recharge(`94${ending}00${at + 10}${ending}`, at % 2 ? retailer : second_retailer))
      )
        sent++;
    return sent;
  };
  for (const ending of ['92', '94', '10']) {
    await execute('DELETE FROM api_throttle');
    assert.equal(await send(ending, 16), 2 + 10, ending);
    assert.equal((await recharge(`94300000${ending.at(-1)}0`, distributor)).api_id, tez);
  }
  // In the next minute only those who sell have their first order again.
  await execute('DELETE FROM api_throttle');
  assert.equal(await send('93', 4), 4);
  await execute('DELETE FROM api_throttle WHERE reset_at < NOW() + INTERVAL 2 MINUTE');
  while (await within_limit('tez:further', 10, 60));
  assert.equal(await send('91', 2), 0);
});

test('whose orders were left waiting sells on, however many another member sends to be refused', async () => {
  await execute('DELETE FROM api_throttle');
  for (const number of ['9451000193', '9451000293']) await recharge(number, distributor);
  await execute('DELETE FROM api_throttle WHERE reset_at < NOW() + INTERVAL 2 MINUTE');
  for (let at = 10; at < 22; at++) await recharge(`945000${at}92`, retailer);
  assert.equal((await recharge('9451000310', distributor)).api_id, tez);
});

test('a lost answer waits until a signed webhook tells their id, which is sent again when too early', async () => {
  const order = await recharge('9410000096');
  assert.equal(order.status, 'pending');
  assert.equal((await unsigned({ client_ref: order.order_id, status: 'failed' })).status, 403);
  assert.equal((await end(order, 'success')).status, 425);
  await older(order);
  await world.job('recharge');
  assert.equal((await by_number(order.number)).status, 'success');
  const { events } = (await world.call('admin', 'recharge_logs', order, mainadmin)).results;
  assert.ok(events.some((event: Record<string, unknown>) => event.kind === 'callback' && event.proven));
  assert.ok(events.some((event: Record<string, unknown>) => event.word === 'completed'));
});

test('an open complaint keeps the dispute, and its refund comes once, by webhook and job or by the job alone', async () => {
  const [both, alone] = [await disputed('9410000012'), await disputed('9410000013')];
  assert.match((await world.call('admin', 'recharge_check', both, mainadmin)).message, /Complaint is open/);
  await end(both, 'failed', '1');
  await Promise.all([end(both, 'failed'), world.job('recharge'), end(both, 'failed')]);
  await execute('DELETE FROM api_throttle');
  await end(alone, 'failed', '1');
  // Pending orders have had the checks of this minute.
  while (await within_limit('tez:check', 5, 60));
  assert.deepEqual((await world.job('recharge')).results.tez_dispute, [
    `${alone.order_id}: dispute accepted: refunded and commissions reversed`,
  ]);
  assert.deepEqual([await refunds(both), await refunds(alone)], [1, 1]);
});

test('without a secret a webhook is only a reason to ask, and not about a forgotten order', async () => {
  await execute("UPDATE apis SET api_password = '' WHERE api_id = ?", [tez]);
  const order = await recharge('9410000014');
  const report = async () => {
    await unsigned({ client_ref: order.order_id, status: 'failed' });
    return (await by_number(order.number)).status;
  };
  await older(order);
  assert.equal(await report(), 'success');
  await end(order, 'failed', '1');
  await older(order, 11 * 1440);
  assert.equal(await report(), 'success');
  await older(order, -11 * 1440);
  assert.equal(await report(), 'failed');
});

test('the balance tests the key, and a second row is not added', async () => {
  const balance = () => world.call('admin', 'tez_balance', { id: tez }, mainadmin);
  assert.equal((await balance()).results.available, 48_500);
  await execute("UPDATE apis SET api_key = 'wrong' WHERE api_id = ?", [tez]);
  assert.equal((await balance()).message, 'TezExchange: Invalid API key (code 401)');
  assert.equal((await world.call('admin', 'tez_add', {}, mainadmin)).code, 'DUPLICATE');
});

test('a new row has its codes, and without a key it gets no order sent again', async () => {
  const admin = (action: string, fields = {}) => world.call('admin', action, fields, mainadmin);
  await execute("UPDATE apis SET api_url = CONCAT(?, '/tezexchange-other') WHERE api_id = ?", [
    world.simulators,
    tez,
  ]);
  const { api_id } = (await admin('tez_add')).results;
  await admin('api_toggle', { id: api_id, field: 'status' });
  await world.call(
    'recharge',
    'submit',
    { number: '9410000093', operator: '4', amount: 49, t_pin: retailer.t_pin },
    retailer,
  );
  const order = await by_number('9410000093');
  await older(order);
  const { apis } = (await admin('recharge_resend_options', { id: order.id })).results;
  assert.deepEqual(apis.at(-1), { api_id, name: 'TezExchange', code: 'JIO' });
  const { message } = await admin('recharge_resend', {
    id: order.id,
    api_id,
    risk: '1',
    t_pin: mainadmin.t_pin,
  });
  assert.equal(message, 'The TezExchange API key is not set.');
});
