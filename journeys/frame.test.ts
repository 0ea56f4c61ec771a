/*
 * Tests what surrounds the app's pages: the start of the app, the page shown without a connection,
 * the offer of a newer build, the way back, and the handling of fields, copying and kept pictures.
 * One site serves the file: `site.answers` replaces what a path returns, `site.away` makes it
 * unreachable, and both are reset after each test. `open` loads a page with the service worker
 * allowed, and the two tests that need a signed-in member use `openApp`. Several events are
 * dispatched by hand, so that a test need not wait for the browser to raise them.
 */
import assert from 'node:assert/strict';
import test, { afterEach } from 'node:test';
import type { BrowserContextOptions, Page } from 'playwright-core';
import { CLASS } from '../client/frame/classes.ts';
import { openApp, person } from './app.ts';
import { openSite } from './site.ts';

const site = await openSite();
/**
 * An empty success, which `open` sets as the answer for calls to `user.php`.
 */
const nothing = () => ({ body: '{"status":true,"message":"OK","results":{}}' });

// Runs after a failed test as well. A site left unreachable would otherwise make the next test
// fail on its first load.
afterEach(() => {
  site.away = false;
  site.answers.clear();
});

/**
 * `prepare` gets the page before it loads anything, so that routes, scripts and listeners cover
 * the first load too. `options` come last and may overrule the setting for the worker.
 */
async function open(
  path: string,
  options?: BrowserContextOptions,
  prepare?: (page: Page) => Promise<unknown>,
) {
  site.answers.set('/portal_api/user.php', nothing);
  const page = await (await site.browser.newContext({ serviceWorkers: 'allow', ...options })).newPage();
  await prepare?.(page);
  await page.goto(site.url + path);
  return page;
}

/**
 * Leaves out the part behind "?", so the mark that a reload adds does not disturb a comparison.
 */
const route = (page: Page) => page.evaluate(() => location.pathname + location.hash);

/** For questions that the page answers later: the browser driver's own wait takes an unfinished answer for a yes. */
async function until(page: Page, answer: () => Promise<boolean>) {
  // 1,800 tries with 50 ms between them make at least 90 seconds. `answer` runs inside the page
  // and cannot use variables of the test; if time runs out, its source is shown.
  for (let tries = 0; !(await page.evaluate(answer)); tries += 1) {
    assert.ok(tries < 1_800, `Waited in vain for ${answer}`);
    await page.waitForTimeout(50);
  }
}

/**
 * Both are needed before the site may go away: a worker that controls this page, and the page for
 * lost connections in its store. Without them a reload would end at the browser's own error.
 */
const workerReady = (page: Page) =>
  until(page, async () => {
    const kept = await caches.match('/offline.html');
    return navigator.serviceWorker.controller !== null && kept !== undefined;
  });

test('addresses without "#" find their route, and short links their shop', async () => {
  site.answers.set('/s.php', () => ({ body: 'the shop', type: 'text/html' }));
  const page = await open('/about?from=mail');
  await page.waitForURL('**/#/about?from=mail');
  await page.goto(`${site.url}/s/ab12cd3/`);
  // The slash at the end is dropped; the code alone goes behind the question mark.
  await page.waitForURL('**/s.php?ab12cd3');
  // As some QR codes write it.
  await page.goto(`${site.url}/S/AB12CD`);
  await page.waitForURL('**/s.php?ab12cd');
});

