/*
 * Tests the ledger report and the add-money invoice through the admin calls, against a started
 * world and its database. Each test inserts its own rows dated March 2020 and afterwards deletes
 * all from before 2021, so they rely on running one after another and on no other rows being that
 * old.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import type { LedgerReport } from '../../../contract/wallet-desk.ts';
import { start_world } from '../../../test/world.ts';

const world = await start_world();
const { execute } = world.sql;
const { mainadmin, second_retailer } = world.accounts;

const DAYS = { from_date: '2020-03-01', to_date: '2020-03-02' };
/**
 * The filter is spread last, so a test could also replace the days.
 */
const report = async (filter = {}): Promise<LedgerReport> =>
  (await world.call('admin', 'ledger_report', { ...DAYS, ...filter }, mainadmin)).results;

// biome-ignore format: a table
const ENTRIES = [
  ['2020-03-01 00:00:00', 'RT1000001', 'Razorpay', 'ONLINE', 'credit', 980, 'success', '50% off'],
  ['2020-03-01 10:00:00', 'RT1000001', 'Razorpay', 'ONLINE', 'credit', 300, 'process', ''],
  ['2020-03-01 11:00:00', 'RT1000002', 'PayU', 'ONLINE', 'credit', 200, 'failed', '500'],
  ['2020-03-02 09:00:00', 'RT1000002', 'ADMIN', 'PORTAL', 'credit', 5000, 'success', ''],
  ['2020-03-02 10:00:00', 'RT1000002', 'DT1000001', 'PORTAL', 'credit', 70, 'success', ''],
  ['2020-03-02 23:59:59', 'DT1000001', 'RT1000002', 'PORTAL', 'debit', 70, 'success', ''],
  ['2020-03-03 00:00:00', 'RT1000001', 'PhonePE', 'ONLINE', 'credit', 1, 'success', ''],
];

test('the report sums all that its filter finds, and lists 500 of it', async (t) => {
  t.after(() => execute("DELETE FROM paymentreq WHERE date_time < '2021-01-01'"));
  const INSERT =
    'INSERT INTO paymentreq (date_time, user, bank, mode, type, amount, status, remark, balance)';
  // Each row gets a balance of 1500, from which the invoice below works out its opening balance.
  for (const entry of ENTRIES) await execute(`${INSERT} VALUES (?, ?, ?, ?, ?, ?, ?, ?, 1500)`, entry);
  // 800 debits of 0.10 make 80.00 and push the report past the 500 rows it lists.
  await execute(
    `${INSERT} SELECT '2020-03-02 12:00:00', 'RT1000001', '', 'RECHARGE', 'debit', 0.10, 'success', '', 1 FROM seq_1_to_800`,
  );

  const all = await report();
  // Only successful entries are summed here: 980 + 5000 + 70 are the credits, 70 + 80 the debits.
  // The waiting 300 and the failed 200 are counted apart, but belong to n: six entries and the
  // 800. The row at midnight of 3 March is outside.
  assert.deepEqual(all.totals, {
    ...{ credit: '6050.00', credit_n: 3, debit: '150.00', debit_n: 801, n: 806, users: 3 },
    ...{ pending_n: 1, pending_amt: '300.00', failed_n: 1, failed_amt: '200.00' },
  });
  // The newest entry is that of the last second of the last day, which shows that this second is
  // included.
  assert.deepEqual([all.rows.length, all.capped, all.rows[0]?.user], [500, true, 'DT1000001']);
  // The second day has its three entries and the 800 small debits, 803 in all.
  assert.deepEqual(all.by_day, [
    { day: '2020-03-02', credit: '5070.00', debit: '150.00', n: 803 },
    { day: '2020-03-01', credit: '980.00', debit: '0.00', n: 3 },
  ]);
  // The distributor's transfer added nothing.
  assert.deepEqual(
    all.by_gateway.map(({ gateway, n, ok_amt, pending_amt, failed_n }) => [
      gateway,
      n,
      ok_amt,
      pending_amt,
      failed_n,
    ]),
    [
      ['PORTAL', 1, '5000.00', '0.00', 0],
      ['Razorpay', 2, '980.00', '300.00', 0],
      ['PayU', 1, '0.00', '0.00', 1],
    ],
  );
  // Both lists run from the most money moved to the least: 5140, 980 and 80 by mode, 5070, 1060
  // and 70 by user.
  assert.deepEqual(
    [all.by_mode.map(({ mode }) => mode), all.by_user.map(({ username }) => username)],
    [
      ['PORTAL', 'ONLINE', 'RECHARGE'],
      ['RT1000002', 'RT1000001', 'DT1000001'],
    ],
  );

  // Some cases guard an edge. "50%" must not find the remark "500", so the percent sign is taken
  // literally. "constructor" is a name that plain objects inherit, and must fall back to newest
  // first. A mobile number with its country code finds the same member as the username does.
  for (const [filter, amounts] of [
    [{ status: 'pending' }, '300'],
    [{ gateway: 'PORTAL' }, '5000'],
    [{ gateway: 'Razorpay', sort: 'oldest' }, '980 300'],
    [{ search_input: '50%' }, '980'],
    [{ username: 'RT1000002', sort: 'amount' }, '5000 200 70'],
    [{ username: `+91 ${second_retailer.mobile_no}`, sort: 'amount' }, '5000 200 70'],
    [{ min_amount: '200', max_amount: '300', sort: 'constructor' }, '200 300'],
    [{ mode: 'PORTAL', type: 'debit' }, '70'],
    [{ username: 'NOBODY' }, ''],
  ] as const) {
    // The gateways offered stay the same under each filter, even when no row is found. PhonePE is
    // missing because its entry lies outside the days.
    const { rows, totals, gateways } = await report(filter);
    assert.deepEqual(
      [rows.map(({ amount }) => Number(amount)).join(' '), totals.n, gateways],
      [amounts, rows.length, ['PayU', 'Razorpay']],
    );
  }

  // The id is taken from the report itself, filtered to the one Razorpay entry with that status.
  const invoice = async (status: string) => {
    const [entry] = (await report({ gateway: 'Razorpay', status })).rows;
    return world.call('admin', 'addmoney_invoice', { id: entry?.id }, mainadmin);
  };
  const { opening, closing, user } = (await invoice('success')).results;
  assert.deepEqual([opening, closing, user.id], ['520.00', '1500.00', 'RT1000001']);
  // The waiting entry exists, but only a successful one has an invoice.
  assert.equal((await invoice('pending')).code, 'NOT_FOUND');
});

