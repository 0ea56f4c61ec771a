/*
 * Checks how the web page behaves inside the phone app, with a fake shell in place of the native
 * one. The shell is put in before the page loads and writes down each plugin call; calls hands
 * that list over and empties it, so a check sees what came since the last look. Server answers are
 * set by path on a small site, with no world behind it.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import type { Page } from 'playwright-core';
import { calls, shell } from './phone-shell.ts';
import { openSite } from './site.ts';

const site = await openSite();
site.answers.set('/portal_api/user.php', () => ({ body: '{"status":true,"message":"OK","results":{}}' }));
site.answers.set('/media/form', () => ({ type: 'text/plain', body: 'a form' }));

/**
 * The script must be added before goto, so that the page finds the shell when its own code starts.
 * Once the boot element is gone, the app is running and can handle links and the back button.
 */
async function openApp(): Promise<Page> {
  const page = await (await site.browser.newContext()).newPage();
  await page.addInitScript(shell);
  await page.goto(`${site.url}/#/about`);
  await page.locator('#boot').waitFor({ state: 'detached' });
  return page;
}

test('links that the web view cannot follow go to the shell', async () => {
  const page = await openApp();
  // The link is put into the page and clicked from there, and the wait holds until the shell has
  // been asked for something. The markup is passed as an argument because the inner function runs
  // in the page and cannot see this scope.
  const tap = async (link: string) => {
    await page.evaluate((link) => {
      document.body.insertAdjacentHTML('beforeend', link);
      (document.body.lastElementChild as HTMLElement).click();
    }, link);
    await page.waitForFunction(() => shellCalls.length > 0);
    return calls(page);
  };
  assert.deepEqual(await tap('<a target="_blank" href="https://bank.example/">Bank</a>'), [
    ['Browser.open', { url: 'https://bank.example/' }],
  ]);
  // Runs of other characters in the name become one underscore: " #", " (" and ")" each turn into
  // "_", giving Form_12_new_.txt.
  assert.deepEqual(await tap('<a download="Form #12 (new).txt" href="/media/form">Form</a>'), [
    [
      'Filesystem.writeFile',
      {
        path: 'Kavro/Form_12_new_.txt',
        data: Buffer.from('a form').toString('base64'),
        directory: 'DOCUMENTS',
        recursive: true,
      },
    ],
  ]);
  // No answer is set for this path, so there is nothing to save, and the browser gets the link as
  // a full address.
  assert.deepEqual(await tap('<a download href="/media/gone.pdf">Gone</a>'), [
    ['Browser.open', { url: `${site.url}/media/gone.pdf` }],
  ]);
});

test('the back button closes, goes back, and leaves on the second press', async () => {
  site.answers.set('/version.json', () => ({ body: '{"id":"2"}' }));
  const page = await openApp();
  const back = () => page.evaluate(() => pressBack());
  await page.evaluate(() => {
    location.hash = '#/contact';
  });
  const sheet = page.getByRole('dialog', { name: 'New version available' });
  await sheet.waitFor();
  // With the sheet open, the first press closes it and the route stays at contact; the next one
  // goes back.
  await back();
  await sheet.waitFor({ state: 'detached' });
  assert.equal(new URL(page.url()).hash, '#/contact');
  await back();
  await page.waitForURL('**/#/about');

  // Puts the app at its root without a new history entry, so that a press of back has nowhere to
  // go but out.
  await page.evaluate(() => history.replaceState(null, '', '/#/'));
  // The second press counts for two seconds only, which stand still here.
  await page.clock.install();
  await page.clock.pauseAt(Date.now() + 60_000);
  await back();
  await page.getByText('Press back again to exit').waitFor();
  // The first press shows the notice and must not ask the shell for anything.
  assert.deepEqual(await calls(page), []);
  await back();
  assert.deepEqual(await calls(page), [['App.exitApp', undefined]]);
});
