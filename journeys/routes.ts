import assert from 'node:assert/strict';
import test from 'node:test';
import { adminPages } from '../client/admin-pages.ts';
import { memberPages } from '../client/pages.ts';
import { adminTitle } from '../client/shell/adminNav.ts';
import { pageTitle } from '../client/shell/pageTitle.ts';
import { make_past } from '../service/demo/past/past.ts';
import { start_world } from '../test/world.ts';
import { type Look, openTab } from './app.ts';
import { auditOf } from './audit.ts';
import { openBrowser } from './browser.ts';

const world = await start_world();
const { url, accounts } = world;
const browser = await openBrowser();

// Empty lists would hide most of what a page can get wrong.
await make_past(world.demo, world);
const sold = await world.sql.fetch_value(
  "SELECT MIN(id) FROM recharges WHERE user_id = ? AND status = 'success'",
  [accounts.retailer.id],
);

const addresses = (pages: object) =>
  Object.keys(pages).map((route) =>
    route.replace(':svc', 'nsdl').replace(':id', route.includes('giftcards') ? 'DEMOSTORE' : String(sold)),
  );

const PUBLIC = {
  '/': 'Kavro',
  '/about': 'About us',
  '/contact': 'Contact us',
  '/api-docs': 'API documentation',
  '/terms': 'Terms & Conditions',
  '/privacy': 'Privacy Policy',
  '/refund': 'Return & Refund Policy',
  '/login': 'Welcome back',
  '/admin-login': 'Admin sign in',
  '/register': 'Create your account',
  '/forgot': 'Forgot password?',
  '/activate': 'Activate your account',
  '/kit': 'Kit',
};

async function openAll(
  look: Look,
  token: string | undefined,
  pages: [route: string, title: string | RegExp][],
) {
  const { page, troubles } = await openTab(browser, url, token, look);
  const audit = await auditOf(page);
  const faults: string[] = [];
  await page.goto('/');
  await audit.loaded();
  for (const [route, title] of pages) {
    await page.evaluate((to) => {
      location.hash = to;
    }, route);
    await page
      .getByText(title, { exact: true })
      .filter({ visible: true })
      .first()
      .waitFor()
      .catch(() => {
        assert.fail(`${route} does not show "${title}"`);
      });
    await audit.loaded({ showsWaiting: route === '/kit' });
    assert.equal(await page.evaluate(() => location.hash.slice(1)), route);
    const tooWide = await page.evaluate(() => document.documentElement.scrollWidth > innerWidth);
    const found = [...(tooWide ? ['too wide'] : []), ...(await audit.barriers()), ...troubles.splice(0)];
    if (look.width === 360)
      found.push(...(await audit.spilled()).map((text) => `no room for "${text}" in large letters`));
    faults.push(...found.map((fault) => `${route}: ${fault}`));
  }
  assert.deepEqual(faults, []);
}

const TEAM = '/user/team';

/** The tests of one look. Each has a file of its own, so that they run side by side. */
export function everyAddressOpens(look: Look) {
  const well = `without a fault or a barrier at ${look.width} px, ${look.theme}`;

  test(`every public address opens ${well}`, () => openAll(look, undefined, Object.entries(PUBLIC)));

  test(`every member address opens ${well}`, async () => {
    await openAll(
      look,
      accounts.retailer.app_token,
      addresses(memberPages)
        .filter((route) => route !== TEAM)
        .map((route) => [
          route,
          route === '/user' ? new RegExp(`@${accounts.retailer.username}`) : pageTitle(route, ''),
        ]),
    );
    await openAll(look, accounts.distributor.app_token, [[TEAM, pageTitle(TEAM, '')]]);
  });

  test(`every administration address opens ${well}`, () =>
    openAll(
      look,
      accounts.mainadmin.app_token,
      addresses(adminPages).map((route) => [route, adminTitle(route)]),
    ));
}
