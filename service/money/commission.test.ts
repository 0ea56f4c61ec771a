/*
 * Tests how a sale's margin is shared among the accounts above the seller, how prices follow from
 * plan rates, and how an order's balances read after a refund. Most commission tests go the same
 * way: set_rates writes a rate for each account's plan and remembers the seller's price, pay
 * computes the shares and books them, and earned reads them back from the ledger. All tests share
 * one database, and its ledger rows and rates stay from one test to the next. A new test therefore
 * needs order ids of its own and must set the rates it counts on.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { paise, rupees } from '../../contract/money.ts';
import { start_world } from '../../test/world.ts';
import { as_request } from '../frame/request.ts';
import { RECHARGES } from '../routing/orders.ts';
import { attach_balances } from './balances.ts';
import { commission_shares, type Sale } from './commission.ts';
import { wallet_move } from './ledger.ts';
import { refund_order } from './once.ts';
import { commission_key, operator_display_name, operator_row } from './operators.ts';
import { margin_total, priced_amount } from './plans.ts';
import { distribute_commission } from './shares.ts';
import { upline_chain } from './upline.ts';

const world = await start_world();
const { execute, fetch_all, fetch_value } = world.sql;
const { retailer, distributor, supdistributor, wluser, mainadmin } = world.accounts;
/**
 * Ordered from the seller upwards; set_rates pairs its arguments with these places, so the order
 * matters.
 */
const chain = [retailer, distributor, supdistributor, wluser, mainadmin];

let todays_price = 0;

const set_rates = async (...rates: string[]) => {
  // What a sale of 100 costs the seller at his own rate as a percentage: a first rate of 2.5 gives
  // 97.5.
  todays_price = 100 - Number(rates[0]);
  for (const [level, rate] of rates.entries())
    await execute(
      'UPDATE plans SET Airtel = ? WHERE name = (SELECT plan_name FROM loginusers WHERE id = ?)',
      [rate, chain[level]!.id],
    );
};

const SALE: Sale = {
  number: '9800000001',
  operator: 'Airtel',
  amount: paise(100),
  column: 'airtel',
  type: 'commission_percent',
};

/** Sold at today's price, unless another one is given. */
const pay = (order_id: string, price = todays_price, type = SALE.type) =>
  as_request(async () => {
    // The share calculation takes what the seller kept from this price: 97.5 for an amount of 100
    // means that he kept 2.50.
    const shares = await commission_shares({ owner: retailer, price: paise(price) }, { ...SALE, type });
    await distribute_commission({ kind: RECHARGES, order_id }, shares);
  });

const earned = async (order_id: string) =>
  fetch_all(
    "SELECT user, bank, amount, remark FROM paymentreq WHERE mode = 'COMMISSION' AND reference = ? ORDER BY id",
    [`TXN${order_id}`],
  );

test('each account above the seller earns what lies between its plan and the one below', async () => {
  await set_rates('2.5', '3', '3.2', '3.5', '4');
  // Paid twice on purpose: the four rows expected below show that the second run adds nothing.
  // They are the steps between the rates: 3 - 2.5 = 0.50, 3.2 - 3 = 0.20, 3.5 - 3.2 = 0.30 and 4 -
  // 3.5 = 0.50.
  for (const _ of [1, 2]) await pay('A1');
  const rows = await earned('A1');
  assert.deepEqual(
    rows.map(({ user, bank, amount }) => [user, bank, amount]),
    [
      [distributor.username, retailer.username, '0.50'],
      [supdistributor.username, distributor.username, '0.20'],
      [wluser.username, supdistributor.username, '0.30'],
      [mainadmin.username, wluser.username, '0.50'],
    ],
  );
  assert.equal(rows[0]?.remark, 'Rs.0.5, airtel, Commission, 9800000001, Opt:Airtel, Amt Rs.100');
});

