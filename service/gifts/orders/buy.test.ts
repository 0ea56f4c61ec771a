/*
 * Buys gift cards from a simulated Hubble and checks the status, cards and money of the orders,
 * whether the outcome comes at once, late, by webhook, through the job or from an administrator.
 * The amount picks Hubble's behaviour, for example 191 for a refusal, 192 for an order it has no
 * record of and 199 for one that stays open. Orders are moved back in time with age so that
 * questions about them fall due, and moved_by gives the net sum for each account. The tests share
 * one world, so changed limits, addresses and key files are put back.
 */
import assert from 'node:assert/strict';
import { existsSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { test } from 'node:test';
import { gift_counter } from '../../../test/gifts.ts';
import { moved_by } from '../../../test/money.ts';
import { company_that_says } from '../../../test/own-company.ts';
import { start_world, until } from '../../../test/world.ts';
import { broken_rules } from '../../books.ts';
import { local_config } from '../../frame/config.ts';
import { gifts_admin } from '../admin.ts';

const world = await start_world();
const { retailer, second_retailer, distributor, supdistributor, wluser } = world.accounts;
const { execute, fetch_all, fetch_value } = world.sql;
const { buy, admin, state_of, age, hook, at_hubble } = gift_counter(world);

/**
 * The order call refreshes an open order before showing it, so looking can itself make Hubble be
 * asked and end the order.
 */
const look = (order_id: string, who = retailer) => world.call('gift', 'order', { order_id }, who);
const limits = (fields: object = {}) => admin('gift_settings_save', fields);
const force = (order_id: string, to: string, cards: object[] = []) =>
  admin('gift_force', { order_id, to, cards, reason: 'Confirmed by mail' });
/**
 * Refunded means more than failed: the net movement of each account involved has to be zero, the
 * chain's as well as the buyer's.
 */
const is_refunded = async (order_id: string) =>
  (await state_of(order_id)) === 'failed' &&
  Object.values(await moved_by(order_id)).every((net) => Number(net) === 0);

test('a sale: the buyer pays his price, the chain its differences, and only he can read the cards', async () => {
  // The face is 1000, and 250 comes twice so that the order has to merge it into one line of
  // quantity 2. The discount of 50 sent to Hubble is shared out: 20 to the buyer, who pays 980, 5
  // to each of the three accounts above him, and 15 to the company.
  const lines = [250, 100, 250, 400].map((denomination) => ({ denomination, quantity: 1 }));
  const quote = await world.call('gift', 'quote', { brand_id: 'DEMOSTORE', lines }, retailer);
  assert.deepEqual(quote.results, {
    face: '1000.00',
    qty: 4,
    pay: '980.00',
    effect: 'commission',
    amount: '20.00',
  });
  const { message, results: order } = await buy(0, { lines });
  const { order_id } = order;
  assert.deepEqual(
    [message, order.paid, order.discount_pct, order.lines[0]],
    ['Gift card ready.', '980.00', 2, { denomination: 250, quantity: 2 }],
  );
  assert.deepEqual(order.cards, (await at_hubble(order_id)).vouchers);
  assert.deepEqual(await moved_by(order_id), {
    [retailer.username]: '-980.00',
    [distributor.username]: '5.00',
    [supdistributor.username]: '5.00',
    [wluser.username]: '5.00',
  });
  const { discountAmount, customerDetails } = JSON.parse((await world.calls(order_id))[0]!.body);
  assert.deepEqual([discountAmount, customerDetails.email], [50, 'ravi@kavro.example']);
  assert.equal((await look(order_id, second_retailer)).message, 'Order not found.');

  await world.control('/hubble-order', { order: order_id });
  const seen: unknown[] = [await world.call('gift', 'history', {}, retailer)];
  for (const action of [
    'gift_order',
    'gift_order_log',
    'gift_probe',
    'gift_orders',
    'hubble_state',
    'gift_settings',
  ])
    seen.push((await admin(action, { order_id })).results ?? assert.fail(action));
  for (const table of await fetch_all('SHOW TABLES'))
    seen.push(await fetch_all(`SELECT * FROM ${Object.values(table)}`));
  const secrets = order.cards.flatMap((card: Record<string, string>) => [card.cardNumber, card.cardPin]);
  for (const secret of [...secrets, 'demo-live-secret', 'demo-hook'])
    assert.ok(!JSON.stringify(seen).includes(secret), secret);
  const { calls, hooks } = (await admin('gift_order_log', { order_id })).results;
  assert.deepEqual([calls.length, hooks.length], [3, 1]);
  const sheet = (await admin('gift_order', { order_id })).results;
  assert.deepEqual([sheet.cards, sheet.company], [4, '15.00']);
});

test('an order is refunded only when Hubble clearly has none, or says that it failed', async () => {
  // Amount, state on buying, state after a look two minutes later. 192 starts as pending because
  // its outcome is unclear, and is refunded once Hubble says that it has no such order.
  const cases = [
    [191, 'failed', 'failed'],
    [192, 'pending', 'failed'],
    [193, 'pending', 'success'],
    [194, 'pending', 'failed'],
    [196, 'pending', 'success'],
    [198, 'pending', 'success'],
    [199, 'pending', 'pending'],
  ] as const;
  for (const [amount, first, later] of cases) {
    const { status, results } = await buy(amount);
    assert.deepEqual([status, results.status], [first !== 'failed', first], `${amount}`);
    await age(results.order_id, 120);
    const order = (await look(results.order_id)).results;
    assert.deepEqual(
      [order.status, order.cards?.length],
      [later, later === 'success' ? 1 : undefined],
      `${amount}`,
    );
    assert.equal(await is_refunded(order.order_id), later === 'failed', `${amount}`);
    assert.equal(order.paid_back, later === 'failed' ? order.paid : undefined);
    const calls = (await world.calls(order.order_id)).length;
    await look(order.order_id);
    assert.equal((await world.calls(order.order_id)).length, calls, 'not asked again within half a minute');
  }
});

test('an order of several cards waits until all of them have come', async () => {
  const { order_id, status } = (await buy(0, { lines: [{ denomination: 149, quantity: 2 }] })).results;
  assert.equal(status, 'pending');
  assert.match((await admin('gift_order', { order_id })).results.note, /1 of 2 cards/);
  await age(order_id, 31);
  const order = (await look(order_id)).results;
  assert.deepEqual([order.status, order.cards], ['success', (await at_hubble(order_id)).vouchers]);
});

test('each answer of Hubble ends an order or lets it wait, and none lets its money hang', async () => {
  const { addresses } = local_config();
  const lead_to = (hubble: object) =>
    Object.assign(local_config(), { addresses: { ...(addresses as object), ...hubble } });
  const answering = async <T>([http, said]: readonly [number, string], work: () => Promise<T>) => {
    const hubble = await company_that_says(() => said, http);
    lead_to({ hubble: hubble.address });
    // The cleanup runs even when the work throws; otherwise later tests would go on calling a
    // closed server.
    return work().finally(() => {
      lead_to({});
      hubble.close();
    });
  };
  const card = '"vouchers":[{"cardNumber":"6001"}]';
  // A failure counts when the body says FAILED, even with HTTP 500, but not with 504, where a
  // gateway may speak while the order goes on. A bare server error says nothing about the order,
  // so it stays open.
  for (const [http, said, state] of [
    [500, '{"status":"FAILED"}', 'failed'],
    [400, '{"status":"FAILED","message":"Out of stock"}', 'failed'],
    [504, '{"status":"FAILED"}', 'processing'],
    [500, '{"status":500,"error":"Internal Server Error"}', 'processing'],
    [200, `{"status":"SUCCESS",${card}}`, 'success'],
  ] as const) {
    const { order_id } = (await answering([http, said], () => buy(100))).results;
    assert.equal(await state_of(order_id), state, `to the order: ${http} ${said}`);
  }
  const DAY = 86_400;
  // A 404 means that there is no order only from 120 seconds on; at 110 the order may still be on
  // its way. An HTML page does not count even after two days. FAILED with a complaint about the
  // API key concerns the question, not the order, and a 503 proves nothing either.
  for (const [http, said, seconds, state] of [
    [404, '{}', 110, 'processing'],
    [404, '{}', 120, 'failed'],
    [404, '', 300, 'failed'],
    [404, '{"message":"No order with this reference at this address"}', 300, 'failed'],
    [404, '<h1>Not Found</h1>', 2 * DAY, 'processing'],
    [200, '{"status":"FAILED"}', 300, 'failed'],
    [200, '{"status":"FAILED","message":"Invalid API key"}', 300, 'processing'],
    [503, '{"status":"FAILED"}', 2 * DAY, 'processing'],
    [200, `{"status":"SUCCESS",${card}}`, 300, 'success'],
  ] as const) {
    const { order_id } = (await buy(192)).results;
    await age(order_id, seconds);
    await answering([http, said], () => look(order_id));
    assert.equal(await state_of(order_id), state, `to a question: ${http} ${said}`);
    assert.equal(await is_refunded(order_id), state === 'failed');
  }
});

test('what Hubble says after an order has ended moves no money, and the office can read it', async () => {
  for (const [amount, to, later] of [
    [100, 'success', 'REVERSED'],
    [199, 'failed', 'SUCCESS'],
  ] as const) {
    const { order_id } = (await buy(amount)).results;
    if (to === 'failed') await force(order_id, 'fail');
    const before = await moved_by(order_id);
    // The pattern below is anchored at both ends, so a repeated event may not add its sentence to
    // the note a second time.
    for (const _ of ['once', 'twice'])
      await world.control('/hubble-order', { order: order_id, status: later });
    const [{ status, note }] = (await admin('gift_orders', { q: order_id })).results;
    assert.equal(status, to);
    assert.match(
      note,
      new RegExp(`^Hubble said ${later} after this order had ended\\.( Admin: Confirmed by mail)?$`),
    );
    assert.deepEqual(await moved_by(order_id), before);
    const { hooks } = (await admin('gift_order_log', { order_id })).results;
    assert.equal(hooks.at(-1).message, `order ${order_id} is now ${to}, but Hubble says ${later}`);
    const { total, ok, bad, today_n } = (await admin('gift_stats', { q: order_id })).results;
    assert.deepEqual([total, ok + bad, today_n > total], [1, 1, true]);
  }
});

test('while an order is on its way nobody asks about it or decides it', async () => {
  const { order_id } = (await buy(192)).results;
  await execute("UPDATE gift_orders SET status = 'sending' WHERE order_id = ?", [order_id]);
  // Old enough for the job, which takes orders from 60 seconds on, yet an order that is still
  // being sent may not be touched, as its answer may still come. The one call logged is the order
  // itself.
  await age(order_id, 65);
  await look(order_id);
  await world.job('gift');
  for (const answer of [await admin('gift_check', { order_id }), await force(order_id, 'fail')])
    assert.equal(answer.code, 'TOO_NEW');
  assert.deepEqual([await state_of(order_id), (await world.calls(order_id)).length], ['sending', 1]);
  await age(order_id, 121);
  assert.ok((await world.job('gift')).results.gift.includes(`${order_id}: failed`));
});

test('an order whose token was refused is sent once more with a new one, and fails where none can be had', async () => {
  const stale = JSON.stringify({ token: 'stale', until: Date.now() });
  await execute("UPDATE hubble_kv SET v = ? WHERE k = 'live_token'", [stale]);
  const { order_id, status } = (await buy(100)).results;
  // Two calls: the refused one and the repeat with a new token. Sending again does not buy twice,
  // because an order with a refused token was not taken.
  assert.deepEqual([status, (await world.calls(order_id)).length], ['success', 2]);

  await execute("UPDATE hubble_kv SET v = ? WHERE k = 'live_token'", [stale]);
  await world.next('hubble/login', 'refused');
  assert.ok(await is_refunded((await buy(100)).results.order_id));
});

test('one request id sent several times at once buys once; without one every order counts', async () => {
  // All three run at once, so a mere look for an earlier order could miss one that is not stored
  // yet; one id, one call at Hubble and one row must remain.
  const answers = await Promise.all([1, 2, 3].map(() => buy(120, { req_id: 'the-same-request' })));
  const ids = new Set(answers.map(({ results }) => results.order_id));
  assert.equal(ids.size, 1);
  assert.equal((await at_hubble([...ids][0])).calls, 1);
  assert.equal(await fetch_value("SELECT COUNT(*) FROM gift_orders WHERE face = '120'"), 1);
  for (const req_id of ['', '']) assert.equal((await buy(130, { req_id })).results.status, 'success');
});

test('limits hold against orders at once, and failed orders do not count', async (t) => {
  t.after(async () => {
    await limits();
    await world.control('/hubble-wallet');
  });
  await limits({ order_max: '200', day_max: '250' });
  assert.equal((await buy(201, {}, second_retailer)).message, 'The biggest gift card order is Rs.200.');
  // This order fails, so its 191 leaves the day's 250 untouched. Of the three orders for 200 only
  // one then fits, as two make 400; if the 191 counted, none would fit.
  await buy(191, {}, second_retailer);
  const own = await Promise.all([1, 2, 3].map(() => buy(200, {}, second_retailer)));
  assert.deepEqual(own.map(({ code }) => code).sort(), ['LIMIT', 'LIMIT', undefined]);

  // What everybody bought today, open orders included, plus 150 leaves room for one order of 100
  // but not two, whoever places them.
  const today = Number(
    await fetch_value(
      "SELECT SUM(face) FROM gift_orders WHERE status <> 'failed' AND created_at >= CURDATE()",
    ),
  );
  await limits({ total_day: String(today + 150) });
  const all = await Promise.all([retailer, second_retailer, distributor].map((who) => buy(100, {}, who)));
  assert.deepEqual(all.map(({ code }) => code).sort(), ['LIMIT', 'LIMIT', undefined]);

  await world.control('/hubble-wallet', { balance: 50 });
  // With block_low, a wallet of 50 stops an order of 100 before it is made. Without it the order
  // is made and fails; gc_low is deleted before that, so that low_at has to come from the new
  // failure.
  await limits({ block_low: '1' });
  assert.equal((await buy(100)).code, 'NOT_AVAILABLE');
  await limits();
  await execute("DELETE FROM hubble_kv WHERE k = 'gc_low'");
  assert.equal((await buy(100)).results.status, 'failed');
  assert.ok((await admin('gift_settings')).results.low_at);
});

test('answer, webhook, job, buyer and administrator at once move the money once', async () => {
  const everybody = async (order_id: string, id: string, to: string) => {
    await age(order_id, 300);
    await Promise.all([
      hook({ orderId: id }),
      hook({ orderId: id }),
      world.job('gift'),
      look(order_id),
      admin('gift_check', { order_id }),
      force(order_id, to),
    ]);
  };
  // Where Hubble says success and the administrator says fail, either may win, so the check
  // follows the state reached: the full sale, with 195.02 paid for 199 and 0.995 rounded to 1.00
  // for the chain, or a full refund.
  for (const [status, to] of [
    ['SUCCESS', 'success'],
    ['FAILED', 'fail'],
    ['SUCCESS', 'fail'],
  ] as const) {
    const { order_id } = (await buy(199)).results;
    await world.control('/hubble-order', { order: order_id, status, quietly: true });
    await everybody(order_id, (await at_hubble(order_id)).id, to);
    const moved = await moved_by(order_id);
    if ((await state_of(order_id)) === 'success')
      assert.deepEqual([moved[retailer.username], moved[wluser.username]], ['-195.02', '1.00']);
    else assert.ok(await is_refunded(order_id));
  }
  // Here everybody acts while the buy call still waits for Hubble's answer, so that answer may
  // find the order already ended and must not credit the chain again.
  const late = buy(297);
  const sent = await until(async () =>
    (await world.look('/hubble-orders')).find(({ amount }: { amount: number }) => amount === 297),
  );
  await everybody(sent.referenceId, sent.id, 'success');
  assert.equal((await late).results.status, 'success');
  assert.equal((await moved_by(sent.referenceId))[distributor.username], '1.49');
});

test('the webhook believes neither a wrong signature nor a word that the record denies', async () => {
  const { order_id } = (await buy(199)).results;
  const event = { id: (await at_hubble(order_id)).id, status: 'SUCCESS', vouchers: [{ cardNumber: '1' }] };
  assert.equal(await hook(event, ''), '401 Missing X-Verify header');
  assert.match(await hook(event, 'guess'), /^401 Bad signature: the secret saved here/);
  assert.match(await hook(event, 'demo-live-secret'), /^401 Bad signature: it matches the API client secret/);
  assert.equal(await hook('id=1'), '400 Not JSON');
  // The id is turned down for its form; put into the path of a question, it would lead to another
  // address at Hubble.
  assert.equal(await hook({ orderId: '../wallet/balance' }), '200 bad order id');
  // The event claims success and brings a card, but Hubble's own record is still open, so the
  // order stays in processing.
  assert.equal(await hook(event), `200 order ${order_id} is now processing`);
  await world.next('hubble/look', 'html');
  assert.equal(await hook(event), '500 Could not read the order: Hubble answered HTTP 502');
  // Only the buyer's payment has moved: the chain is credited on success, not before.
  assert.deepEqual(await moved_by(order_id), { [retailer.username]: '-195.02' });
});

test('a forced success gives the typed cards to the buyer alone, and a finished order stays as it is', async () => {
  const [{ order_id }, bare] = [(await buy(199)).results, (await buy(199)).results];
  assert.equal(
    (await admin('gift_force', { order_id, to: 'fail', reason: 'No card', t_pin: 'x' })).code,
    'BAD_PIN',
  );
  // Spaces around the number are trimmed, and the second card is dropped because it has a date but
  // nothing to redeem.
  await force(order_id, 'success', [{ cardNumber: ' TYPED-77 ' }, { validTill: '2030-01-01' }]);
  assert.deepEqual(
    (await look(order_id)).results.cards.map(({ cardNumber }: { cardNumber: string }) => cardNumber),
    ['TYPED-77'],
  );
  assert.doesNotMatch(JSON.stringify(await fetch_all('SELECT * FROM api_admin_log')), /TYPED/);
  assert.equal((await force(order_id, 'fail')).code, 'CHANGED');
  await force(bare.order_id, 'success');
  assert.match((await look(bare.order_id)).results.note, /Support will share/);
});

test('cards that cannot be sealed leave the order open until they can', async (t) => {
  t.mock.method(console, 'error', () => {});
  const file = join(world.home, 'private', 'gift.key');
  const key = readFileSync(file);
  const losses = { damaged: () => writeFileSync(file, 'short'), missing: () => rmSync(file) };
  for (const [what, lose] of Object.entries(losses)) {
    lose();
    const { status, results } = await buy(100);
    assert.deepEqual([status, results.status], [true, 'pending'], what);
    // A missing key must not be replaced by a new one, which could not open the cards sealed with
    // the old.
    assert.equal(existsSync(file), what === 'damaged');
    writeFileSync(file, key);
    await age(results.order_id, 100);
    assert.equal((await look(results.order_id)).results.cards.length, 1);
  }
});

test('the books notice a credit that differs from the stored one', async () => {
  const { order_id } = (await buy(1000)).results;
  const restate = (from: string, to: string) =>
    execute('UPDATE gift_orders SET credits_json = REPLACE(credits_json, ?, ?) WHERE order_id = ?', [
      from,
      to,
      order_id,
    ]);
  // A difference of 0.01 on a stored credit of 5 is enough for broken_rules to report it; the text
  // is put back afterwards so that the books agree again.
  await restate(':5}', ':5.01}');
  assert.match((await broken_rules()).join(), /exactly its stored credits/);
  await restate(':5.01}', ':5}');
});

test('staff see and check orders by their rights, and can do nothing else with gift cards', async () => {
  const { staff } = world.accounts;
  const { order_id } = (await buy(199)).results;
  const open_with = async (right: string) => {
    await execute('UPDATE staff_perms SET perms = ? WHERE user_id = ?', [JSON.stringify([right]), staff.id]);
    const open: string[] = [];
    // Anything but a 403 counts as open, even an error about missing fields, and the names come
    // from gifts_admin itself, so a new action is covered without touching this test.
    for (const action of Object.keys(gifts_admin))
      if ((await world.call('admin', action, { order_id }, staff)).http !== 403) open.push(action);
    return open;
  };
  assert.deepEqual(await open_with('check_status'), ['gift_check']);
  assert.deepEqual(await open_with('view_orders'), ['gift_order', 'gift_orders', 'gift_stats']);
  const { debit, pool, credits } = (await world.call('admin', 'gift_order', { order_id }, staff)).results;
  assert.deepEqual([debit, pool, credits.length], ['195.02', '9.95', 3]);
});
