/*
 * Plays promo claims through one running world: a code is set up, an account claims it with a
 * check, something is sold, and the bonuses paid for that code are compared with the expected
 * ones. Where time matters, rows are moved back in the database instead of waiting. The tests
 * share the world and what earlier ones left in it, so nearly all make a code of their own and
 * look only at its payments.
 */
import assert from 'node:assert/strict';
import test, { beforeEach } from 'node:test';
import { paise } from '../../../contract/money.ts';
import { gift_counter } from '../../../test/gifts.ts';
import { moved_by } from '../../../test/money.ts';
import { promo_counter } from '../../../test/promo.ts';
import { start_world } from '../../../test/world.ts';
import { long_time, now } from '../../frame/clock.ts';
import { as_request } from '../../frame/request.ts';
import { promo_settle } from './bonus.ts';

const world = await start_world();
const { retailer, second_retailer } = world.accounts;
const { execute, fetch_all, fetch_one, fetch_value } = world.sql;
const { admin, running, check, sell, paid } = promo_counter(world);

beforeEach(() => execute('DELETE FROM api_throttle'));

/**
 * Asserts that the change went through, so that a refused one fails here with its message and not
 * later as a bonus that is missing.
 */
async function force(order_id: string, status: string) {
  const id = await fetch_value('SELECT id FROM recharges WHERE order_id = ?', [order_id]);
  const { status: done, message } = await admin('recharge_force', { id, status });
  assert.ok(done, message);
}

test('a first order earns its bonus, which the inbox never calls a refund', async () => {
  const code = await running({ code: 'NOREFUND', first_only: true });
  await check(code);
  // Sold without `sell`, because the balance in the answer is needed: it must equal what the
  // wallet shows afterwards.
  const sale = { number: '9800000010', operator: '1', amount: 100, t_pin: retailer.t_pin };
  const told = (await world.call('recharge', 'submit', sale, retailer)).results.balance;
  assert.equal(told, (await world.call('wallet', 'balance', {}, retailer)).results.balance);
  assert.deepEqual(await paid(code), ['2.00']);
  assert.match(JSON.stringify(await world.call('notify', 'list', {}, retailer)), /credited \(promo bonus\)/);
  assert.match((await check(code)).message, /first order/);
});

test('the real order decides, and never for more than was promised', async () => {
  const code = await running({ min_amount: '50', operators: ['1'] });
  // 2% of 20000 is a promise of 400.00. The four sales that follow earn nothing and leave the
  // claim unused: the next one of 100 still gets its 2.00.
  assert.equal((await check(code, { amount: 20000 })).results.bonus, '400.00');
  await sell(20);
  await sell(100, '10', retailer, '3');
  await sell(100, '91');
  await sell(100, '10', second_retailer);
  assert.deepEqual(await paid(code), []);
  await sell(100);
  // A promise for 50 is 1.00, so the sale of 200 gets 1.00 and not 4.00.
  await check(code, { amount: 50 });
  await sell(200);
  assert.deepEqual(await paid(code), ['2.00', '1.00']);
});

test('three sales at once on one claim pay one bonus', async () => {
  const code = await running();
  await check(code);
  await Promise.all([sell(), sell(), sell()]);
  assert.deepEqual(await paid(code), ['2.00']);
});

test('a claim pays nothing once it is removed, refused, past its time or switched off', async () => {
  // The second end works through a refusal: asking for an unknown code also drops the claim held
  // before. The third sets the expiry to the current second, so the sale comes at or after it.
  const ends: Array<(id: number) => Promise<unknown>> = [
    () => world.call('promo', 'clear', { service: 'MOBILE' }, retailer),
    () => check({ code: 'UNKNOWN' }),
    (id) => execute('UPDATE promo_claims SET expires_at = NOW() WHERE promo_id = ?', [id]),
    (id) => admin('promo_toggle', { id, on: '0' }),
  ];
  for (const end of ends) {
    const code = await running();
    // Without this an empty list could also mean that there had never been a claim.
    assert.ok((await check(code)).status);
    await end(code.id);
    await sell();
    // The message is the source text of the end, which shows which of them failed.
    assert.deepEqual(await paid(code), [], String(end));
  }
});

