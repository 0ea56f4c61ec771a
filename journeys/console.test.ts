/*
 * Drives the administrator's pages in a real browser and then looks for the effect elsewhere: on a
 * shop's own page, in a sign-in call or in the database. One world and one browser serve the whole
 * file, so a balance, a parent or a switch that one test changes stays changed for those after it.
 * Tests reach a console page through `openConsole`, and one that must prepare its tab before the
 * first load uses `openTab` itself. Where a test takes `troubles` from its tab, it expects that
 * list to be empty at the end.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import type { Page } from 'playwright-core';
import { start_world } from '../test/world.ts';
import { openTab } from './app.ts';
import { openBrowser } from './browser.ts';
import { button, glimpses } from './hands.ts';

const world = await start_world();
const { mainadmin, staff, retailer, second_retailer, distributor, supdistributor } = world.accounts;
const browser = await openBrowser();

/**
 * The path goes behind `/#/admin/` and may carry its own query, as in `users?open=...`. Of the
 * account only the token is used, so another person is passed whole, and the administrator is the
 * default.
 */
async function openConsole(path: string, { app_token } = mainadmin) {
  const tab = await openTab(browser, world.url, app_token, { width: 1280 });
  await tab.page.goto(`/#/admin/${path}`);
  return tab;
}

const rows = (page: Page) => page.getByRole('table', { name: 'Users' }).locator('tbody tr');
/**
 * Looks for the button inside the dialog, because the button that opened it can bear the same
 * name, as with "Move". It does not wait for the outcome: the caller must wait for the message it
 * expects.
 */
const confirm = async (page: Page, action: string, pin = mainadmin.t_pin) => {
  await page.getByLabel('Your transaction PIN').fill(pin);
  await page.getByRole('dialog').getByRole('button', { name: action, exact: true }).click();
};

test('the administrator finds an account, puts money in, moves it and resets its password', async () => {
  const { page, troubles } = await openConsole(`users?createby=${distributor.username}`);
  await page.getByText('2 shown').waitFor();
  const search = page.getByPlaceholder('Search name / mobile / username');
  await search.fill(supdistributor.mobile_no);
  await search.press('Enter');
  await rows(page).getByText(supdistributor.username).waitFor();
  // The search must have made an entry in the history, or going back would not restore the filter
  // by team.
  await page.goBack();
  await page.getByText(`Showing the team of @${distributor.username}`).waitFor();
  await page.getByText('2 shown').waitFor();

  // From one profile to the next with the arrows.
  await rows(page).first().getByRole('button', { name: 'Open' }).press('Enter');
  await page.getByRole('heading', { name: 'Lata Bhosale' }).waitFor();
  await page.keyboard.press('ArrowDown');
  await page.getByRole('heading', { name: 'Ravi Jadhav' }).waitFor();

  await button(page, 'Wallet adjustment').click();
  // The next line types into whatever has the focus, so the test first waits until the dialog has
  // put it on the amount.
  await page.getByLabel('Amount').and(page.locator(':focus')).waitFor();
  await page.keyboard.type('1500.50');
  await page.getByLabel('Remark (required)').fill('Cash at the office');
  // The dialog works out the result before anything is booked: 25,000.00 + 1,500.50 = 26,500.50.
  await page.getByText(`Credit ₹1,500.50 for ${retailer.username}?`).waitFor();
  await page.getByText('₹25,000.00 now and ₹26,500.50 afterwards').waitFor();
  // Picks a PIN that surely differs from the right one. The balance further down is 26,500.50 and
  // not 28,001.00, so the refused attempt booked nothing.
  await confirm(page, 'Credit ₹1,500.50', mainadmin.t_pin === '1111' ? '2222' : '1111');
  await page.getByText('Wrong Transaction PIN!').waitFor();
  await confirm(page, 'Credit ₹1,500.50');
  await page.getByText('Done. New balance ₹26,500.50').waitFor();
  await rows(page).getByText('26,500.50').waitFor();

  const shop = await openTab(browser, world.url, retailer.app_token);
  await shop.page.goto('/#/user/notifications');
  await shop.page.getByText('₹1,500.50 credited. Wallet balance ₹26,500.50.').waitFor();

  await button(page, 'Move').click();
  await page.getByLabel('New parent username').fill(supdistributor.username);
  await page.getByText(`Move @${retailer.username} under @${supdistributor.username}?`).waitFor();
  await confirm(page, 'Move');
  await page.getByText(`@${retailer.username} now stands under @${supdistributor.username}.`).waitFor();
  // He has left the team that the list shows; his profile stays open.
  await page.getByText('1 shown').waitFor();

  await button(page, 'Reset password').click();
  await confirm(page, 'Reset password');
  const told = await page.getByText('New value (shown once):').textContent();
  // The new password is the last ten hexadecimal digits of the sentence. Any text behind it would
  // make the match fail.
  const password = /[0-9a-f]{10}$/.exec(told!)![0];
  // Asks the service directly, so neither the console's page nor the shop's takes part in the
  // proof.
  const sign_in = (typed: string) =>
    world.call('auth', 'login', { username: retailer.username, password: typed });
  assert.equal((await sign_in(retailer.password)).status, false);
  assert.equal((await sign_in(password)).status, true);
  // The profile opens again after a reload, but the password must not come back with it.
  await page.reload();
  await page.getByRole('heading', { name: 'Ravi Jadhav' }).waitFor();
  assert.doesNotMatch(await page.locator('body').innerText(), new RegExp(password));
  assert.deepEqual(troubles, []);
});

