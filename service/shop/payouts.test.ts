/*
 * Takes sales from a visitor's click to the credits of the buyer and his team, through the
 * postback, the job and the office's own actions. A sale is made at the simulated network, a read
 * brings it into `cl_txn`, and the checks compare its `credited` mark with the credits booked for
 * it. Several tests start these ways at once, since they may all reach the same sale. The tests
 * share one database, so the later ones on figures and books also cover what the earlier ones
 * paid.
 */
import assert from 'node:assert/strict';
import test, { beforeEach } from 'node:test';
import { DEMOMART, SHOEBOX, shop_helpers } from '../../test/shop.ts';
import { somebody_waits, start_world } from '../../test/world.ts';
import { broken_rules } from '../books.ts';
import { today } from '../frame/clock.ts';

const world = await start_world();
const { office, member, visit, sale, credits, rules } = shop_helpers(world);
const { retailer, second_retailer, distributor } = world.accounts;
const { execute, fetch_value } = world.sql;

/**
 * Shares of a commission of 100: half for the buyer, then 10 and 5 percent for the two above him.
 */
const USUAL = ['RT1000001 50.00', 'DT1000001 10.00', 'SD1000001 5.00'];
const read = () => office('shop_sync', { what: 'txns' });
const postback = () => fetch(world.demo.shop_hook!);
/**
 * 0 is still open, 1 is paid to the buyer, and 2 is settled without a credit to him.
 */
const credited = (id: number) => fetch_value('SELECT credited FROM cl_txn WHERE id = ?', [id]);
const decide = (id: number, what: string, username = '') =>
  office('shop_txn_set', { id, do: what, username });

// Every test starts with payment at once; those that need a hold or payment by hand set it
// themselves.
beforeEach(() => rules({ auto_pay: true, hold_days: 0 }));

test('a sale waits, is told once, and after its confirmation pays the buyer and his team', async () => {
  const id = await sale({ sub_id: await visit() });
  // Four ways of reading meet the same new sale together, yet one notice may come of it.
  await Promise.all([postback(), postback(), read(), world.job('shop')]);
  assert.equal(await fetch_value("SELECT COUNT(*) FROM app_notif WHERE title = 'Your order is tracked'"), 1);
  assert.deepEqual([(await member('history')).waiting, await credits(id)], [1, []]);

  // No read is called after this, so the decision itself has to reach the shop and lead to the
  // payment.
  await world.control('/shop-decide', { id, status: 'payable' });
  assert.deepEqual(await credits(id), USUAL);
  const { earned, waiting } = await member('history');
  assert.deepEqual([earned, waiting], ['50.00', 0]);
  // The distributor sees his own share of 10.00, not the buyer's 50.00.
  const above = await member('history', { from_date: today(), to_date: today() }, distributor);
  assert.deepEqual(
    [above.team_earned, above.results[0].campaign_name, above.results[0].share],
    ['10.00', 'Demomart (team: RT1000001)', '10.00'],
  );

  // A rejection that comes after the payment takes nothing back.
  await world.control('/shop-decide', { id, status: 'rejected' });
  assert.deepEqual([await credited(id), await credits(id)], [1, USUAL]);
});

test('postback, job, "Pay now" and "Skip" at once leave each sale paid once or skipped', async () => {
  await rules({ auto_pay: false });
  const [sub_id, ids] = [await visit(), [] as number[]];
  // With automatic payment off, the eight sales are stored as payable but wait for the office.
  for (let made = 0; made < 8; made++) ids.push(await sale({ sub_id, status: 'payable' }));
  await read();
  assert.equal((await office('shop_dashboard')).results.todo.manual, 8);
  await rules({ auto_pay: true });

  // Not awaited until the loop is done, so these runs compete with the decisions below.
  const others = Promise.all([postback(), world.job('shop'), read()]);
  const skipped = [];
  // At every second sale a skip races against two payments; the others get the two payments only.
  // A skip counts just when its answer says that it won.
  for (const [at, id] of ids.toReversed().entries()) {
    const [skip] = await Promise.all([
      at % 2 ? decide(id, 'skip') : null,
      decide(id, 'pay'),
      decide(id, 'pay'),
    ]);
    if (skip?.status) skipped.push(id);
  }
  await others;
  // Each sale must end in one of two states: skipped with no credits, or paid with one full set. A
  // mixture would mean that two runs had both acted on it.
  for (const id of ids)
    assert.deepEqual([await credited(id), await credits(id)], skipped.includes(id) ? [2, []] : [1, USUAL]);
});

test('a sale that is skipped or rejected while a run waits for it is not paid', async () => {
  for (const change of ['credited = 2', "status = 'rejected'"]) {
    await rules({ auto_pay: false });
    const id = await sale({ sub_id: await visit(), status: 'payable' });
    await read();
    await sale({ id, status: 'rejected' });
    // Holds the payment back until the row has been changed inside the open transaction, and so is
    // locked.
    const { promise: locked, resolve } = Promise.withResolvers<void>();
    const paying = locked.then(() => decide(id, 'pay'));
    await world.sql.atomic(async () => {
      await execute(`UPDATE cl_txn SET ${change} WHERE id = ?`, [id]);
      resolve();
      // The transaction ends only once the payment is seen waiting for the table. The payment has
      // then begun before the change was committed, and must still notice it.
      await somebody_waits(world, '%cl_txn%');
    });
    assert.deepEqual([(await paying).status, await credits(id)], [false, []]);
  }
});

