/*
 * Checks the reports from end to end, with sales made through the services and figures read back
 * through the same calls that a client makes. All tests share one world and its ledger, so their
 * order matters: later ones count the orders and commissions that earlier ones left. Tests that
 * write rows straight into the ledger use days far from today and delete them again. Amounts are
 * compared in paise wherever they are added or subtracted.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { mode_words } from '../../../contract/ledger-modes.ts';
import { paise, plus } from '../../../contract/money.ts';
import type { Income, IncomeServiceKey } from '../../../contract/reports.ts';
import { SERVICE_KEYS } from '../../../contract/services.ts';
import { every_service } from '../../../test/every-service.ts';
import { start_world } from '../../../test/world.ts';
import { today } from '../../frame/clock.ts';
import { as_request } from '../../frame/request.ts';
import { services_store } from '../../frame/switches.ts';

const world = await start_world();
const { execute, fetch_all, fetch_value } = world.sql;
const { mainadmin, supdistributor, distributor, retailer, second_retailer, apipartner } = world.accounts;
const { sales, hook, recharge } = every_service(world);

/**
 * Wide enough to hold every row, so tests that are not about dates can leave them out. `ask`
 * spreads the given fields last, so a test can still narrow the period.
 */
const ALWAYS = { from_date: '2000-01-01', to_date: '2100-01-01' };
const ask = (action: string, who = mainadmin, fields = {}) =>
  world.call('reports', action, { ...ALWAYS, ...fields }, who);
const income = async (who = mainadmin, days = {}): Promise<Income> =>
  (await ask('income_report', who, days)).results;
/**
 * Income by service key, in paise. Maps are compared without regard to order, so a changed ranking
 * does not fail a test.
 */
const classes = async (who = mainadmin, days = {}) =>
  new Map((await income(who, days)).services.map(({ key, income }) => [key, paise(income)]));

/** Google Play is a recharge, and the others pay nobody above. */
type Paying = Exclude<keyof typeof sales, 'googleplay' | 'offer' | 'shop' | 'top_up'>;

test('a real commission of every paying service comes to its class', async () => {
  // The Record type demands an entry for every paying sale, so a new one cannot be forgotten here
  // without a type error.
  const cases: Record<Paying, IncomeServiceKey> = {
    mobile: 'team_recharge',
    dth: 'team_recharge',
    bill: 'team_recharge',
    gift: 'team_gift',
    nsdl: 'nsdl',
    offline: 'panapi',
    pan2: 'utipan',
    findpan: 'findpan',
    tokens: 'tokens',
    utiagent: 'utiagent',
    insurance: 'insurance',
    bankacc: 'bankacc',
    bankagent: 'bankagent',
    psa: 'psa',
    upiatm: 'team_other',
  };
  for (const sale of Object.keys(cases) as Paying[]) {
    // Fees for a registration go to the administrator alone.
    const earner = ['bankagent', 'psa'].includes(sale) ? mainadmin : distributor;
    // Taken anew before each sale, so the difference belongs to that sale alone. This is also why
    // the sales run one after another.
    const before = await classes(earner);
    await sales[sale]();
    // A class that was missing before compares as undefined and counts as grown. Exactly one class
    // may change, so a commission that lands in two fails as well.
    const grown = [...(await classes(earner))].filter(([key, amount]) => amount !== before.get(key));
    assert.deepEqual(
      grown.map(([key]) => key),
      [cases[sale]],
      sale,
    );
  }
});

test('the days of a report are read however a client writes them, and are today when they are none', async () => {
  // Each pair is what the client sends and the first day that the report answers with. February
  // 2026 has 28 days, so its 31st runs over to 3 March. The values in the last list cannot be read
  // as a day and fall back to today, among them a date with the month first and slashes.
  for (const [written, read] of [
    ['2026-12-09', '2026-12-09'],
    ['2026-12-09 00:00:00', '2026-12-09'],
    ['2026/12/9', '2026-12-09'],
    ['09-12-2026', '2026-12-09'],
    ['9 Dec 2026', '2026-12-09'],
    ['December 9, 2026', '2026-12-09'],
    // Midnight in India.
    ['2026-12-08T18:30:00.000Z', '2026-12-09'],
    ['2026-02-31', '2026-03-03'],
    ...['', '0', 'yesterday', '0000-00-00', '12/31/2026'].map((none) => [none, today()]),
  ])
    assert.equal((await income(retailer, { from_date: written })).from, read, written);
});