test('the largest entries of all modes are listed, of equal ones the newest', async (t) => {
  t.after(() => execute("DELETE FROM paymentreq WHERE date_time < '2021-01-01'"));
  // SHOP comes after RECHARGE with the same amount, so its row has the higher id and counts as
  // newer.
  for (const [mode, amount, entries] of [
    ['COMMISSION', 3, 600],
    ['RECHARGE', 10, 600],
    ['PORTAL', 500, 2],
    ['SHOP', 10, 1],
    ['PROMO', 9, 1],
  ])
    await execute(
      `INSERT INTO paymentreq (date_time, user, mode, type, amount)
       SELECT '2020-03-01', 'RT1000001', ?, 'credit', ? FROM seq_1_to_${entries}`,
      [mode!, amount!],
    );
  const { rows } = await report({ sort: 'amount' });
  // Two of 500 and the newer SHOP row leave 497 places for the 600 recharges. PROMO with 9 and the
  // commissions with 3 do not get in. Skipping a mode whose highest amount merely equals the
  // lowest one found would lose the SHOP row.
  assert.deepEqual(
    rows.map(({ mode }) => mode),
    ['PORTAL', 'PORTAL', 'SHOP', ...Array(497).fill('RECHARGE')],
  );
});

test('the net change is what the wallet lost, whether a payout waits, was paid or came back', async (t) => {
  t.after(() => execute("DELETE FROM paymentreq WHERE date_time < '2021-01-01'"));
  // The last two belong together: a payout of 4000 that failed, and the credit that returned it.
  for (const entry of [
    ['debit', 1000, 'process'],
    ['debit', 2000, 'success'],
    ['debit', 4000, 'failed'],
    ['credit', 4000, 'success'],
  ])
    await execute(
      `INSERT INTO paymentreq (date_time, user, bank, mode, type, amount, status, remark, balance)
       VALUES ('2020-03-01 10:00:00', 'RT1000001', '', 'PAYOUT', ?, ?, ?, '', 0)`,
      entry,
    );
  const { totals, by_day, by_mode, by_user } = await report();
  // Here waiting and failed debits are summed too: 1000 + 2000 + 4000. Less the 4000 returned, the
  // wallet lost 3000, which is the waiting and the paid payout. Leaving out the failed debit would
  // make the return look like a gain.
  for (const sums of [totals, by_day[0], by_mode[0], by_user[0]])
    assert.deepEqual([sums?.credit, sums?.debit], ['4000.00', '7000.00']);
  assert.deepEqual([totals.debit_n, totals.pending_n, totals.failed_n], [3, 1, 1]);
});

test('what an older portal wrote without mode or state is summed apart', async (t) => {
  t.after(() => execute("DELETE FROM paymentreq WHERE date_time < '2021-01-01'"));
  // The columns must allow NULL before such rows can be inserted, and they stay that way for
  // whatever runs later in this world.
  await execute('ALTER TABLE paymentreq MODIFY mode VARCHAR(30) NULL, MODIFY status VARCHAR(10) NULL');
  await execute(`INSERT INTO paymentreq (date_time, user, mode, type, amount, status) VALUES
    ('2020-03-01', 'RT1000001', NULL, 'credit', 7, 'success'), ('2020-03-01', 'RT1000001', NULL, 'debit', 5, 'success'),
    ('2020-03-01', 'RT1000001', 'ONLINE', 'credit', 3, NULL)`);
  const { credit, debit, n } = (await report()).totals;
  // The entry without a status is among the three counted, but its 3 is not in the credit.
  assert.deepEqual([credit, debit, n], ['7.00', '5.00', 3]);
});
