/*
 * Runs UPI cash withdrawals against one simulated world and checks both the answers and the money
 * that moved. `withdraw` ages what is still Pending, creates a QR and returns the newest row; a
 * test then asks about that row and compares `moved_by` for its request id with the expected
 * credits. The world, its settings and its rows are shared, so the order of the tests counts: the
 * totals of the report and the later commissions rest on what earlier tests left behind.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { APPROVED_OUTLET } from '../../../simulators/pay2new/outlets.ts';
import { moved_by } from '../../../test/money.ts';
import { office_helpers } from '../../../test/office.ts';
import { start_world } from '../../../test/world.ts';
import { local_config } from '../../frame/config.ts';
import { as_request } from '../../frame/request.ts';
import { services_store } from '../../frame/switches.ts';
import { fail_withdrawal, withdrawal_where } from './withdrawals.ts';

const world = await start_world();
const { retailer, second_retailer, mainadmin, staff } = world.accounts;
const { execute } = world.sql;

const atm = (action: string, fields = {}, who = retailer) => world.call('upiatm', action, fields, who);
const { admin } = office_helpers(world);
/**
 * The last two digits of the mobile choose how the simulated partner behaves: 10 is paid, 94
 * fails, 99 keeps waiting.
 */
const create = (amount: unknown, ending: string) =>
  atm('qr_create', { amount, customer_mobile: `98765432${ending}`, latitude: 18.5, longitude: 73.8 });
const ask = async ({ id }: { id: number }) => (await atm('qr_status', { id })).results;
/**
 * Pending rows become 100 seconds old, past the 90 that `open_row` counts as running, so the shop
 * can open its next QR. Their status stays as it is.
 */
const expire = () =>
  execute("UPDATE p2n_withdrawals SET created_at = NOW() - INTERVAL 100 SECOND WHERE status = 'Pending'");

/** The next customer's withdrawal, as its row. */
async function withdraw(amount: number, ending = '10') {
  await expire();
  await create(amount, ending);
  // The answer of `create` is not looked at, because a QR that the partner refused still leaves a
  // row, by now Failed, and some tests want exactly that one.
  return (await withdrawal_where('TRUE ORDER BY id DESC'))!;
}

test('a paid withdrawal that everybody asks about at once is credited once, with its commissions', async () => {
  const row = await withdraw(2000);
  const { request_id } = row;
  const check = (who: typeof staff) => world.call('admin', 'upiatm_check', { request_id }, who);
  const [screen] = await Promise.all([
    ask(row),
    ask(row),
    atm('history'),
    world.job('upiatm'),
    check(mainadmin),
    check(staff),
  ]);
  assert.deepEqual([screen.state, screen.amount, screen.commission], ['Success', '2000.00', '3.30']);
  // The shop gets its amount and its commission as one sum, 2000.00 + 3.30. With 0.66 for each of
  // three levels above it, 5.28 is shared out of a pool of 6.60.
  assert.deepEqual(await moved_by(request_id), {
    RT1000001: '2003.30',
    DT1000001: '0.66',
    SD1000001: '0.66',
    WL1000001: '0.66',
  });
  // An answer from before the payment may come after it.
  await fail_withdrawal(row.id, 'Transaction failed');
  // `fail_withdrawal` changes a row only while it is Pending, so the late failure matches nothing
  // and the success stands.
  assert.equal((await ask(row)).state, 'Success');
  assert.equal((await atm('qr_status', { id: row.id }, second_retailer)).http, 404);
});

