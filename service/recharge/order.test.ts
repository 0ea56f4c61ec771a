/*
 * Runs recharges from end to end against a test world and checks the answer, the wallet movements,
 * the notices and the calls that reached the providers. The last two digits of a number choose how
 * the provider behaves, and timeouts fire only when a test calls for them. The tests share one
 * database and its rows, so each uses numbers of its own and puts back any provider setting it
 * changes.
 */
import assert from 'node:assert/strict';
import test, { mock } from 'node:test';
import { with_whole_rupees } from '../../test/recharges.ts';
import { start_world, until } from '../../test/world.ts';

const world = await start_world();
const { execute, fetch_all, fetch_value } = world.sql;
const { retailer, second_retailer } = world.accounts;

// A provider has 45 seconds for an order and 30 for a question. Here nobody is given up before the test says so.
const timeout = AbortSignal.timeout.bind(AbortSignal);
/**
 * Provider calls whose time limit is in the hands of the test, in the order they were made.
 */
const patient: AbortController[] = [];
// Only the two provider limits are replaced. Every other timeout goes to the real function, which
// was bound beforehand because the mock takes its place.
mock.method(AbortSignal, 'timeout', (usual: number) => {
  if (usual !== 45_000 && usual !== 30_000) return timeout(usual);
  const call = new AbortController();
  patient.push(call);
  return call.signal;
});
/**
 * Taking the calls out of the list while aborting them means that a later round touches only calls
 * made since.
 */
const give_up = () => {
  for (const call of patient.splice(0)) call.abort(new DOMException('Too late', 'TimeoutError'));
};

/**
 * The extra fields come last, so a test can replace the operator or the amount of the usual order.
 */
const submit = (number: string, who = retailer, fields = {}) =>
  world.call('recharge', 'submit', { number, operator: '1', amount: 199, t_pin: who.t_pin, ...fields }, who);

/** What an order moved in each wallet, all in all. */
async function moved(order_id: string): Promise<Record<string, string>> {
  // Credits count as plus and debits as minus, so a charge that was fully returned shows as 0.00.
  // A wallet with no entry for the order is missing from the result, which lets the comparisons
  // also catch money that went to somebody unexpected.
  const rows = await fetch_all<{ user: string; net: string }>(
    `SELECT user, SUM(IF(type = 'credit', amount, -amount)) AS net FROM paymentreq
     WHERE reference = ? GROUP BY user ORDER BY MIN(id)`,
    [`TXN${order_id}`],
  );
  return Object.fromEntries(rows.map(({ user, net }) => [user, net]));
}

/**
 * For an order of 199 the shop pays 196.01 and so keeps 2.99. The other four wallets receive 0.60,
 * 0.40, 0.40 and 0.60, which is 2.00 in all, and only once the order has succeeded.
 */
const SOLD = { RT1000001: '-196.01', DT1000001: '0.60', SD1000001: '0.40', WL1000001: '0.40', ADMIN: '0.60' };
const PAID = { RT1000001: '-196.01' };
const RETURNED = { RT1000001: '0.00' };

/**
 * Without a later part, the scheduled check must leave state and money as they were.
 */
type Expected = {
  ending: string;
  state: string;
  money: object;
  /** How many order calls the providers received. */
  sent: number;
  /** What the scheduled check makes of it. */
  later?: { state: string; money: object };
};

/**
 * The first two rows must stay in front, because the test takes them by position as the silent and
 * the late provider. Where two calls are expected, a second attempt followed the first: 91 fails
 * in the end, 92 succeeds.
 */
const OUTCOMES: Expected[] = [
  { ending: '95', state: 'pending', money: PAID, sent: 1, later: { state: 'pending', money: PAID } },
  { ending: '97', state: 'success', money: SOLD, sent: 1 },
  { ending: '00', state: 'success', money: SOLD, sent: 1 },
  { ending: '91', state: 'failed', money: RETURNED, sent: 2 },
  { ending: '92', state: 'success', money: SOLD, sent: 2 },
  { ending: '93', state: 'pending', money: PAID, sent: 1, later: { state: 'success', money: SOLD } },
  { ending: '94', state: 'pending', money: PAID, sent: 1, later: { state: 'failed', money: RETURNED } },
  { ending: '96', state: 'pending', money: PAID, sent: 1, later: { state: 'pending', money: PAID } },
];

