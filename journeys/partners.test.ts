/*
 * Follows API access from three sides: the partner who manages his own key, the office that makes
 * one for him, and a visitor who reads the documentation. Keys shown on the page are tried against
 * the real partner API through outcome, so a journey proves that a key works and not merely that
 * it is displayed. The tests share one world and one partner account, and the second begins by
 * clearing the key that the first has left.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import type { Page } from 'playwright-core';
import { partner_api } from '../test/partner.ts';
import { start_world } from '../test/world.ts';
import { openTab } from './app.ts';
import { openBrowser } from './browser.ts';
import { field, tap } from './hands.ts';

const world = await start_world();
const { apipartner, mainadmin, retailer } = world.accounts;
const { api } = partner_api(world);
const browser = await openBrowser();

/**
 * An answer without a code counts as accepted; otherwise the refusal code itself is returned. The
 * address is passed along, since a good key is still refused from an unlisted server.
 */
const outcome = async (key: string, from: string) =>
  (await api('balance', {}, { key, from })).code ?? 'accepted';

/**
 * The button on the page and the one in the dialog bear the same name, so the second tap is
 * confined to the dialog. Waiting until the dialog is gone lets the caller look at the page behind
 * it, for a wrong PIN as well as a right one.
 */
async function makeKeys(page: Page, pinLabel: string, action: string, pin: string) {
  await field(page, pinLabel).fill(pin);
  await tap(page, action);
  const question = page.getByRole('dialog', { name: action });
  await tap(question, action);
  await question.waitFor({ state: 'detached' });
}

test('a partner makes a key, lists a server and saves a callback', async () => {
  const { page, troubles } = await openTab(browser, world.url, apipartner.app_token);
  const generate = (pin: string) =>
    makeKeys(page, 'Transaction PIN (to generate a new key)', 'Regenerate key', pin);
  await page.goto('/#/user/api-access');
  await generate('0000');
  await page.getByText('Wrong Transaction PIN!').waitFor();
  await generate(apipartner.t_pin);
  const key = await field(page, 'API key').inputValue();

  await field(page, 'IP address').fill('198.51.100.4');
  await tap(page, 'Add IP');
  const listed = page.getByRole('listitem').filter({ hasText: '198.51.100.4' });
  await listed.waitFor();
  // Two things at once: the new key works from the listed address, and the key the partner had
  // before is no longer known.
  assert.deepEqual(
    [await outcome(key, '198.51.100.4'), await outcome(apipartner.api_key!, '127.0.0.1')],
    ['accepted', 'INVALID_KEY'],
  );
  await tap(listed, 'Remove');
  await tap(page.getByRole('dialog', { name: 'Remove 198.51.100.4?' }), 'Remove');
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  // The code differs from INVALID_KEY above: the key itself still holds, and it is the address
  // that is refused.
  assert.equal(await outcome(key, '198.51.100.4'), 'IP_NOT_ALLOWED');

  await field(page, 'NSDL PAN callback URL').fill('https://partner.example/nsdl');
  await tap(page, 'Save callbacks');
  await page.getByText('Callback saved.').waitFor();

  await page.getByRole('link', { name: 'Open API documentation' }).click();
  await page.getByRole('link', { name: 'My API key and IPs' }).click();
  await page.getByText('A key exists.').waitFor();
  // The full key could be read right after it was made; on coming back the page says that one
  // exists and has no field for it.
  assert.equal(await field(page, 'API key').count(), 0);
  assert.equal(await field(page, 'NSDL PAN callback URL').inputValue(), 'https://partner.example/nsdl');
  assert.deepEqual(troubles, []);
});

test('the office makes a partner’s first key, which replaces none, and sees it once', async () => {
  // An empty key puts the partner back to the state before his first one, whatever the earlier
  // test generated.
  await world.sql.execute("UPDATE loginusers SET api_key = '' WHERE id = ?", [apipartner.id]);
  const { page, troubles } = await openTab(browser, world.url, mainadmin.app_token, { width: 1280 });
  await page.goto('/#/admin/partners');
  await tap(page, 'Manage');
  await field(page, 'Callback URL (recharge result is posted here)').fill('https://partner.example/new');
  await tap(page, 'Save URLs');
  await page.getByText('Saved.').waitFor();
  await field(page, 'IP address').fill('198.51.100.5');
  await tap(page, 'Add');
  await page.getByText('IP added.').waitFor();
  await field(page, 'Your PIN').fill(mainadmin.t_pin);
  await tap(page, 'New keys');
  // The key is read straight after the tap: with no old key to replace, no question has to be
  // confirmed, unlike in makeKeys.
  assert.equal(await outcome(await field(page, 'API key').inputValue(), '198.51.100.5'), 'accepted');

  await tap(page.getByRole('complementary', { name: 'Details' }), 'Close');
  // The table behind the panel must show the new address without a reload.
  await page.getByRole('cell', { name: 'https://partner.example/new' }).waitFor();
  await tap(page, 'Manage');
  // The PIN field shows that the panel has opened again; without this wait the count of zero could
  // be taken from a panel not yet drawn.
  await field(page, 'Your PIN').waitFor();
  assert.equal(await field(page, 'API key').count(), 0);
  assert.deepEqual(troubles, []);
});

test('a visitor reads every endpoint on a phone; a retailer has no access of his own', async () => {
  const { page, troubles } = await openTab(browser, world.url);
  await page.goto('/#/api-docs');
  await page.getByRole('link', { name: 'Ask for API access' }).waitFor();
  await page.getByText(`${world.url}/portal_api/partner.php`, { exact: true }).waitFor();
  assert.equal(await page.getByRole('img', { name: /^(Your server sends|Life of an order)/ }).count(), 2);
  let cards = 0;
  for (const group of await page
    .getByRole('tablist', { name: 'Endpoints' })
    .getByRole('tab')
    .allInnerTexts()) {
    await page.getByRole('tab', { name: group }).click();
    await page.getByRole('tabpanel', { name: group }).waitFor();
    // all() takes what is there at that moment and does not wait, hence the wait for the panel
    // just before.
    for (const summary of await page.getByRole('tabpanel', { name: group }).locator('summary').all()) {
      await summary.click();
      cards += 1;
    }
    // Measured with the cards of the group open, when long examples could push the page wider than
    // the screen. The group's name is the message if it fails.
    assert.ok(await page.evaluate(() => document.documentElement.scrollWidth <= innerWidth), group);
  }
  // A card is counted for each summary opened across the tabs, so adding or removing an endpoint
  // means changing the 18.
  assert.deepEqual([cards, troubles], [18, []]);

  const shop = await openTab(browser, world.url, retailer.app_token);
  await shop.page.goto('/#/user/api-access');
  await shop.page.getByText('API access is only for API partner accounts.').waitFor();
});
