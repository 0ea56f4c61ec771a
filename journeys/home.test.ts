import assert from 'node:assert/strict';
import test from 'node:test';
import type { BrowserContext, Page } from 'playwright-core';
import { formatMoney } from '../client/kit/format.ts';
import { pageTitle } from '../client/shell/pageTitle.ts';
import { paise } from '../contract/money.ts';
import { as_request } from '../service/frame/request.ts';
import { services_store } from '../service/frame/switches.ts';
import { wallet_move } from '../service/money/ledger.ts';
import type { ReadyAccount } from '../test/template.ts';
import { start_world } from '../test/world.ts';
import { openBrowser } from './browser.ts';

const world = await start_world();
const { retailer, second_retailer, distributor } = world.accounts;
const browser = await openBrowser();

const newPhone = () => browser.newContext({ baseURL: world.url, viewport: { width: 360, height: 740 } });

/**
 * The app is started on the phone by this member. The home screen's answer, the notice and the catalogue wait until they are let through.
 * `work` is what the page had to do between the service's word who is signed in and the wallet: milliseconds of the
 * processor's time, since other tests may slow the clock.
 */
async function start(phone: BrowserContext, { app_token }: ReadyAccount) {
  const page = await phone.newPage();
  await page.addInitScript((token) => sessionStorage.setItem('kavro_token', token), app_token);
  const devtools = await phone.newCDPSession(page);
  await devtools.send('Performance.enable', { timeDomain: 'threadTicks' });
  const spent = async () => {
    const { metrics } = await devtools.send('Performance.getMetrics');
    return 1_000 * metrics.find(({ name }) => name === 'TaskDuration')!.value;
  };
  let before = 0;
  await page.route('**/portal_api/auth.php', async (route) => {
    const response = await route.fetch();
    // The browser's driver puts its own script into the page when it first looks for something.
    await page.locator('body').count();
    before = await spent();
    await route.fulfill({ response });
  });
  const gate = Promise.withResolvers<void>();
  await page.route(/portal_api\/(user|mkbill)\.php$/, async (route) => {
    if (['dashboard', 'app_info', 'categories'].includes(route.request().postDataJSON().action))
      await gate.promise;
    await route.continue();
  });
  await page.goto('/#/user');
  const wallet = page.locator('main section').filter({ hasText: 'Wallet balance' });
  await wallet.waitFor();
  return { page, wallet, work: (await spent()) - before, answer: gate.resolve };
}

/** How far things jumped on the page, from now on. */
async function watchJumps(page: Page) {
  await page.evaluate(() => {
    const jumps = { sum: 0 };
    new PerformanceObserver((list) => {
      for (const jump of list.getEntries()) jumps.sum += (jump as unknown as { value: number }).value;
    }).observe({ type: 'layout-shift' });
    Object.assign(window, { jumps });
  });
  return () => page.evaluate(() => (window as unknown as { jumps: { sum: number } }).jumps.sum);
}

test('a small phone shows the first services without scrolling, and they stay when the notice comes', async () => {
  const { page, wallet, answer } = await start(await newPhone(), retailer);
  await page.setViewportSize({ width: 360, height: 640 });
  const placeOfTile = async () =>
    (await page.getByRole('link', { name: 'Mobile', exact: true }).boundingBox())!;
  const before = await placeOfTile();
  answer();
  await wallet.getByText('₹25,000.00').waitFor();
  await page.getByRole('button', { name: 'Open notice' }).waitFor();
  await page.getByRole('link', { name: 'All Bills' }).waitFor();
  const tile = await placeOfTile();
  assert.deepEqual(tile, before);
  const bar = (await page.getByRole('navigation', { name: 'Main' }).boundingBox())!;
  assert.ok(tile.y + tile.height <= bar.y, `the tile ends at ${tile.y + tile.height}`);
});

test('who signs in where there is no notice finds no empty place for one', async (t) => {
  const notice = await world.sql.fetch_value<string>('SELECT webnote FROM settings WHERE id = 1');
  const write = (text: string) => world.sql.execute('UPDATE settings SET webnote = ? WHERE id = 1', [text]);
  t.after(() => write(notice!));
  await write('<p>&nbsp;</p>');
  const page = await (await newPhone()).newPage();
  await page.goto('/#/login');
  await page.waitForFunction(() => sessionStorage.getItem('kavro_brand'));
  await page.evaluate((token) => {
    sessionStorage.setItem('kavro_token', token);
    location.hash = '#/user';
    location.reload();
  }, retailer.app_token);
  const wallet = (await page.locator('main section').filter({ hasText: 'Wallet balance' }).boundingBox())!;
  const banners = (await page.getByRole('region', { name: 'Offers' }).boundingBox())!;
  assert.ok(banners.y - wallet.y - wallet.height < 20);
});

