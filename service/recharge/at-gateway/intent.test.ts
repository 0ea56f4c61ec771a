/*
 * Tests the path from an opened payment to a recharge against one running world with a simulated
 * gateway. start opens an intent and returns helpers bound to it: they ask as a seller, pay at the
 * gateway, alter the row, and measure what the wallet gained. The tests share one database and one
 * retailer, so each takes phone numbers of its own, puts changed settings back, and the last one
 * leans on a recharge sold by the first. The sums rest on a recharge of 199.00 that costs the
 * wallet 196.01.
 */
import assert from 'node:assert/strict';
import { beforeEach, test } from 'node:test';
import { minus, rupees } from '../../../contract/money.ts';
import { send_webhook } from '../../../test/gateway.ts';
import { wallet_of } from '../../../test/money.ts';
import { newcomer } from '../../../test/newcomer.ts';
import { promo_counter } from '../../../test/promo.ts';
import { start_world, until } from '../../../test/world.ts';
import { broken_rules } from '../../books.ts';

const world = await start_world();
const { retailer, second_retailer, mainadmin } = world.accounts;
const { execute, fetch_value } = world.sql;

// pay_create is throttled per user, and nearly all payments here are opened by the same retailer;
// without this the tests would use up each other's allowance.
beforeEach(() => execute('DELETE FROM api_throttle'));

/**
 * The fields given last override the defaults, so a test names only what differs.
 */
const create = (number: string, fields = {}, token = retailer.app_token) =>
  world.call(
    'recharge',
    'pay_create',
    { number, operator: '1', amount: 199, gateway: 'razorpay', ...fields },
    token,
  );

async function start(number: string) {
  // Read before the payment is opened, so that gained covers everything that happens to the wallet
  // from then on.
  const before = await wallet_of(retailer);
  const { intent_id, order_id, checkout } = (await create(number)).results;
  const ask = (action: string, who = retailer) => world.call('recharge', action, { intent_id }, who);
  return {
    intent_id,
    order_id,
    checkout,
    ask,
    status: async () => (await ask('pay_status')).results,
    pay: (method = 'upi') => world.control('/pay', { order: order_id, method, report: '0' }),
    // Writes straight to the row, past the guarded moves, to bring about states that would
    // otherwise need waiting or a crash.
    change: (set: string) => execute(`UPDATE recharge_intents SET ${set} WHERE intent_id = ?`, [intent_id]),
    gained: async () => rupees(minus(await wallet_of(retailer), before)),
    orders: () => fetch_value('SELECT COUNT(*) FROM recharges WHERE number = ?', [number]),
  };
}

type Started = Awaited<ReturnType<typeof start>>;

test('a recharge whose payment everybody sees at once runs once', async () => {
  const intent = await start('9811100001');
  // Another seller can neither see the intent nor cancel it: it still waits after his attempt.
  assert.equal((await intent.ask('pay_status', second_retailer)).code, 'NOT_FOUND');
  await intent.ask('pay_cancel', second_retailer);
  assert.equal((await intent.status()).state, 'awaiting');

  const { payment_id, signature, webhook } = await intent.pay();
  const proof = { order_id: intent.checkout.order_id, payment_id, signature };
  // Eleven callers learn of the same payment at once: the webhook, the browser's proof, the job
  // and eight status requests. One of them may win the claim; the others must not sell again.
  await Promise.all([
    send_webhook(world, webhook),
    world.call('addmoney', 'razorpay_verify', proof, retailer),
    world.job('wallet'),
    ...Array.from({ length: 8 }, intent.status),
  ]);
  // Cancelling after the end must change nothing: the state below is still done.
  await intent.ask('pay_cancel');
  const { state, recharge } = await intent.status();
  assert.deepEqual([state, recharge.state, recharge.cashback], ['done', 'success', '2.99']);
  // The top-up brings 199.00 and the recharge takes 196.01, which leaves 2.99.
  assert.deepEqual([await intent.orders(), await intent.gained()], [1, '2.99']);
  await until(async () => (await world.messages(retailer.mobile_no))[0]);
  const texts = (await world.messages(retailer.mobile_no)).map(({ text }) => /paid via Razorpay/.test(text));
  assert.deepEqual(texts, [true]);

  // An order id that matches no recharge must break the rule in the books. The next change but one
  // cuts the added letter off again.
  await intent.change("recharge_order = CONCAT('X', recharge_order)");
  assert.match((await broken_rules()).join(), /has a credited top-up and its order/);
  await intent.change('recharge_order = SUBSTRING(recharge_order, 2)');
});

