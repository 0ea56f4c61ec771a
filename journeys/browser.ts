import { after, afterEach } from 'node:test';
import { chromium } from 'playwright-core';

/** A browser for the tests of one file. A page that a test left open would go on moving and slow down the next. */
export async function openBrowser() {
  const browser = await chromium.launch({ executablePath: '/usr/bin/chromium', args: ['--no-sandbox'] });
  afterEach(() => Promise.all(browser.contexts().map((context) => context.close())));
  after(() => browser.close());
  return browser;
}
