/*
 * Exercises the catalogue from its pure rules up to whole payments against a simulated provider.
 * The tests share one world, so orders, logged calls and saved settings carry over from one to the
 * next and their order matters. Time is moved by ageing rows in the database, and the provider's
 * behaviour is steered through the account number or a prepared next answer. What went out is
 * checked in mk_log or at the provider itself.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { start_world } from '../../../test/world.ts';
import { mkbill_amount_rule, mkbill_limits } from './limits.ts';
import { mkb_settings } from './settings.ts';
import { matches } from './values.ts';

const world = await start_world();
const { execute, fetch_all, fetch_value } = world.sql;
const { retailer, second_retailer, mainadmin, apipartner } = world.accounts;
const [EXACT, SCHOOL, TAX, CARD, CHARGED] = [1, 2, 3, 4, 5];

/**
 * Values are keyed by the position of the biller's field, starting at 0.
 */
const fetch_bill = (id: number, values: object, who = retailer) =>
  world.call('mkbill', 'fetch', { id, values }, who);
const pay = (bill_token: string, amount = 1200, who = retailer) =>
  world.call('mkbill', 'pay', { bill_token, amount, t_pin: who.t_pin }, who);
/**
 * Fetches and pays in one go, with the default amount of 1200.
 */
const buy = async (account: string) => pay((await fetch_bill(EXACT, { 0: account })).results.bill_token);
const state_of = (order_id: string) =>
  fetch_value('SELECT status FROM recharges WHERE order_id = ?', [order_id]);
const calls = (endpoint: string, about = '%') =>
  fetch_all('SELECT * FROM mk_log WHERE endpoint = ? AND order_id LIKE ? ORDER BY id', [endpoint, about]);
/**
 * Ages the order and its logged calls together, since both the order's age and the time since the
 * last status question decide whether to ask again.
 */
const older = async (order_id: string, minutes: number) => {
  await execute('UPDATE recharges SET time = time - INTERVAL ? MINUTE WHERE order_id = ?', [
    minutes,
    order_id,
  ]);
  await execute('UPDATE mk_log SET created_at = created_at - INTERVAL ? MINUTE WHERE order_id = ?', [
    minutes,
    order_id,
  ]);
};
/**
 * Sends all current settings with the changes laid over them, so earlier changes stay in force.
 */
const save_settings = (changes: object) =>
  world.call(
    'admin',
    'mkb_settings_save',
    { ...mkb_settings(), ...changes, t_pin: mainadmin.t_pin },
    mainadmin,
  );

test('limits come from the sheet and the administrator, and the rule from the bill', () => {
  // These limits are in paise: 100 and 4900000 come out as 1 and 49,000 rupees. min_amt and
  // max_amt are in rupees and win over them where set.
  const sheet = {
    mode_limits: '{"Cash":{"min":100,"max":"4900000"}}',
    channel_limits: '',
    min_amt: null,
    max_amt: null,
  };
  // Each row has the biller's own fields, the exactness, the bill and the expected lowest and
  // highest in rupees. An exact bill of 60,000 stands although order_max is 50,000, and a zero
  // bill falls back to the biller's limits. Text that is no JSON, such as UPI, sets no limit.
  const cases = [
    [{}, '', {}, [1, 49_000]],
    [{ max_amt: '10000.00', min_amt: '0.50' }, '', {}, [0.5, 10_000]],
    [{ mode_limits: 'UPI', channel_limits: '{"min":1000}' }, '', {}, [10, 50_000]],
    [{}, 'Exact', { amount: '60000' }, [60_000, 60_000]],
    [{}, 'EXACT', { amount: '0' }, [1, 49_000]],
    [{}, 'Exact and above', { amount: '1200' }, [1200, 49_000]],
    [{}, 'Exact and below', { amount: '1200' }, [1, 1200]],
    [{}, 'Exact and below', { amount: '1200', part_ok: false }, [1200, 1200]],
  ] as const;
  for (const [own, exactness, bill, expected] of cases) {
    const limits = mkbill_limits({ ...sheet, ...own }, { order_max: 50_000 });
    const { lowest, highest } = mkbill_amount_rule({ exactness }, bill, limits);
    assert.deepEqual([lowest / 100, highest / 100], expected);
  }
});

