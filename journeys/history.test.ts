/*
 * Plays the reading of past sales in a real browser: every history of a retailer, the reports and
 * income of a distributor, and the administrator's reports. One sale of every kind is made before
 * the first test, and the tests then look up its card by a number or name and compare the text
 * with the database or the service. They share that world and run one after another, so rows added
 * by an earlier test are still there for a later one unless it removes them. Most views are first
 * set to seven days, so that a sale made just before midnight is not missed.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import type { Locator, Page, Route } from 'playwright-core';
import { formatMoney } from '../client/kit/format.ts';
import type { Order } from '../service/routing/orders.ts';
import { every_service } from '../test/every-service.ts';
import { recharge_helpers } from '../test/recharges.ts';
import { start_world } from '../test/world.ts';
import { openTab } from './app.ts';
import { openBrowser } from './browser.ts';
import { reads, tap } from './hands.ts';

const world = await start_world();
const { retailer, second_retailer, distributor, mainadmin } = world.accounts;
const browser = await openBrowser();
const { sell_everything, recharge } = every_service(world);
await sell_everything();

/**
 * The same link may stand on several cards; the first one is followed.
 */
const follow = (within: Page | Locator, name: string | RegExp) =>
  within.getByRole('link', { name, exact: true }).first().click();
/**
 * Finds a card by any part of its text, whatever the case, and takes the first, so the text should
 * belong to one sale only.
 */
const card = (page: Page, text: string) => page.getByRole('article').filter({ hasText: text }).first();

/**
 * The address goes behind the hash. The default width is that of a phone; the wide layout has to
 * be asked for.
 */
async function open(who: typeof retailer, address: string, width = 360) {
  const tab = await openTab(browser, world.url, who.app_token, { width });
  await tab.page.goto(`/#${address}`);
  return tab;
}

/** Midnight may pass while this file runs. */
const lastWeek = (page: Page) => tap(page, '7 days');

