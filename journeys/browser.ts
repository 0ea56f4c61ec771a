import { after, afterEach } from 'node:test';
import { chromium } from 'playwright-core';

/** A browser for the tests of one file. A page that a test left open would go on moving and slow down the next. */
export async function openBrowser() {
  const browser = await chromium.launch({ executablePath: '/usr/bin/chromium', args: ['--no-sandbox'] });
  // On a busy machine a sheet that is about to slide in looks still, and the tap then meets the key beside the right one.
  // A test of something that moves asks for `reducedMotion: 'no-preference'`.
  const newContext = browser.newContext.bind(browser);
  browser.newContext = (options) => newContext({ reducedMotion: 'reduce', ...options });
  afterEach(() => Promise.all(browser.contexts().map((context) => context.close())));
  after(() => browser.close());
  return browser;
}
