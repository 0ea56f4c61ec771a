/*
 * Plays the shop through its real screens, from a retailer's purchase to the office that sets up
 * the networks and exports sales. Purchases happen on simulated store pages, a network's decision
 * comes from the simulators, and the result is then read on the page or in the database. World,
 * browser and store settings are shared by the tests in order, so a store that one test closes
 * stays closed for the next. Each page opened by openTab also gives a troubles list, which several
 * tests expect to be empty at their end.
 */
import assert from 'node:assert/strict';
import { readFileSync } from 'node:fs';
import test from 'node:test';
import type { Page } from 'playwright-core';
import { CUELINKS_KEY } from '../simulators/shop/cuelinks.ts';
import { VCOMMISSION_KEY } from '../simulators/shop/vcommission.ts';
import { DEMOMART, SHOEBOX, shop_helpers } from '../test/shop.ts';
import { start_world } from '../test/world.ts';
import { openTab } from './app.ts';
import { openBrowser } from './browser.ts';
import { button, region } from './hands.ts';

const world = await start_world();
const browser = await openBrowser();
const { office, member, sale, rules } = shop_helpers(world);
const { retailer, second_retailer, distributor, mainadmin } = world.accounts;

/**
 * Exact, because a role name otherwise matches any tab that contains it, and a short one such as
 * "All" could fit several.
 */
const tab = (page: Page, name: string) => page.getByRole('tab', { name, exact: true });
const card = (page: Page, name: string) => page.getByRole('article', { name });

/** A browser that names itself "headless" is taken for a chat's preview. */
const stranger = async () =>
  (
    await browser.newContext({ userAgent: 'Mozilla/5.0 (Linux; Android 12)', serviceWorkers: 'allow' })
  ).newPage();

/** On a simulated store's page; gives the sale's id. */
async function buy(page: Page): Promise<string> {
  await button(page, 'Buy').click();
  // The thank-you text shows the number with OD before it, and the group takes the digits alone:
  // "OD123" gives "123". Callers that look for the order on a page put the OD back.
  return /OD(\d+)/.exec(await page.getByText('Thank you').innerText())![1]!;
}

test('a retailer buys at a store, and its confirmation pays him and his distributor', async () => {
  const { page, troubles } = await openTab(browser, world.url, retailer.app_token);
  await page.goto('/#/user');
  await region(page, 'Shop and earn').getByRole('link', { name: 'Shop now' }).click();
  await page.getByPlaceholder('Search a store').fill('demom');
  await page.getByRole('heading', { name: 'Results' }).waitFor();
  await button(card(page, 'Demomart'), 'Shop').click();
  // An address of another site must be refused in the dialog, with the store's own domain named in
  // the message.
  await page.getByLabel('Product link').fill('https://elsewhere.example/');
  await button(page, 'Open this page').click();
  await page.getByRole('dialog').getByText('Paste a page of this shop (demomart.example).').waitFor();
  // The refused address would otherwise stay in the field. Once it is empty the test looks for
  // "Open the store" in place of "Open this page", so the purchase starts without a product link.
  await page.getByLabel('Product link').fill('');
  await button(page, 'Open the store').click();
  const id = await buy(page);

  await page.goto('/#/user/shop');
  await button(page, 'View').click();
  await region(page, 'My orders').getByText('Waiting for the store').waitFor();
  const outside = await stranger();
  await outside.goto(world.simulators);
  // The page may say Cuelinks in several places. The intersection keeps the text that is a summary
  // or lies within one, since clicking there unfolds the network's part with its sales; first()
  // settles it when both the summary and an element inside it match.
  await outside
    .getByText('Cuelinks', { exact: true })
    .and(outside.locator('summary, summary *'))
    .first()
    .click();
  // The wait is set up before the click, because an answer that came in between would be missed.
  // Awaiting it afterwards makes sure the decision has been answered before the cashback tab is
  // opened.
  const confirmed = outside.waitForResponse(/shop-decide/);
  await button(outside.getByRole('listitem').filter({ hasText: `OD${id}` }), 'Confirm').click();
  await confirmed;
  await tab(page, 'My cashback').click();
  await region(page, 'My orders').getByText('+₹50.00').waitFor();
  // Seeing the amount on the page does not prove that he was told of it, so the stored
  // notification is looked up too. The % leaves the end of its text open.
  assert.ok(
    await world.sql.exists("app_notif WHERE user_id = ? AND body LIKE '₹50.00 credited (shop%'", [
      retailer.id,
    ]),
  );
  assert.deepEqual(troubles, []);

  // The same sale seen from one level up: the distributor's history must name the retailer it came
  // from.
  const above = await openTab(browser, world.url, distributor.app_token);
  await above.page.goto('/#/user/shop?tab=history');
  await region(above.page, 'Team cashback').getByText(`from ${retailer.username}`).waitFor();
});

