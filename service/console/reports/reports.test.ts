/*
 * Sells every service once in a test world, then checks the office's reports against each other,
 * the ledger, the dashboard and the list of users. The sales are made before the first test, and
 * all tests share them, so one that adds an order must take it away again or the later figures
 * shift. Amounts are compared in paise, which keeps sums exact.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { paise } from '../../../contract/money.ts';
import { every_service } from '../../../test/every-service.ts';
import { start_world } from '../../../test/world.ts';
import type { Row } from '../../database/sql.ts';

const world = await start_world();
const { mainadmin, retailer, staff } = world.accounts;
const { sales, sell_everything, recharge } = every_service(world);

const ALWAYS = { from_date: '2000-01-01', to_date: '2100-01-01' };
/**
 * The fields come last, so a test can replace either end of the period.
 */
const report = async (action: string, fields = {}) =>
  (await world.call('admin', action, { ...ALWAYS, ...fields }, mainadmin)).results;

/**
 * Taken before anything is sold, because a later test checks by how much `psa_ready` has grown.
 */
const at_first = await report('rep_users');
await sell_everything();
// One of these two recharges ends pending and the other failed, which the first test reads in
// `extra`. An error from either call is ignored, for only the stored order matters.
await recharge('9830012391', '1', 50).catch(() => {});
await recharge('9830012393', '1', 60).catch(() => {});

/** Each sale in the report of the business. Fees and gifts are none. */
const BUSINESS: Record<keyof typeof sales, string | null> = {
  bankacc: 'Bank accounts',
  bill: 'Bill payments',
  dth: 'DTH recharge',
  findpan: 'Find PAN',
  gift: 'Gift cards',
  googleplay: 'Google Play',
  insurance: 'Insurance',
  mobile: 'Mobile recharge',
  offline: 'NSDL Offline',
  nsdl: 'NSDL PAN',
  pan2: 'PAN 2.0',
  shop: 'Shop or Sell & Earn',
  upiatm: 'UPI ATM',
  utiagent: 'UTI E-Wallet PAN',
  tokens: 'UTI tokens',
  bankagent: null,
  offer: null,
  psa: null,
  top_up: null,
};

test('every service stands in the business, and sellers and states add up to it', async () => {
  const business: Row[] = await report('rep_business');
  // Compared as sorted lines such as "Mobile recharge 1", since the report itself is ordered by
  // amount. `orders` counts successes, so the two recharges above leave it at 1.
  assert.deepEqual(
    business.map(({ service, orders }) => `${service} ${orders}`).sort(),
    Object.values(BUSINESS)
      .flatMap((service) => (service ? [`${service} 1`] : []))
      .sort(),
  );
  const mobile = business.find(({ service }) => service === 'Mobile recharge')!;
  assert.deepEqual([mobile.amount, mobile.extra], ['199.00', '1 pending, 1 failed']);

  const count = business.length;
  const all = business.reduce((sum, { amount }) => sum + paise(amount), 0);
  // With one sold order for each service, the number of lines is also the seller's number of
  // orders. The empty `others` shows that no other account sold anything.
  const [seller, ...others] = await report('top_users', { by: 'sales' });
  assert.deepEqual(
    [seller.username, seller.n, paise(seller.amt), others],
    [retailer.username, count, all, []],
  );
  const [state] = await report('state_report');
  assert.deepEqual([state.state, state.orders, paise(state.amount)], ['MAHARASHTRA', count, all]);

  // The only operator with three orders has one of each outcome. The values are compared in the
  // order of the query's columns, and the margin is taken out to be checked against the retailer's
  // own history.
  const { margin, ...airtel } = (await report('rep_operator')).find((row: Row) => row.orders === 3);
  assert.deepEqual(Object.values(airtel), ['Airtel', 'MOBILE', 3, 1, 1, 1, '199.00']);
  assert.equal(
    margin,
    (await world.call('recharge', 'history', { ...ALWAYS, search_input: '9830012310' }, retailer)).results[0]
      .margin,
  );

  // The period is now a single day long before any sale, so each report must be empty.
  const past = { to_date: '2000-01-01' };
  for (const action of ['rep_business', 'rep_operator', 'top_users'])
    assert.deepEqual(await report(action, past), []);
});