test('a shop still finds what it sold after the service was switched off', async () => {
  const past = async (who: typeof retailer) =>
    (await world.call('user', 'past_services', {}, who)).results.toSorted();
  // Every switch is turned off, so whatever is still listed must come from the shop's past sales.
  await as_request(() => services_store(Object.fromEntries(SERVICE_KEYS.map((key) => [key, false]))));
  // The second shop sold none of these, and its empty list shows that the answer depends on who
  // asks.
  const found = await Promise.all([retailer, second_retailer].map(past));
  assert.deepEqual(found, [['bankacc', 'giftcards', 'panapi', 'upiatm', 'utiagent', 'utipan'], []]);
});

test('every movement of a sale says in words what it was for', async () => {
  const modes = await fetch_all<{ mode: string }>('SELECT DISTINCT mode FROM paymentreq');
  // Guards against an empty check: the sales so far must have left at least 13 different modes in
  // the ledger.
  assert.ok(modes.length > 12);
  assert.deepEqual(
    modes.filter(({ mode }) => !mode_words(mode)),
    [],
  );
});

test('a biller or brand that is named like another service stays a bill or a gift card', async () => {
  // The keys are the expected classes, and the remarks carry words such as insurance and NSDL that
  // would fit another class.
  const remarks = {
    team_recharge: 'Rs.1.5, insurance, Commission, 900123, Opt:NSDL Health Insurance, Amt Rs.500',
    team_gift: 'Rs.1.5, Gift card, Commission, PAN 2.0 Insurance, Amt Rs.500.00',
  };
  for (const remark of Object.values(remarks))
    await execute(
      `INSERT INTO paymentreq (date_time, user, mode, type, amount, remark)
       VALUES ('2098-01-05 12:00:00', ?, 'COMMISSION', 'credit', 1.5, ?)`,
      [mainadmin.username, remark],
    );
  // The report covers a single day on which nothing else happened, so exactly these two classes
  // may appear.
  const that_day = await classes(mainadmin, { from_date: '2098-01-05', to_date: '2098-01-05' });
  // Deleted before the assertion, so a failure leaves nothing behind for the tests that follow.
  await execute("DELETE FROM paymentreq WHERE date_time = '2098-01-05 12:00:00'");
  assert.deepEqual([...that_day.keys()].toSorted(), Object.keys(remarks).toSorted());
});

test('a shop sees its own margins, what it paid above face value, and its bonuses', async () => {
  await sales.offer();
  const report = await income(retailer);
  const own = report.services.filter(({ kind }) => kind === 'own');
  // Each entry reads as number of orders, then volume. The orders were made by the first test, so
  // another sale by this shop before this point would change the figures.
  assert.deepEqual(Object.fromEntries(own.map(({ key, orders, volume }) => [key, `${orders} ${volume}`])), {
    own_mobile: '1 199.00',
    own_dth: '1 300.00',
    own_bills: '1 450.00',
    own_gift: '1 1000.00',
  });
  assert.deepEqual([report.other_total, report.offers.length], ['12.00', 2]);
  // Its commissions on a withdrawal and a policy come through nobody.
  assert.ok(paise(report.team_total) > 0);
  assert.deepEqual(report.top_users, []);

  // The part of the statement after UPDATE, used once to change the bill and once to put it back.
  const bill = "recharges SET amount = ? WHERE operator_type = 'ELECTRICITY'";
  const paid = await fetch_value("SELECT debit_amt FROM recharges WHERE operator_type = 'ELECTRICITY'");
  // Sets the face value 2.50 below what the shop paid, so the margin is -2.50: the charge must
  // show 2.50 and the income of bills must be 0.00, not negative.
  await execute(`UPDATE ${bill}`, [(paise(paid) - 250) / 100]);
  const charged = await income(retailer);
  assert.equal(charged.extra_charges, '2.50');
  assert.equal(charged.services.find(({ key }) => key === 'own_bills')?.income, '0.00');
  // Back to the face value of 450 that the sale had.
  await execute(`UPDATE ${bill}`, [450]);

  const offers = (search_input: string) =>
    world.call('account', 'offers', { ...ALWAYS, search_input }, retailer);
  // The same period is searched twice: the first words are found in one offer, the second in none.
  assert.deepEqual([(await offers('festival off')).count, (await offers('holi')).count], [1, 0]);
});