test('he sends a link, a stranger buys through it, and his links count it', async () => {
  const { page, troubles } = await openTab(browser, world.url, second_retailer.app_token);
  await page.goto('/#/user/shop?svc=travel');
  await button(card(page, 'Sky Tickets'), 'Sell').click();
  await page.getByText('Share with customer').click();
  await page.getByLabel('Customer mobile number').fill('5876543210');
  // The number beginning with 5 leaves WhatsApp a disabled button. With 9 as its first digit the
  // same control is found as a link, which is why the role changes two lines further on.
  assert.ok(await button(page, 'WhatsApp').isDisabled());
  await page.getByLabel('Customer mobile number').fill('9876543210');
  const address = new URL((await page.getByRole('link', { name: 'WhatsApp' }).getAttribute('href'))!);
  assert.equal(address.pathname, '/919876543210');
  const link = `http://${/Shop here: (.*)/.exec(address.searchParams.get('text')!)![1]}`;
  await button(page, 'Close').click();

  const customer = await stranger();
  await customer.goto(link);
  // buy() runs first and gives the id, then the sale is approved at the simulator without its
  // page. The shop job has to run after that and before the links are opened, as the expected "1
  // paid" depends on it.
  await world.control('/shop-decide', { id: await buy(customer), status: 'approved' });
  await world.job('shop');
  await button(page, 'All stores').click();
  await tab(page, 'My links').click();
  await region(page, 'Sky Tickets').getByText('0 waiting for the store · 1 paid').waitFor();
  // innerTexts reads at once and does not wait, so the line before it first waits for the finished
  // state of the same region.
  assert.deepEqual(await region(page, 'Sky Tickets').locator('dd').allInnerTexts(), [
    '1',
    '1',
    '1',
    '₹50.00',
  ]);
  assert.deepEqual(troubles, []);

  await rules({ share_on: false });
  await page.reload();
  // The reload comes back to the links tab, so this region shows that the page is ready for the
  // next click.
  await region(page, 'Sky Tickets').waitFor();
  await tab(page, 'Stores').click();
  // count() does not wait, and a page still loading has no Sell button either. The visible card
  // proves that the stores are there and the zero means something.
  await card(page, 'Demomart').waitFor();
  assert.equal(await button(page, 'Sell').count(), 0);
  // Put back because the following tests use the same world.
  await rules({ share_on: true });
});

test('a store’s refusal goes when he looks for another store, or at another tab', async () => {
  const { page } = await openTab(browser, world.url, retailer.app_token);
  const refusal = page.getByText('This shop is not available now.');
  await page.goto('/#/user/shop');
  // The card must be on the page before the office closes the store. The page then still offers a
  // store that is no longer available, and tapping it brings the refusal.
  await card(page, 'Shoebox').waitFor();
  await office('shop_campaign_set', { id: SHOEBOX, active: '0' });
  const search = page.getByPlaceholder('Search a store');
  // Each round calls up the refusal anew and then moves away in one of two ways. The search is
  // filled and cleared again, so that the Shoebox card is back for the second round.
  for (const moveOn of [
    () => search.fill('demom').then(() => search.clear()),
    () => tab(page, 'My cashback').click(),
  ]) {
    await button(card(page, 'Shoebox'), 'Shop').click();
    await refusal.waitFor();
    await moveOn();
    await refusal.waitFor({ state: 'detached' });
  }
});

test('a link to a closed store keeps its own page where the app is installed', async () => {
  // The link is made while the store is still open, and the store is closed afterwards.
  const { url } = (await member('share', { id: DEMOMART })).results;
  await office('shop_campaign_set', { id: DEMOMART, active: '0' });
  const page = await stranger();
  await page.goto(world.url);
  // A service worker that is merely registered does not yet handle a page. Waiting until it
  // controls this one means that the visit to the link goes through it, as it would for somebody
  // who has the app.
  await page.waitForFunction(() => navigator.serviceWorker.controller !== null);
  await page.goto(url);
  await page.getByRole('heading', { name: 'Not available now' }).waitFor();
});