/**
 * Each row holds the reason, a step taken before paying, the final state, words of the message,
 * the wallet's gain and, if not UPI, the way of paying. By card, 2 percent of 199.00 is 3.98, so
 * 195.02 arrives, less than the price of 196.01. The changed price is lowered by only 0.01, so the
 * payment still covers it and the run gets as far as comparing prices.
 */
const ENDS: Array<[string, (intent: Started) => Promise<unknown>, string, RegExp, string, string?]> = [
  ['the fee eats the commission', async () => {}, 'short', /gateway fee/, '195.02', 'card'],
  [
    'it comes late',
    (one) => one.change('expires_at = NOW() - INTERVAL 2 SECOND'),
    'expired',
    /after the time/,
    '199.00',
  ],
  ['it was cancelled', (one) => one.ask('pay_cancel'), 'expired', /You closed/, '199.00'],
  ['the price has changed', (one) => one.change('total = total - 0.01'), 'failed', /price changed/, '199.00'],
];

for (const [at, [why, before, end, words, gained, method]] of ENDS.entries())
  test(`a payment only fills the wallet when ${why}`, async () => {
    // The row's index ends the number, from 9811100010 to 9811100013, so that no case meets the
    // waiting payment or the order of another.
    const intent = await start(`981110001${at}`);
    await before(intent);
    await send_webhook(world, (await intent.pay(method)).webhook);
    const { state, message } = await intent.status();
    assert.deepEqual([state, await intent.orders(), await intent.gained()], [end, 0, gained]);
    assert.match(message, words);

    // The seller may have left: he hears of the money, once.
    const texts = async () =>
      (await world.messages(retailer.mobile_no)).filter(({ text }) => text.includes(intent.order_id));
    await until(async () => (await texts())[0]);
    // The job and a status request see the kept money again; the count must stay at one.
    await Promise.all([world.job('wallet'), intent.status()]);
    assert.equal((await texts()).length, 1);
  });

test('a number whose payment waits is refused a second one, and told which it waits for', async () => {
  const number = '9811100060';
  const first = await start(number);
  assert.equal((await first.status()).checkout.order_id, first.checkout.order_id);
  const { code, results } = await create(number, { amount: 299 });
  // The answer tells the amount of the payment that waits, 199.00, and not the 299 just asked for.
  assert.deepEqual([code, results.intent_id, results.pay], ['DUPLICATE', first.intent_id, '199.00']);
  await first.ask('pay_cancel');
  assert.equal((await create(number)).status, true);
});

test('a code for adding money earns nothing by a recharge, and waits for its own top-up', async () => {
  const codes = promo_counter(world);
  const code = await codes.running({ services: ['addmoney'], value: '10', first_only: true });
  await codes.check(code, { service: 'addmoney', method: 'razorpay', amount: 500 });
  // Both are started before either is paid, so the gain measured from the second one includes the
  // first one's commission.
  const [recharged, cancelled] = [await start('9811100050'), await start('9811100051')];
  await cancelled.ask('pay_cancel');
  for (const intent of [recharged, cancelled]) await send_webhook(world, (await intent.pay()).webhook);
  // The commission of the one, and the whole payment of the other.
  assert.equal(await cancelled.gained(), '201.99');

  const { order_id } = (await world.call('addmoney', 'razorpay_create', { amount: 500 }, retailer)).results;
  await send_webhook(world, (await world.control('/pay', { order: order_id, report: '0' })).webhook);
  // Ten percent of the 500 top-up; the two payments for recharges before it have neither earned
  // the bonus nor used up the code.
  assert.deepEqual(await codes.paid(code), ['50.00']);
});