test('a plan that a seller buys by is found for those above him too, however it is written', async () => {
  await set_rates('2.5', '3', '3', '3', '3');
  const follow = (plan: string) =>
    execute('UPDATE loginusers SET plan_name = ? WHERE id = ?', [plan, retailer.id]);
  // Other capitals and a trailing space must still lead to the same plan. With 2.5 for the seller
  // and 3 for everyone above, only the distributor has a step to earn.
  await follow('RETAILER ');
  await pay('P1');
  // Put back before the assertion, so that a failure here does not leave the odd spelling to later
  // tests.
  await follow('Retailer');
  assert.deepEqual(
    (await earned('P1')).map(({ user, amount }) => [user, amount]),
    [[distributor.username, '0.50']],
  );
});

test('a level that earns nothing is passed over, and the next counts from it', async () => {
  // The distributor's 2 lies below the seller's 3, so he gets nothing. The next account is still
  // measured against that 2, not against the 3: 2.5 - 2 = 0.50.
  await set_rates('3', '2', '2.5', '2.5', '2.5');
  await pay('B1');
  assert.deepEqual(
    (await earned('B1')).map(({ user, amount }) => [user, amount]),
    [[supdistributor.username, '0.50']],
  );
});

test('what a seller kept counts, whatever his plan gives by now', async () => {
  // In the first case the price of 97.5 says that the seller kept 2.50, though his plan now gives
  // 0. The distributor earns 3 - 2.5 = 0.50, the next 3.5 - 3 = 0.50, the one at 3 nothing, and
  // the top 4 - 3 = 1.00. In the fourth he kept 3, so the plans at 1.5 and 2 are skipped and
  // sharing starts at 3.5. For a charge, a price of 103 means 3 paid on top, which leaves 5 - 3 =
  // 2.00 and 6 - 5 = 1.00.
  const sold: Array<[rates: string[], type: string, price: number, shares: string[]]> = [
    [['0', '3', '3.5', '3', '4'], 'commission_percent', 97.5, ['0.50', '0.50', '1.00']],
    [['3', '3', '3.5', '3.5', '3.5'], 'commission_flat', 98, ['1.00', '0.50']],
    [['2.5', '2', '3', '3', '3'], 'commission_percent', 97, []],
    [['1', '1.5', '2', '3.5', '4'], 'commission_percent', 97, ['0.50', '0.50']],
    [['1', '5', '6', '6', '6'], 'charge_flat', 103, ['2.00', '1.00']],
    // The operator has changed from one to the other since.
    [['1', '5', '6', '6', '6'], 'charge_flat', 98, []],
    [['1', '5', '6', '6', '6'], 'commission_percent', 103, []],
    [['1', '5', '6', '6', '6'], '', 98, []],
  ];
  for (const [at, [rates, type, price, shares]] of sold.entries()) {
    await set_rates(...rates);
    // Each case sells under an id of its own, so shares booked for an earlier one neither block
    // nor swell its result.
    await pay(`K${at}`, price, type);
    assert.deepEqual(
      (await earned(`K${at}`)).map(({ amount }) => amount),
      shares,
      `${type} at ${price}`,
    );
  }
});

test('commissions that were taken back are paid again when the order is confirmed again, once', async () => {
  await set_rates('1', '2', '2', '2', '2');
  // Counts every commission row of the order, so the reversing debit below is counted as well.
  const credits = async () => (await earned('C1')).length;
  await pay('C1');
  await pay('C1');
  assert.equal(await credits(), 1);
  const taken_back = { amount: paise(1), mode: 'COMMISSION', reference: 'TXNC1', remark: 'Reverse' };
  await as_request(() =>
    wallet_move(distributor, { ...taken_back, type: 'debit' }, { enforce_balance: false }),
  );
  for (const _ of [1, 2]) await pay('C1');
  // The three rows are the first credit, its reversal and one new credit. A fourth would mean that
  // the last repeat had paid again.
  assert.equal(await credits(), 3);
});