test('starting with no keys, the office opens the shop, settles a sale and exports it', async () => {
  for (const table of ['cl_kv', 'cl_campaigns']) await world.sql.execute(`DELETE FROM ${table}`);
  await rules({ on: false });
  // The sub_id names no customer, so this sale waits among the unmatched ones until the office
  // assigns it further down. Half of its commission of 80 is the 40 that is paid out later.
  const id = await sale({ sub_id: 'newsletter', status: 'payable', commission: '80' });
  const { page, troubles } = await openTab(browser, world.url, mainadmin.app_token, { width: 1280 });
  const dialog = page.getByRole('dialog');
  // Carries one office action through its dialog: PIN if asked for, the action's button, the
  // expected words, then Escape. Waiting until the dialog is gone keeps the next call from finding
  // the old one. Pass false for pin where the dialog has no PIN field, as with "All ON".
  async function confirm(action: string, told: string | RegExp, pin = true) {
    if (pin) await dialog.getByLabel('Your transaction PIN').fill(mainadmin.t_pin);
    await button(dialog, action).click();
    await dialog.getByText(told).waitFor();
    await page.keyboard.press('Escape');
    await dialog.waitFor({ state: 'detached' });
  }

  await page.goto('/#/admin/shop?tab=setup');
  await page.getByLabel('Master switch').check();
  await button(page, 'Save rules').click();
  await confirm('Save rules', 'Saved.');
  await page.getByText('Live for customers').waitFor();
  for (const [network, key] of [
    ['Cuelinks', CUELINKS_KEY],
    ['vCommission', VCOMMISSION_KEY],
  ] as const) {
    const part = region(page, network);
    // Without a saved key there is nothing to test, so the button must be disabled until "Save
    // key" has gone through.
    assert.ok(await button(part, 'Test the key').isDisabled());
    await part.getByLabel('API key').fill(key);
    await button(part, 'Save key').click();
    await confirm('Save key', 'Saved.');
    // Shops are read before sales. The sales reading pays 0 because the one sale made above
    // belongs to nobody yet.
    for (const [label, told] of [
      ['Test the key', /key works/],
      ['Read shops now', /read, \d+ new/],
      ['Read sales now', /read, 0 paid/],
    ] as const) {
      await button(part, label).click();
      await part.getByText(told).waitFor();
    }
  }

  await tab(page, 'Shops').click();
  await page.getByRole('button', { name: /^Fashion/ }).click();
  await button(page, 'All ON').click();
  await confirm('All ON', '6 shops changed.', false);
  await page.getByText('hidden: the same store pays more').waitFor();
  // Six shops were switched on, but members get five: one is hidden because the same store pays
  // more through another entry.
  assert.equal((await member('shops')).results.length, 5);

  await page.getByText('Change many shops at once').click();
  await button(page, 'Tick this page').click();
  await button(page, 'Share, order or text…').click();
  await dialog.getByLabel('Customer share %').fill('60');
  await confirm('Apply to 6 ticked shop(s)', '6 shops changed.');
  const ajio = page.getByRole('row', { name: 'Ajio' });
  // 60% of a 9% commission is 5.4% of the order. "(own)" marks a share set on the shop itself;
  // once that field is emptied below, the general 50% applies again and gives 4.5%.
  await ajio.getByText('customer gets 60% (own) = 5.4% of the order').waitFor();
  await button(ajio, 'Edit').click();
  await dialog.getByLabel("Customer's share").fill('');
  await confirm('Save', 'Saved.');
  await ajio.getByText('customer gets 50% = 4.5% of the order').waitFor();

  await page.getByText('1 sale(s) are not matched').click();
  await button(page, 'Manage').click();
  await button(page, 'Give to this customer').click();
  await dialog.getByLabel('Customer user id').fill(retailer.username);
  await confirm('Give to this customer', /^Given to/);
  // It has left this list, and stays open as it is now.
  await button(page, 'Pay now').click();
  await confirm('Pay now', 'Paid Rs.40.00 to the customer.');
  await tab(page, 'All').click();

  // Both start together, since the download event could fire before a wait that began after the
  // click.
  const [file] = await Promise.all([page.waitForEvent('download'), button(page, 'CSV').click()]);
  // The m flag lets ^ and $ match at line ends, so one whole row of the file is compared. Order
  // 1000.00, commission 80.00 and share 50.00 give 40.00 paid; the second column alone is left
  // open.
  assert.match(
    readFileSync(await file.path(), 'utf8'),
    new RegExp(
      `^"${id}",".*","Demomart","payable","1000.00","80.00","RT1000001","50.00","40.00","yes","OD${id}"$`,
      'm',
    ),
  );
  await tab(page, 'Commission guide').click();
  await page.getByLabel('Commission Cuelinks pays').fill('1.50');
  await page.getByText('Team: Distributor ₹0.15, Super distributor ₹0.07').waitFor();
  assert.deepEqual(troubles, []);
});