test('only a payment of the same amount moves money, and nobody reads the provider’s name', async () => {
  const cases = [
    ['91', 'Failed', 'the service cannot make a QR right now'],
    ['96', 'Failed', 'the service did not answer. Please try again.'],
    ['94', 'Failed', 'Insufficient balance'],
    ['98', 'Pending', 'The confirmed amount does not match. Please contact support.'],
    ['99', 'Pending', 'Waiting for the payment'],
  ] as const;
  // Each case lists the mobile's ending, then the state and message the shop must see; none of the
  // five may move money.
  for (const [ending, ...told] of cases) {
    const row = await withdraw(1000, ending);
    const { state, message } = await ask(row);
    assert.deepEqual([state, message, await moved_by(row.request_id)], [...told, {}]);
  }
  const config = local_config();
  const { pay2new_secret } = config;
  // A wrong secret for a single QR puts a refusal about the connection into the history, whose
  // text must then show neither the partner's name nor the cause.
  config.pay2new_secret = 'expired';
  await withdraw(1000);
  config.pay2new_secret = pay2new_secret;
  const history = JSON.stringify(await atm('history'));
  assert.match(history, /amount does not match\. Please contact support/);
  assert.doesNotMatch(history, /pay2new|check with|secret/i);

  const small = await withdraw(100);
  for (const outcome of ['rubbish', 'refused'] as const) {
    // An unreadable or refused answer says nothing about the payment, so the row must stay Pending
    // and open to a later credit.
    await world.next('pay2new/qrStatus', outcome);
    assert.equal((await ask(small)).state, 'Pending');
  }
  await atm('history');
  // Listing the history is enough to settle an open withdrawal. At 100 rupees no commission comes
  // with it.
  assert.deepEqual(await moved_by(small.request_id), { RT1000001: '100.00' });
});

test('a shop has one open QR, of a round amount', async () => {
  await expire();
  for (const amount of [250, 0, 5100, '100.5', 'much'])
    assert.equal((await create(amount, '10')).code, 'FORM');
  const taps = await Promise.all([500, 600, 700].map((amount) => create(amount, '99')));
  // The lock on the user makes the three taps take turns, so one opens a row and two find it
  // running. `sort` puts the undefined code of the winner last.
  assert.deepEqual(taps.map(({ code }) => code).sort(), ['BUSY', 'BUSY', undefined]);
});

test('what was asked about one QR leaves the next one its questions', async () => {
  const first = await withdraw(300, '94');
  const asked = () => atm('qr_status', { id: first.id });
  // 8 rounds of 30 make 240 questions that pass; the 241st about the same id is refused, while the
  // next id starts with its own count.
  for (let at = 0; at < 8; at++)
    for (const { code } of await Promise.all(Array.from({ length: 30 }, asked)))
      assert.equal(code, undefined);
  assert.equal((await asked()).code, 'RATE_LIMIT');
  assert.equal((await ask(await withdraw(300, '94'))).state, 'Failed');
});

test('the job credits a payment behind twelve dead ones, also when the outlet is gone and the service off', async (t) => {
  const outlet = { username: retailer.username, outlet_id: APPROVED_OUTLET, kyc_ok: '1' };
  t.after(() => admin('upiatm_outlet_set', outlet));
  // Ending 99 leaves twelve rows Pending and older than the paid one, so a job that kept to the
  // oldest few would not get to it.
  for (let dead = 0; dead < 12; dead++) await withdraw(200, '99');
  const { request_id } = await withdraw(5000);
  await admin('upiatm_outlet_set', { username: retailer.username, clear: '1' });
  await as_request(() => services_store({ upiatm: false }));
  assert.deepEqual(
    [(await atm('status')).results.onboarded, (await create(500, '10')).code],
    [false, 'SERVICE_OFF'],
  );
  // One run need not reach the paid row, so the job may run up to 40 times and stops at the first
  // credit.
  for (let run = 0; run < 40 && !(await moved_by(request_id)).RT1000001; run++) await world.job('upiatm');
  assert.equal((await moved_by(request_id)).RT1000001, '5005.00');
});

