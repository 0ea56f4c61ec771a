import assert from 'node:assert/strict';
import test from 'node:test';
import type { Locator, Page } from 'playwright-core';
import { office_helpers } from '../test/office.ts';
import { start_world } from '../test/world.ts';
import { openTab } from './app.ts';
import { openBrowser } from './browser.ts';
import { button, region } from './hands.ts';

const world = await start_world();
const { mainadmin } = world.accounts;
const { admin, sign_in } = office_helpers(world);
const browser = await openBrowser();

async function openConsole(path: string, token = mainadmin.app_token) {
  const tab = await openTab(browser, world.url, token, { width: 1280 });
  await tab.page.goto(`/#/admin/${path}`);
  return tab;
}

const dialog = (page: Page, name: string) => page.getByRole('dialog', { name, exact: true });

async function confirm(within: Locator, action: string, pin = mainadmin.t_pin) {
  await within.getByLabel('Your transaction PIN').fill(pin);
  await button(within, action).click();
}

async function fill(within: Locator, fields: Record<string, string>) {
  for (const [label, text] of Object.entries(fields)) await within.getByLabel(label).fill(text);
}

const shown = (within: Locator, label: string) =>
  within.locator('p', { hasText: label }).locator('b').innerText();

test('the administrator changes a detail and a switch, tests the mail and reads the cron address', async () => {
  await world.sql.execute(
    "UPDATE settings SET gateway_api = JSON_REMOVE(gateway_api, '$.uti_active', '$.nsdl_active')",
  );
  const { page, troubles } = await openConsole('settings');
  await page.getByLabel('timings').fill('9 to 6');
  await page.getByLabel('uti active').selectOption('Active');
  const bar = page.getByRole('form', { name: 'Save settings' });
  await confirm(bar, 'Save settings', mainadmin.t_pin === '1111' ? '2222' : '1111');
  await bar.getByText('Wrong Transaction PIN!').waitFor();
  await confirm(bar, 'Save settings');
  await bar.getByText('No change yet').waitFor();
  const { site, flags } = (await admin('settings_get')).results;
  assert.deepEqual([site.timings, flags.uti_active, flags.nsdl_active], ['9 to 6', 'Active', '']);

  const mail = region(page, 'Test e-mail (SMTP)');
  await mail.getByLabel('E-mail').fill('nobody');
  await button(mail, 'Send test').click();
  await mail.getByRole('alert').waitFor();
  await mail.getByText('invalid recipient').waitFor();

  const cron = region(page, 'Cron job (background work)');
  await cron.getByLabel('PIN').fill(mainadmin.t_pin);
  await button(cron, 'Show cron URL').click();
  assert.match(await cron.getByLabel('Cron URL').inputValue(), /cron\.php\?token=.+&job=all$/);

  const keys = region(page, 'Provider keys');
  await fill(keys, { 'Razorpay webhook secret': 'typed1', PIN: mainadmin.t_pin });
  await button(keys, 'Save keys').click();
  await keys.getByText('Saved.', { exact: true }).waitFor();
  assert.deepEqual(troubles, []);
});

test('a fee is found, changed and saved, and an account fee of 0 is not called free', async () => {
  const { page, troubles } = await openConsole('charges');
  const [account, atm] = [region(page, 'Retailer account'), region(page, 'UPI ATM agent')];
  await account.getByRole('textbox').fill('0');
  await account.getByText('Not set').waitFor();
  await button(account, 'Undo').click();
  await account.getByText('One time').waitFor();
  await page.getByPlaceholder('Search a service').fill('outlet');
  await account.waitFor({ state: 'detached' });
  await atm.getByRole('textbox').fill('0x');
  await atm.getByText('Free').waitFor();
  const bar = page.getByRole('form', { name: 'Save' });
  await bar.getByText('1 changed').waitFor();
  await confirm(bar, 'Save');
  await bar.getByText('No change yet').waitFor();
  await page.getByText('9/10').waitFor();
  assert.deepEqual(troubles, []);
});