test('every sale leads from the ledger to its order', async () => {
  const { results } = await world.call(
    'wallet',
    'history',
    { ...ALWAYS, type: 'debit', limit: 500 },
    retailer,
  );
  // Without this, an empty history would pass the next check.
  assert.ok(results.length > 10);
  // Lists the modes of debits that lead nowhere, so a failure names the kind of sale concerned.
  assert.deepEqual(
    results.filter(({ sale_page }: Row) => !sale_page).map(({ mode }: Row) => mode),
    [],
  );
});

test('every page of the office has the same margin, which no charge that a customer pays lowers', async () => {
  // The customer's wallet pays 2010 for a bill of 2000. Were the margin simply the amount less the
  // debit, this order would lower it by 10.
  await world.sql.execute(
    `INSERT INTO recharges (order_id, user_id, number, operator_id, operator, amount, debit_amt, status, date_time, date, time)
     VALUES ('CHARGED', ?, '1234567899', '21', 'City Power', 2000, 2010, 'success', '', CURDATE(), NOW())`,
    [retailer.id],
  );
  const { margin_today } = (await report('dashboard')).money;
  const { sum, results } = await world.call('admin', 'recharges', {}, mainadmin);
  const all = (rows: Row[], name: string) => rows.reduce((total, row) => total + paise(row[name] ?? 0), 0);
  const sold = results.filter(({ status }: Row) => status === 'success');
  const operators = await report('rep_operator');
  // Removed only after all four pages have been read, so that each of them has counted it.
  await world.sql.execute("DELETE FROM recharges WHERE order_id = 'CHARGED'");
  const told = [paise(sum.profit), all(sold, 'profit'), all(operators, 'margin')];
  assert.deepEqual(told, Array(3).fill(paise(margin_today)));
});

test('wallets are ranked by what came in, and counted as the daily job counts them', async () => {
  const shop = (await report('top_users', { by: 'wallet' })).find(
    (row: Row) => row.username === retailer.username,
  );
  assert.equal(shop.n, 2);
  // The job must run before the report is read, so that the newest row of the history is its own.
  // No money moves in between, hence it equals `now`.
  await world.job('balance');
  const { now, history } = await report('rep_lastday');
  assert.equal(history[0].balance, now);
  const { types, psa_ready, insurance_agents } = await report('rep_users');
  // Only these three types are added up, as `types` also holds the balances of other accounts.
  const held = types
    .filter(({ usertype }: Row) => /^(retailer|distributor|supdistributor)$/.test(String(usertype)))
    .reduce((sum: number, { balance }: Row) => sum + paise(balance), 0);
  assert.deepEqual([held, psa_ready, insurance_agents], [paise(now), at_first.psa_ready + 1, 1]);
  assert.equal((await world.call('admin', 'rep_lastday', {}, staff)).code, 'FORBIDDEN');
});

test('accounts are counted as the list of users finds them', async () => {
  const { execute } = world.sql;
  // The report counts just the status 'pending'. An account in 'paywait' shows whether the list's
  // filter draws the same line.
  await execute("UPDATE loginusers SET status = 'paywait' WHERE id = ?", [world.accounts.second_retailer.id]);
  const { types, psa_ready, insurance_agents } = await report('rep_users');
  const pending = types.reduce((sum: number, row: Row) => sum + Number(row.pending), 0);
  const listed = async (filter: Row) =>
    (await world.call('admin', 'users', filter, mainadmin)).results.length;
  assert.deepEqual(
    [pending, psa_ready, insurance_agents],
    [await listed({ status: 'pending' }), await listed({ only: 'psa' }), await listed({ only: 'insurance' })],
  );
});