test('cashback, promotions and activation fees are income, a fee that came back is not', async () => {
  const before = await income(apipartner);
  // Mode, the account it came from, and amount. In the last row the source is the member himself,
  // which makes it a fee that came back.
  const credits = [
    ['SHOP', 'RT1', '60.10'],
    ['PROMO', '', '8.59'],
    ['IDACTIVE', 'RT1', '99.00'],
    ['IDACTIVE', apipartner.username, '149.00'],
  ];
  // No status is given, yet the report counts only successful credits, so this relies on the
  // default of the column.
  for (const [mode, bank, amount] of credits)
    await execute(
      `INSERT INTO paymentreq (date_time, user, bank, mode, type, amount, reference)
       VALUES ('2020-02-05', ?, ?, ?, 'credit', ?, 'BONUS')`,
      [apipartner.username, bank!, mode!, amount!],
    );
  const after = await income(apipartner);
  await execute("DELETE FROM paymentreq WHERE reference = 'BONUS'");
  // 60.10 + 8.59 + 99.00 = 167.69, which is 16769 paise. The 149.00 that came back is not in it.
  assert.equal(paise(after.total) - paise(before.total), 16_769);
  // The services come with the highest income first, so the order of this list is part of the
  // check.
  assert.deepEqual(
    after.services.filter(({ kind }) => kind === 'other').map(({ key, income }) => [key, income]),
    [
      ['activation', '99.00'],
      ['shop', '60.10'],
      ['promo', '8.59'],
    ],
  );
  // The returned fee is missing from the list of offers too, not just from the sum.
  assert.equal(after.offers.length, 3);
});

test('a take-back counts against its credit’s class on its own day, and all screens agree', async () => {
  // Everything below is measured against this state.
  const before = await classes();
  const { order_id } = await recharge('9830012510', '1', 1000);
  const id = await fetch_value('SELECT id FROM recharges WHERE order_id = ?', [order_id]);
  const force = { id, status: 'failed', note: 'not delivered', t_pin: mainadmin.t_pin };
  assert.ok((await world.call('admin', 'recharge_force', force, mainadmin)).status);
  // The commission was credited and then taken back in the same class, so the two cancel out and
  // no class has moved.
  assert.deepEqual(await classes(), before);

  await hook('uti_refund', { order_id: 'U1' });
  // The last entry replaces the earlier `utiagent`. A class whose commission was taken back in
  // full stays in the report with 0 and does not disappear.
  assert.deepEqual(await classes(), new Map([...before, ['utiagent', 0]]));
  // The same income is read in three ways: the report, the dashboard and the sum of the daily
  // list. The dashboard shows `monthly_margin`, so the comparison holds while the earnings counted
  // here lie within its period.
  for (const who of [distributor, mainadmin]) {
    const { total } = await income(who);
    assert.equal((await world.call('user', 'dashboard', {}, who)).results.monthly_margin, total);
    const days: { commission: string }[] = (await ask('income_summary', who)).results.commission;
    assert.equal(plus(...days.map(({ commission }) => paise(commission))), paise(total));
  }
  const office = (await world.call('admin', 'rep_income', ALWAYS, mainadmin)).results;
  // The two take-backs are the failed recharge and the refund of U1. The newest row comes first,
  // so the 3.00 of the refund leads the list.
  assert.deepEqual([office.total, office.taken_back], [(await income()).total, 2]);
  assert.equal(office.rows[0].amount, '-3.00');

  // The lists of credits still hold both.
  const credits = await ask('commission_history', mainadmin, { limit: 1 });
  // Debits are left out by default, so the newest entry is the credit of the recharge that failed
  // afterwards. One row is asked for, but the total still covers them all.
  assert.equal(credits.results[0].reference, `TXN${order_id}`);
  assert.equal(credits.total_commission, (await world.call('account', 'margin', ALWAYS, mainadmin)).total);
  assert.ok(paise(credits.total_commission) > paise(office.total));
  // With the debits let in, the total drops to the net figure of the office and a debit leads the
  // list.
  const net = await ask('commission_history', mainadmin, { taken_back: '1' });
  assert.deepEqual([net.total_commission, net.results[0].type], [office.total, 'debit']);

  // The last second of a day must still belong to it. Only the take-back moves, so that day shows
  // -300 paise while the credit stays on its own day.
  await execute("UPDATE paymentreq SET date_time = '2099-01-05 23:59:59' WHERE reference = 'RVCU1'");
  const later = { from_date: '2099-01-05', to_date: '2099-01-05' };
  assert.deepEqual(await classes(mainadmin, later), new Map([['utiagent', -300]]));
});