test('an employee may look at people and sees neither money nor identity numbers', async () => {
  // Replaces the employee's whole list of rights, so looking at people is all that this list
  // grants him.
  await world.sql.execute(`UPDATE staff_perms SET perms = '["view_users"]' WHERE user_id = ?`, [staff.id]);
  const { page, troubles } = await openConsole(`users?open=${second_retailer.username}`, staff);
  const profile = page.getByRole('complementary', { name: 'Details' });
  // `count()` does not wait. Only when the profile's data has arrived does a count of 0 mean that
  // a line is left out.
  await profile.getByText('Nashik', { exact: true }).first().waitFor();
  const line = (label: string) =>
    profile.locator('dl > div').filter({ hasText: label }).locator('dd').first().textContent();
  // The last four characters stay readable: 6 of the PAN's 10 are covered, and 8 of the Aadhaar's
  // 12.
  assert.deepEqual(await Promise.all(['PAN', 'Aadhaar'].map(line)), ['XXXXXX006F', 'XXXXXXXX0006']);
  // "-" would say that he has none.
  for (const label of ['Wallet', 'Plan', 'API only, no sign-in', 'Coupon price'])
    assert.equal(await profile.getByText(label, { exact: true }).count(), 0, label);
  // One button without any text is left, so no action such as "Reset password" is offered by name.
  assert.deepEqual(await profile.getByRole('button').allTextContents(), ['']);
  assert.doesNotMatch(await page.locator('main').innerText(), /₹|10,000/);
  assert.deepEqual(troubles, []);
});

test('a service that is switched off disappears for the shops', async () => {
  const { page, troubles } = await openConsole('services');
  const shop = await openTab(browser, world.url, second_retailer.app_token);
  const entry = (service: string) => shop.page.locator(`main a[href="#/user/${service}"]`);
  await shop.page.goto('/#/user/more');
  await entry('find-pan').waitFor();
  await glimpses(page, /Find PAN is OFF\./, () =>
    page.getByRole('switch', { name: 'Find PAN' }).press('Space'),
  );
  await shop.page.reload();
  // A page that is still drawing has no entry at all. Waiting for a service that stays proves that
  // the list is there before the other one is looked for.
  await entry('nsdl-pan').waitFor();
  await entry('find-pan').waitFor({ state: 'detached' });
  // The address typed by hand must be stopped too, not just the link.
  await shop.page.goto('/#/user/find-pan');
  await shop.page.getByRole('heading', { name: 'Not available right now' }).waitFor();

  await page.goto('/#/admin');
  await page.getByText(/Services switched off: .*findpan/).waitFor();
  assert.deepEqual(troubles, []);
});

