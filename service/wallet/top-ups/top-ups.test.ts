/*
 * Takes wallet top-ups from order to credit against simulated gateways: an order is started, paid,
 * and then looked at by polls, webhooks, return pages or the job. The wallet balance, the order
 * row, the texts and the hook log show whether the money came exactly once. World and database are
 * shared by all the tests, so balances are compared with one read shortly before, and rows of
 * earlier tests stay in the tables. world.next prepares a gateway's coming answer and therefore
 * has to stand before the call that is meant to meet it.
 */
import assert from 'node:assert/strict';
import { beforeEach, test } from 'node:test';
import { paise, short_rupees } from '../../../contract/money.ts';
import { send_webhook } from '../../../test/gateway.ts';
import { wallet_of } from '../../../test/money.ts';
import { promo_counter } from '../../../test/promo.ts';
import { top_up_helpers } from '../../../test/top-ups.ts';
import { start_world, until } from '../../../test/world.ts';
import { as_request } from '../../frame/request.ts';
import { paid } from '../gateways/gateway.ts';
import { apply_check } from './settle.ts';

const world = await start_world();
const { retailer, second_retailer } = world.accounts;
const { execute, fetch_value } = world.sql;
const { age, ask, create, credited, forget_limits, pay, row, settle_rest, start, status, visit } =
  top_up_helpers(world);

beforeEach(forget_limits);

const last_hook = () => fetch_value('SELECT message FROM api_hook_log ORDER BY id DESC LIMIT 1');

test('a payment that everybody reports at once is credited once, with one text and one notice', async () => {
  const order_id = await start('razorpay', 1000);
  await age(order_id, 200);
  const before = await wallet_of(retailer);
  const { payment_id, signature, webhook } = await pay(order_id, { method: 'card' });

  const forged = await ask('razorpay_verify', { order_id, payment_id, signature: 'f'.repeat(64) });
  assert.equal(forged.code, 'SIGNATURE_FAILED');
  // The signature sent next is the genuine one, but the gateway refuses to answer for the payment.
  // That must end as not yet checked and not as a credit: a good signature alone moves no money.
  await world.next('razorpay', 'refused');
  const unclear = await ask('razorpay_verify', { order_id, payment_id, signature });
  assert.match(unclear.message, /could not be checked yet/);
  // One more space in the body is enough for a 401, because the signature covers the raw bytes and
  // not the parsed JSON.
  assert.equal((await send_webhook(world, { ...webhook, body: `${webhook.body} ` })).status, 401);
  assert.equal(
    (await world.call('addmoney', 'order_status', { order_id }, second_retailer)).code,
    'NOT_FOUND',
  );
  assert.equal(await wallet_of(retailer), before);

  const [polls] = await Promise.all([
    Promise.all(Array.from({ length: 10 }, () => status(order_id))),
    send_webhook(world, webhook),
    visit(`pay_return.php?to=wallet&order=${order_id}`),
    ask('razorpay_verify', { order_id, payment_id, signature }),
    world.job('wallet'),
  ]);
  // The Set folds ten equal answers into one, so a single poll that still said pending, or told
  // another amount, would fail here. 1000 paid by card less the fee of 20 is 980.
  assert.deepEqual(
    new Set(polls.map(({ state, amount, fee }) => `${state} ${amount}, fee ${fee}`)),
    new Set(['success 980.00, fee 20.00']),
  );
  assert.equal(await wallet_of(retailer), before + paise(980));
  const { orderid } = await row(order_id);
  const texts = async () =>
    (await world.messages(retailer.mobile_no)).filter(({ text }) => text.includes(orderid!));
  await until(async () => (await texts())[0]);
  assert.equal((await send_webhook(world, webhook)).status, 200);
  assert.equal(await last_hook(), 'Nothing open for this order (already credited, or not ours)');
  assert.equal((await texts()).length, 1);
  assert.equal(await fetch_value("SELECT COUNT(*) FROM app_notif WHERE body LIKE '₹980.00 added%'"), 1);
});

test('the bonus of a promotion code is paid with the credit, not after it, and stands in the text', async () => {
  const codes = promo_counter(world);
  const code = await codes.running({ services: ['addmoney'] });
  await codes.check(code, { service: 'addmoney', amount: 500, method: 'smartupi' });
  const top_up = await row(await start('smartupi'));
  // The callback only reads which bonuses are paid at the moment apply_check calls it. If paying
  // the bonus were left to the work after the credit, this list would be empty instead of holding
  // 10.00.
  const stopped = new Promise<string[]>((resolve) => {
    const worker_dies = async () => resolve(await codes.paid(code));
    return as_request(() => apply_check(top_up, paid(paise(500), 'Paid'), worker_dies));
  });
  assert.deepEqual(await stopped, ['10.00']);
  const text = await until(async () =>
    (await world.messages(retailer.mobile_no)).find(({ text }) => text.includes(top_up.orderid!)),
  );
  assert.ok(text.text.endsWith(` Balance Rs.${short_rupees(await wallet_of(retailer))}.`), text.text);
});