test('the office’s decision on the top-up takes the recharge along', async () => {
  for (const [number, verdict, end] of [
    ['9811100020', 'failed', 'pay_failed'],
    ['9811100091', 'success', 'done'],
  ] as const) {
    const intent = await start(number);
    const id = await fetch_value('SELECT id FROM paymentreq WHERE orderid = ?', [intent.order_id]);
    await world.call('admin', 'wallet_settle', { id, do: verdict, t_pin: mainadmin.t_pin }, mainadmin);
    const { state, recharge } = await intent.status();
    // Every provider refuses the second number, and its money comes back.
    const expected = end === 'done' ? ['failed', '199.00'] : [undefined, '0.00'];
    // A failed top-up has no recharge and moves no money. With a successful one the recharge is
    // tried and refunded, so the whole 199.00 stays.
    assert.deepEqual([state, recharge?.state, await intent.gained()], [end, ...expected]);
  }
});

test('an error after the order was made never asks for a second recharge', async () => {
  const [sold, unsold] = [await start('9811100030'), await start('9811100031')];
  // Stands for a run that died before it made an order.
  await unsold.change("state = 'running'");
  // Makes the step to done fail for this one number, after its order has been made. The run must
  // then leave the intent running and not call it failed.
  await execute(
    "ALTER TABLE recharge_intents ADD CONSTRAINT broken CHECK (state <> 'done' OR number <> '9811100030')",
  );
  await send_webhook(world, (await sold.pay()).webhook);
  await execute('ALTER TABLE recharge_intents DROP CONSTRAINT broken');
  // The constraint is gone, but both intents changed less than 600 seconds ago, so the job must
  // not take them for dead yet.
  assert.deepEqual((await world.job('wallet')).results.recharge_intents, []);
  assert.deepEqual([(await sold.status()).state, await sold.orders()], ['running', 1]);

  // Eleven minutes is past the job's 600 seconds. The intent with an order is now linked to it,
  // the one without is ended.
  await execute('UPDATE recharge_intents SET updated_at = NOW() - INTERVAL 11 MINUTE');
  const lines = (await world.job('wallet')).results.recharge_intents;
  const { recharge } = await sold.status();
  assert.deepEqual(lines, [
    `${sold.intent_id}: linked to ${recharge.order_id}`,
    `${unsold.intent_id}: interrupted`,
  ]);
});

test('a gateway is offered with what each way to pay costs, where one of them leaves enough', async () => {
  const asked = { operator: '1', amount: 199 };
  const fees = async () =>
    (await world.call('recharge', 'pay_methods', asked, retailer)).results.methods[0]?.fees;
  const set = (upi: string) =>
    execute(
      "UPDATE settings SET gateway_api = JSON_SET(gateway_api, '$.razorpay_upi_charges', ?) WHERE id = 1",
      [upi],
    );
  assert.deepEqual(await fees(), [
    { by: 'UPI', percent: 0, too_much: false },
    { by: 'Cards and net banking', percent: 2, too_much: true },
  ]);
  // At 1.6 percent about 195.82 of 199.00 would arrive, below 196.01. Cards already cost too much,
  // so no way to pay is left and the gateway disappears.
  await set('1.6');
  assert.equal(await fees(), undefined);
  assert.equal((await create('9811100070')).code, 'SERVICE_DOWN');
  await set('0');
});

test('no payment is opened for a recharge that could not follow it', async () => {
  const unpaid = await newcomer({ kyc_status: 'Completed' });
  assert.equal((await create('9811100040', {}, unpaid.app_token)).code, 'ACTIVATION_REQUIRED');
  // The number is bad in both calls: the gateway is judged first, and only with a permitted one
  // does the number matter.
  assert.equal((await create('1', { gateway: 'payu' })).code, 'SERVICE_DOWN');
  assert.equal((await create('1')).code, 'BAD_INPUT');
  // Relies on the first test, which sold a recharge to this number.
  assert.match((await create('9811100001')).message, /Frequent/);
  await execute(
    "UPDATE settings SET gateway_api = JSON_SET(gateway_api, '$.addmoney_active', 'Off') WHERE id = 1",
  );
  assert.equal((await create('9811100040')).code, 'SERVICE_DOWN');
  assert.equal(await fetch_value("SELECT COUNT(*) FROM recharge_intents WHERE number = '9811100040'"), 0);
});
