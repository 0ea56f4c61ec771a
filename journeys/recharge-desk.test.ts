/*
 * Works through the admin's recharge and payout pages against a started server and its database,
 * while shops and colleagues act by direct calls. The tests share one world and depend on their
 * order: the first sells to NUMBER and makes that order failed, and the next two look up the same
 * order. The last one makes its own order and payout, and has to stay behind the test that counts
 * one order for the shop.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { start_world } from '../test/world.ts';
import { openTab } from './app.ts';
import { openBrowser } from './browser.ts';

const world = await start_world();
const { mainadmin, retailer, staff } = world.accounts;
const browser = await openBrowser();

const NUMBER = '9830010096';
const balance = async () => (await world.call('wallet', 'balance', {}, retailer)).results.balance;

test('"I paid 199 for this number and nothing came" ends with the money back and everybody told', async () => {
  // Kept for the end: after ₹196.01 has gone out and come back, the wallet must hold this again.
  const before = await balance();
  const sale = { number: NUMBER, operator: '1', amount: 199, t_pin: retailer.t_pin };
  await world.call('recharge', 'submit', sale, retailer);
  // Two days back, the order is missing from the list as it first opens, so it has to be found by
  // the search. The statement has no WHERE and moves every order in the table.
  await world.sql.execute(
    'UPDATE recharges SET time = time - INTERVAL 6 MINUTE, date = date - INTERVAL 2 DAY',
  );

  const desk = await openTab(browser, world.url, mainadmin.app_token, { width: 1280 });
  const { page } = desk;
  const button = (name: string) => page.getByRole('button', { name, exact: true });
  await page.goto('/#/admin/recharges');
  await page.getByText('No transactions for this filter.').waitFor();
  // Everything by keyboard.
  await page.getByLabel('Search number / order / ref / name').fill('98300 10096');
  await page.keyboard.press('Enter');
  await button('Open').press('Enter');
  await page.getByText('Wallet debited ₹196.01').waitFor();
  await button('Check status').press('Enter');
  await page.getByText('No final answer yet').waitFor();

  await button('Send to another API').press('Enter');
  await page.getByLabel('Send through').selectOption({ label: 'Simulated Two (code 201)' });
  await page.getByLabel('Your transaction PIN').fill(mainadmin.t_pin);
  // The PIN is in, yet the button stays disabled until the line about the loss has been clicked.
  assert.equal(await button('Send now').isEnabled(), false);
  await page.getByText('the loss is ours').click();
  await page.getByLabel('Your transaction PIN').press('Enter');
  await page.getByText('It is still pending and will be checked automatically.').waitFor();
  await page.getByRole('dialog').getByText('Close', { exact: true }).click();
  await page.getByText('Moved to Simulated Two by hand').waitFor();

  // The confirmation names what the wallet was debited, ₹196.01, and not the ₹199 of the order.
  await button('Make failed').press('Enter');
  await page.getByText('The user gets ₹196.01 back in the wallet').waitFor();
  // What the check told is over.
  assert.equal(await page.getByText('No final answer yet').count(), 0);
  await page.getByLabel('Reason').fill('nothing came');
  await page.getByLabel('Your transaction PIN').fill(mainadmin.t_pin);
  // `fill` leaves the focus in the PIN field, so Enter is pressed there.
  await page.keyboard.press('Enter');
  await page.getByText('₹196.01 back in the wallet', { exact: true }).waitFor();
  await page.getByText('Made failed by ADMIN').waitFor();
  assert.deepEqual(desk.troubles, []);

  // The view can be handed on.
  const shared = await openTab(browser, world.url, mainadmin.app_token);
  // The address carries the search and the opened order, so the second tab shows the same details
  // without a click.
  await shared.page.goto(page.url());
  await shared.page.getByText('Made failed by ADMIN').waitFor();

  assert.equal(await balance(), before);
  const member = await openTab(browser, world.url, retailer.app_token);
  await member.page.goto('/#/user/notifications');
  await member.page.getByText('Recharge failed').first().waitFor();
});

test('from any page a number leads to its order, the order to its shop, and the shop to its orders', async () => {
  const { page, troubles } = await openTab(browser, world.url, mainadmin.app_token, { width: 1280 });
  await page.goto('/#/admin/services');
  // The page has to be drawn before the key is pressed, or nothing would be listening for the
  // slash yet.
  await page.getByText('Customers can use it').first().waitFor();
  await page.keyboard.press('/');
  // Country code and spaces must not matter: the order was sold to 9830010096.
  await page.keyboard.type('+91 98300 10096');
  await page.keyboard.press('Enter');
  const orders = page.getByRole('table', { name: 'Recharges & bills' });
  await orders.getByRole('button', { name: 'Open' }).press('Enter');
  // A locator looks again at each use, so this one finds the order's details first and the shop's
  // after the link.
  const story = page.getByLabel('Details');
  await story.getByText('Wallet debited ₹196.01').waitFor();
  await story.getByRole('link', { name: retailer.username }).press('Enter');
  await page.getByRole('heading', { name: 'RAVI JADHAV' }).waitFor();
  await story.getByRole('link', { name: 'Recharges' }).press('Enter');
  await page.getByText('1 order', { exact: true }).waitFor();
  assert.deepEqual(troubles, []);
});

test('a staff member finds the order and nothing that his rights do not cover', async () => {
  // Replaces the whole list of rights, so seeing orders is the single one left when the page
  // opens.
  await world.sql.execute(`UPDATE staff_perms SET perms = '["view_orders"]' WHERE user_id = ?`, [staff.id]);
  const { page, troubles } = await openTab(browser, world.url, staff.app_token, { width: 1280 });
  await page.goto(`/#/admin/recharges?q=${NUMBER}`);
  await page.getByRole('button', { name: 'Open', exact: true }).click();
  const story = page.getByLabel('Details');
  await story.getByText(retailer.username).waitFor();
  // Besides a button without text there is just Share. Check status, Send to another API and Make
  // failed must be missing.
  assert.deepEqual(await story.getByRole('button').allTextContents(), ['', 'Share']);
  // `count()` does not wait, so it comes after the details are drawn. Neither the provider's name
  // nor the debited amount may show.
  assert.equal(await page.getByText(/Simulated|196\.01/).count(), 0);
  await story.getByText('Back in the wallet').waitFor();
  await story.getByText('Share', { exact: true }).click();
  await page.getByRole('dialog', { name: 'Receipt' }).getByText('Order', { exact: true }).waitFor();
  assert.deepEqual(troubles, []);
});

test('who decides after a colleague reads how it ended, and finds no button that would do nothing', async () => {
  const { t_pin } = mainadmin;
  // Decides through the API with the same admin account, past the open page, which therefore still
  // shows the old state.
  const colleague = (action: string, fields: object) =>
    world.call('admin', action, { t_pin, ...fields }, mainadmin);
  const { page } = await openTab(browser, world.url, mainadmin.app_token, { width: 1280 });
  const dialog = page.getByRole('dialog');
  // Sends a decision that comes too late. Afterwards the dialog must tell the real end and keep no
  // button for deciding.
  async function decide(action: string, told: string) {
    await dialog.getByLabel('Your transaction PIN').fill(t_pin);
    await dialog.getByRole('button', { name: action, exact: true }).click();
    await dialog.getByText(told).waitFor();
    assert.deepEqual(await dialog.getByRole('button').allTextContents(), ['', 'Close']);
  }

  const sale = { number: '9830010193', operator: '1', amount: 199, t_pin: retailer.t_pin };
  const { order_id } = (await world.call('recharge', 'submit', sale, retailer)).results;
  await page.goto(`/#/admin/recharges?open=${order_id}`);
  // The dialog has to open before the colleague acts, or the page could already show the order as
  // successful.
  await page.getByRole('button', { name: 'Make failed' }).click();
  // The page's address takes the `order_id`, while `recharge_force` takes the row's own id.
  const order = await world.sql.fetch_value('SELECT id FROM recharges WHERE order_id = ?', [order_id]);
  await colleague('recharge_force', { id: order, status: 'success' });
  await decide('Confirm: make failed', 'It is successful by now.');

  await world.call('wallet', 'payout_request', { amount: 1000, t_pin: retailer.t_pin }, retailer);
  await page.goto('/#/admin/payouts');
  await page.getByRole('button', { name: 'Reject', exact: true }).click();
  // Takes the first payout of the list, which is the one requested above.
  const [{ id }] = (await colleague('payout_list', {})).results;
  await colleague('payout_decide', { id, decision: 'approve', utr: 'SBIN77' });
  await decide('Reject', 'This payout was already decided');
});