test('a page without a connection says so and comes back by itself to the same route', async () => {
  const page = await open('/#/about');
  await workerReady(page);
  site.away = true;
  await page.reload();
  await page.getByRole('heading', { name: 'Cannot reach Kavro' }).waitFor();
  site.away = false;
  // Only the site was unreachable, not the browser's network, so the browser itself would raise no
  // such event.
  await page.evaluate(() => dispatchEvent(new Event('online')));
  await page.locator('#root > *').first().waitFor({ state: 'attached' });
  assert.equal(await route(page), '/#/about');

  // Whoever comes back from a payment must reach the page that tells how it went.
  site.answers.set('/portal_api/pay_return.php', () => ({ type: 'text/html', body: 'You have paid' }));
  site.away = true;
  // This address is no route of the app, and still it must lead to the app's own page and
  // afterwards back to the payment's result.
  await page.goto(`${site.url}/portal_api/pay_return.php?order=1`);
  await page.getByRole('heading', { name: 'Cannot reach Kavro' }).waitFor();
  site.away = false;
  await page.evaluate(() => dispatchEvent(new Event('online')));
  await page.getByText('You have paid').waitFor();
  await page.goto(`${site.url}/#/about`);

  // A 503 is met with a page of the app's own, while a 500 below is shown just as the site sent
  // it.
  site.answers.set('/', () => ({ status: 503, type: 'text/html', body: 'down' }));
  await page.reload();
  await page.getByRole('heading', { name: 'The connection works now' }).waitFor();
  site.answers.set('/', () => ({ status: 500, type: 'text/html', body: 'broken' }));
  await page.reload();
  assert.equal(await page.textContent('body'), 'broken');
});

test('lost app files lead to a page that waits for the person', async () => {
  // The main script fails from the very first load, because `prepare` sets the route before
  // `goto`.
  const page = await open('/#/about', {}, (page) =>
    page.route('**/assets-spa/index-*.js', (request) => request.abort()),
  );
  await page.getByRole('heading', { name: 'The page did not load fully' }).waitFor();
  // The route is kept behind the "#", so "Refresh" can lead back to it.
  assert.equal(await route(page), '/offline.html#/about');
  await page.unrouteAll();
  await page.getByRole('button', { name: 'Refresh' }).click();
  await page.locator('#root > *').first().waitFor({ state: 'attached' });
  assert.equal(await route(page), '/#/about');
});

test('a browser that is too old for the app says so', async () => {
  // `findLast` is taken away before the page's scripts run, as if the browser never had it. An
  // `onerror` that returns true marks the errors that follow as handled.
  const page = await open('/#/login', {}, (page) =>
    page.addInitScript('delete Array.prototype.findLast; onerror = () => true'),
  );
  await page.getByRole('heading', { name: 'This browser is too old' }).waitFor();
});

