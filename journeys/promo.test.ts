/*
 * Follows promo codes from the office that makes them to the bonus in a shop's wallet. Codes come
 * either from the admin page, as in the first test, or ready made from running. A test applies one
 * in the promo box, reads the promised bonus from the ticket, pays, and then waits until the same
 * sum is recorded as paid. Other tests cover what happens around this path: a changed amount, an
 * answer that comes late, and staff with fewer rights. All share one world and one retailer.
 */
import assert from 'node:assert/strict';
import { readFileSync } from 'node:fs';
import test from 'node:test';
import type { Page, Route } from 'playwright-core';
import { promo_counter } from '../test/promo.ts';
import { start_world, until } from '../test/world.ts';
import { openTab } from './app.ts';
import { openBrowser } from './browser.ts';
import { button, typePin } from './hands.ts';

const world = await start_world();
const { retailer, mainadmin, staff } = world.accounts;
const { running, paid } = promo_counter(world);
const browser = await openBrowser();

/**
 * The exact text matters: a looser match for ₹4.00 would also accept ₹14.00 or a sentence that
 * mentions the sum.
 */
const ticket = (page: Page, bonus: string) =>
  page.getByRole('status').getByText(`₹${bonus}`, { exact: true });
/**
 * The bonus may be booked a little after the page reports success, so this asks again until a
 * first entry exists, and returns it.
 */
const credited = (code: { code: string }) => until(async () => (await paid(code))[0]);

/**
 * Works for codes that the box lists. The space after the code in the pattern keeps HELLO5 from
 * matching HELLO50.
 */
async function pick(page: Page, code: string) {
  await button(page, /Have a promo code/).click();
  await button(page, new RegExp(`^${code} `)).click();
}

/**
 * The wait for the download starts together with the click, so a quick file is not missed.
 */
async function downloaded(page: Page, name: string) {
  const [file] = await Promise.all([page.waitForEvent('download'), button(page, name).click()]);
  return readFileSync(await file.path(), 'utf8');
}

test('a code goes from a template to a shop’s wallet and into the report', async () => {
  const { page: desk, troubles } = await openTab(browser, world.url, mainadmin.app_token, { width: 1280 });
  await desk.goto('/#/admin/promo');
  await button(desk, 'New code').click();
  // Typed carelessly on purpose; the code is saved as HELLO50, in capitals and without the space
  // and the mark. The template chosen next must leave it in place.
  await desk.getByLabel('Code', { exact: true }).fill('hello 50!');
  await button(desk, 'Welcome bonus').click();
  assert.deepEqual(await desk.getByRole('list', { name: 'In plain words' }).locator('li').allInnerTexts(), [
    'Customer gets ₹50 in the wallet after success.',
    'Works on: Add Money.',
    'Order amount from ₹500.',
    "Only on the customer's first order of that service.",
    'Each customer 1 time in total.',
  ]);
  await desk.getByLabel('Your 4-digit PIN').fill(mainadmin.t_pin);
  await button(desk, 'Save').click();
  const card = desk.getByRole('region', { name: 'HELLO50' });
  await button(card, 'Test').click();
  await desk.getByLabel('Customer username').fill(retailer.username);
  // Exactly the smallest order the template allows, so the limit itself must count as enough.
  await desk.getByLabel('Order amount (₹)').fill('500');
  await button(desk, 'Check').click();
  await desk.getByText(`${retailer.username} gets ₹50.00`).waitFor();
  await desk.getByRole('tab', { name: 'Codes' }).click();
  // The trial above was run while the code was still off; the shop can use it after this.
  await button(card, 'Switch ON').click();
  await desk.getByLabel('Your transaction PIN').fill(mainadmin.t_pin);
  await desk.keyboard.press('Enter');
  await desk.getByText('HELLO50 is ON.').waitFor();

  const { page: shop } = await openTab(browser, world.url, retailer.app_token);
  await shop.goto('/#/user/wallet?tab=add');
  await button(shop, '₹500').click();
  await shop.getByRole('radio', { name: 'Razorpay' }).check();
  await button(shop, 'Continue · ₹500.00').click();
  await pick(shop, 'HELLO50');
  await ticket(shop, '50.00').waitFor();
  await button(shop, 'Pay ₹500.00 securely').click();
  await button(shop, 'Pay by card').click();
  // The bonus must be booked before the wallet and the report are opened, or they could still show
  // the state before it.
  await credited({ code: 'HELLO50' });
  await button(shop, 'Done').click();
  await shop.goto('/#/user/wallet');
  // Being in the page is enough here; the entry need not be visible.
  await shop
    .getByText(/Promo bonus HELLO50/)
    .first()
    .waitFor({ state: 'attached' });

  await desk.reload();
  // Either wording will do, since it depends on how long the payment took.
  await card.getByText('just now').or(card.getByText('min ago')).waitFor();
  // A code that has been used can no longer be deleted.
  assert.equal(await button(card, 'Delete').count(), 0);
  await button(card, 'Report').click();
  await desk.getByText('100% of applied codes ended in a bonus.').waitFor();
  // One code applied, one bonus paid, ₹500 of orders and ₹50 of bonus: 1 of 1 makes 100 per cent.
  // The $ ties this to the end of the file.
  assert.match(await downloaded(desk, 'Download grouped'), /"1","1","500.00","50.00","100"$/);
  assert.match(
    await downloaded(desk, 'Download this page'),
    /"HELLO50","RT1000001","retailer","Add Money","razorpay",""/,
  );
  assert.deepEqual(troubles, []);
});