test('each gateway credits what it confirms, less its fee, and nothing before', async () => {
  // Percentages. On a card smartupi keeps 1, so 500 becomes 495.00; phonepe keeps 1.5, which is
  // 7.50 and leaves 492.50; payu keeps 3 and leaves 485.00, but only 1 on its other successful
  // case.
  const fees = { smartupi_charges: '1', phonepe_charges: '1.5', payu_charges: '3', payu__upi_charges: '1' };
  await execute('UPDATE settings SET gateway_api = JSON_MERGE_PATCH(gateway_api, ?) WHERE id = 1', [
    JSON.stringify(fees),
  ]);
  // The last column is the sum credited, or the state when nothing was. All orders are for 500.
  // razorpay and upigateway credit what was paid (400.00, 450.00), tez and upiqr stay pending when
  // the sum is off by one paisa, and payu credits by the order even when the payment names 300.
  const cases: Array<[gateway: string, payment: object, expected: string]> = [
    ['razorpay', { result: 'failed' }, 'pending'],
    ['razorpay', { amount: 400 }, '400.00'],
    ['upigateway', { amount: 450 }, '450.00'],
    ['upigateway', { amount: '0' }, 'pending'],
    ['upigateway', { result: 'failed' }, 'failed'],
    ['smartupi', {}, '500.00'],
    ['smartupi', { method: 'card' }, '495.00'],
    ['smartupi', { result: 'failed' }, 'failed'],
    ['phonepe', {}, '500.00'],
    ['phonepe', { method: 'card' }, '492.50'],
    ['phonepe', { result: 'failed' }, 'failed'],
    ['payu', { amount: 300 }, '495.00'],
    ['payu', { method: 'card' }, '485.00'],
    ['payu', { result: 'failed' }, 'failed'],
    ['tez', {}, '500.00'],
    ['tez', { amount: 499.99 }, 'pending'],
    ['tez', { result: 'failed' }, 'failed'],
    ['upiqr', { amount: 500.01 }, 'pending'],
    ['upiqr', { result: 'failed' }, 'failed'],
    ['upiqr', {}, '500.00'],
  ];
  for (const [gateway, payment, expected] of cases) {
    // Moves earlier QR orders 80 seconds into the past. QR orders made close together are answered
    // BUSY, as the last test shows, and the three upiqr cases could otherwise get in each other's
    // way.
    await execute('UPDATE p2n_topups SET created_at = created_at - INTERVAL 80 SECOND');
    const order = await start(gateway);
    assert.equal((await status(order)).state, 'pending');
    await pay(order, payment);
    // An answer without an amount falls back to its state, so one comparison serves credited,
    // pending and failed cases.
    const { state, amount = state } = await status(order);
    assert.equal(amount, expected, `${gateway} ${JSON.stringify(payment)}`);
  }
  assert.equal(await fetch_value("SELECT pool FROM p2n_topups WHERE status = 'Success'"), '1.65');

  const reserved = await start('payu');
  await pay(reserved);
  await world.next('payu', 'pending');
  assert.equal((await status(reserved)).state, 'pending');
  assert.equal((await status(reserved)).state, 'success');
});

test('a gateway that refuses or talks rubbish leaves no order, and an open order open', async () => {
  const ours = 'The service is not available right now.';
  const refusals = {
    razorpay: 'The request could not be processed',
    upigateway: ours,
    smartupi: ours,
    phonepe: 'Please check the inputs you have provided',
    tez: ours,
    upiqr: 'the service cannot make a QR right now',
  };
  for (const [gateway, refusal] of Object.entries(refusals)) {
    const company = gateway === 'upiqr' ? 'pay2new' : gateway;
    const open = async () => (await ask('pending', {})).results.length;
    const before = await open();
    await world.next(company, 'html');
    assert.equal((await create(gateway, 500)).status, false);
    await world.next(company, 'refused');
    assert.equal((await create(gateway, 500)).message, refusal);
    assert.equal(await open(), before);
    const order = await start(gateway);
    await pay(order);
    // The order exists and is paid by now, so an unreadable answer must not be taken for a failed
    // payment: the order stays pending and a later look credits it.
    await world.next(company, 'rubbish', 2);
    assert.equal((await status(order)).state, 'pending', gateway);
    await world.next(company, '');
    assert.equal((await status(order)).state, 'success', gateway);
  }
});

test('the money arrives by the gateway’s own report, when the member never returns', async () => {
  for (const gateway of ['razorpay', 'tez', 'smartupi', 'phonepe', 'payu']) {
    const order = await start(gateway);
    await world.control('/pay', { order });
    await credited(order);
  }
  const order = await start('razorpay');
  const { webhook } = await pay(order);
  // Here the gateway's answer to our own question is broken, not the event. The hook has to say
  // 500 so that the event is sent again, and the second delivery then credits.
  await world.next('razorpay', 'html');
  assert.equal((await send_webhook(world, webhook)).status, 500);
  assert.equal((await send_webhook(world, webhook)).status, 200);
  assert.equal(await last_hook(), 'Credited 500');

  const closed = await start('razorpay');
  await settle_rest();
  await send_webhook(world, (await pay(closed)).webhook);
  assert.match(String(await last_hook()), /nothing was credited/);
});