test('a pattern is anchored, a broken one refuses nothing, and an endless one is given up', () => {
  // The alternatives must be grouped before anchoring: a plain ^1|2$ would accept 12.
  const tried = [
    matches('1|2', '12'),
    matches('^1', '12'),
    matches('[0-9', 'x'),
    matches('(a+)+', `${'a'.repeat(60)}b`),
  ];
  assert.deepEqual(tried, [false, true, true, false]);
});

test('typed values are checked and go out under their names, fixed ones unasked', async () => {
  // The first case leaves out field 0, the next two give a town that is not accepted, and the last
  // has five digits where four are wanted.
  for (const [id, values, message] of [
    [TAX, { 1: '123456' }, 'Enter: Town'],
    [TAX, { 0: 'Agra', 1: '123456' }, 'Pick Town from the list.'],
    // As PHP writes the same.
    [TAX, ['Agra', '123456'], 'Pick Town from the list.'],
    [
      CARD,
      { 0: '12345', 1: '9876543210' },
      'Check Last 4 digits of the card: it is not in the right format.',
    ],
  ] as const)
    assert.equal((await fetch_bill(id, values)).message, message);
  // Field 2 is a fixed one. The OTHER typed here is ignored, and NATB goes out as ad2 below.
  const card = (await fetch_bill(CARD, { 0: '1234', 1: '9876543210', 2: 'OTHER' })).results;
  assert.deepEqual(card.amount_options, { min_due: '200', total_due: '1200' });
  // 200 is the minimum due, so it is accepted although 1200 is owed in total.
  const { order_id } = (await pay(card.bill_token, 200)).results;
  const { cn, ad1, ad2, amt } = JSON.parse(
    String((await calls('retailerPayment', order_id))[0]!.plain_request),
  );
  assert.deepEqual([cn, ad1, ad2, amt], ['1234', '9876543210', 'NATB', '200.00']);
});

test('the charge is debited with the bill, and a biller taken off sale keeps the token', async () => {
  const { bill_token } = (await fetch_bill(CHARGED, { 0: '700010' })).results;
  await execute('UPDATE mkb_billers SET active = 0 WHERE id = ?', [CHARGED]);
  // The refusal must not spend the token, because the same one pays further down.
  assert.equal((await pay(bill_token)).code, 'BAD_OPERATOR');
  await execute('UPDATE mkb_billers SET active = 1 WHERE id = ?', [CHARGED]);
  // The other module reads the same token table, but finds no operator_id in this payload.
  assert.equal((await world.call('bbps', 'pay_bill', { bill_token }, retailer)).code, 'BAD_OPERATOR');
  const { state, charge, debited } = (await pay(bill_token)).results;
  // 1200 for the bill and 18 for the charge make 1218. The earlier payment below shows the bill's
  // 1200, not the debit.
  assert.deepEqual([state, charge, debited], ['success', '18.00', '1218.00']);
  assert.equal((await fetch_bill(CHARGED, { 0: '700010' })).results.earlier.amount, '1200.00');
  assert.deepEqual((await world.call('bbps', 'history', {}, retailer)).results, []);
});