test('the box follows the recharge that is typed, and starts empty for the next customer', async () => {
  // This code is not marked public, so it is typed by hand below, where the later tests pick
  // theirs from the list.
  const code = await running({ code: 'PLAY2', services: ['googleplay'], min_amount: '200' });
  const { page } = await openTab(browser, world.url, retailer.app_token);
  await page.goto('/#/user/recharge?t=GOOGLEPLAY');
  const choose = (amount: number) => page.getByText(`₹${amount}`, { exact: true }).click();
  const apply = async () => {
    await button(page, /Have a promo code/).click();
    await page.getByLabel('Promo code').fill('play 2!');
    await page.keyboard.press('Enter');
  };
  await page.getByLabel('Mobile number').fill('9876543210');
  await choose(200);
  await apply();
  await ticket(page, '4.00').waitFor();
  // Below the minimum of ₹200 the code is dropped with a message, and going back to ₹200 does not
  // restore it: it has to be applied again.
  await choose(100);
  await page.getByText('This code needs an order of at least ₹200.').waitFor();
  await choose(200);
  await apply();
  await ticket(page, '4.00').waitFor();
  // From ₹200 to ₹500 the code stays on, and the bonus grows from 4.00 to 10.00, which is 2 per
  // cent of both.
  await choose(500);
  await ticket(page, '10.00').waitFor();
  await button(page, 'Recharge ₹500.00').click();
  await typePin(page, retailer.t_pin);
  // The sum paid out belongs to the amount finally chosen, not to the one for which the code was
  // first applied.
  assert.equal(await credited(code), '10.00');
  await button(page, 'New recharge').click();
  // The box offers to take a code again, so the last customer's code has not been carried over.
  await choose(100);
  await button(page, /Have a promo code/).waitFor();
});

test('a code is applied in the last look before the PIN, and follows to another plan', async () => {
  const code = await running({ code: 'JIO2', is_public: true });
  const { page, troubles } = await openTab(browser, world.url, retailer.app_token);
  await page.goto('/#/user/recharge?t=MOBILE');
  await page.getByLabel('Mobile number').fill('9876543220');
  await button(page, /^₹\s?299/).click();
  await pick(page, 'JIO2');
  await ticket(page, '5.98').waitFor();
  // The code survives the change of plan and is worked out again: 2 per cent of 299 is 5.98, of
  // 239 it is 4.78.
  await button(page, 'Change amount').click();
  await button(page, /^₹\s?239/).click();
  await ticket(page, '4.78').waitFor();
  await button(page, /^Confirm & pay/).click();
  await typePin(page, retailer.t_pin);
  assert.equal(await credited(code), '4.78');
  assert.deepEqual(troubles, []);
});

