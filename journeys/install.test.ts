import assert from 'node:assert/strict';
import test from 'node:test';
import type { Page } from 'playwright-core';
import { start_world } from '../test/world.ts';
import { openBrowser } from './browser.ts';

const world = await start_world();
const browser = await openBrowser();

const ANDROID = 'Mozilla/5.0 (Linux; Android 14) Chrome/130 Mobile';
const IPHONE = 'Mozilla/5.0 (iPhone; CPU iPhone OS 18_0 like Mac OS X) Safari/604.1';

const dialog = (page: Page) => page.getByRole('dialog', { name: 'Install the app' });
const bar = (page: Page) => page.getByRole('region', { name: 'Install app' });

async function open(userAgent: string | undefined, before = () => {}) {
  const viewport = { width: userAgent ? 360 : 1280, height: 740 };
  const page = await (await browser.newContext({ baseURL: world.url, userAgent, viewport })).newPage();
  await page.addInitScript(before);
  await page.goto('/#/login');
  await page.getByLabel('Username or mobile number').waitFor();
  return page;
}

/** Tells whether the browser's own banner was held back. */
const offer = (page: Page, outcome: string) =>
  page.evaluate((outcome) => {
    const event = new Event('beforeinstallprompt', { cancelable: true });
    return !window.dispatchEvent(
      Object.assign(event, { prompt: async () => {}, userChoice: Promise.resolve({ outcome }) }),
    );
  }, outcome);

async function showsNothing(page: Page) {
  await page.waitForLoadState('networkidle');
  assert.equal(await dialog(page).or(bar(page)).count(), 0);
}

test('Android without an offer may go on in the browser, for three days', async () => {
  const page = await open(ANDROID);
  const onward = page.getByRole('button', { name: 'continue in browser' });
  await dialog(page).getByText('Google Chrome').waitFor();
  await onward.click();
  await page.reload();
  await showsNothing(page);
  await page.evaluate(() => localStorage.setItem('kavro_install_hide', String(Date.now() - 259_200_000)));
  await page.reload();
  await dialog(page).waitFor();
});

test('Android with an offer installs, and is left with the bar', async () => {
  const page = await open(ANDROID);
  assert.ok(await offer(page, 'accepted'));
  await dialog(page).getByRole('button', { name: 'Install app' }).waitFor();
  assert.equal(await dialog(page).getByRole('button').count(), 1);
  await dialog(page).getByRole('button').click();
  await page.evaluate(() => window.dispatchEvent(new Event('appinstalled')));
  await bar(page).waitFor();
  await bar(page).getByRole('button', { name: 'Install' }).click();
  await page.getByRole('dialog', { name: 'How to install' }).getByRole('button', { name: 'Got it' }).click();
});

test('an iPhone has no way round, except in the administration and in the installed app', async () => {
  const page = await open(IPHONE);
  await dialog(page).getByText('at the bottom of Safari').waitFor();
  await page.keyboard.press('Escape');
  assert.deepEqual([await dialog(page).count(), await dialog(page).getByRole('button').count()], [1, 0]);
  await page.goto('/?invited#/register?refer_id=5');
  await dialog(page).getByText('enter the referral ID 5').waitFor();

  await page.evaluate(
    (token) => sessionStorage.setItem('kavro_token', token),
    world.accounts.mainadmin.app_token,
  );
  // Loaded anew: the sign-in page would lead him to the dashboard, and that could come second.
  await page.goto('/?signed-in#/admin/kyc');
  await page.getByText('No records.').waitFor();
  await showsNothing(page);
  await page.goto('/?signed-in#/contact');
  await dialog(page).waitFor();

  await showsNothing(await open(IPHONE, () => void Object.assign(navigator, { standalone: true })));
});

test('a desktop gets the bar only with an offer, until it is put off', async () => {
  const page = await open(undefined);
  await showsNothing(page);
  await offer(page, 'dismissed');
  await bar(page).getByRole('button', { name: 'Not now' }).click();
  await offer(page, 'dismissed');
  await showsNothing(page);
});
