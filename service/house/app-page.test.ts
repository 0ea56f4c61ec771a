import assert from 'node:assert/strict';
import { test } from 'node:test';
import { chromium } from 'playwright-core';
import { start_world } from '../../test/world.ts';

const world = await start_world();

test('the app starts under the policy that the page carries, and foreign scripts do not', async () => {
  const browser = await chromium.launch({ executablePath: '/usr/bin/chromium', args: ['--no-sandbox'] });
  try {
    const page = await browser.newPage();
    const troubles: string[] = [];
    page.on('console', (line) => line.type() === 'error' && troubles.push(line.text()));
    page.on('pageerror', (error) => troubles.push(String(error)));
    await page.goto(`${world.url}/#/login`);
    await page.waitForFunction(() => document.getElementById('root')?.firstChild);
    await page.waitForFunction(() => !document.getElementById('boot'));
    assert.deepEqual(troubles, []);

    const refused = page.waitForEvent('console', (line) => /Content Security Policy/.test(line.text()));
    const run = await page.evaluate(() => {
      const script = document.createElement('script');
      script.textContent = 'window.foreign = true';
      document.body.append(script);
      return 'foreign' in window;
    });
    assert.equal(run, false);
    await refused;
  } finally {
    await browser.close();
  }
});
