/*
 * Drives a shop's browser through three PAN journeys: applying for a card, searching for a lost
 * number, and tracking an application through the e-PAN portal. The tests share one world, one
 * browser and one shop account, so rows written by an earlier test are still there for the next.
 * Steps go through the page as a shop would take them, while the database is read for values made
 * at run time and changed to make an entry look older. What openTab gathers in troubles must still
 * be empty when a journey ends.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { setTimeout as pause } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { start_world } from '../test/world.ts';
import { openTab } from './app.ts';
import { openBrowser } from './browser.ts';
import { field, fill, heading, tap, tapPin } from './hands.ts';

const world = await start_world();
const shop = world.accounts.second_retailer;
const browser = await openBrowser();

/**
 * Paying is a tap on the named button followed by the transaction PIN, so a caller must have
 * filled in the form already.
 */
async function pay(page: Page, name: string) {
  await tap(page, name);
  await tapPin(page, shop.t_pin);
}

test('a shop activates NSDL, applies, and comes back from Protean to the acknowledgement', async () => {
  const { page, troubles } = await openTab(browser, world.url, shop.app_token);
  // Surname, birth date and e-mail stay the same from call to call, so two applications differ in
  // first name and mobile alone. It returns once the PIN is typed; the caller waits for the
  // outcome.
  const apply = async (name: string, mobile: string) => {
    await page.getByRole('tab', { name: 'New application' }).click();
    await fill(page, { 'First name': name, 'Last name': 'Kale', 'Date of birth': '1990-01-31' });
    await fill(page, { 'Mobile number': mobile, Email: 'kale@example.com' });
    await pay(page, 'Continue to e-KYC');
  };
  await page.goto('/#/user/nsdl-pan');
  await pay(page, 'Activate now');

  await apply('Mira', '90000 00091');
  // The number ending in 91 brings a refused authorisation, and the alert must also say that the
  // money went back to the wallet.
  await page
    .getByRole('alert')
    .getByText(/Authorization Failed.*returned to your wallet/)
    .waitFor();
  // The same customer applies again with a country code, a space and a dash in the number. The
  // query below finds the row under the plain ten digits 9000000001.
  await apply('Mira', '+91 90000-00001');
  await tap(page, 'Complete e-KYC');
  await heading(page, 'Application Success');
  const ack_no = await world.sql.fetch_value<string>(
    "SELECT ack_no FROM ekycpancard WHERE mobile = '9000000001'",
  );
  await page.getByRole('status').getByText(ack_no!).waitFor();

  // This customer walks away from the Protean page, and comes again.
  await apply('Anil', '9000000002');
  // The heading proves that the order was paid and Protean reached; going back any sooner would
  // not leave an unfinished order.
  await heading(page, 'Protean e-KYC');
  await page.goBack();
  await page.getByRole('tab', { name: 'New application' }).click();
  // The number is typed with a space this time, and the notice about the paid order must appear
  // all the same.
  await fill(page, { 'First name': 'Anil', 'Mobile number': '90000 00002' });
  await page.getByText(/^The order for Anil Kale from .* is paid for, and not finished/).waitFor();
  await tap(page, 'Resume');
  await tap(page, 'Complete e-KYC');
  await page
    .getByRole('article')
    .filter({ hasText: 'Anil Kale' })
    .getByRole('button', { name: 'Track' })
    .click();
  await page.getByRole('dialog', { name: 'Status' }).getByText('PAN ALLOTTED').waitFor();
  await page.keyboard.press('Escape');

  // The next customer stands before an empty form: a filled one would be paid for again.
  await page.getByRole('tab', { name: 'New application' }).click();
  assert.equal(await field(page, 'First name').inputValue(), '');
  // Leaving by way of Home and returning tries a second road to the form, besides the change of
  // tab above.
  await page.getByRole('link', { name: 'Home', exact: true }).click();
  await page.getByRole('link', { name: 'NSDL PAN', exact: true }).click();
  assert.equal(await field(page, 'First name').inputValue(), '');
  assert.deepEqual(troubles, []);
});