test('who pays at the second attempt is credited once, by whatever asks first', async () => {
  const roads: Array<[gateway: string, ask: (order: string) => Promise<unknown>]> = [
    ['smartupi', status],
    ['upigateway', (order_id) => ask('add_money_status', { order_id })],
    ['phonepe', (order_id) => ask('gw_status', { gateway: 'phonepe', order_id })],
    ['tez', (order_id) => ask('tez_status', { order_id })],
    ['tez', (order_id) => visit(`tezhook.php?order_id=${order_id}`)],
    ['upiqr', () => world.job('wallet')],
    ['payu', (order_id) => visit(`pay_return.php?txnid=${order_id}`).then(() => credited(order_id))],
  ];
  for (const [gateway, look] of roads) {
    const order = await start(gateway);
    await pay(order, { result: 'failed' });
    // This look stores the failure of the first attempt, so the second payment has to lift the
    // order out of failed, not just out of pending.
    assert.equal((await status(order)).state, 'failed');
    const before = await wallet_of(retailer);
    await pay(order);
    await Promise.all([look(order), look(order)]);
    const { status: end, amount } = await row(order);
    assert.deepEqual([end, await wallet_of(retailer)], ['success', before + paise(amount)], gateway);
  }
});

test('what the office, an older portal or a whole day has closed stays closed', async () => {
  for (const set of ['date_time = date_time - INTERVAL 24 HOUR', 'failed_at_gateway = 0']) {
    const order = await start('smartupi');
    await pay(order, { result: 'failed' });
    await status(order);
    await execute(`UPDATE paymentreq SET ${set} WHERE id = ?`, [(await row(order)).id]);
    // A copy of the row with the status a slower worker could have read before the failure was
    // stored. Although it is handed this open status and a paid result, apply_check has to go by
    // the order as it stands now: nothing changed, still failed.
    const as_read_before = { ...(await row(order)), status: 'process' };
    await pay(order);
    await world.job('wallet');
    assert.equal((await status(order)).state, 'failed', set);
    const late = await as_request(() =>
      apply_check(as_read_before, paid(paise(500), 'Late'), async () => {}),
    );
    assert.deepEqual([late.changed, late.top_up.status], [false, 'failed']);
  }
});

test('what Razorpay has sent back of a payment is not credited', async () => {
  // 500 is paid in both cases. With 200 sent back, 300.00 is left to credit; with all 500 sent
  // back nothing is, so the order stays pending and the answer has no amount.
  const cases = [
    [200, 'success', '300.00'],
    [500, 'pending', undefined],
  ] as const;
  for (const [amount, state, credited] of cases) {
    const order = await start('razorpay');
    await pay(order);
    await world.control('/refund', { order, amount });
    const told = await status(order);
    assert.deepEqual([told.state, told.amount], [state, credited]);
  }
});

test('other clients follow an order by its gateway', async () => {
  const cases = [
    ['upigateway', 'add_money_status', /^Received from Payment Gateway - UPI$/],
    ['tez', 'tez_status', /^TezGateway Success/],
    ['phonepe', 'gw_status', /UPI BankRRN:\d{12}$/],
  ] as const;
  for (const [gateway, action, remark] of cases) {
    const order_id = await start(gateway);
    assert.equal((await ask(action, { gateway, order_id })).results.state, 'pending');
    await pay(order_id);
    const before = await wallet_of(retailer);
    const answers = await Promise.all([1, 2, 3].map(() => ask(action, { gateway, order_id })));
    for (const { results } of answers) assert.equal(paise(results.balance), before + paise(500));
    assert.match((await row(order_id)).remark!, remark);
  }
  const order_id = await start('smartupi');
  assert.equal((await ask('gw_status', { gateway: 'payu', order_id })).code, 'BAD_INPUT');
});

test('amounts outside a method’s limits are refused, and QR codes are rationed', async () => {
  const amounts = [
    ['razorpay', 99.99],
    ['upigateway', 2000.01],
    ['phonepe', 'many'],
    ['upiqr', 250],
  ] as const;
  for (const [gateway, amount] of amounts) assert.equal((await create(gateway, amount)).code, 'BAD_AMOUNT');
  // One of three simultaneous QR orders gets through. An answer without a code counts as 'made',
  // and capitals sort before small letters, which puts it last whichever call won.
  const taps = await Promise.all([1, 2, 3].map(() => create('upiqr', 5000)));
  assert.deepEqual(taps.map(({ code = 'made' }) => code).sort(), ['BUSY', 'BUSY', 'made']);
  // Turns the order just made into a finished one of 19500. Another 1000 would bring it to 20500
  // and meets LIMIT, while 500 brings it to 20000 and still passes.
  await execute("UPDATE p2n_topups SET amount = 19500, status = 'Success' WHERE amount = 5000");
  assert.equal((await create('upiqr', 1000)).code, 'LIMIT');
  assert.equal((await create('upiqr', 500)).status, true);
});
