/*
 * Runs the sale of UTI tokens from end to end: a purchase debits the buyer, the provider answers,
 * and the order is settled at once, by the `tokens` job or by the office. Most checks compare what
 * an order moved in each wallet with what its outcome should leave there. The quantity bought
 * picks the provider's answer, so the numbers in the tests are not arbitrary. Tests share one
 * database and the provider's row in `api`, so a test that changes key or address affects those
 * after it.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { moved_by } from '../../../test/money.ts';
import { company_that_says } from '../../../test/own-company.ts';
import { uti_helpers } from '../../../test/uti.ts';
import { free_port, start_world, until } from '../../../test/world.ts';
import { local_config } from '../../frame/config.ts';

const world = await start_world();
const { execute, fetch_all, fetch_one } = world.sql;
const { retailer, second_retailer, distributor } = world.accounts;
const { buy, desk, row_of } = uti_helpers(world);

// The same amount comes off each price that is set, so the differences between plans, from which
// the shares come, stay as they were. A token then costs the retailer 10 rupees, and 3, 2 and 1 of
// them go to the levels above.
await execute('UPDATE plans SET uti_coupon = uti_coupon - 97 WHERE uti_coupon > 0');
const paid = (qty: number) => ({ RT1000001: `-${10 * qty}.00` });
const sold = (qty: number) => ({
  ...paid(qty),
  DT1000001: `${3 * qty}.00`,
  SD1000001: `${2 * qty}.00`,
  WL1000001: `${qty}.00`,
});
/**
 * Debit and refund cancel out, and no parent has a line: shares are paid on success only.
 */
const RETURNED = { RT1000001: '0.00' };

/**
 * Moves all orders, not one. The job only takes those between 10 minutes and 14 days old.
 */
const age = (minutes: number) =>
  execute('UPDATE couponreq SET date_time = NOW() - INTERVAL ? MINUTE', [minutes]);
const set_key = (key: string) => execute('UPDATE api SET api_key = ? WHERE api_id = 56', [key]);

test('every answer leaves the right money; what may have been delivered waits for the office', async () => {
  // Quantity, state right after the sale, money then, and money after the provider was asked
  // again.
  const cases = [
    [2, 'success', sold(2), sold(2)],
    [91, 'failed', RETURNED, RETURNED],
    [93, 'pending', paid(93), sold(93)],
    [94, 'pending', paid(94), RETURNED],
    [96, 'pending', paid(96), paid(96)],
  ] as const;
  const orders: string[] = [];
  for (const [qty, state, money] of cases) {
    const { results } = await buy(qty);
    assert.deepEqual([results.state, await moved_by(results.order_id)], [state, money], String(qty));
    orders.push(results.order_id);
  }
  // Two hours is enough for the job to pick the orders up, but short of the 86,400 seconds that an
  // unanswered one is given, so the 96 stay on hold.
  await age(120);
  // A refused key is answered "FAILED", and fails no order on its day.
  await set_key('wrong');
  await world.job('tokens');
  await set_key('demo');
  assert.deepEqual(await Promise.all([moved_by(orders[2]!), moved_by(orders[3]!)]), [paid(93), paid(94)]);
  const { id } = await row_of('couponreq', orders[2]!);
  // Job and office check the same order at once. Whoever comes second gets null from
  // `settle_coupon`, so the shares are paid once.
  await Promise.all([world.job('tokens'), desk('coupon_check', { id })]);
  assert.deepEqual(
    await Promise.all(orders.map(moved_by)),
    cases.map(([, , , later]) => later),
  );
  // Only where the shop told its customer to wait: the first one's end stood on its screen.
  const { items } = (await world.call('notify', 'list', {}, retailer)).results;
  const told = items.filter(({ title }: { title: string }) => title === 'UTI token successful');
  assert.deepEqual(
    told.map(({ link }: { link: string }) => /find=(\w+)/.exec(link)?.[1]),
    [orders[2]],
  );
  assert.equal(
    (await row_of('couponreq', orders[4]!)).remark,
    'Provider did not answer - check before refund',
  );
  // That is for the office.
  const { results } = await world.call('tokens', 'history', { from_date: '2000-01-01' }, retailer);
  const seen = results.find(({ order_id }: { order_id: string }) => order_id === orders[4]);
  assert.equal(seen.remark, 'Being confirmed, the amount is on hold');
  // One call for each order: the one without an answer was not sent again, which could have bought
  // twice.
  assert.equal((await world.calls('coupon_req')).length, cases.length);
  assert.doesNotMatch(JSON.stringify(await fetch_all('SELECT * FROM couponreq')), /demo/);
});