test('a bill and a gift card earn their bonus', async () => {
  // Both codes are bound to one service and one operator, so a bonus shows that the page passed on
  // the right ones.
  const bill = await running({ code: 'POWER', services: ['bills'], operators: ['21'], is_public: true });
  const gift = await running({
    code: 'GIFT',
    services: ['giftcards'],
    operators: ['DEMOSTORE'],
    is_public: true,
  });
  const { page, troubles } = await openTab(browser, world.url, retailer.app_token);
  await page.goto('/#/user/bills?c=ELECTRICITY');
  await button(page, 'City Power').click();
  await page.getByLabel('Consumer number').fill('5100000011');
  await button(page, 'Fetch bill').click();
  await pick(page, 'POWER');
  await ticket(page, '9.00').waitFor();
  await button(page, 'Pay ₹450.00').click();
  await typePin(page, retailer.t_pin);
  assert.equal(await credited(bill), '9.00');

  await page.goto('/#/user/giftcards');
  await page.getByLabel('Search brand or category').fill('demo st');
  // Waiting for the results first makes sure that the link clicked next comes from the search.
  await page.getByText('Search results').waitFor();
  await page.getByRole('link', { name: /Demo Store/ }).click();
  await page.getByLabel('Card value in rupees').fill('500');
  await button(page, 'Add').click();
  await pick(page, 'GIFT');
  await ticket(page, '10.00').waitFor();
  await button(page, 'Buy now').click();
  await typePin(page, retailer.t_pin);
  assert.equal(await credited(gift), '10.00');
  assert.deepEqual(troubles, []);
});

test('a check that answers after the code was removed does not bring it back', async () => {
  const { page } = await openTab(browser, world.url, retailer.app_token);
  await running({ code: 'LATE', services: ['googleplay'], is_public: true });
  await page.goto('/#/user/recharge?t=GOOGLEPLAY');
  await page.getByText('₹100', { exact: true }).click();
  await pick(page, 'LATE');
  await ticket(page, '2.00').waitFor();
  // Resolves with the route of the held request, which lets the test decide when the page gets its
  // answer.
  const held = Promise.withResolvers<Route>();
  // Set up after the first ticket is shown, so that the check for ₹100 passes freely and the one
  // for ₹500 is caught. With times at 1, later requests go through.
  await page.route('**/promo.php', held.resolve, { times: 1 });
  await page.getByText('₹500', { exact: true }).click();
  const route = await held.promise;
  // The server's real answer is fetched now and kept back, so it was given while the code still
  // applied.
  const response = await route.fetch();
  await button(page, 'Remove promo code').click();
  // Waiting for this very request to finish makes sure the late answer has reached the page before
  // anything is checked.
  await Promise.all([
    page.waitForEvent('requestfinished', (done) => done === route.request()),
    route.fulfill({ response }),
  ]);
  await button(page, /Have a promo code/).click();
  // A trial click tests that the code can be chosen without choosing it, since a real click would
  // apply it again.
  await button(page, /^LATE /).click({ trial: true });
  assert.equal(await page.getByText('Promo applied').count(), 0);
});

test('staff get no button that changes a code', async () => {
  // With no WHERE, each row of staff permissions is reduced to looking at promos.
  await world.sql.execute(`UPDATE staff_perms SET perms = '["promo_view"]'`);
  const { page } = await openTab(browser, world.url, staff.app_token);
  await page.goto('/#/admin/promo');
  const buttons = page.getByRole('region', { name: 'WELCOME50' }).getByRole('button');
  await buttons.first().waitFor();
  // The full list is compared, so any further button on the card would fail the test. The wait
  // above is needed because allInnerTexts() does not wait.
  assert.deepEqual(await buttons.allInnerTexts(), ['Test', 'Report']);
  assert.equal(await button(page, /New code|Stop all/).count(), 0);
});
