/*
 * Sells recharges through a started world with a simulated provider, then checks what the rows,
 * refunds and logs hold: the move to a backup, webhooks with and without a signature, disputes,
 * and the admin's actions on the provider's row. The helpers sell to a number and read the row
 * back by it, so no two sales here may share a number. The tests use one database and build on
 * their order: operator 6 loses its backup on the way and stays without it, and later the webhook
 * secret and then the key are overwritten for good.
 */
import assert from 'node:assert/strict';
import { createHmac } from 'node:crypto';
import test, { beforeEach } from 'node:test';
import { company_that_says } from '../../../test/own-company.ts';
import { start_world, until } from '../../../test/world.ts';
import { local_config } from '../../frame/config.ts';
import type { Order } from '../orders.ts';
import { has_budget } from './client.ts';
import { tzx_code_for } from './codes.ts';

const world = await start_world();
const { execute, fetch_one, fetch_value } = world.sql;
const { retailer, mainadmin } = world.accounts;
const tez = (await fetch_value<number>("SELECT api_id FROM apis WHERE api_name = 'TezExchange'"))!;

// The minute's budgets are counted in this table. Without the clearing, what one test has used up
// would turn the next one's orders away.
beforeEach(() => execute('DELETE FROM api_throttle'));

const by_number = async (number: string) =>
  (await fetch_one<Order>('SELECT * FROM recharges WHERE number = ?', [number]))!;

const sell = (number: string, shop = retailer) =>
  world.call('recharge', 'submit', { number, operator: '6', amount: 49, t_pin: shop.t_pin }, shop);

async function recharge(number: string, shop = retailer): Promise<Order> {
  await sell(number, shop);
  return by_number(number);
}

/**
 * Six minutes are 360 seconds, past the 300 of WAITS.settlement, so reports and the scheduled job
 * may act on the order. A negative number of minutes makes the order younger again.
 */
const older = ({ id }: Order, minutes = 6) =>
  execute('UPDATE recharges SET time = time - INTERVAL ? MINUTE WHERE id = ?', [minutes, id]);

const end = ({ order_id }: Order, status: string, quiet = '') =>
  world.control('/callback', { provider: 'tezexchange', order: order_id, status, quiet });

/**
 * Bears no x-signature header, so it gets a 403 as long as a secret is saved in the provider's
 * row.
 */
const unsigned = (body: object) =>
  fetch(`${world.url}/portal_api/callback.php/${tez}`, {
    method: 'POST',
    headers: { 'content-type': 'application/json' },
    body: JSON.stringify(body),
  });

/**
 * Counts the credits instead of looking for one, so that a refund paid twice shows as 2.
 */
const refunds = ({ order_id }: Order) =>
  fetch_value(
    "SELECT COUNT(*) FROM paymentreq WHERE reference = ? AND mode = 'RECHARGE' AND type = 'credit'",
    [`TXN${order_id}`],
  );

/**
 * The order is aged first because a complaint has to wait for WAITS.delivery. The complaint
 * reaches the provider after the shop has its answer, so the helper waits until the row's log has
 * its id.
 */
async function disputed(number: string): Promise<Order> {
  const order = await recharge(number);
  await older(order);
  assert.equal((await world.call('recharge', 'dispute', order, retailer)).status, true);
  const heard = async () => (await by_number(number)).response_log.includes('complaint_id') || undefined;
  await until(heard);
  return order;
}

// The type decides along with the name: Airtel has a code as DTH and none as BROADBAND. A pair
// without a code gives an empty text.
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
  // The refused order took the first place of the minute and this loop takes twelve more, so the
  // next sale is the fourteenth and still goes out, and the one after it is the fifteenth.
  for (let sent = 1; sent < 13; sent++) await has_budget('order');
  const [last, over] = [await recharge('9410000010'), await recharge('9410000011')];
  assert.deepEqual([last.api_id, last.status, over.api_id, over.status], [tez, 'success', 1, 'success']);
  // The provider has not seen the fifteenth order at all, so it moved on unsent and not because of
  // a refusal.
  assert.deepEqual(await world.look('/tezexchange-orders?about=9410000011'), []);
});

test('without a backup the fifteenth order of a minute is refused and costs nothing', async () => {
  await execute('UPDATE operator_code SET backup_api_id = NULL WHERE operator_id = 6');
  // Takes all fourteen places, so the sale below is the fifteenth.
  for (let sent = 0; sent < 14; sent++) await has_budget('order');
  const { message } = await sell('9430000010');
  assert.equal(message, 'Provider is busy, please try again in a minute');
  const order = await by_number('9430000010');
  // The one credit gives back what the sale had debited, and the empty list shows that no call was
  // made for the order.
  assert.deepEqual(
    [order.status, await refunds(order), await world.calls(order.order_id)],
    ['failed', 1, []],
  );
});