test('a pending order earns when it succeeds, unless it is older than the claim', async () => {
  const code = await running();
  const old = await sell(100, '93');
  // Sale and claim follow so closely that their times could be equal; five seconds make the order
  // clearly the older one.
  await execute('UPDATE recharges SET time = time - INTERVAL 5 SECOND WHERE order_id = ?', [old]);
  await check(code, { amount: 200 });
  const newer = await sell(200, '93');
  await force(old, 'success');
  assert.deepEqual(await paid(code), []);
  await force(newer, 'success');
  assert.deepEqual(await paid(code), ['4.00']);
});

test('an order that waited earns by the time at which it was made, and a later one does not', async () => {
  const ends = {
    promo_claims:
      'SET created_at = NOW() - INTERVAL 3 HOUR, expires_at = NOW() - INTERVAL 1 HOUR WHERE promo_id = ?',
    promo_codes: 'SET ends_at = NOW() - INTERVAL 1 HOUR WHERE id = ?',
  };
  for (const [table, ended] of Object.entries(ends)) {
    const code = await running();
    await check(code);
    const waits = await sell(100, '93');
    await execute('UPDATE recharges SET time = time - INTERVAL 2 HOUR WHERE order_id = ?', [waits]);
    await execute(`UPDATE ${table} ${ended}`, [code.id]);
    // For `promo_claims` this is the second shift, which puts the claim six hours back; for
    // `promo_codes` it is the first, three hours. Either way the claim comes before the order of
    // two hours ago, and the end one hour ago comes after it.
    await execute('UPDATE promo_claims SET created_at = created_at - INTERVAL 3 HOUR WHERE promo_id = ?', [
      code.id,
    ]);
    // A sale made now is too late, and must not use up the claim that the waiting order still has.
    await sell();
    assert.deepEqual(await paid(code), [], table);
    await force(waits, 'success');
    assert.deepEqual(await paid(code), ['2.00'], table);
  }
});

test('an order that is sent again keeps the time at which it was made', async () => {
  const code = await running();
  await check(code);
  const waits = await sell(100, '96');
  const hours_ago = (hours: number) => Date.now() - hours * 3_600_000;
  await execute('UPDATE recharges SET time = ?, date_time = ? WHERE order_id = ?', [
    now(hours_ago(2)),
    long_time(hours_ago(2)),
    waits,
  ]);
  // Claimed three hours ago, ordered two, expired one. If sending again stamped the order with the
  // present time, it would fall after the expiry and earn nothing.
  await execute('UPDATE promo_claims SET created_at = ?, expires_at = ? WHERE promo_id = ?', [
    now(hours_ago(3)),
    now(hours_ago(1)),
    code.id,
  ]);
  const id = await fetch_value('SELECT id FROM recharges WHERE order_id = ?', [waits]);
  await world.next('two', 'success');
  const { message } = await admin('recharge_resend', { id, api_id: 2, risk: '1' });
  assert.match(message, /successful/);
  assert.deepEqual(await paid(code), ['2.00']);
});

test('a reversed order gets its whole refund, and forced to success again has paid one bonus', async () => {
  const code = await running();
  await check(code);
  const order_id = await sell();
  const sold = await moved_by(order_id);
  await force(order_id, 'failed');
  // For the buyer all movements of the order cancel out. Forced back to success, it must move
  // exactly what it did the first time, with still a single bonus.
  assert.equal((await moved_by(order_id))[retailer.username], '0.00');
  await force(order_id, 'success');
  assert.deepEqual([await moved_by(order_id), await paid(code)], [sold, ['2.00']]);
});

test('a failure inside the hook leaves the sale with its commissions, and nothing of the bonus', async (t) => {
  // Measured before the code exists, as the pattern of a sale without a bonus.
  const usual = await moved_by(await sell());
  const code = await running();
  await check(code);
  // The database checks existing rows when a constraint is added, and earlier tests have left
  // bonuses of 2.00. Hence an odd amount, which the claim is then made to promise.
  await execute("ALTER TABLE paymentreq ADD CONSTRAINT broken CHECK (mode <> 'PROMO' OR amount <> 1.98)");
  t.after(() => execute('ALTER TABLE paymentreq DROP CONSTRAINT broken'));
  await execute('UPDATE promo_claims SET bonus = 1.98 WHERE promo_id = ?', [code.id]);
  assert.deepEqual(await moved_by(await sell()), usual);
  const left = `SELECT state, (SELECT COUNT(*) FROM promo_uses u WHERE u.claim_id = c.id) AS uses
    FROM promo_claims c WHERE promo_id = ?`;
  // The claim is live and without a use, so a later sale could still earn it.
  assert.deepEqual(await fetch_one(left, [code.id]), { state: 'live', uses: 0 });
});