test('a chain that leads back into itself ends there', async () => {
  const before = await fetch_value<string>('SELECT createby FROM loginusers WHERE id = ?', [
    supdistributor.id,
  ]);
  const parent = (name: string) =>
    execute('UPDATE loginusers SET createby = ? WHERE id = ?', [name, supdistributor.id]);
  // Makes the retailer the parent of an account above him. The walk must stop before it would list
  // him a second time.
  await parent(retailer.username);
  assert.deepEqual(
    (await upline_chain(retailer)).map(({ username }) => username),
    [retailer, distributor, supdistributor].map(({ username }) => username),
  );
  // The real parent is restored because later tests use the same accounts; the full length of 5
  // confirms it.
  await parent(before!);
  assert.equal((await upline_chain(retailer)).length, 5);
});

test('commissions lower the price, charges raise it', () => {
  // Type, rate, amount, then the expected debit and margin. 2.5 percent of 199 is 4.975, which
  // becomes a margin of 4.98 and a debit of 194.02. A type written with capitals, or an empty one,
  // leaves the price at the full amount.
  const cases: Array<[string, string, string, string, string]> = [
    ['commission_flat', '3', '199', '196.00', '3.00'],
    ['commission_percent', '2.5', '199', '194.02', '4.98'],
    ['charge_percent', '1.5', '1000', '1015.00', '15.00'],
    ['charge_flat', '2.25', '10', '12.25', '2.25'],
    ['Commission_Percent', '2', '100', '100.00', '0.00'],
    ['', '2', '100', '100.00', '0.00'],
  ];
  for (const [type, rate, amount, debit, margin] of cases) {
    const price = priced_amount({ Airtel: rate }, 'AIRTEL', paise(amount), type);
    assert.deepEqual([rupees(price.debit), rupees(price.margin)], [debit, margin], type);
  }
  // Unlike priced_amount above, margin_total does heed a type written with capitals: 10 and 1 make
  // 11.
  assert.equal(margin_total('Charge_Flat', paise(10), paise(1)), paise(11));
});

test('small amounts of some operators have a plan column of their own', async () => {
  const vodafone = (await operator_row('3'))!;
  // Both bounds belong to the small column: 10 and 200 are inside, 9.99 and 200.01 outside.
  const name = (amount: string) => operator_display_name(vodafone, paise(amount));
  assert.deepEqual(['9.99', '10', '200', '200.01'].map(name), [
    'Vodafone',
    'Vodafone_Small',
    'Vodafone_Small',
    'Vodafone',
  ]);
  // With no plan name of its own, the biller's key comes from its operator type, in lower case and
  // without the hyphen.
  const biller = { ...vodafone, operator_type: 'LPG-Cylinder', plan_operator_name: '' };
  await as_request(async () => {
    assert.equal(await commission_key(vodafone, 'vodafone_small'), 'Vodafone_Small');
    assert.equal(await commission_key(biller, 'Some Gas'), 'lpgcylinder');
  });
});

test('an order that was refunded shows the same balance before and after, whatever was sold meanwhile', async () => {
  const before = String(await fetch_value('SELECT balance FROM loginusers WHERE id = ?', [retailer.id]));
  const debit = {
    type: 'debit',
    amount: paise(10),
    mode: 'FINDPAN',
    reference: 'D1',
    remark: 'Search',
  } as const;
  await as_request(() => wallet_move(retailer, debit));
  const [paid] = await attach_balances([{ order_id: 'D1' }], retailer.username);
  assert.deepEqual(
    [paid?.opening_balance, paid?.closing_balance],
    [before, rupees(paise(Number(before) - 10))],
  );
  // This other order stands between the debit and the refund, so the wallet holds 300 less than at
  // the start once D1 is refunded. D1 must still close at its opening balance, since only its own
  // movements count.
  await as_request(() => wallet_move(retailer, { ...debit, amount: paise(300), reference: 'D2' }));
  await as_request(() => refund_order(retailer, paise(10), 'D1', 'FINDPAN', 'Refund'));
  const [refunded] = await attach_balances([{ order_id: 'D1' }], retailer.username);
  assert.deepEqual([refunded?.opening_balance, refunded?.closing_balance], [before, before]);
});