const NEWS: Record<string, string> = {
  success: 'Recharge successful',
  failed: 'Recharge failed',
  pending: 'Recharge in process',
};

test('every answer of a provider leaves the right money, news and state', async () => {
  const orders = new Map<string, string>();
  const check = async ({ ending, state, money, sent }: Expected) => {
    const number = `98200111${ending}`;
    const { status, results } = await submit(number);
    assert.equal(results.state, state, number);
    // A pending order also answers with a true status; only a failed one does not.
    assert.equal(status, state !== 'failed', number);
    // The cashback is 199 less 196.01, and the answer names it whatever the outcome.
    assert.equal(results.cashback, '2.99');
    assert.deepEqual(await moved(results.order_id), money, number);
    const calls = (await world.calls(results.order_id)).filter(({ url }) => url.includes('/recharge'));
    assert.equal(calls.length, sent, number);
    const news = await fetch_all<{ title: string }>('SELECT title FROM app_notif WHERE body LIKE ?', [
      `%recharge of ${number}%`,
    ]);
    assert.deepEqual(news, [{ title: NEWS[state] }], number);
    orders.set(ending, results.order_id);
  };
  // These two are started without waiting, because the silent one cannot end before its call is
  // given up. The others run one after another meanwhile.
  const [silent, late, ...quick] = OUTCOMES;
  const [unanswered, answered_late] = [check(silent!), check(late!)];
  for (const outcome of quick) await check(outcome);
  await answered_late;
  // The silent call must have reached the provider, and the late answer must be in, before the
  // waiting calls are aborted. Otherwise the abort could miss the first or cut off the second.
  await until(async () => (await world.calls(`98200111${silent!.ending}`))[0]);
  give_up();
  await unanswered;

  // Nothing may happen to an order that its own request could still be settling.
  const too_early = await world.job('recharge');
  assert.deepEqual(too_early.results, { recharge: [], tez_dispute: [] });
  // Six minutes back makes the orders old enough for the scheduled check, which passed over them a
  // moment ago.
  await execute('UPDATE recharges SET time = time - INTERVAL 6 MINUTE');
  // Two runs at once must not settle an order twice; a double refund or commission would show in
  // the sums below.
  const checked = Promise.all([1, 2].map(() => world.job('all')));
  // Four orders start out pending: 95, 93, 94 and 96. The check settles 93 and 94, so a count of
  // two, together with a status question about 95, shows that only unanswered questions are left
  // to give up.
  await until(async () => {
    const asked = await world.calls(orders.get(silent!.ending)!);
    const pending = await fetch_value("SELECT COUNT(*) FROM recharges WHERE status = 'pending'");
    return (asked.some(({ url }) => url.includes('/status')) && pending === 2) || undefined;
  });
  give_up();
  await checked;
  for (const { ending, state, money, later = { state, money } } of OUTCOMES) {
    const order_id = orders.get(ending)!;
    const { results } = await world.call('recharge', 'status', { order_id }, retailer);
    assert.equal(results.status, later.state, ending);
    assert.deepEqual(await moved(order_id), later.money, ending);
  }
  // The next checks have their own orders to ask about.
  await execute('UPDATE recharges SET time = NOW()');
});

test('an order that was never sent is given back', async () => {
  // Ending 93 would later be reported as a success, so the refund below can only come from the
  // missing provider on the row.
  const { results } = await submit('9820012293');
  // As a process leaves it that dies between the payment and the provider.
  await execute('UPDATE recharges SET api_id = NULL, time = time - INTERVAL 6 MINUTE WHERE order_id = ?', [
    results.order_id,
  ]);
  await world.job('recharge');
  assert.deepEqual(await moved(results.order_id), RETURNED);
});