test('a new employee sees only the ticked pages, and is out when blocked', async () => {
  const { page, troubles } = await openConsole('staff');
  await button(page, 'New employee').click();
  const form = dialog(page, 'New employee');
  await fill(form, { Name: 'Nisha Rao', Mobile: '9811100001', 'E-mail': 'nisha@example.in' });
  await form.getByLabel('Read queries').check();
  await confirm(form, 'Create employee');
  const details = dialog(page, 'Login details (shown once)');
  const account = { username: await shown(details, 'User ID:'), password: await shown(details, 'Password:') };
  await button(details, 'Done').click();

  const { app_token } = await sign_in(account, '9811100001');
  const { page: hers } = await openConsole('settings', app_token);
  await hers.getByText('You do not have permission to open this page.').waitFor();
  await hers.goto('/#/admin');
  await hers.waitForURL(/admin\/complaints/);
  await hers
    .getByRole('link', { name: /^Queries/ })
    .first()
    .waitFor();
  assert.equal(await hers.getByText('Users & team').count(), 0);

  const row = page.getByRole('row', { name: /Nisha Rao/ });
  await button(row, 'Manage').click();
  await page.getByLabel('Approve or reject KYC').check();
  await button(page, 'Block and sign out').click();
  await confirm(dialog(page, 'Block and sign out'), 'Block and sign out');
  await row.getByText('2 of 17').waitFor();
  await (await openConsole('complaints', app_token)).page.waitForURL(/login/);

  // What was taken from him on another screen stays taken, whatever is saved here.
  const listed = async () => (await world.call('admin', 'staff_list', {}, mainadmin)).results.staff[0];
  const { id } = await listed();
  await button(row, 'Manage').click();
  await page.getByLabel('Mobile (OTP goes here)').fill('9811100002');
  await world.call('admin', 'staff_update', { id, perms: ['support'], t_pin: mainadmin.t_pin }, mainadmin);
  await confirm(page.getByRole('dialog'), 'Save');
  await row.getByText('1 of 17').waitFor();
  assert.deepEqual([(await listed()).perms, (await listed()).mobile_no], [['support'], '9811100002']);
  assert.deepEqual(troubles, []);
});

test('a new white label opens under its own name and logo, and can be deleted while it is empty', async () => {
  const { page, troubles } = await openConsole('whitelabel');
  await button(page, 'New white label').click();
  const form = dialog(page, 'New white label');
  // biome-ignore format: one line of the form a line
  await fill(form, {
    'Company / shop name': 'Tara Pay', 'Owner name': 'Tara Sen', Mobile: '9822200011',
    'E-mail': 'tara@example.in', 'PAN (unique)': 'abcpt1011k', Aadhaar: '340010010011',
    Address: '1 Kharvel Nagar', 'PIN code': '751001', Domain: 'www.Tara.localhost',
    'NSDL e-KYC PAN rate': '94', 'P-coupon rate': '93', 'E-coupon rate': '63',
  });
  await form.getByLabel('State').selectOption('Odisha');
  await form.getByLabel('Plan').selectOption('White Label');
  await confirm(form, 'Create white label');
  await button(dialog(page, 'White label created'), 'Done').click();

  await region(page, 'Tara Pay').locator('[type=file]').setInputFiles('service/demo/gaon-seva.png');
  await page.getByText('Logo updated.').waitFor();
  await button(region(page, 'Tara Pay'), 'Edit branding').click();
  await page.getByLabel('Company name').fill('Sen Pay');
  await button(page, 'Save changes').click();
  await dialog(page, 'Sen Pay').getByText('Saved.').waitFor();
  await page.getByLabel('Domain (e.g.').fill('sen.localhost');
  await button(page, 'Save changes').click();
  await dialog(page, 'Sen Pay').getByText('Saved.').waitFor();
  await button(page, 'Close').click();

  const visitor = (await openTab(browser, world.url.replace('localhost', 'sen.localhost'))).page;
  await visitor.goto('/#/login');
  await visitor.locator('main img[src^="data:image/png"]').waitFor();
  await visitor.getByText('Sen Pay', { exact: true }).waitFor();

  await region(page, 'Sen Pay').getByRole('switch').click();
  await page.getByText('Sen Pay is inactive.').waitFor();
  await button(region(page, 'Sen Pay'), 'Delete').click();
  await confirm(dialog(page, 'Delete white label'), 'Delete');
  await page.getByText('Deleted.').waitFor();
  await page.getByText('1 white label(s)').waitFor();
  assert.deepEqual(troubles, []);
});