test('one confirmation buys once, however many of its calls are under way', async () => {
  const answers = await Promise.all([2, 2, 2].map((qty) => buy(qty, { confirmation: 'one tap' })));
  // Capitals sort before small letters, so the one sale comes last whichever call won.
  assert.deepEqual(answers.map(({ code }) => code ?? 'sold').sort(), [
    'SERVER_ERROR',
    'SERVER_ERROR',
    'sold',
  ]);
});

test('an order that the provider answered without a reference is given up after an hour', async () => {
  const { order_id } = (await buy(93)).results;
  // Without `ref_id` the job cannot ask the provider, and `coupon_look` goes by age alone: 50
  // minutes are 3000 seconds and wait, 61 are 3660 and pass the limit of 3600.
  await execute("UPDATE couponreq SET ref_id = '' WHERE order_id = ?", [order_id]);
  for (const [minutes, money] of [
    [50, paid(93)],
    [61, RETURNED],
  ] as const) {
    await age(minutes);
    await world.job('tokens');
    assert.deepEqual(await moved_by(order_id), money);
  }
});

test('a late answer pays nothing on tokens that were refunded meanwhile', async () => {
  // Not awaited: the row is written before the provider is called, so the office can decide while
  // the call is still under way.
  const answer = buy(97);
  const row = await until(() =>
    fetch_one<{ id: number; order_id: string }>('SELECT * FROM couponreq WHERE qty = 97'),
  );
  await desk('coupon_resolve', { id: row.id, decision: 'failed' });
  // The state is read from the row after the answer, so the buyer is told the office's decision.
  assert.equal((await answer).results.state, 'failed');
  assert.deepEqual(await moved_by(row.order_id), RETURNED);
});

test('a shop still finds its orders when it has another address', async () => {
  const { order_id } = (await buy(2)).results;
  await execute("UPDATE couponreq SET web_url = 'gone.example'");
  const { results } = await world.call('tokens', 'history', { search_input: order_id }, retailer);
  assert.equal(results[0]?.order_id, order_id);
});

test('a member buys for himself and his own team only, from the moment an agent has his id', async () => {
  const list = async (who = retailer) => (await world.call('tokens', 'vle_list', {}, who)).results;
  for (const status of ['pending', '', 'SUCCESS']) {
    await execute('UPDATE loginusers SET psanew_vle_id_status = ? WHERE id = ?', [status, retailer.id]);
    assert.equal((await buy(2)).status, true);
  }
  assert.deepEqual(await list(second_retailer), []);
  // The distributor sees the retailer's agent because he made that account; only `self` differs.
  assert.deepEqual(await list(distributor), [{ ...(await list())[0], self: false }]);
  assert.equal((await buy(2, { psanew_vle_id: 'PANM-OTHER', t_pin: '' })).code, 'NOT_FOUND');
  for (const qty of [1, 5001]) assert.equal((await buy(qty, { t_pin: '' })).code, 'BAD_INPUT');
  await set_key('');
  assert.equal((await buy(2, { t_pin: '' })).code, 'CONFIG');
  await set_key('demo');
});

test('tokens that have a number at their provider are refunded only by a word of refusal', async () => {
  // Read at each call, so every round of the loop can set its own answer.
  let answer = {};
  const { address, close } = await company_that_says(() => JSON.stringify(answer));
  await execute('UPDATE api SET api_url = ? WHERE api_id = 56', [address]);
  // With a number, an order in progress waits and only a refusal refunds. Without one, even an
  // unknown word does.
  for (const [status, order_id, state, money] of [
    ['APPROVED', 'PM1', 'success', sold(5)],
    ['Processing', 'PM2', 'pending', paid(5)],
    ['CANCELLED', 'PM3', 'failed', RETURNED],
    ['Failure', 'PM4', 'failed', RETURNED],
    ['Unknown', '', 'failed', RETURNED],
  ] as const) {
    answer = { status, order_id };
    const { results } = await buy(5);
    assert.deepEqual([results.state, await moved_by(results.order_id)], [state, money], status);
  }
  close();
});

test('a call that never connected is refunded at once', async () => {
  // Nothing listens on a free port, so `connected` is false and the order fails without waiting
  // for the office.
  const nobody = `http://localhost:${await free_port()}/`;
  (local_config().reach_only as string[]).push(nobody);
  await execute('UPDATE api SET api_url = ? WHERE api_id = 56', [nobody]);
  const { results } = await buy(5);
  assert.deepEqual([results.state, await moved_by(results.order_id)], ['failed', RETURNED]);
});
