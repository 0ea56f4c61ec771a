import { join } from 'node:path';
import { after, afterEach } from 'node:test';
import { chromium } from 'playwright-core';

/** How long a step may take. The machine may be busy with other tests. */
const PATIENCE = 90_000;

/** The driver's own way to keep it out writes a warning on the console. */
function withoutWorker() {
  if (globalThis.ServiceWorkerContainer)
    ServiceWorkerContainer.prototype.register = () => new Promise(() => {});
}

/** A browser for the tests of one file. A page that a test left open would go on moving and slow down the next. */
export async function openBrowser() {
  const browser = await chromium.launch({
    executablePath: join(import.meta.dirname, 'chromium.sh'),
    // A person's browser blocks what opens long after a tap.
    ignoreDefaultArgs: ['--disable-popup-blocking'],
  });
  const newContext = browser.newContext.bind(browser);
  browser.newContext = async (options) => {
    const context = await newContext({
      // On a busy machine a sheet that is about to slide in looks still, and the tap then meets the key beside the right
      // one. A test of something that moves asks for `reducedMotion: 'no-preference'`.
      reducedMotion: 'reduce',
      // "Today" must be the service's day, also on a machine whose clock is still at yesterday.
      timezoneId: 'Asia/Kolkata',
      ...options,
    });
    context.setDefaultTimeout(PATIENCE);
    // A route that is set while the service worker takes over can miss every call. A test of it asks for it.
    if (options?.serviceWorkers !== 'allow') await context.addInitScript(withoutWorker);
    return context;
  };
  afterEach(() =>
    Promise.all(
      browser.contexts().map(async (context) => {
        // A call that a test has taken over may still be on its way, and would fail the whole file when its page goes.
        const routed = [context, ...context.pages()];
        await Promise.all(routed.map((place) => place.unrouteAll({ behavior: 'ignoreErrors' })));
        await context.close();
      }),
    ),
  );
  after(() => browser.close());
  return browser;
}