test('a level whose share is below one beneath it earns nothing, and a save changes only what was sent', async () => {
  const slab = { from: 100, to: 5000, type: 'fixed', value: 20 };
  const wrong = [
    { shares: { retailer: 96 } },
    { chart: [] },
    { chart: [{ ...slab, to: 50 }] },
    { product_code: '6' },
    { topup: { min: 150 } },
  ];
  for (const fields of wrong) assert.equal((await admin('upiatm_settings_set', fields)).code, 'BAD_INPUT');
  // Two saves with different fields follow each other, so that the second would show if it reset
  // what the first had stored.
  await admin('upiatm_settings_set', { shares: { distributor: 30 }, chart: [slab] });
  await admin('upiatm_settings_set', { topup: { on: false, daily: '30000' } });
  const saved = (await admin('upiatm_settings_get')).results;
  assert.deepEqual(
    [saved.activation_fee, saved.topup_on, saved.topup_outlet, saved.topup_daily],
    [100, false, '100001', 30_000],
  );
  const row = await withdraw(300);
  await ask(row);
  // Shares count from the bottom up: of a pool of 20 the shop has 10.00, the next paid level
  // stands at 14.00 and gets the 4.00 between, the last at 16.00 gets 2.00. The distributor's 30
  // percent lies below the shop's half, so he has no line.
  assert.deepEqual(await moved_by(row.request_id), {
    RT1000001: '310.00',
    SD1000001: '4.00',
    WL1000001: '2.00',
  });
});

test('the report lists 500 rows and counts them all', async () => {
  // `seq_1_to_600` is MariaDB's built-in sequence table, which yields 600 rows without a loop.
  await execute(
    `INSERT INTO p2n_withdrawals (user_id, username, request_id, amount, status, created_at)
     SELECT 0, 'GONE', CONCAT('OLD', seq), 100, 'Failed', NOW() FROM seq_1_to_600`,
  );
  const report = async (filter = {}) => (await admin('upiatm_withdrawals', filter)).results;
  const { totals, rows, capped, by_user, by_day } = await report();
  assert.deepEqual(
    [rows.length, capped, totals.users, totals.ok, totals.amount],
    [500, true, 2, 4, '7400.00'],
  );
  // The shop's 18.30 is 3.30 + 0 + 5.00 + 10.00, from its credited withdrawals of 2000, 100, 5000
  // and 300, which also make up the 7400.00.
  assert.deepEqual([by_user[0].commission, by_user[1].failed, by_day[0].n], ['18.30', 600, totals.n]);
  const large = await report({
    search_input: 'jadhav',
    status: 'Success',
    min_amount: 2000,
    max_amount: 4000,
  });
  assert.deepEqual([large.totals.n, large.totals.pool, large.capped], [1, '6.60', false]);
  assert.equal((await admin('upiatm_topup_report')).results.summary.wait, 0);
});

test('whose first payment failed is credited at his second attempt, by whatever asks first within a day', async () => {
  const check = ({ request_id }: { request_id: string }) => admin('upiatm_check', { request_id });
  const roads = [check, ask, () => atm('history'), () => world.job('upiatm')];
  for (const look of roads) {
    const row = await withdraw(400, '94');
    assert.equal((await ask(row)).state, 'Failed');
    assert.deepEqual(
      [(await ask(row)).message, await moved_by(row.request_id)],
      ['Insufficient balance', {}],
    );
    await world.control('/pay', { order: row.request_id });
    // Two looks at once must still give one credit. Its 10.00 of commission comes from the slab
    // that an earlier test saved.
    await Promise.all([look(row), look(row)]);
    assert.equal((await moved_by(row.request_id)).RT1000001, '410.00', String(look));
    assert.equal((await ask(row)).state, 'Success');
  }
  // By then the office may have made it good by hand.
  const old = await withdraw(400, '94');
  await ask(old);
  // At 25 hours the row is past the day in which a failed withdrawal may still turn into a
  // success, so none of the four roads may credit it.
  await execute('UPDATE p2n_withdrawals SET created_at = NOW() - INTERVAL 25 HOUR WHERE id = ?', [old.id]);
  await world.control('/pay', { order: old.request_id });
  for (const look of roads) await look(old);
  assert.deepEqual(await moved_by(old.request_id), {});
});

test('an employee finds a withdrawal by whatever a caller names', async () => {
  const { request_id, customer_mobile } = await withdraw(300);
  const found = async (search_input: string) =>
    (await world.call('admin', 'upiatm_list', { search_input }, staff)).results.withdrawals.map(
      (row: { request_id: string }) => row.request_id,
    );
  // Many rows share this mobile and this username, so finding the new one in first place also
  // proves that the newest is listed first.
  for (const text of [request_id, customer_mobile, `@${retailer.username}`])
    assert.equal((await found(text))[0], request_id, text);
  assert.deepEqual(await found('nobody'), []);
});