test('a shop finds and copies a PAN, and is told when a search must wait', async () => {
  const { page, context, troubles } = await openTab(browser, world.url, shop.app_token);
  // Without these permissions the page could not read the clipboard back for the comparison below.
  await context.grantPermissions(['clipboard-read', 'clipboard-write']);
  await page.goto('/#/user/find-pan');
  await fill(page, { 'Name as per Aadhaar': 'Mira Kale', 'Date of birth': '1990-01-31' });
  await fill(page, { 'Aadhaar number': '5000-1111-2200' });
  await pay(page, 'Find PAN');
  await tap(page, 'Copy PAN');
  // No WHERE is needed because this is the first search stored in this world; a search made
  // earlier in the file would make the answer uncertain.
  const pan = await world.sql.fetch_value<string>('SELECT pan FROM findpan');
  assert.equal(await page.evaluate(() => navigator.clipboard.readText()), pan);

  await tap(page, 'Search another');
  // These are the digits of the first search without its dashes, so it counts as a repeat and the
  // shop is sent to History.
  await fill(page, { 'Aadhaar number': '500011112200' });
  await pay(page, 'Find PAN');
  await page.getByText('History shows what was found').waitFor();
  await fill(page, { 'Aadhaar number': '500011112296' });
  await pay(page, 'Find PAN');
  await heading(page, 'Request accepted');
  await page.getByRole('tab', { name: 'History' }).click();
  const searches = page.getByRole('article');
  await searches.filter({ hasText: 'XXXXXXXX2296' }).getByText('Pending').waitFor();
  // The successful search is moved six days back and the pending one stays at today, so a range of
  // seven days must show both.
  await world.sql.execute(
    "UPDATE findpan SET date_time = date_time - INTERVAL 6 DAY WHERE status = 'Success'",
  );
  await tap(page, '7 days');
  await searches.filter({ hasText: 'XXXXXXXX2200' }).waitFor();
  // Find PAN was paid three times, yet two entries stand here: the repeated number added none. The
  // wait above comes first because count() does not wait.
  assert.equal(await searches.count(), 2);
  assert.deepEqual(troubles, []);
});

test('a shop opens the e-PAN portal, signed in, and tracks an application', async () => {
  const { page, context, troubles } = await openTab(browser, world.url, shop.app_token);
  await page.goto('/#/user/epan');
  await fill(page, { 'Acknowledgement number': '881200' });
  await tap(page, 'Track');
  await page.getByText('PAN ALLOTTED').waitFor();
  // The wait for the new tab starts together with the tap, since a tab that opened before anyone
  // listened would be missed.
  const [portal] = await Promise.all([context.waitForEvent('page'), tap(page, 'Open e-PAN portal')]);
  await portal.getByText('Signed in as RT1000002 of Kavro.').waitFor();

  // So long after the tap, the browser opens nothing.
  await page.route('**/pan.php', async (route) => {
    await pause(6_000);
    await route.continue();
  });
  // Awaited after the tap, not here, so that an early answer cannot slip past.
  const answered = page.waitForResponse('**/pan.php');
  await tap(page, 'Open e-PAN portal');
  await answered;
  // The driver's looks at the page would count as taps.
  await pause(1_000);
  // The portal could not open by itself, so the page offers a button, and this new tap lets the
  // browser open the tab.
  const [late] = await Promise.all([context.waitForEvent('page'), tap(page, 'Open')]);
  await late.getByText('Signed in as RT1000002 of Kavro.').waitFor();
  // Three tabs: the shop's own and the two portals. A late window that had opened by itself would
  // make it four.
  assert.equal(context.pages().length, 3);
  assert.equal((await page.request.get('/img/kavro_logo.png')).headers()['content-type'], 'image/png');
  assert.deepEqual(troubles, []);
});
