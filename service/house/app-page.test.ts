/*
 * Opens the login page of a running test portal in a real browser and checks both sides of its
 * content policy. The app must start without a single console error, and an inline script added
 * afterwards must not run.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { openBrowser } from '../../journeys/browser.ts';
import { start_world } from '../../test/world.ts';

const world = await start_world();
const browser = await openBrowser();

test('the app starts under the policy that the page carries, and foreign scripts do not', async () => {
  const page = await browser.newPage({ serviceWorkers: 'allow' });
  const troubles: string[] = [];
  // The listeners are set before the page is opened, or errors from its first moments would be
  // lost.
  page.on('console', (line) => line.type() === 'error' && troubles.push(line.text()));
  page.on('pageerror', (error) => troubles.push(String(error)));
  await page.goto(`${world.url}/#/login`);
  await page.waitForFunction(() => document.getElementById('root')?.firstChild);
  await page.waitForFunction(() => !document.getElementById('boot'));
  assert.deepEqual(troubles, []);

  // The wait begins before the script is added, since the message may come before evaluate
  // returns.
  const refused = page.waitForEvent('console', (line) => /Content Security Policy/.test(line.text()));
  const run = await page.evaluate(() => {
    const script = document.createElement('script');
    script.textContent = 'window.foreign = true';
    document.body.append(script);
    // An inline script runs while it is being appended, so its mark would already be there.
    return 'foreign' in window;
  });
  assert.equal(run, false);
  await refused;
});
