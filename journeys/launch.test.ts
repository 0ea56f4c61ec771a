import assert from 'node:assert/strict';
import test from 'node:test';
import type { Request, Route } from 'playwright-core';
import { start_world } from '../test/world.ts';
import { openTab } from './app.ts';
import { openBrowser } from './browser.ts';

const { url, accounts } = await start_world();
const browser = await openBrowser();

/** The page, the app's files, then what they ask for first. On a slow connection each of them takes half a second. */
const WAITS = 3;
const MOST_BYTES = 165_000;

/** So long nothing more is asked for, although the page has nothing left to do. */
const QUIET = 600;

/** Everything that was asked for together must be there, or what the first files ask for would count by itself. */
const arrived = async (request: Request) => (await request.response())?.finished();

/**
 * Opens the app on a connection that answers only when nothing more is asked for, and then everything together.
 * Gives what was asked for in each of these waits until the launch screen left.
 */
async function launch(address: string, token?: string) {
  const { page, context, troubles } = await openTab(browser, url, token);
  const waits: Request[][] = [];
  let held: Route[] = [];
  let lastAsked = 0;
  await page.route('**/*', (route) => {
    held.push(route);
    lastAsked = Date.now();
  });
  /** Everything that can be asked for now has been. */
  const nothingMore = async () => {
    while (held.length === 0 || Date.now() - lastAsked < QUIET)
      await new Promise((ask) => setTimeout(ask, 20));
    if (waits.length > 0) await page.evaluate(() => new Promise((idle) => requestIdleCallback(idle)));
  };
  const left = () => page.evaluate(() => document.querySelector('#boot:not(.out)') === null);

  void page.goto(address, { waitUntil: 'commit' });
  await nothingMore();
  while (waits.length === 0 || !(await left())) {
    if (waits.length === 1)
      await page.waitForFunction(() => performance.getEntriesByType('paint').length > 1);
    const together = held;
    held = [];
    waits.push(together.map((route) => route.request()));
    await Promise.all(together.map((route) => route.continue()));
    await Promise.all(waits.at(-1)!.map(arrived));
    await nothingMore();
  }
  const sizes = await Promise.all(waits.flat().map((request) => request.sizes()));
  const asked = waits.map((requests) => requests.map((request) => new URL(request.url()).pathname));
  await context.close();
  return { asked, bytes: sizes.reduce((sum, { responseBodySize }) => sum + responseBodySize, 0), troubles };
}

for (const [who, address, token] of [
  ['a visitor', '/', undefined],
  ['somebody who signs in', '/#/login', undefined],
  ['a member', '/#/user', accounts.retailer.app_token],
] as const) {
  test(`${who} waits for three answers of the service and little data, and never at a blank page`, async () => {
    let seen = await launch(address, token);
    // A browser that got no processor for a while looks as if it had nothing more to ask. A real wait is there each time.
    for (let again = 0; again < 3 && (seen.asked.length !== WAITS || seen.bytes > MOST_BYTES); again += 1)
      seen = await launch(address, token);
    const { asked, bytes, troubles } = seen;
    assert.equal(asked.length, WAITS, JSON.stringify(asked, null, 1));
    assert.ok(bytes <= MOST_BYTES, `${bytes} bytes`);
    assert.deepEqual(troubles, []);
  });
}