test('the dashboard has room for crores', async () => {
  // `openConsole` would load the page at once, and the changed answer has to be in place before
  // that.
  const { page } = await openTab(browser, world.url, mainadmin.app_token, { width: 1280 });
  await page.route('**/admin.php', async (route) => {
    const response = await route.fetch();
    const json = await response.json();
    // Other actions go through the same address and keep their real answers.
    if (route.request().postDataJSON().action === 'dashboard')
      Object.assign(json.results, {
        wallet_total: '1234567890.50',
        recharge_today: [{ status: 'success', n: 123_456, amt: '98765432.10' }],
      });
    await route.fulfill({ response, json });
  });
  await page.goto('/#/admin');
  const today = page.getByRole('region', { name: 'Business today' });
  await today.getByText('₹1,23,45,67,890.50').waitFor();
  // The difference is how far the content sticks out of the card, in pixels.
  assert.equal(await today.evaluate((card) => card.scrollWidth - card.clientWidth), 0);
});

test('a search that stands in the address keeps the keyboard while somebody types', async () => {
  const { page } = await openConsole('operators');
  await page.getByLabel('Search operator, type or API').click();
  await page.keyboard.type('airtel');
  // If the field lost the focus when the address changes, the letters after that would be missing
  // from `q`.
  await page.waitForURL('**/#/admin/operators?q=airtel');
});

test('a dialog that takes the place of another leaves the keyboard where the first one found it', async () => {
  const { page } = await openConsole('apis');
  const add = button(page, 'Add API');
  await add.press('Enter');
  await page.getByRole('dialog').getByLabel('Name').fill('PlanAPI 2');
  await page.keyboard.press('Enter');
  await page.getByRole('heading', { name: /^PlanAPI 2 #/ }).waitFor();
  await page.keyboard.press('Escape');
  // The second dialog took over from the first, whose fields are gone by now. The focus must
  // return to the button that opened the first.
  await add.and(page.locator(':focus')).waitFor();
});

test('who switches a provider off learns that it goes on getting orders, and moves them', async () => {
  const served = () => world.sql.fetch_value('SELECT COUNT(*) FROM operator_code WHERE api_id = 1');
  // Counted before anything changes. The page must name this same number at each step, and the
  // database must count 0 at the end.
  const all = await served();
  const { page } = await openConsole('apis');
  const row = page.getByRole('listitem').filter({ hasText: 'Simulated One' });
  await row.getByRole('switch', { name: 'Recharge' }).click();
  await page.getByText(`It stays the main API of ${all} operators`).waitFor();
  await button(page, 'Switch off').click();
  await row.getByRole('link', { name: 'Move them' }).click();
  const bar = page.getByRole('region', { name: 'Change together' });
  // The link has already selected the operators that the provider serves, so nobody has to tick
  // them.
  await bar.getByText(`${all} selected`).waitFor();
  // On a phone the bar scrolls within itself, and the page does not grow with it.
  const desk = page.viewportSize()!;
  await page.setViewportSize({ width: 360, height: 740 });
  assert.ok((await page.evaluate(() => document.documentElement.scrollWidth)) <= 360);
  await page.setViewportSize(desk);
  await bar.getByLabel('Main API').selectOption('Simulated Two');
  await button(bar, 'Set').first().click();
  await page.getByText(`Served today by Simulated One (${all}).`).waitFor();
  await button(page, 'Yes, apply').click();
  await page.getByText(`${all} operator(s) updated.`).waitFor();
  assert.equal(await served(), 0);
});
