import assert from 'node:assert/strict';
import test from 'node:test';
import { adminPages } from '../client/admin-pages.ts';
import { memberPages } from '../client/pages.ts';
import { adminTitle } from '../client/shell/adminNav.ts';
import { pageTitle } from '../client/shell/pageTitle.ts';
import { start_world } from '../test/world.ts';
import { type Look, openTab } from './app.ts';
import { openBrowser } from './browser.ts';

const { url, accounts, sql } = await start_world();
const browser = await openBrowser();

// The invoice needs an order: the browser would log a missing one as an error.
await sql.execute(
  `INSERT INTO recharges (id, order_id, user_id, number, operator_id, operator, amount, debit_amt, status, date_time, date, time)
   VALUES (12, 'INV12', ?, '9800000001', '1', 'Airtel', 0, 0, 'success', '05-Jan-2026 03:04:05 PM', CURDATE(), NOW())`,
  [accounts.retailer.id],
);

const addresses = (pages: object) =>
  Object.keys(pages).map((route) =>
    route.replace(':svc', 'nsdl').replace(':id', route.includes('giftcards') ? 'DEMOSTORE' : '12'),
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

const LOOKS: Look[] = [
  { width: 360, theme: 'light' },
  { width: 1280, theme: 'dark' },
];

async function openAll(token: string | undefined, pages: [route: string, title: string | RegExp][]) {
  for (const look of LOOKS) {
    const { page, troubles } = await openTab(browser, url, token, look);
    await page.goto('/');
    for (const [route, title] of pages) {
      await page.evaluate((to) => {
        location.hash = to;
      }, route);
      const at = `${route} at ${look.width} px, ${look.theme}`;
      await page
        .getByText(title, { exact: true })
        .filter({ visible: true })
        .first()
        .waitFor()
        .catch(() => {
          assert.fail(`${at} does not show "${title}"`);
        });
      assert.equal(await page.evaluate(() => location.hash.slice(1)), route, at);
      assert.ok(
        await page.evaluate(() => document.documentElement.scrollWidth <= innerWidth),
        `${at} is too wide`,
      );
      assert.deepEqual(troubles, [], at);
    }
    await page.context().close();
  }
}

test('every public address opens its page', () => openAll(undefined, Object.entries(PUBLIC)));

const TEAM = '/user/team';

test('every member address opens under its title', async () => {
  await openAll(
    accounts.retailer.app_token,
    addresses(memberPages)
      .filter((route) => route !== TEAM)
      .map((route) => [
        route,
        route === '/user' ? new RegExp(`@${accounts.retailer.username}`) : pageTitle(route, ''),
      ]),
  );
  await openAll(accounts.distributor.app_token, [[TEAM, pageTitle(TEAM, '')]]);
});

test('every administration address opens under its title', () =>
  openAll(
    accounts.mainadmin.app_token,
    addresses(adminPages).map((route) => [route, adminTitle(route)]),
  ));
