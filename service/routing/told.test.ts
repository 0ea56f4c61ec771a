/*
 * Checks that the shop, its distributor and the office each read the right version of an order's
 * remark and reference. Orders are sold through a started world, then settled or rewritten
 * directly in the database, and read back through the endpoints that those people use. The row
 * keeps the provider's words, and the differences arise only when it is read.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { start_world, until } from '../../test/world.ts';
import { long_time, now } from '../frame/clock.ts';
import { as_request } from '../frame/request.ts';
import { clock_digits } from './order-row.ts';
import type { Order } from './orders.ts';
import { settle_recharge } from './outcome.ts';
import { told_reference } from './told.ts';

const world = await start_world();
const { execute, fetch_one, fetch_value } = world.sql;
const { retailer, distributor, mainadmin } = world.accounts;

const submit = (number: string) =>
  world.call('recharge', 'submit', { number, operator: '1', amount: 199, t_pin: retailer.t_pin }, retailer);

const row_of = async (order_id: string) =>
  (await fetch_one<Order>('SELECT * FROM recharges WHERE order_id = ?', [order_id]))!;

/** What the shop reads of its newest order: in its history, on the invoice and in the inbox. */
async function read_by_shop(order_id: string) {
  const { id } = await row_of(order_id);
  // Takes the first entry of the history, so it has to be called before the shop sells anything
  // else.
  const [listed] = (await world.call('recharge', 'history', {}, retailer)).results;
  const bill = (await world.call('account', 'invoice', { id }, retailer)).results;
  const notice = await fetch_value('SELECT body FROM app_notif WHERE user_id = ? ORDER BY id DESC LIMIT 1', [
    retailer.id,
  ]);
  return { listed, bill, notice: String(notice) };
}

test('a shop reads why its customer was refused, and nothing of our account at a provider', async () => {
  // Stands in for refusals that speak of our own account at the provider, such as its balance or
  // its key.
  const ours = 'The service is not available right now.';
  // The provider then says "Missing operator".
  await execute("UPDATE api_operator SET operator_id = ''");
  const refused = await submit('9820061000');
  const { listed, bill } = await read_by_shop(refused.results.order_id);
  for (const told of [refused.message, listed.remark, bill.remark]) assert.equal(told, 'Missing operator');
  // The first update emptied the code of every operator. Without this one the sales below would be
  // refused for the same reason.
  await execute("UPDATE api_operator SET operator_id = 'X'");

  for (const [number, said, told] of [
    ['9820061093', 'Airtel is under maintenance till 6 PM', 'same'],
    ['9820061193', 'Recharge not allowed for this number', 'same'],
    ['9820061293', 'Please check DTH id', 'same'],
    ['9820061393', 'कृपया सही नंबर डालें', 'same'],
    ['9820061493', 'Refused by TezExchange', 'Refused by the service'],
    ['9820061593', 'Insufficient wallet balance', ours],
    ['9820061693', 'Invalid API key', ours],
    ['9820061793', 'No message', 'Recharge Failed'],
  ] as const) {
    const { order_id } = (await submit(number)).results;
    const order = await row_of(order_id);
    // Settling needs a request around it, which a test does not have by itself.
    await as_request(() => settle_recharge(order, 'failed', '', said));
    const { listed, bill } = await read_by_shop(order_id);
    const expected = told === 'same' ? said : told;
    assert.deepEqual([listed.remark, bill.remark], [expected, expected]);
    const [seen] = (await world.call('admin', 'recharges', { search_input: order_id }, mainadmin)).results;
    // The office reads the provider's own words. For 'No message' the row itself already says
    // 'Recharge Failed', so both sides read the same.
    assert.equal(seen.remark, said === 'No message' ? told : said);
  }
});

test('nobody outside reads a reference that no provider gave', async () => {
  // A clear refusal leaves the column as the sale wrote it.
  const { order_id } = (await submit('9820062091')).results;
  // The twelve digits are the sale's own clock, a filler that must not be shown as a reference.
  assert.match((await row_of(order_id)).ref_id, /^\d{12}$/);
  const { id } = await row_of(order_id);
  const decision = { id, status: 'success', t_pin: mainadmin.t_pin };
  assert.equal((await world.call('admin', 'recharge_force', decision, mainadmin)).status, true);
  // The notice is written after the answer to the office, so it may not be there yet.
  await until(async () => (await read_by_shop(order_id)).notice.includes('is done') || undefined);
  const { listed, bill, notice } = await read_by_shop(order_id);
  assert.deepEqual([listed.ref_id, bill.ref_id], ['', '']);
  assert.match(notice, /debited again\.$/);

  // One second before 1 PM in India, so the second after it changes the hour, the minute and the
  // second of the filler at once.
  const sold = Date.parse('2026-03-31T12:59:59+05:30');
  const reference = (ref_id: string) => told_reference({ ref_id, order_id, date_time: long_time(sold) });
  assert.equal(now(sold), '2026-03-31 12:59:59');
  // Taken before or after the row's own time; a minute later it is a true one that looks alike.
  for (const late of [-1, 0, 1]) assert.equal(reference(clock_digits(sold + late * 1000)), '');
  // A minute later it is 13:00:59 on 31 March 2026, written as 01 00 59 03 31 26 with a
  // twelve-hour clock. Only a second either way counts as the filler.
  assert.equal(reference(clock_digits(sold + 60_000)), '010059033126');
  // None of these has twelve digits, so the clock is not compared: the fixed word and the order's
  // own id are dropped, and BR81 stays.
  assert.deepEqual(['No Response', order_id, 'BR81'].map(reference), ['', '', 'BR81']);
});

test('only its buyer reads a Google Play code that came as the reference', async () => {
  const { order_id } = (await submit('9800000047')).results;
  const seen_by = async (who: typeof retailer, module: string, action: string, fields = {}) => {
    const { results } = await world.call(module, action, fields, who);
    return results.find((order: Order) => order.order_id === order_id)?.ref_id;
  };
  const of_shop = { member: retailer.username };
  // The expected lists below go by position: the buyer first, then the distributor's two views,
  // then the office.
  const readers = [
    [retailer, 'recharge', 'history', {}],
    [distributor, 'recharge', 'history', of_shop],
    [distributor, 'reports', 'downline_recharges', {}],
    [mainadmin, 'admin', 'recharges', {}],
  ] as const;
  const read = () =>
    Promise.all(readers.map(([who, module, action, more]) => seen_by(who, module, action, more)));
  // Searches for the first letters of the code, which the mask hides. A hit would let somebody
  // guess the hidden part piece by piece.
  const found = () => seen_by(distributor, 'recharge', 'history', { ...of_shop, search_input: '7K2' });
  const sold = 'UPDATE recharges SET ref_id = ?, operator_id = ? WHERE order_id = ?';
  const [whole, hidden] = ['7K2MXQ4T9', 'XXXXXQ4T9'];
  await execute(sold, [whole, '1', order_id]);
  assert.deepEqual([...(await read()), await found()], [whole, whole, whole, whole, whole]);
  await execute(sold, [whole, '12', order_id]);
  // Only the operator has changed. The mask keeps the last four of nine characters, and the search
  // finds nothing any more.
  assert.deepEqual([...(await read()), await found()], [whole, hidden, hidden, hidden, undefined]);
});
