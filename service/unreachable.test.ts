// A company that cannot be reached has bought nothing: the money must not wait for its answer.

import assert from 'node:assert/strict';
import test from 'node:test';
import { cut_off } from '../test/cut-off.ts';
import { every_service } from '../test/every-service.ts';
import { uti_helpers } from '../test/uti.ts';
import { type Envelope, start_world } from '../test/world.ts';
import { refused_calls } from './frame/http.ts';
import { as_request } from './frame/request.ts';
import type { Order } from './routing/orders.ts';
import { rsd_send } from './routing/resend.ts';
import { rsd_choices } from './routing/resend-choices.ts';

/**
 * The tests share this one world and run in turn, so a provider's row that one of them changes has
 * to be put back before the next begins.
 */
const world = await start_world();
const { execute, fetch_all, fetch_one, fetch_value } = world.sql;
const { retailer, mainadmin } = world.accounts;
const uti = uti_helpers(world);

const ask = (module: string, action: string, fields: object): Promise<Envelope> =>
  uti.paying(module, action, fields, retailer);
const recharge = (number: string, operator = '1') =>
  ask('recharge', 'submit', { number, operator, amount: 300 });
/**
 * The last three tests each recharge a number of their own, so the number is enough to find the
 * row.
 */
const order_of = async (number: string) =>
  (await fetch_one<Order>('SELECT * FROM recharges WHERE number = ?', [number]))!;
/**
 * Keeps the 'call' events alone, each as "provider: word", so that a test can compare which
 * providers were tried, in what order and with what result.
 */
const story = async ({ id }: Order) => {
  const { events } = (await world.call('admin', 'recharge_logs', { id }, mainadmin)).results;
  return events
    .filter(({ kind }: { kind: string }) => kind === 'call')
    .map(({ provider, word }: { provider: string; word: string }) => `${provider}: ${word}`);
};

// Paid for on another company's pages, or not from the wallet.
const { utiagent, insurance, upiatm, shop, top_up, offer, ...sales } = every_service(world).sales;

/** What fetches something first, and must still reach its company then. */
const bill_token = async (module: string, action: string, fields: object) =>
  (await ask(module, action, fields)).results.bill_token;
const bill = await bill_token('bbps', 'fetch_bill', { operator_id: '21', account_no: '1234567810' });
const listed_bill = await bill_token('mkbill', 'fetch', { id: 1, values: { 0: '1234567810' } });
await ask('paampan', 'proofs', {});

/**
 * Each sale is a function, so nothing is sent until its own test calls it with the line cut.
 */
const SALES: Record<string, () => Promise<unknown>> = {
  ...sales,
  bill: () => ask('bbps', 'pay_bill', { bill_token: bill, amount: 450 }),
  listed_bill: () => ask('mkbill', 'pay', { bill_token: listed_bill, amount: 1200 }),
};

for (const [what, sell] of Object.entries(SALES))
  test(`the money for a sale of "${what}" comes back at once`, async () => {
    // Rows above this id are taken to be the sale's own. That holds because the tests run one
    // after another.
    const last = await fetch_value<number>('SELECT MAX(id) FROM paymentreq');
    // It throws where a sale was refused. What counts is the ledger.
    await cut_off(() => sell().catch(() => {}));
    const moved = await fetch_all('SELECT type, amount FROM paymentreq WHERE id > ? ORDER BY id', [last!]);
    const [paid] = moved;
    // Exactly two rows of the same amount must stand: a debit of 450.00 with a credit of 450.00
    // passes, a lone debit does not. An empty ledger fails as well, by its length.
    assert.deepEqual(moved, [paid, { ...paid, type: 'credit' }]);
    // Two equal credits would also pass the comparison above, so the first row is checked by
    // itself.
    assert.equal(paid?.type, 'debit');
  });

test('the backup gets an order that its provider never got, and the story tells it', async () => {
  const address = await fetch_value<string>('SELECT api_url FROM apis WHERE api_id = 1');
  // Nothing is expected to listen on port 1, so the connection is refused and the order has surely
  // not reached the first provider.
  await execute("UPDATE apis SET api_url = 'http://localhost:1/order' WHERE api_id = 1");
  assert.equal((await recharge('9830012311')).results.state, 'success');
  // Setting the length empties the very array that the other module holds; an imported name cannot
  // be given a new one.
  refused_calls.length = 0;
  assert.deepEqual(await story(await order_of('9830012311')), [
    'Simulated One: Not sent',
    'Simulated Two: SUCCESS',
  ]);
  await execute('UPDATE apis SET api_url = ? WHERE api_id = 1', [address!]);
});

test('an order sent again to nobody stays with the provider who may have sold it, and can be sent there later', async () => {
  await recharge('9830012396');
  await execute("UPDATE recharges SET time = time - INTERVAL 5 MINUTE WHERE number = '9830012396'");
  // Read after the time was shifted, because the time is among the values compared below.
  const before = await order_of('9830012396');
  const send = () => as_request(() => rsd_send(before.id, 2, true));

  await assert.rejects(cut_off(send), /stays as it was/);
  const after = await order_of('9830012396');
  const place = ({ status, api_id, txn_id, time }: Order) => [status, api_id, txn_id, time];
  assert.deepEqual(place(after), place(before));
  // A question that reaches nobody says nothing either.
  await cut_off(() => world.job('recharge'));
  assert.deepEqual(place(await order_of('9830012396')), place(before));
  // The attempt that reached nobody has not used up the second provider: he is still on offer.
  assert.deepEqual(
    (await as_request(() => rsd_choices(after))).map(({ api_id }) => api_id),
    [2],
  );
  assert.match((await send()).message, /still pending/);
});

test('who gets an order at last is no more held to what stood for him before', async () => {
  // It can only be heard, never asked.
  const { api_url, status_check_url } = (await fetch_one('SELECT * FROM apis WHERE api_id = 1'))!;
  await execute(
    "UPDATE apis SET api_url = 'http://localhost:1/order', status_check_url = '' WHERE api_id = 1",
  );
  await recharge('9830012496');
  // The order must now reach provider 1, so his address is restored before the resend; his status
  // address stays blank until the end.
  await execute('UPDATE apis SET api_url = ? WHERE api_id = 1', [api_url!]);
  refused_calls.length = 0;
  await execute("UPDATE recharges SET time = time - INTERVAL 6 MINUTE WHERE number = '9830012496'");
  const order = await order_of('9830012496');
  assert.match((await as_request(() => rsd_send(order.id, 1, true))).message, /still pending/);

  // Aged once more after the send, so that the job also meets an order at least six minutes old,
  // whatever time the send left on it.
  await execute("UPDATE recharges SET time = time - INTERVAL 6 MINUTE WHERE number = '9830012496'");
  await world.job('recharge');
  const after = await order_of('9830012496');
  // Provider 1 could not be reached at first, yet that earlier failure must not settle the order
  // he holds now.
  assert.deepEqual([after.status, after.api_id], ['pending', 1]);
  assert.deepEqual(await as_request(() => rsd_choices(after)), []);
  await execute('UPDATE apis SET status_check_url = ? WHERE api_id = 1', [status_check_url!]);
});