test('the last figures stand at once, fresh ones take their place, and nobody else sees them', async () => {
  const phone = await newPhone();
  const first = await start(phone, retailer);
  assert.doesNotMatch((await first.wallet.textContent())!, /₹/);
  first.answer();
  await first.wallet.getByText('₹25,000.00').waitFor();
  const kept = await first.page.evaluate(
    (name) => localStorage.getItem(`kv_dash_${name}`),
    retailer.username,
  );
  assert.doesNotMatch(kept!, new RegExp(`${retailer.mobile_no}|pan_no|uid_no|accounts`));
  await first.page.close();

  const credit = { type: 'credit', amount: paise('150'), mode: 'COMMISSION' } as const;
  await as_request(() => wallet_move(retailer, { ...credit, reference: 'TXNHOME', remark: 'Trial' }));
  const works: number[] = [];
  for (const old of ['₹25,000.00', '₹25,150.00', '₹25,150.00']) {
    const { page, wallet, work, answer } = await start(phone, retailer);
    assert.match((await wallet.textContent())!, new RegExp(old));
    const jumped = await watchJumps(page);
    answer();
    await wallet.getByText('₹25,150.00').waitFor();
    await page.getByRole('button', { name: 'Open notice' }).waitFor();
    assert.ok((await jumped()) < 0.005, `things jumped by ${await jumped()}`);
    works.push(work);
    await page.close();
  }
  assert.ok(Math.min(...works) <= 300, `the figures took ${works.join(', ')} ms`);

  const other = await start(phone, second_retailer);
  assert.doesNotMatch((await other.wallet.textContent())!, /₹/);
});

test('the balance follows the message that money has come, and the other figures are not asked for again', async () => {
  const credit = () => {
    const movement = { type: 'credit', amount: paise('40'), mode: 'PORTAL', remark: 'Trial' } as const;
    return as_request(() => wallet_move(second_retailer, { ...movement, reference: 'TXNNEWS' }));
  };
  await credit();
  const { page, wallet, answer } = await start(await newPhone(), second_retailer);
  const { balance } = (await world.call('wallet', 'balance', {}, second_retailer)).results;
  answer();
  await wallet.getByText(formatMoney(balance)).waitFor();
  const poll = () =>
    Promise.all([
      page.waitForResponse('**/notify.php'),
      page.evaluate(() => window.dispatchEvent(new Event('focus'))),
    ]);
  // The first one after a start only counts.
  await poll();
  const asked: string[] = [];
  page.on('request', (request) => {
    if (request.method() === 'POST') asked.push(request.postDataJSON().action);
  });
  await credit();
  await poll();
  await wallet.getByText(formatMoney(Number(balance) + 40)).waitFor();
  assert.deepEqual(
    asked.filter((action) => action === 'dashboard' || action === 'balance'),
    ['balance'],
  );
});

test('without a connection a new phone says so, and a known one shows what it knows', async () => {
  const phone = await newPhone();
  const offline = async () => {
    const page = await phone.newPage();
    await page.addInitScript((token) => sessionStorage.setItem('kavro_token', token), retailer.app_token);
    await page.route('**/portal_api/user.php', (route) =>
      route.request().postDataJSON().action === 'dashboard' ? route.abort() : route.continue(),
    );
    await page.goto('/#/user');
    return page;
  };
  const page = await offline();
  await page.getByText('Network error').waitFor();
  await page.unroute('**/portal_api/user.php');
  await page.getByRole('button', { name: 'Try again' }).click();
  await page.getByText('Wallet balance').waitFor();
  await page.getByText('₹25,150.00').waitFor();
  const later = await offline();
  await later.getByText('₹25,150.00').waitFor();
  assert.equal(await later.getByRole('alert').count(), 0);
});

test('every tile opens its page, and a service that is off has none', async () => {
  const phone = await newPhone();
  const { page, answer } = await start(phone, distributor);
  answer();
  const tiles = page.locator('main a.tile');
  const routes = async () => {
    await page.getByText('Today at a glance').waitFor();
    return tiles.evaluateAll((links) => links.map((link) => link.getAttribute('href')!.slice(1)));
  };
  const home = await routes();
  assert.ok(home.length > 20 && new Set(home).size === home.length, home.join(' '));
  for (const route of home) {
    const [path, query = ''] = route.split('?');
    await page.locator(`main a.tile[href="#${route}"]`).click();
    await page.getByRole('heading', { level: 1, name: pageTitle(path!, query), exact: true }).waitFor();
    assert.equal(await page.getByText('Not available right now').count(), 0, route);
    await page.goBack();
    await page.getByText('Today at a glance').waitFor();
  }

  await as_request(() => services_store({ findpan: false, bills: false, upiatm: true }));
  await page.reload();
  await page.getByRole('link', { name: 'Open UPI ATM' }).waitFor();
  const without = (await routes()).filter((route) => /find-pan|bills/.test(route));
  assert.deepEqual(
    without,
    ['/user/reports?tab=bills'].filter((route) => home.includes(route)),
  );

  // An old link then leads to what is on sale, under its own name.
  await as_request(() => services_store({ googleplay: false }));
  await page.goto('/#/user/recharge?t=GOOGLEPLAY');
  await page.reload();
  await page.getByRole('heading', { level: 1, name: 'Mobile', exact: true }).waitFor();
});

test('a page begins at its top, and the way back leads to where one was', async () => {
  const phone = await newPhone();
  const { page, answer } = await start(phone, retailer);
  answer();
  // What arrives later above the place would move it.
  await page.getByRole('button', { name: 'Open notice' }).waitFor();
  await page.waitForLoadState('networkidle');
  await page.getByText('Today at a glance').scrollIntoViewIfNeeded();
  const place = await page.evaluate(() => scrollY);
  await page.getByRole('link', { name: 'Profile', exact: true }).click();
  await page.getByText('Sign-in history').waitFor();
  assert.deepEqual([place > 200, await page.evaluate(() => scrollY)], [true, 0]);
  await page.goBack();
  await page.waitForFunction((before) => scrollY === before, place);
});
