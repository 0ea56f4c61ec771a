/*
 * Drags a finger down an app page that takes itself for the native app and checks when letting go
 * reloads it. Three pulls run in one page: one too short, one long but with an `.ns-go` element
 * present, and one just long enough.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { openApp, person } from './app.ts';
import { openSite } from './site.ts';

const site = await openSite();

test('the installed app reloads after a long enough pull, but never under an open payment', async () => {
  const { page } = await openApp(site, person('retailer'));
  await page.addInitScript(() => Object.assign(globalThis, { Capacitor: { isNativePlatform: () => true } }));
  await page.goto('/#/user/more');
  await page.getByRole('main').waitFor();
  await page.waitForFunction(() => !document.getElementById('boot'));

  const finger = await page.context().newCDPSession(page);
  await finger.send('Emulation.setTouchEmulationEnabled', { enabled: true });
  const touch = (type: 'touchStart' | 'touchMove' | 'touchEnd', y?: number) =>
    finger.send('Input.dispatchTouchEvent', { type, touchPoints: y === undefined ? [] : [{ x: 180, y }] });
  // The finger stays down after the last move, so a caller can read the indicator before lifting
  // it.
  const pull = async (travel: number) => {
    await touch('touchStart', 300);
    await touch('touchMove', 320);
    await touch('touchMove', 300 + travel);
  };
  const indicator = page.getByRole('status').filter({ hasText: /refresh/i });

  await pull(140);
  await indicator.getByText('Pull to refresh').waitFor();
  await touch('touchEnd');
  await indicator.waitFor({ state: 'detached' });

  await page.evaluate(() => document.body.insertAdjacentHTML('beforeend', '<i class="ns-go"></i>'));
  await pull(200);
  await touch('touchEnd');
  assert.equal(await indicator.count(), 0);
  await page.evaluate(() => document.querySelector('.ns-go')!.remove());

  // 140 still asks for more pulling and 146 may be released, so the threshold lies between them.
  await pull(146);
  await indicator.getByText('Release to refresh').waitFor();
  // The wait starts before the finger lifts, or a quick load could be missed.
  await Promise.all([page.waitForEvent('load'), touch('touchEnd')]);
});