test('totals cover the whole period, however many credits it holds', async () => {
  // The first 600 rows are offers and the other 20100 are commissions. At 0.01 each that makes
  // 6.00 and 201.00, together 207.00.
  await execute(
    `INSERT INTO paymentreq (date_time, user, bank, mode, type, amount, reference)
     SELECT '2020-01-05', ?, 'RT1', IF(seq > 600, 'COMMISSION', 'OFFER'), 'credit', 0.01, 'MANY' FROM seq_1_to_20700`,
    [mainadmin.username],
  );
  const day = { from_date: '2020-01-05', to_date: '2020-01-05' };
  const report = await income(mainadmin, day);
  const office = (await world.call('admin', 'rep_income', day, mainadmin)).results;
  await execute("DELETE FROM paymentreq WHERE reference = 'MANY'");
  assert.deepEqual(report.days, [
    { date: '2020-01-05', own: '0.00', team: '201.00', other: '6.00', total: '207.00' },
  ]);
  // 600 offers exist and 500 are listed, while the sums above hold them all. Offers do not count
  // for the top users, so RT1 has 201.00.
  assert.deepEqual([report.offers.length, report.top_users], [500, [{ username: 'RT1', amount: '201.00' }]]);
  assert.deepEqual([office.total, office.count, office.rows.length], ['201.00', 20_100, 500]);
});

test('a downline reaches four levels, on every site, and nobody beside or above', async () => {
  const wallets = async (who: typeof retailer, fields = {}) => {
    // The limit is raised so that one page holds a movement of every account, since the names are
    // gathered from the rows.
    const { results } = await ask('downline_wallet', who, { limit: 500, ...fields });
    return [...new Set(results.map(({ user }: { user: string }) => user))].sort();
  };
  const shops = [retailer.username, second_retailer.username];
  assert.deepEqual(await wallets(distributor), shops);
  // A name is found in small letters and with an @ before it as well.
  for (const username of [retailer.username, `@${retailer.username.toLowerCase()}`])
    assert.deepEqual(await wallets(distributor, { username }), [retailer.username]);
  // This account stands above the one who asks, so the name narrows nothing and the whole downline
  // comes back.
  assert.deepEqual(await wallets(distributor, { username: supdistributor.username }), shops);
  const known = async (username: string) =>
    !(await ask('downline_wallet', distributor, { username })).outside;
  assert.deepEqual([await known(supdistributor.username), await known(retailer.username)], [false, true]);
  assert.deepEqual(await wallets(apipartner), []);
  assert.equal((await ask('downline_recharges', retailer)).code, 'FORBIDDEN');

  const orders = async (who: typeof retailer, fields = {}) =>
    (await ask('downline_recharges', who, fields)).count;
  // Four orders lie below the administrator: three that succeeded and the recharge that was forced
  // to fail, which is the one that the status finds.
  assert.deepEqual([await orders(mainadmin), await orders(distributor, { status: 'Failed' })], [4, 1]);

  const move = (who: typeof retailer, column: string, to: string) =>
    execute(`UPDATE loginusers SET ${column} = ? WHERE id = ?`, [to, who.id]);
  // The shop now stands one step deeper, on the fifth level below the administrator, who loses its
  // four orders. The account nearer to it still sees them.
  await move(retailer, 'createby', second_retailer.username);
  assert.deepEqual([await orders(mainadmin), await orders(supdistributor)], [0, 4]);
  await move(second_retailer, 'web_url', 'elsewhere.example');
  // Another site does not cut the chain: the moved shop and the one above it are both counted.
  assert.equal((await ask('downline_summary', distributor)).results.users, 2);
  assert.deepEqual((await ask('downline_summary', apipartner)).results, {
    users: 0,
    by_type: [],
    total_balance: '0.00',
  });
});