test('a lost answer waits until a signed webhook tells their id, which is sent again when too early', async () => {
  const order = await recharge('9410000096');
  assert.equal(order.status, 'pending');
  assert.equal((await unsigned({ client_ref: order.order_id, status: 'failed' })).status, 403);
  // The order is younger than the 90 seconds of WAITS.attempt. The handler deals with the id in
  // the report before it answers 425, so even the early webhook leaves something for the later
  // job.
  assert.equal((await end(order, 'success')).status, 425);
  await older(order);
  await world.job('recharge');
  assert.equal((await by_number(order.number)).status, 'success');
  const { events } = (await world.call('admin', 'recharge_logs', order, mainadmin)).results;
  assert.ok(events.some((event: Record<string, unknown>) => event.kind === 'callback' && event.proven));
  assert.ok(events.some((event: Record<string, unknown>) => event.word === 'completed'));
});

test('what it says of an attempt that it refused ends no second one, whose answer got lost', async (t) => {
  // The first answer is a clear refusal with an id. The second is a bare JSON string without any
  // field, so nobody can tell from it what became of the order.
  const answers = [{ success: true, order_id: 'TZ-FIRST', status: 'failed' }, 'The line is bad'];
  const company = await company_that_says(() => JSON.stringify(answers.shift(), null, 2));
  const { addresses } = local_config();
  const usual = (addresses as Record<string, string>).tezexchange!;
  // The backup is the same company with another code.
  const lead = (host: string, backup: string) => {
    Object.assign(local_config(), { addresses: { ...(addresses as object), tezexchange: host } });
    // The backup is written into the statement as an expression, since it is a column's name or
    // NULL and a bound value would arrive as plain text.
    return execute(
      `UPDATE operator_code o JOIN apis a ON a.api_id = ?
       SET a.api_url = CONCAT(?, 'api/v1'), o.backup_api_id = ${backup}, o.backup_api_operator_id = o.api_operator_id
       WHERE o.operator_id = 6`,
      [tez, host],
    );
  };
  await lead(`${company.address}/`, 'o.api_id');
  // Runs even when an assertion fails, so later tests find the usual address again, and no backup,
  // as the test before this one left it.
  t.after(() => lead(usual, 'NULL'));
  const order = await recharge('9410000116');
  // The emptied list proves that both attempts were made.
  assert.deepEqual([order.status, answers], ['pending', []]);

  const report = async (order_id: string) => {
    const body = JSON.stringify({ order_id, client_ref: order.order_id, status: 'failed' });
    // The signature covers the very text that is sent, so the body is serialised once and used for
    // both.
    const headers = { 'x-signature': createHmac('sha256', 'demo').update(body).digest('hex') };
    const call = { method: 'POST', headers, body };
    return (await fetch(`${world.url}/portal_api/callback.php/${tez}`, call)).status;
  };
  // The id belongs to the attempt that was refused, which makes it old news and a 400. The second
  // id gets past that check and fails only by the order's age.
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
  // Two webhooks and the job compete for the same refund. Whichever comes first, the count at the
  // end has to be 1.
  await Promise.all([end(both, 'failed'), world.job('recharge'), end(both, 'failed')]);
  await execute('DELETE FROM api_throttle');
  await end(alone, 'failed', '1');
  // Pending orders have had the checks of this minute.
  while (await has_budget('check'));
  // The list has the second order alone, so the job does not settle the first one again.
  assert.deepEqual((await world.job('recharge')).results.tez_dispute, [
    `${alone.order_id}: dispute accepted: refunded and commissions reversed`,
  ]);
  assert.deepEqual([await refunds(both), await refunds(alone)], [1, 1]);
});

test('without a secret a webhook is only a reason to ask, and no webhook takes back what was delivered long ago', async () => {
  const done = await recharge('9410000015');
  // Eleven days in minutes. At that age a delivered order is done for good, and even a signed
  // failure is ignored.
  await older(done, 11 * 1440);
  await end(done, 'failed');
  assert.equal((await by_number(done.number)).status, 'success');
  // From here on reports need no signature, but they only make the handler ask the provider.
  await execute("UPDATE apis SET api_password = '' WHERE api_id = ?", [tez]);
  const order = await recharge('9410000014');
  const report = async () => {
    await unsigned({ client_ref: order.order_id, status: 'failed' });
    return (await by_number(order.number)).status;
  };
  await older(order);
  // The report says failed, yet the provider when asked still says success, and its answer counts.
  assert.equal(await report(), 'success');
  await end(order, 'failed', '1');
  await older(order, 11 * 1440);
  assert.equal(await report(), 'success');
  // Takes the eleven days back. The same report now ends the order as failed, so age alone had
  // protected it.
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
  // With another address in the old row, tez_add makes a second row instead of answering DUPLICATE
  // as above.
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