test('fifty customers at once never pass a budget of 500', async () => {
  const code = await running({ services: ['giftcards'], btype: 'flat', value: '30', budget: '500' });
  await execute(
    `INSERT INTO loginusers (username, usertype, status, web_url, app_token)
     SELECT CONCAT('CROWD', seq), usertype, status, web_url, SHA2(SHA1(seq), 256) FROM seq_1_to_50, loginusers WHERE id = ?`,
    [retailer.id],
  );
  // CROWD has five letters, so the text from the sixth on is the number. Its SHA1 is the plain
  // token whose hash was stored above.
  const crowd = await fetch_all<typeof retailer>(
    "SELECT id, username, SHA1(SUBSTRING(username, 6)) AS app_token FROM loginusers WHERE username LIKE 'CROWD%'",
  );
  // Fifty promises of 30 make 1500, and all are accepted: the budget is only decided when the
  // bonuses are paid.
  for (const one of crowd) assert.ok((await check(code, { service: 'giftcards' }, one)).status);
  const order = {
    service: 'giftcards',
    amount: paise(100),
    method: '',
    operator: '',
    made_at: now(),
  } as const;
  await Promise.all(
    crowd.map((one) =>
      as_request(async () => (await promo_settle(one, { ...order, order_id: one.username }))?.()),
    ),
  );
  // Sixteen times 30 is 480; the seventeenth gets the 20 that are left, and the other 33 nothing.
  assert.deepEqual(await paid(code), [...Array(16).fill('30.00'), '20.00']);
});

test('a top-up counts with what was paid before the fee, and at most with what was ordered', async () => {
  async function top_up(amount: number, payment: object) {
    const { order_id } = (await world.call('addmoney', 'razorpay_create', { amount }, retailer)).results;
    await world.control('/pay', { order: order_id, report: '0', ...payment });
    return (await world.call('addmoney', 'order_status', { order_id }, retailer)).results.amount;
  }
  const order = { service: 'addmoney', amount: 500, method: 'Razorpay' };
  const welcome = { code: 'WELCOME50' };
  await check(welcome, order);
  // The card's fee leaves 490.00 of 500 for the wallet.
  assert.equal(await top_up(500, { method: 'card' }), '490.00');
  assert.deepEqual(await paid(welcome), ['50.00']);

  const code = await running({ services: ['addmoney'], methods: ['razorpay'], min_amount: '500' });
  await check(code, { ...order, amount: 2000 });
  // A payment of 1 is under the minimum of 500 and leaves the claim alone. The 900 paid next on an
  // order of 500 count as 500: 2% is 10.00, not 18.00.
  assert.equal(await top_up(500, { amount: 1 }), '1.00');
  await top_up(500, { amount: 900 });
  assert.deepEqual(await paid(code), ['10.00']);
});

test('a bill, a Google Play code and a gift card each earn the claim of their own service', async () => {
  const code = await running({
    services: ['bills', 'googleplay', 'giftcards'],
    operators: ['21', '12', 'DEMOSTORE'],
  });
  for (const [service, operator] of [
    ['bills', '21'],
    ['googleplay', '12'],
    ['giftcards', 'DEMOSTORE'],
  ])
    await check(code, { service, operator, amount: 1000 });

  const bill = await world.call(
    'bbps',
    'fetch_bill',
    { operator_id: '21', account_no: '5100000010' },
    retailer,
  );
  const payment = { bill_token: bill.results.bill_token, amount: 450, t_pin: retailer.t_pin };
  await world.call('bbps', 'pay_bill', payment, retailer);
  await sell(100, '10', retailer, '12');
  await gift_counter(world).buy(500);
  // Each claim was made for 1000, but the sales of 450, 100 and 500 decide: 2% of each.
  assert.deepEqual(await paid(code), ['9.00', '2.00', '10.00']);
});

test('a bill of the catalogue earns nothing', async () => {
  const code = await running({ services: ['bills', 'mobile'] });
  // With a claim in both services, a missing claim cannot be why nothing is paid.
  for (const service of code.services) await check(code, { service });
  const order_id = await sell(100, '93');
  const type = (name: string) =>
    execute('UPDATE recharges SET operator_type = ? WHERE order_id = ?', [name, order_id]);
  // Changed while the order is pending, since the bonus is decided when it succeeds.
  await type('MKBILL');
  await force(order_id, 'success');
  await type('MOBILE');
  assert.deepEqual(await paid(code), []);
});