test('the hold counts from the confirmation, and the share is that of the day of payment', async () => {
  await rules({ hold_days: 7 });
  const id = await sale({ sub_id: await visit(), status: 'invoice_raised' });
  await read();
  // Confirmed, but inside its seven days, so still open.
  assert.equal(await credited(id), 0);
  // Moves the confirmation back by exactly the hold, which is enough to end it.
  await execute('UPDATE cl_txn SET ready_at = NOW() - INTERVAL 7 DAY WHERE id = ?', [id]);
  // Set after the sale was first stored. The 95.00 below shows that the share is worked out at
  // payment, and only 5.00 is then left for the team: the distributor gets that and the next above
  // him nothing.
  await office('shop_campaign_set', { id: DEMOMART, user_pct: '95' });
  await read();
  await office('shop_campaign_set', { id: DEMOMART, user_pct: '' });
  assert.deepEqual(await credits(id), ['RT1000001 95.00', 'DT1000001 5.00']);
});

test('what is too small for the buyer still pays his team', async () => {
  const id = await sale({ sub_id: await visit(), status: 'paid', commission: '1.50' });
  await read();
  // Five percent of 1.50 is 0.075, which is cut to 0.07. The buyer's 0.75 is not credited, so the
  // sale is marked 2 and not 1.
  assert.deepEqual([await credited(id), await credits(id)], [2, ['DT1000001 0.15', 'SD1000001 0.07']]);
});

test('sales of members who are gone hold up nobody', async () => {
  // Two hundred payable rows of a member who does not exist; a run has to get past them to the
  // real sale.
  await execute(
    `INSERT INTO cl_txn (id, status, commission, user_id, seen_at) SELECT seq, 'payable', 9, 99999, NOW() FROM seq_1_to_200`,
  );
  const id = await sale({ sub_id: await visit(), status: 'payable' });
  await read();
  await execute('DELETE FROM cl_txn WHERE user_id = 99999');
  assert.deepEqual(await credits(id), USUAL);
});

test('a sale without a member is paid to whom the office gives it, and stays his', async () => {
  // This number leads to no member, so there is nobody to pay until the office names one.
  const id = await sale({ sub_id: 'RC12345678901', status: 'payable' });
  await read();
  assert.match((await decide(id, 'pay')).message, /^Nothing was paid/);
  assert.equal((await decide(id, 'assign', 'NOBODY')).code, 'NOT_FOUND');
  assert.ok((await decide(id, 'assign', second_retailer.username)).status);
  assert.equal((await decide(id, 'assign', retailer.username)).message, 'This sale already has a customer.');
  // The network now reports the sale with a click of the first retailer, but the one the office
  // chose must keep it.
  await sale({ id, sub_id: await visit() });
  await read();
  assert.equal((await credits(id))[0], 'RT1000002 50.00');
  assert.equal(
    (await decide(id, 'skip')).message,
    'This sale is already settled. The customer got Rs.50.00.',
  );
});

test('of vCommission’s sales only ours count, and only those in rupees are paid', async () => {
  const usual = { store: SHOEBOX, sub_id: await visit(SHOEBOX), status: 'approved' };
  // Just inside the 45 days that a usual read goes back.
  const long_ago = new Date(Date.now() - 44 * 86_400_000).toISOString();
  // Four sales are made but three rows are expected: `RC1x` is not a number of ours. The one in
  // dollars is stored without a commission, so its share is null.
  for (const other of [
    { made_at: long_ago },
    { currency: 'USD' },
    { status: 'cancelled' },
    { sub_id: 'RC1x' },
  ])
    await sale({ ...usual, ...other });
  await Promise.all([world.job('shop'), office('shop_sync', { what: 'vc_txns' })]);
  const stored = await world.sql.fetch_all(
    'SELECT status, share FROM cl_txn WHERE id >= 5000000000 ORDER BY id',
  );
  assert.deepEqual(
    stored.map(({ status, share }) => `${status} ${share}`),
    ['payable 50.00', 'payable null', 'rejected null'],
  );
});

test('the figures of the Overview are those of the ledger', async () => {
  const { funnel, brands, by_day, users } = (await office('shop_dashboard', { days: 7 })).results;
  const paid_as = (remark: string) =>
    fetch_value("SELECT SUM(amount) FROM paymentreq WHERE mode = 'SHOP' AND remark LIKE ?", [remark]);
  // The ledger tells the buyer's credits from the team's by the start of the remark.
  assert.deepEqual([funnel.paid, funnel.up_paid], [await paid_as('Cashback%'), await paid_as('Team%')]);
  assert.equal((await office('shop_state')).results.counts.paid, funnel.paid);
  const sum = (rows: Array<Record<string, string>>, of: string) =>
    rows.reduce((all, row) => all + Number(row[of]), 0);
  // Members, stores and days must add up to the same totals, and each of the seven days has a row.
  assert.deepEqual(
    [
      sum(brands, 'paid'),
      sum(users, 'paid'),
      sum(by_day, 'commission'),
      sum(by_day, 'clicks'),
      by_day.length,
    ],
    [Number(funnel.paid), Number(funnel.paid), Number(funnel.commission), funnel.clicks, 7],
  );
});

test('the books notice a payout that does not fit its sale', async () => {
  const id = await sale({ sub_id: await visit(), status: 'payable' });
  await read();
  // Each change breaks a different rule: a share of 49 against a credit of 50, a credit on a sale
  // marked as settled without one, and a credit on a sale still open.
  for (const [change, rule] of [
    ['share = 49', /one credit of its share/],
    ['credited = 2', /Every other credit/],
    ['credited = 0', /not settled/],
  ] as const) {
    await execute(`UPDATE cl_txn SET ${change} WHERE id = ?`, [id]);
    assert.match((await broken_rules()).join(), rule);
    // Puts the row right again, so that the next change is the only thing wrong.
    await execute('UPDATE cl_txn SET share = 50, credited = 1 WHERE id = ?', [id]);
  }
});