test('a new build is offered, may be put off once, and replaces everything the browser kept', async () => {
  const page = await open('/#/about');
  await workerReady(page);
  // Any id other than that of the loaded build counts as a newer one.
  const newer = () => ({ body: '{"id":"2"}' });
  site.answers.set('/version.json', newer);
  // Coming back to the tab makes the app ask for the version. The dialog lies open first, and the
  // offer must not cover it.
  await page.evaluate(() => {
    document.body.insertAdjacentHTML('beforeend', '<div role="dialog" id="pin">Enter your PIN</div>');
    document.dispatchEvent(new Event('visibilitychange'));
  });
  const offer = page.getByRole('heading', { name: 'A new Kavro is ready' });
  // That something does not appear can only be seen by giving it time.
  await page.waitForTimeout(1_500);
  assert.equal(await offer.count(), 0);
  // Nor does it come over the code that somebody has just read in his messages.
  await page.evaluate(() => {
    document.getElementById('pin')!.outerHTML = '<div class="au-otp"><input id="code"></div>';
    document.getElementById('code')!.focus();
  });
  await page.waitForTimeout(1_500);
  assert.equal(await offer.count(), 0);
  // Once the field for the code is gone nothing holds the offer back, and it comes without another
  // check.
  await page.evaluate(() => document.getElementById('code')!.remove());
  await offer.waitFor();
  // Enter must do nothing here: somebody may still be typing when the offer appears. The button on
  // the next line has to be there afterwards.
  await page.keyboard.press('Enter');
  await page.getByRole('button', { name: 'Maybe later' }).click();
  await page.getByRole('dialog').waitFor({ state: 'detached' });

  // A check that fails in between must not make the app forget that the offer was put off once.
  site.answers.set('/version.json', () => ({ status: 503, body: '' }));
  // Listening starts before the event, and `finished` waits for the whole answer, so the newer id
  // is not set too early.
  const unanswered = page.waitForResponse('**/version.json?*');
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await (await unanswered).finished();
  site.answers.set('/version.json', newer);
  await page.reload();
  await page.getByRole('heading', { name: 'Please update to continue' }).waitFor();
  // The second offer cannot be closed: Escape leaves it standing, and the button to put it off is
  // missing.
  await page.keyboard.press('Escape');
  assert.equal(await page.getByRole('button', { name: 'Maybe later' }).count(), 0);
  // The address changes before the reload, and a browser that is closed during one may hang.
  const reloaded = page.waitForEvent('load');
  await page.getByRole('button', { name: 'Update now' }).click();
  await reloaded;
  assert.match(page.url(), /\/\?r=\d+#\/about$/);
});

test('the way back leads to the old place, also on a page whose content comes later', async () => {
  // Twenty messages make the page long enough for number 15 to lie well below the first screen.
  const items = Array.from({ length: 20 }, (_, n) => ({
    id: n + 1,
    kind: 'info',
    title: `Message ${n + 1}`,
    body: 'Text',
    link: '/user/support',
    image: '',
    created_at: '2026-01-01 10:00:00',
    read: true,
    admin: true,
  }));
  // The list comes late, so on the way back the page is at first too short for the old place,
  // which can be restored only once the list is there.
  const { page } = await openApp(site, person('retailer'), {
    'notify.list': () => ({ wait: 300, results: { items, unread: 0, total: 20 } }),
  });
  await page.goto('/#/user/notifications');
  const opened = page.getByRole('button', { name: 'Message 15' });
  // In one go: the tap comes before the browser has told of the scrolling.
  const place = await opened.evaluate((button: HTMLElement) => {
    button.scrollIntoView({ block: 'center' });
    const scrolled = scrollY;
    button.click();
    return scrolled;
  });
  // Makes sure that the page had really moved. With a place near 0 the last check would prove
  // nothing.
  assert.ok(place > 500);
  await page.getByRole('heading', { name: 'Support' }).first().waitFor();
  assert.equal(await page.evaluate(() => scrollY), 0);
  await page.goBack();
  // Less than two pixels of difference are allowed, for rounding.
  await page.waitForFunction((place) => Math.abs(scrollY - place) < 2, place);
});

test('the header’s arrow leads back after the browser’s own button has closed something', async () => {
  const { page: opener } = await openApp(site, person('retailer'), {
    'notify.list': () => ({ results: { items: [], unread: 0, total: 0 } }),
  });
  await opener.goto('/#/about');
  // Only in a window whose history begins with the app would the arrow lead nowhere.
  const opened = opener.context().waitForEvent('page');
  await opener.evaluate(() => {
    // A window opened with `noopener` starts with an empty session storage, so the token has to
    // wait for it in the local one.
    localStorage.kavro_token = sessionStorage.kavro_token;
    window.open('/#/user', '_blank', 'noopener');
  });
  const page = await opened;
  await page.getByRole('link', { name: /^Notifications/ }).click();
  await page.getByRole('heading', { level: 1, name: 'Notifications' }).waitFor();
  // Stands for anything that a step back should close: an element with the class `CLASS.stepBack`
  // that goes away when clicked.
  await page.evaluate((className) => {
    const open = Object.assign(document.createElement('b'), { className, textContent: 'Open' });
    open.onclick = () => open.remove();
    document.body.append(open);
  }, CLASS.stepBack);
  const line = await page.context().newCDPSession(page);
  const { entries } = await line.send('Page.getNavigationHistory');
  // Moves through the history from outside the page. This step must close the open element and
  // leave the page of notifications where it is.
  await line.send('Page.navigateToHistoryEntry', { entryId: entries[0]!.id });
  await page.getByText('Open', { exact: true }).waitFor({ state: 'detached' });
  // The step that closed something must not confuse the app's idea of its history: the arrow still
  // has to reach the page before this one.
  await page.getByRole('button', { name: 'Back' }).click();
  await page.waitForURL('**/#/user');
});

test('a page that is ready for typing is so on the way back too', async () => {
  const page = await open('/#/login');
  await page.locator('input:focus').waitFor();
  await page.getByRole('link', { name: 'Forgot password?' }).click();
  await page.getByRole('heading', { name: 'Forgot password?' }).waitFor();
  await page.goBack();
  await page.getByRole('heading', { name: 'Welcome back' }).waitFor();
  // A field that is merely visible is not enough; it must have the focus again without a tap.
  await page.getByLabel('Username or mobile number').and(page.locator(':focus')).waitFor();
});

test('a page that is gone from the site costs one reload, then the person decides', async () => {
  let loads = 0;
  // The listener is set before the first load, so that load counts as well.
  const page = await open('/#/login', {}, async (page) => {
    await page.route('**/assets-spa/AboutPage-*.js', (request) => request.fulfill({ status: 404 }));
    page.on('load', () => {
      loads += 1;
    });
  });
  // The first load is over by now, so this waits for the next one, which the app makes by itself.
  const reloaded = page.waitForEvent('load');
  await page.evaluate(() => {
    location.hash = '#/about';
  });
  await page.getByRole('heading', { name: 'This page did not load' }).waitFor();
  await reloaded;
  await page.waitForURL(/\?r=\d+#\/about$/);
  await page.getByRole('heading', { name: 'This page did not load' }).waitFor();
  // Time for a third load, should the app go on reloading. One load at the start and one reload
  // make 2.
  await page.waitForTimeout(1_000);
  assert.equal(loads, 2);
});

test('pages that cannot be fetched ahead never reload the app during a payment', async () => {
  const page = await open('/#/about');
  // Before the app is drawn nobody listens for what is missing.
  await page.locator('#root > *').first().waitFor({ state: 'attached' });
  await page.evaluate(() => {
    // The class marks this very document. A reload would lose it, so finding it at the end proves
    // that there was none.
    document.documentElement.classList.add('same-page');
    document.body.insertAdjacentHTML('beforeend', '<div class="paw">Waiting for the payment</div>');
    // Nobody catches this rejection, just as when fetching a page ahead fails. `void` keeps
    // `evaluate` from waiting for it and failing itself.
    void Promise.reject(new TypeError('Failed to fetch dynamically imported module'));
  });
  await page.waitForTimeout(2_000);
  assert.equal(await page.getByRole('dialog').count(), 0);
  // With the payment over, the app may offer the reload that it held back until now.
  await page.evaluate(() => document.querySelector('.paw')!.remove());
  await page.getByRole('heading', { name: 'A new Kavro is ready' }).waitFor();
  assert.equal(await page.locator('.same-page').count(), 1);
});

test('pages that cannot be fetched ahead take nothing from somebody who types', async () => {
  const page = await open('/#/login');
  const field = page.getByLabel('Username or mobile number');
  await field.fill('RT0007');
  await page.evaluate(
    () => void Promise.reject(new TypeError('Failed to fetch dynamically imported module')),
  );
  await page.getByRole('button', { name: 'Maybe later' }).click();
  // The offer may appear over the form, but putting it off must leave the typed name in place.
  assert.equal(await field.inputValue(), 'RT0007');
});

test('fields are left alone by the browser, and data by the clipboard', async () => {
  const page = await open('/#/about');
  await page.locator('#root > *').first().waitFor({ state: 'attached' });
  // Beside the app, which may still be drawing itself.
  await page.evaluate(() =>
    document.body.insertAdjacentHTML(
      'beforeend',
      `<form id="tried" style="position:fixed;inset:0;z-index:99;background:#fff">
        <input type="password" name="pass" autocomplete="current-password"><input><textarea></textarea>
        <p>Private</p><a href="#/terms">Terms</a></form>`,
    ),
  );
  // The second input had no name. The app gives it one after it was added, so the test has to
  // wait.
  await page.locator('#tried input[name^="f"]').waitFor();
  const fields = await page
    .locator('#tried input')
    .evaluateAll((inputs) =>
      inputs.map((field) => ['name', 'autocomplete', 'autocorrect'].map((name) => field.getAttribute(name))),
    );
  // A field that brings its own name and `autocomplete` is left as it is, or a saved password
  // would no longer be filled in.
  assert.deepEqual(fields[0], ['pass', 'current-password', null]);
  // The name is "f" and at least eight more characters.
  assert.match(fields[1]![0]!, /^f\w{8,}$/);
  assert.deepEqual(fields[1]!.slice(1), ['off', 'off']);

  const copies = (selector: string) =>
    page.evaluate((selector) => {
      // The event must be cancelable: otherwise nobody could stop it, and `dispatchEvent` would
      // return true in any case. False means that copying was prevented.
      const copy = new ClipboardEvent('copy', { bubbles: true, cancelable: true });
      return document.querySelector(selector)!.dispatchEvent(copy);
    }, selector);
  // Text on the page cannot be copied, but what somebody typed into a field can.
  assert.deepEqual([await copies('#tried p'), await copies('#tried textarea')], [false, true]);
  await page.evaluate(() => document.documentElement.classList.add('allow-copy'));
  assert.equal(await copies('#tried p'), true);
  await page.evaluate(() => document.documentElement.classList.remove('allow-copy'));

  await page.locator('#tried textarea').focus();
  assert.equal(await page.locator('body.kb-open').count(), 1);
  // Puts the mouse on the link, so that pressing the button hits it. While it is held the link has
  // no address, and it gets it back after the release.
  await page.locator('#tried a').hover();
  await page.mouse.down();
  await page.waitForFunction(() => !document.querySelector('#tried a')!.hasAttribute('href'));
  // Until then nothing moves away from under the finger.
  assert.equal(await page.locator('body.kb-open').count(), 1);
  await page.mouse.up();
  await page.waitForFunction(() => document.querySelector('#tried a')!.getAttribute('href') === '#/terms');
  await page.waitForFunction(() => !document.body.classList.contains('kb-open'));
});

test('only pictures of gift cards stay in the browser, 600 of them', async () => {
  site.answers.set('/media/giftcards/a.png', () => ({ type: 'image/png', body: 'picture' }));
  site.answers.set('/media/giftcards/b.png', () => ({
    type: 'text/html',
    body: 'Sign in to the Wi-Fi first',
  }));
  const page = await open('/#/about');
  await workerReady(page);
  await page.evaluate(async () => {
    // Fills the store up to its limit by hand, in order, so that 1.png is the oldest entry.
    const pictures = await caches.open('kavro-giftimg-v1');
    for (let n = 1; n <= 600; n += 1) await pictures.put(`/media/giftcards/${n}.png`, new Response());
    // An error settles the promise too: b.png is a web page and not a picture, and waiting for
    // `onload` alone would never end.
    const load = (src: string) =>
      new Promise((resolve) => {
        Object.assign(new Image(), { onload: resolve, onerror: resolve, src });
      });
    // Loaded first, so that a wrongly kept b.png would show in the order of what is left.
    await load('/media/giftcards/b.png');
    await load('/media/giftcards/a.png');
  });
  // The worker tidies up after it has answered.
  await until(page, async () => !(await caches.match('/media/giftcards/1.png')));
  const kept = await page.evaluate(async () => {
    const pictures = await (await caches.open('kavro-giftimg-v1')).keys();
    return pictures.map(({ url }) => new URL(url).pathname.split('/').at(-1));
  });
  assert.equal(kept.length, 600);
  // a.png is number 601, so just 1.png had to go. Had b.png been kept as well, 2.png would have
  // gone too and the list would begin with 3.png.
  assert.deepEqual([kept[0], kept.at(-1)], ['2.png', 'a.png']);
});
