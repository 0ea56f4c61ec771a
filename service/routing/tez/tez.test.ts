import assert from 'node:assert/strict';
import { createHmac } from 'node:crypto';
import test, { beforeEach } from 'node:test';
import { company_that_says } from '../../../test/own-company.ts';
import { start_world, until } from '../../../test/world.ts';
import { local_config } from '../../frame/config.ts';
import { end_runs } from '../../frame/cron.ts';
import { uncount, within_limit } from '../../frame/limits.ts';
import type { Order } from '../orders.ts';
import { tzx_code_for } from './codes.ts';

const world = await start_world();
const { execute, fetch_all, fetch_one, fetch_value } = world.sql;
const { retailer, second_retailer, distributor, mainadmin } = world.accounts;
const tez = (await fetch_value<number>("SELECT api_id FROM apis WHERE api_name = 'TezExchange'"))!;

beforeEach(() => execute('DELETE FROM api_throttle'));

const by_number = async (number: string) =>
  (await fetch_one<Order>('SELECT * FROM recharges WHERE number = ?', [number]))!;

const sell = (number: string, shop = retailer) =>
  world.call('recharge', 'submit', { number, operator: '6', amount: 49, t_pin: shop.t_pin }, shop);

async function recharge(number: string, shop = retailer): Promise<Order> {
  await sell(number, shop);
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

/** The operator's backup becomes its main provider, and the other way round. */
async function swap_providers(): Promise<void> {
  const row = await fetch_one(
    `SELECT backup_api_id, backup_api_operator_id, api_id, api_operator_id FROM operator_code WHERE operator_id = 6`,
  );
  await execute(
    `UPDATE operator_code SET api_id = ?, api_operator_id = ?, backup_api_id = ?, backup_api_operator_id = ?
     WHERE operator_id = 6`,
    Object.values(row!),
  );
}

test('an order that another one has refused gets its money back, once, when its wait here breaks off', async () => {
  await swap_providers();
  await free(0);
  const order = await recharge('9435000092', second_retailer);
  await swap_providers();
  assert.deepEqual([order.status, order.api_id], ['pending', tez]);
  await older(order);
  await world.job('recharge');
  assert.equal((await by_number(order.number)).status, 'failed');
  await free(14);
  const its_turn = 'SELECT had_at FROM tez_turns WHERE order_id = ?';
  await until(async () => (await fetch_value(its_turn, [order.order_id])) ?? undefined);
  assert.deepEqual([await refunds(order), await world.look('/tezexchange-orders?about=9435000092')], [1, []]);
});

/** The operator's only provider, which has taken so many orders in this minute. */
async function only_tez(taken = 14): Promise<void> {
  await execute('UPDATE operator_code SET backup_api_id = NULL WHERE operator_id = 6');
  await free(14 - taken);
}

/** A new minute, with room for so many orders. */
async function free(places: number): Promise<void> {
  await execute('DELETE FROM api_throttle');
  for (let sent = places; sent < 14; sent++) await within_limit('tez:order', 14, 60);
}

const ended = (number: string) =>
  until(async () => {
    const order = await by_number(number);
    return order.status === 'pending' ? undefined : order;
  });

test('without a backup each member has his turn in one of the next minutes, however many orders another one sends', async () => {
  await only_tez();
  const crowd = ['9430000010', '9430000011', '9430000012', '9430000091'];
  for (const number of crowd) assert.equal((await recharge(number)).status, 'pending');
  const answer = await sell('9430000020', distributor);
  assert.equal(answer.message, 'Recharge is Pending!');
  await free(2);
  assert.equal((await ended('9430000020')).status, 'success');
  await ended(crowd[0]!);
  const waiting = [];
  for (const number of crowd) if ((await by_number(number)).status === 'pending') waiting.push(number);
  assert.deepEqual(waiting, crowd.slice(1));
  // Nobody goes before those who wait, also in a new minute.
  await free(3);
  assert.equal((await recharge('9430000030', second_retailer)).status, 'pending');
  assert.equal((await ended('9430000030')).status, 'success');
  await free(14);
  assert.equal((await ended('9430000091')).status, 'failed');
  for (const number of [...crowd, '9430000020', '9430000030']) {
    await ended(number);
    assert.equal((await world.look(`/tezexchange-orders?about=${number}`)).length, 1, number);
  }
});

test('after two refused orders in a row an account waits behind all others, until one of its own is delivered', async () => {
  await only_tez();
  await execute('DELETE FROM tez_turns');
  const waiting = () =>
    fetch_value<number>(
      'SELECT COUNT(*) FROM tez_turns WHERE had_at IS NULL AND asked_at > NOW() - INTERVAL 5 SECOND',
    );
  /** The shop's last turn is always older than that of a partner who has two orders in the line. */
  async function turns_after(refused: string[]): Promise<string[]> {
    await free(14);
    for (const number of refused) assert.equal((await recharge(number)).status, 'failed');
    await recharge('9436000010', distributor);
    await free(0);
    const [first, second] = [
      await recharge('9436000011', distributor),
      await recharge('9436000012', distributor),
    ];
    const his = await recharge('9436000013');
    for (const left of [3, 2, 1]) {
      await until(async () => (await waiting()) === left || undefined);
      await uncount(['tez:order'], []);
    }
    for (const { number } of [first, second, his]) assert.equal((await ended(number)).status, 'success');
    const turns = await fetch_all<Order>(
      `SELECT r.number FROM tez_turns JOIN recharges r USING (order_id)
       WHERE r.number IN ('9436000011', '9436000012', '9436000013') ORDER BY had_at`,
    );
    await execute("UPDATE recharges SET number = CONCAT('1', number) WHERE number LIKE '9436%'");
    return turns.map(({ number }) => number.slice(-2));
  }
  assert.deepEqual(await turns_after(['9436000091']), ['13', '11', '12']);
  assert.deepEqual(await turns_after(['9436000091', '9436000191']), ['11', '12', '13']);
  assert.deepEqual(await turns_after(['9436000091']), ['13', '11', '12']);
});

test('an order on its way after its turn is not taken for one that never left', async () => {
  await only_tez();
  const { order_id } = await recharge('9431000097');
  await free(14);
  const sent = async () => (await world.calls(order_id)).length || undefined;
  await until(sent);
  await older(await by_number('9431000097'));
  await world.job('recharge');
  assert.equal((await ended('9431000097')).status, 'success');
});

test('whoever waits too long gets his money back, once, and nothing is sent', async (t) => {
  await only_tez();
  const order = await recharge('9432000010');
  t.mock.timers.enable({ apis: ['Date'], now: Date.now() + 101_000 });
  assert.equal((await ended('9432000010')).status, 'failed');
  t.mock.timers.reset();
  await free(14);
  await older(order);
  await world.job('recharge');
  assert.deepEqual([await refunds(order), await world.calls(order.order_id)], [1, []]);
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

test('what it says of an attempt that it refused ends no second one, whose answer got lost', async (t) => {
  const answers = [{ success: true, order_id: 'TZ-FIRST', status: 'failed' }, 'The line is bad'];
  const company = await company_that_says(() => JSON.stringify(answers.shift(), null, 2));
  const { addresses } = local_config();
  const usual = (addresses as Record<string, string>).tezexchange!;
  // The backup is the same company with another code.
  const lead = (host: string, backup: string) => {
    Object.assign(local_config(), { addresses: { ...(addresses as object), tezexchange: host } });
    return execute(
      `UPDATE operator_code o JOIN apis a ON a.api_id = ?
       SET a.api_url = CONCAT(?, 'api/v1'), o.backup_api_id = ${backup}, o.backup_api_operator_id = o.api_operator_id
       WHERE o.operator_id = 6`,
      [tez, host],
    );
  };
  await lead(`${company.address}/`, 'o.api_id');
  t.after(() => lead(usual, 'NULL'));
  const order = await recharge('9410000116');
  assert.deepEqual([order.status, answers], ['pending', []]);

  const report = async (order_id: string) => {
    const body = JSON.stringify({ order_id, client_ref: order.order_id, status: 'failed' });
    const headers = { 'x-signature': createHmac('sha256', 'demo').update(body).digest('hex') };
    const call = { method: 'POST', headers, body };
    return (await fetch(`${world.url}/portal_api/callback.php/${tez}`, call)).status;
  };
  assert.equal(await report('TZ-FIRST'), 400);
  assert.equal(await report('TZ-SECOND'), 425);
  await older(order);
  await report('TZ-FIRST');
  assert.equal((await by_number(order.number)).status, 'pending');
  assert.equal(await report('TZ-SECOND'), 200);
  assert.equal((await by_number(order.number)).status, 'failed');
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

test('without a secret a webhook is only a reason to ask, and no webhook takes back what was delivered long ago', async () => {
  const done = await recharge('9410000015');
  await older(done, 11 * 1440);
  await end(done, 'failed');
  assert.equal((await by_number(done.number)).status, 'success');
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
  // It was asked just now.
  assert.equal(await report(), 'success');
  await world.job('recharge');
  assert.equal((await by_number(order.number)).status, 'failed');
});

test('of one member no more orders wait than go in a minute', async () => {
  await only_tez();
  const numbers = Array.from({ length: 15 }, (_, at) => `94340000${at + 10}`);
  for (const number of numbers) await recharge(number);
  assert.equal((await ended(numbers.at(-1)!)).status, 'failed');
  assert.equal((await by_number(numbers[13]!)).status, 'pending');
  await free(14);
  for (const number of numbers.slice(0, 14)) assert.equal((await ended(number)).status, 'success');
});

test('a service that stops gives back the money of those who wait', async () => {
  await only_tez();
  const order = await recharge('9433000010');
  end_runs();
  assert.equal((await ended('9433000010')).status, 'failed');
  assert.deepEqual([await refunds(order), await world.calls(order.order_id)], [1, []]);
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