test('every history shows its own order, with all that its card reads of it', async () => {
  // The first entry finds the card, the others must stand in its text. Labels and values follow
  // each other without a space there, hence "Qty2" or "Clicks0".
  const histories = {
    'Mobile Recharge': ['9830012310', 'Airtel', '₹199.00', 'Charged', 'Your commission', 'Closing ₹'],
    'DTH Recharge': ['3001234510', '₹300.00', 'Invoice', 'Closing ₹'],
    'Google Play': ['9830012410', '₹100.00', 'View code'],
    'Bill Payments': ['1234567810', '₹450.00', 'Customer', 'Dispute', 'Closing ₹'],
    'PAN 2.0': ['KALE', 'Paper', 'Application', 'Closing ₹'],
    'NSDL PAN': ['RAO', '₹107.00', 'Track', 'Closing ₹'],
    'NSDL Offline': ['DAS', 'Acknowledgement', 'Closing ₹'],
    'UTI E-Wallet PAN': ['U1', '₹107.00', 'UTI PAN A B', 'Closing ₹'],
    'Find PAN': ['MIRA KALE', '₹45.00', 'Aadhaar', 'Closing ₹'],
    'UTI Tokens': ['PANM-KAVRO9820010005', 'Qty2', 'Rate₹', 'Closing ₹'],
    'Bank Account': ['NAIK', '₹249.00', 'IFSC', 'Closing ₹'],
    'UPI ATM': ['9876543210', '₹2,000.00', 'Commission₹3.30'],
    'Gift Cards': ['Demo Store', '₹1,000.00', 'Paid₹', 'Commission₹', 'View card'],
    'Shop or Sell History': ['DemoMart', 'Order value₹', 'Success'],
    'Sell Links & Clicks': ['DemoMart', '/s/', 'Clicks0', 'Active'],
    Insurance: ['P1', 'R1', '₹900.00', 'Receipt', 'Closing ₹'],
    'Wallet Ledger': ['Shop cashback', '+₹', 'Closing ₹'],
    'Add Money': ['₹500.00', 'Tez', 'Order', 'Closing ₹'],
    'Promo Bonus': ['RECHARGE1', '+₹1.', 'Closing ₹'],
    Offers: ['Festival offer', '+₹11.00', 'Closing ₹'],
  };
  const { page, troubles } = await open(retailer, '/user/reports?tab=commission');
  for (const [name, [first, ...rest]] of Object.entries(histories)) {
    await follow(page.getByRole('main'), name);
    await reads(page, 'Showing history of');
    // The links are the one history that is read without choosing days.
    if (name !== 'Sell Links & Clicks') await lastWeek(page);
    const text = (await card(page, first!).textContent())!.toLowerCase();
    for (const words of rest)
      assert.ok(text.includes(words.toLowerCase()), `${name} lacks ${words}: ${text}`);
    // Catches values that were missing when the text was put together. The text is in small
    // letters by now, and the word bounds keep a word such as "finance" from counting as a NaN.
    assert.doesNotMatch(text, /undefined|\bnan\b|\[object/, name);
    await follow(page, /All histories/);
    // Without this wait the next round could take the old heading for its own and read the wrong
    // history.
    await page.getByText('Showing history of').waitFor({ state: 'detached' });
  }
  await page.getByRole('searchbox').fill('commission');
  await reads(page, 'No history matches “commission”.');
  assert.deepEqual(troubles, []);
});

test('a shop finds an order, shares and bills it, disputes it and reads a code', async () => {
  await recharge('9830012610', '1', 249);
  await world.sql.execute('UPDATE recharges SET time = time - INTERVAL 5 MINUTE');
  const { page } = await open(retailer, '/user/reports?tab=recharge');
  await lastWeek(page);
  // One sale from the start and the one made above. Both went well, so the filter for failed ones
  // must leave nothing.
  await reads(page, '2 records');
  await tap(page, 'Failed');
  await reads(page, 'Nothing matches your filter.');
  await tap(page, 'Success');
  await page.getByRole('searchbox').fill('12610');
  // Matches the whole text, so that "11 records" would not do.
  await reads(page, /^1 record$/);

  await tap(page, 'Share receipt');
  await reads(page.getByRole('dialog'), '9830012610');
  assert.doesNotMatch((await page.getByRole('dialog').textContent())!, /_Small/);
  await page.keyboard.press('Escape');
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  await follow(page, 'Invoice');
  await page.waitForURL(/invoice/);
  // The number is on the list as well. Only when the search box is gone does reading it prove that
  // the invoice shows it.
  await page.getByRole('searchbox').waitFor({ state: 'detached' });
  await reads(page, '9830012610');
  await page.goBack();
  // Coming back from the invoice must not cost the shop its search.
  assert.equal(await page.getByRole('searchbox').inputValue(), '12610');

  // The first answer is lost on its way.
  const loseAnswer = async (route: Route) => {
    await route.fetch();
    await route.abort();
  };
  // The service gets the first dispute although the page sees an error. The second attempt
  // therefore meets a dispute that already exists, and must still end well for the shop.
  await page.route('**/recharge.php', loseAnswer, { times: 1 });
  await tap(page, 'Dispute');
  await tap(page, 'Raise dispute');
  await reads(page, 'Network error');
  await tap(page, 'Raise dispute');
  await reads(page, 'Dispute under review');

  await follow(page, /All histories/);
  await follow(page.getByRole('main'), 'Google Play');
  await lastWeek(page);
  const order_id = await world.sql.fetch_value(
    "SELECT order_id FROM recharges WHERE operator_type = 'GOOGLEPLAY'",
  );
  // Asks the service for the code, so that the page is compared with what was really sold.
  const [code] = (await world.call('recharge', 'status', { order_id }, retailer)).results.codes;
  await tap(page, 'View code');
  await reads(page, code.cardPin);

  // It has no team whose sales could have earned it anything.
  await page.goto('/#/user/reports?tab=income');
  await reads(page.getByLabel('Total income'), 'Commissions');
  assert.equal(await page.getByText(/team/i).count(), 0);
});

test('a phone with tomorrow’s date shows today’s sales', async () => {
  const { page } = await openTab(browser, world.url, retailer.app_token);
  // The clock must be set before the page loads. If the page took the day from the phone, it would
  // ask for tomorrow and find nothing, so no days are chosen here.
  await page.clock.install({ time: Date.now() + 86_400_000 });
  await page.goto('/#/user/reports?tab=recharge');
  await card(page, '9830012310').waitFor();
});

test('a distributor reads a shop’s sales, his commissions and his income', async (t) => {
  // Removes the 500 rows below even when the test fails, for they would crowd the distributor's
  // wallet in later tests.
  t.after(() => world.sql.execute("DELETE FROM paymentreq WHERE reference = 'MANY'"));
  const { page } = await open(distributor, '/user/reports?tab=dth', 1280);
  await lastWeek(page);
  await page.getByLabel('Whose history').selectOption(retailer.username);
  const sale = (await card(page, '3001234510').textContent())!;
  assert.match(sale, /UserRT1000001/);
  // Papers, disputes, balance and commission are the shop's own affair and stay off the card that
  // the distributor sees.
  assert.doesNotMatch(sale, /Invoice|Dispute|Closing|Your commission/);

  await page.goto('/#/user/reports?tab=income');
  await reads(page, 'Income report');
  await lastWeek(page);
  // The wide range gives the same total as the page's seven days, because everything was sold in
  // this run.
  const days = { from_date: '2000-01-01', to_date: '2100-01-01' };
  const { total } = (await world.call('reports', 'income_report', days, distributor)).results;
  await reads(page.getByLabel('Total income'), formatMoney(total));
  await reads(page.getByLabel('Earned from your team'), 'Find PAN');
  await reads(page.getByLabel('Top earners in your team'), retailer.username);

  // The sequence table yields 500 rows in one statement. At two days old they lie within seven
  // days but outside today, and behind the real commissions. They come after the check of the
  // total, which they would change.
  await world.sql.execute(
    `INSERT INTO paymentreq (date_time, user, bank, mode, type, amount, reference)
     SELECT NOW() - INTERVAL 2 DAY, ?, 'RT1', 'COMMISSION', 'credit', 1, 'MANY' FROM seq_1_to_500`,
    [distributor.username],
  );
  await page.goto('/#/user/reports?tab=commission');
  await reads(page, 'Showing history of');
  await lastWeek(page);
  await reads(page, 'Only the newest records are shown. Choose fewer days to see the rest.');
  // Being newer than the 500, the real commission must survive the cut.
  await reads(card(page, 'FIND PAN Commission'), '+₹5.00');
  // Fewer days than one there are not.
  await world.sql.execute("UPDATE paymentreq SET date_time = NOW() WHERE reference = 'MANY'");
  await tap(page, 'Today');
  await reads(page, 'Only the newest records are shown. Income counts all that you earned.');
});

test('the administrator goes through his eight reports, and the days stay', async () => {
  const { page, troubles } = await open(mainadmin, '/admin/reports?from=2000-01-01', 1280);
  const reports = {
    Business: 'Bank accounts',
    Income: 'Bank agent onboarding',
    Operators: 'Airtel',
    'Top sellers': '@RT1000001',
    'Top wallet users': '@DT1000001',
    'State-wise': 'Maharashtra',
    Users: 'Super distributor',
    'Wallet balance': 'No daily balance saved yet.',
  };
  for (const [name, text] of Object.entries(reports)) {
    await page.getByRole('tab', { name, exact: true }).click();
    // Reads only within the panel of that name, so a text left over from another report does not
    // count.
    await reads(page.getByRole('tabpanel', { name, exact: true }), text);
  }
  assert.match(page.url(), /from=2000-01-01/);
  assert.deepEqual(troubles, []);
});

test('a bonus is found behind more wallet rows than one page holds', async () => {
  // These failed payments are newer than the bonus and push it off the first page of wallet rows.
  // A list that fetched one page and only then picked out the bonuses would come up empty.
  await world.sql.execute(
    `INSERT INTO paymentreq (web_url, date_time, user, bank, mode, type, amount, reference, status)
     SELECT 'localhost', NOW(), ?, 'PayU', 'ONLINE', 'credit', 100, CONCAT('UNPAID', seq), 'failed' FROM seq_1_to_500`,
    [retailer.username],
  );
  const { page } = await open(retailer, '/user/reports?tab=promo');
  await lastWeek(page);
  await card(page, 'RECHARGE1').waitFor();
});

test('what was paid for stays readable while its service is switched off, for those who have some', async (t) => {
  const OFF = ['giftcards', 'upiatm', 'bankacc', 'utiagent', 'utipan'];
  const turn = (on: string) =>
    Promise.all(OFF.map((key) => world.call('admin', 'services_save', { key, on }, mainadmin)));
  // Registered before anything is switched off, so that the services come back even if a check
  // fails.
  t.after(() => turn('1'));
  await turn('0');
  const { page, troubles } = await open(retailer, '/user/reports');
  await follow(page.getByRole('main'), 'Gift Cards');
  await lastWeek(page);
  await follow(page, 'View card');
  await reads(page, 'Gift Cards is switched off for the moment.');
  await reads(page, 'Card number');

  const order_id = await world.sql.fetch_value('SELECT order_id FROM imb_accounts');
  await page.goto(`/#/user/bank-account?o=${order_id}`);
  await reads(page, 'Bank account opening is switched off for the moment.');
  await reads(page, String(order_id));
  await page.goto('/#/user/upi-atm');
  await reads(page, 'My withdrawals');
  // Past withdrawals can be read, but no new one can be started.
  assert.equal(await page.getByRole('button', { name: 'Create QR' }).count(), 0);
  assert.deepEqual(troubles, []);

  const other = (await open(second_retailer, '/user/reports')).page;
  // Waits for the list of histories first; otherwise the missing link could just mean that nothing
  // has loaded. This shop has bought no gift card, so it gets no link to a service that is off.
  await reads(other, 'Insurance');
  assert.equal(await other.getByRole('main').getByRole('link', { name: 'Gift Cards' }).count(), 0);

  // The total counts it too.
  const leader = (await open(distributor, '/user/reports?tab=income')).page;
  await lastWeek(leader);
  await reads(leader.getByLabel('Earned from your team'), 'PAN 2.0');
});

test('a movement of the wallet leads to the sale, and does not say how that went', async () => {
  await recharge('9830012393', '1', 149);
  const { page } = await open(retailer, '/user/wallet');
  await lastWeek(page);
  const movement = card(page, '9830012393');
  await reads(movement, '−₹');
  // The wallet knows only that money went out. How the sale went is told by the order, which is
  // still pending here.
  assert.doesNotMatch((await movement.textContent())!, /Success|Share/);
  await follow(movement, 'View order');
  await reads(card(page, '9830012393'), 'Pending');
  // He goes through his wallet, order by order.
  await page.goBack();
  // The chosen days must outlast the trip to the order and back.
  await page.getByRole('button', { name: '7 days', pressed: true }).waitFor();

  const refused = { number: '9830012391', operator: '1', amount: 149, t_pin: retailer.t_pin };
  await world.call('recharge', 'submit', refused, retailer);
  // Only successful sales count: the pending 149 and the refused 149 must stay out of the sum
  // shown.
  const sold = await world.sql.fetch_value(
    "SELECT SUM(amount) FROM recharges WHERE user_id = ? AND status = 'success' AND operator_type = 'MOBILE'",
    [retailer.id],
  );
  await page.goto('/#/user/reports?tab=recharge');
  await lastWeek(page);
  await reads(card(page, '9830012391'), 'Refused by the operator');
  await reads(page.getByRole('definition'), formatMoney(sold));

  const leader = (await open(distributor, '/user/team?tab=reports')).page;
  assert.match((await card(leader, '9830012391').textContent())!, /failed.*Returned₹/);
  await tap(leader, 'Yesterday');
  // Waiting until the card is gone shows that the choice of day took effect before the next one is
  // made.
  await card(leader, '9830012391').waitFor({ state: 'detached' });
  await tap(leader, 'Today');
  await leader.getByRole('tab', { name: 'Wallet ledger' }).click();
  await reads(card(leader, '9830012393'), '−₹');
  assert.equal(await card(leader, '9830012393').getByRole('button', { name: 'Share receipt' }).count(), 0);

  // The list says the same as the message about it.
  const { force } = await recharge_helpers(world);
  const [sale] = await world.sql.fetch_all<Order>("SELECT * FROM recharges WHERE number = '9830012393'");
  // The sale is forced to fail behind the open page. The focus event below stands for the user
  // coming back, and the list must then fetch the new state without a reload.
  await force(sale!, 'failed');
  await page.evaluate(() => window.dispatchEvent(new Event('focus')));
  await reads(card(page, '9830012393'), 'Failed');
});

test('a receipt speaks in words, and tells a price where the wallet has a debit', async () => {
  // Label and value run together in the text, so each pattern also checks their order. Money
  // coming in bears a plus; the 107.00 paid for the UTI sale follows "Success" without a sign.
  const receipts = [
    [retailer, 'promo', /\+₹1\.00Promo bonus/],
    [retailer, 'paampan', /TypeNew PAN/],
    [retailer, 'utiagent', /Success₹107\.00/],
    [distributor, 'commission', /\+₹[\d.]+CommissionDate/],
  ] as const;
  for (const [who, tab, words] of receipts) {
    const { page } = await open(who, `/user/reports?tab=${tab}`);
    await lastWeek(page);
    await tap(page.getByRole('article').first(), 'Share receipt');
    await page.getByRole('dialog').filter({ hasText: words }).waitFor();
  }
});