test('taps at once on one number make one order, whoever taps', async () => {
  // Six requests from two shops race for one number. The lock lets them through one at a time, and
  // those after the first find its order and are refused as duplicates.
  const answers = await Promise.all(
    [retailer, second_retailer, retailer, second_retailer, retailer, second_retailer].map((who) =>
      submit('9820013300', who),
    ),
  );
  assert.equal(answers.filter(({ status }) => status === true).length, 1);
  for (const { code } of answers.filter(({ status }) => status !== true)) assert.equal(code, 'DUPLICATE');
  assert.equal(await fetch_value("SELECT COUNT(*) FROM recharges WHERE number = '9820013300'"), 1);
  assert.equal((await world.calls('9820013300')).length, 1);
  // Nor is there a second one while the first still waits.
  assert.equal((await submit('9820013393')).results.state, 'pending');
  assert.equal((await submit('9820013393', second_retailer)).code, 'DUPLICATE');
  // And the next shop reads it before it types a PIN.
  const quote = { operator: '1', amount: 199 };
  const asked = async (number: string) =>
    (await world.call('recharge', 'quote', { ...quote, number }, second_retailer)).results;
  assert.equal((await asked('9820013300')).repeated, true);
  assert.equal((await asked('9820013301')).repeated, undefined);

  // One that still waits may yet succeed after the next one has been sold.
  const waiting = async () => (await asked('9820013300')).waiting?.amount;
  // The order is only moments old, so it counts as repeated and not yet as waiting.
  assert.equal(await waiting(), undefined);
  // Eleven minutes lies beyond the ten in which a number counts as repeated, so only the look-up
  // of waiting orders can find the row. It reports a pending one and ignores a successful one.
  const older = 'UPDATE recharges SET status = ?, time = NOW() - INTERVAL 11 MINUTE WHERE number = ?';
  for (const [status, told] of [
    ['success', undefined],
    ['pending', '199.00'],
  ] as const) {
    await execute(older, [status, '9820013300']);
    assert.equal(await waiting(), told);
  }
  await execute(older, ['success', '9820013300']);
});

test('a customer id cannot change what is bought', async () => {
  const dth = { operator: '7', amount: '10' };
  // Pasted unescaped into a provider's address, this number would bring along a second amount of
  // 5000.
  assert.equal((await submit('3012345678&amount=5000', retailer, dth)).code, 'BAD_INPUT');
  // Blanks and hyphens are accepted, and must reach the provider unchanged with the amount still
  // 10.
  const number = '3012 345-678';
  const { results } = await submit(number, retailer, dth);
  assert.equal(results.state, 'success');
  const orders = await world.look(`/orders?about=${results.order_id}`);
  assert.deepEqual([orders[0].number, orders[0].amount], [number, '10']);
});

test('a provider of whole rupees is not asked for half of one', async () => {
  const { results } = await with_whole_rupees(world, () =>
    submit('9876500021', retailer, { amount: '198.50' }),
  );
  // The amount of 198.50 is refused after the payment, so the wallet shows a charge and its
  // return, yet no call went out.
  assert.equal(results.state, 'failed');
  assert.deepEqual(await moved(results.order_id), RETURNED);
  assert.equal((await world.calls(results.order_id)).length, 0);
});

test('where the provider names no reference, the shop reads of none', async () => {
  // The setting is kept and written back, because the last order here needs it again to show a
  // reference.
  const named = await fetch_value<string>('SELECT operator_id_value FROM apis LIMIT 1');
  await execute("UPDATE apis SET operator_id_value = 'nowhere'");
  const { message, results } = await submit('9876500022');
  await execute('UPDATE apis SET operator_id_value = ?', [named!]);
  assert.deepEqual([message, results.ref_id], ['Recharge Success', '']);
  assert.match((await submit('9876500023')).message, /^Success! RefID: \w+$/);
});