test('a pending order is not asked about before 15 minutes, nor again within 15, and ends once', async () => {
  const { message, results } = await buy('700094');
  const { order_id } = results;
  assert.equal(message, 'the service has received your bill payment. It may take up to 24 hours.');
  const after = async (minutes: number) => {
    await older(order_id, minutes);
    const id = await fetch_value('SELECT id FROM recharges WHERE order_id = ?', [order_id]);
    // The job and two manual checks run at once, so a count that rises by one shows that they put
    // a single question between them.
    await Promise.all([
      world.job('recharge'),
      ...[1, 2].map(() => world.call('admin', 'recharge_check', { id }, mainadmin)),
    ]);
    return [await state_of(order_id), (await calls('retailerStatus', order_id)).length];
  };
  // Minutes add up over the calls: at 14 nothing is asked, and at 16 the first question goes out.
  assert.deepEqual(await after(14), ['pending', 0]);
  // An error of the question is no failure of the payment.
  await world.next('mobikwik/retailerStatus', 'refused');
  assert.deepEqual(await after(2), ['pending', 1]);
  // The first question is now 14 minutes old, too recent for another. Two more minutes allow the
  // second, which ends the order.
  assert.deepEqual(await after(14), ['pending', 1]);
  assert.deepEqual(await after(2), ['failed', 2]);
});

test('an unreadable answer waits and is not sent again; a payment without a token is refunded unsent', async () => {
  const { order_id, state } = (await buy('700096')).results;
  // Pending with one logged payment call: the unreadable answer led to no second attempt. The
  // status job settles it later.
  assert.deepEqual([state, (await calls('retailerPayment', order_id)).length], ['pending', 1]);
  await older(order_id, 16);
  await world.job('recharge');
  assert.equal(await state_of(order_id), 'success');

  // The bill is fetched while the provider's token still works, so it is the payment that has to
  // ask for a new one and is refused.
  const { bill_token } = (await fetch_bill(SCHOOL, { 0: '700011' })).results;
  await world.control('/expire-tokens', { provider: 'mobikwik' });
  await world.next('mobikwik/retailer', 'refused');
  assert.equal((await pay(bill_token, 50)).results.state, 'failed');
  assert.deepEqual(await world.look('/mobikwik-payments?about=700011'), []);
});

test('twenty calls on an expired token fetch one new token', async () => {
  await fetch_bill(EXACT, { 0: '700012' });
  await world.control('/expire-tokens', { provider: 'mobikwik' });
  const before = (await calls('token')).length;
  // The second retailer makes these twenty fetches and five more in the next test, which stays
  // within the 30 that fetch passes to throttle.
  const answers = await Promise.all(
    Array.from({ length: 20 }, () => fetch_bill(EXACT, { 0: '700012' }, second_retailer)),
  );
  assert.ok(answers.every(({ status }) => status));
  assert.equal((await calls('token')).length, before + 1);
});

test('payments at once do not pass the day limit, and a failed one does not count', async () => {
  await save_settings({ day_max: 250 });
  const token = async (account: string) =>
    (await fetch_bill(SCHOOL, { 0: account }, second_retailer)).results.bill_token;
  // If this failed 200 counted, no payment of 100 would fit under 250 afterwards. The second
  // retailer has paid nothing before in these tests.
  assert.equal((await pay(await token('700091'), 200, second_retailer)).results.state, 'failed');
  const tokens = await Promise.all(['700013', '700014', '700015', '700016'].map(token));
  const answers = await Promise.all(tokens.map((one) => pay(one, 100, second_retailer)));
  // Two payments make 200 and a third would make 300. Which two get through is open, hence the
  // sorting.
  assert.deepEqual(answers.map(({ code }) => code ?? 'paid').sort(), ['LIMIT', 'LIMIT', 'paid', 'paid']);
});

test('a shut gate lists no category and refuses everything else', async () => {
  const ask = async (action: string, who = retailer) => {
    const { status, message, results, http } = await world.call('mkbill', action, { id: EXACT }, who);
    return [status, http, message, results];
  };
  const other_type = 'Bill payments are not available for your account type.';
  assert.deepEqual(await ask('categories', apipartner), [true, 200, other_type, []]);
  assert.deepEqual(await ask('form', apipartner), [false, 403, other_type, null]);
  // Shuts the gate for good in this world, so tests that need it open must come earlier.
  await save_settings({ on: '0' });
  assert.deepEqual(await ask('fetch'), [false, 503, 'Bill payments are not open yet.', null]);
});
