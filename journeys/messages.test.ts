import assert from 'node:assert/strict';
import test from 'node:test';
import type { Page } from 'playwright-core';
import sharp from 'sharp';
import { now } from '../service/frame/clock.ts';
import { as_request } from '../service/frame/request.ts';
import { send_template } from '../service/messaging/templates.ts';
import { start_world, until } from '../test/world.ts';
import { openTab } from './app.ts';
import { openBrowser } from './browser.ts';
import { awayForTwoMinutes, button, field, reads } from './hands.ts';

const world = await start_world();
const { mainadmin, staff, retailer, second_retailer } = world.accounts;
const { execute, fetch_all, fetch_value } = world.sql;
const browser = await openBrowser();

async function openDesk(path: string, who = mainadmin) {
  const tab = await openTab(browser, world.url, who.app_token, { width: 1280 });
  await tab.page.goto(`/#/admin/${path}`);
  return tab;
}

/** Says yes to the dialog's question, reads its outcome and closes it. */
async function decide(page: Page, question: string, action: string, outcome: string, pin = '') {
  const dialog = page.getByRole('dialog');
  await reads(dialog, question);
  if (pin) await field(dialog, 'Your transaction PIN').fill(pin);
  await button(dialog, action).click();
  await reads(dialog, outcome);
  await button(dialog, 'Close').last().click();
  await dialog.waitFor({ state: 'detached' });
}

test('a broadcast to a plan rings at its members, counts who read it, and is taken back', async () => {
  await execute("UPDATE plans SET name = 'Super Shop' ORDER BY id DESC LIMIT 1");
  await execute("UPDATE loginusers SET plan_name = 'Super Shop', email_id = 'shop@example.in' WHERE id = ?", [
    retailer.id,
  ]);
  await execute('DELETE FROM app_notif');
  await execute("INSERT INTO app_notif (user_id, title, body, created_at) VALUES (?, 'Old', '', NOW())", [
    retailer.id,
  ]);
  const { page: shop } = await openTab(browser, world.url, retailer.app_token);
  // While its clock stands, the app asks for news only when told to, and a toast stays.
  await shop.clock.install({ time: Date.now() - 600_000 });
  await shop.clock.pauseAt(Date.now());
  await shop.goto('/#/user');
  await shop.getByLabel('Notifications, 1 new').waitFor();

  const { page: desk, troubles } = await openDesk('notifications');
  await field(desk, 'Title').fill('Diwali 🙂');
  await desk.getByLabel('Message (').fill('More for you');
  await button(desk, 'Plan').click();
  await reads(desk, 'Choose who should get it');
  assert.ok(await button(desk, 'Send notification').isDisabled());
  await button(desk, 'Super Shop').click();
  await desk.getByLabel('Push to phones').check();
  await desk.getByLabel('E-mail (first 300').check();
  await button(desk, 'Send notification').click();
  const sent = "Sent to 1 customer(s)'s inbox · push to 1 device(s) · 1 e-mail(s).";
  await decide(desk, 'Send now to 1 customer(s)?', 'Send', sent, mainadmin.t_pin);
  assert.equal(await field(desk, 'Title').inputValue(), '');
  assert.match((await until(async () => (await world.messages('shop@example.in'))[0])).text, /More for you/);
  const receivers = async () => [...(await fetch_all('SELECT user_id FROM app_notif WHERE notice_id > 0'))];
  assert.deepEqual(await receivers(), [{ user_id: retailer.id }]);

  await execute('UPDATE app_notif SET created_at = created_at - INTERVAL 200 MINUTE WHERE notice_id > 0');
  await awayForTwoMinutes(shop);
  await shop.getByLabel('Notifications, 2 new').waitFor();
  await reads(shop.getByLabel('New notifications'), '· 3 hr ago');
  await shop.getByLabel('New notifications').getByText('Diwali 🙂').click();
  await until(() => fetch_value('SELECT id FROM app_notif WHERE notice_id > 0 AND read_at IS NOT NULL'));
  await desk.reload();
  const first = desk.getByRole('listitem').filter({ hasText: 'Read 1 (100%)' });
  await button(first, 'Use it again').click();

  await button(desk, 'Schedule').click();
  await reads(desk, '1 customer(s) will get it');
  assert.ok(await button(desk, 'Schedule notification').isDisabled());
  const tomorrow = now(Date.now() + 86_400_000).slice(0, 10);
  await desk.getByLabel('Date and time').fill(`${tomorrow}T23:30`);
  await button(desk, 'Schedule notification').click();
  await decide(desk, 'Schedule for 1 customer(s)?', 'Schedule', '23:30 (1 customers).', mainadmin.t_pin);
  assert.deepEqual(
    [
      ...(await fetch_all(
        "SELECT audience_val, channels, send_at FROM app_notices WHERE status = 'scheduled'",
      )),
    ],
    [{ audience_val: 'Super Shop', channels: 'inapp,push,email', send_at: `${tomorrow} 23:30:00` }],
  );

  await button(first, 'Remove from every customer').click();
  await decide(desk, 'Remove "Diwali 🙂" from every', 'Remove', 'Removed.');
  assert.deepEqual([await receivers(), troubles], [[], []]);

  await field(desk, 'Title').fill('Holi');
  await desk.getByLabel('Message (').fill('Once');
  await button(desk, 'Send notification').click();
  // The line ends before the answer, and the browser sends the call again by itself.
  await desk.route('**/admin.php', (route) => route.fetch().then(() => route.continue()), { times: 1 });
  const unclear = 'No clear answer came. Please look whether it was done before you try again.';
  await decide(desk, 'Send now to ALL customers?', 'Send', unclear, mainadmin.t_pin);
  assert.equal(await fetch_value("SELECT COUNT(*) FROM app_notices WHERE title = 'Holi'"), 1);
});

test('95 mails leave in calls of 40 with the progress in sight; after a break only the rest leaves', async () => {
  const { page, troubles } = await openTab(browser, world.url, mainadmin.app_token, { width: 1280 });
  const batches: number[] = [];
  // Before the page opens: a route that is set while the service worker takes over can miss every call.
  await page.route('**/admin.php', async (route) => {
    const { emails } = route.request().postDataJSON();
    if (emails) {
      batches.push(emails.length);
      const progress = ['40 / 95', '80 / 95', '40 / 55', '55 / 55'][batches.length - 1];
      await reads(page, `Sending ${progress} ...`);
      // Nobody touches the page meanwhile, which else ends a session after 15 minutes.
      await page.clock.fastForward('10:00');
      if (batches.length === 2) return route.fulfill({ json: { status: false, message: 'Try later.' } });
    }
    await route.continue();
  });
  await page.clock.install();
  await page.goto('/#/admin/mail');
  await field(page, 'Subject').fill('Rates');
  await page.getByRole('textbox', { name: 'Message' }).fill('New from Monday');
  await page.getByLabel('only these e-mails').fill('shop@nowhere');
  await button(page, 'Send').click();
  await reads(page, 'There is nobody to send to.');
  assert.ok(await page.getByLabel('To (everyone approved').isDisabled());

  const addresses = Array.from({ length: 95 }, (_, at) => `shop${at}@example.in`);
  await page.getByLabel('only these e-mails').fill(addresses.join('; '));
  await button(page, 'Send').click();
  await reads(page, 'Send this e-mail to 95 address(es)?');
  await button(page.getByRole('dialog'), 'Send').click();
  await reads(page, 'Try later. 40 were sent.');
  await button(page, 'Send').click();
  await reads(page, 'Send this e-mail to 55 address(es)?');
  await button(page.getByRole('dialog'), 'Send').click();
  await page
    .getByText('54 sent, 1 failed. The addresses that failed stand above.')
    .waitFor({ timeout: 120_000 });
  assert.deepEqual([batches, troubles], [[40, 40, 40, 15], []]);
});

test('notice, banner and download reach a member, and a push reaches the phones', async () => {
  const { page: desk, troubles } = await openDesk('notice');
  await desk.getByRole('textbox', { name: 'Notice' }).fill('Closed on Sunday');
  await button(desk, 'Save notice').click();
  await reads(desk, 'Saved. Customers see it within 5 minutes.');
  await field(desk, 'Title').fill('Hello');
  await desk.getByRole('textbox', { name: 'Message' }).fill('Good morning');
  await button(desk, 'Send to everyone').click();
  await decide(desk, 'to ALL customers?', 'Send', 'Sent to 25 device(s).', mainadmin.t_pin);

  await desk.goto('/#/admin/downloads');
  await field(desk, 'Name').fill('Rate card');
  await field(desk, 'Link (https://)').fill('https://example.in/rates.pdf');
  await button(desk, 'Add').click();
  await button(desk.getByRole('row', { name: 'The outside world' }), 'Delete').click();
  await decide(desk, 'Delete this download?', 'Delete', 'Deleted.');
  await desk.getByRole('row', { name: 'Rate card' }).waitFor();
  await reads(desk, 'Current downloads (2)');

  await desk.goto('/#/admin/banners');
  const create = { width: 100, height: 32, channels: 3, background: 'red' } as const;
  const buffer = await sharp({ create }).png().toBuffer();
  await desk.getByLabel('Image').setInputFiles({ name: 'offer.png', mimeType: 'image/png', buffer });
  await field(desk, 'Title (optional)').fill('Bring a friend');
  await field(desk, 'When tapped, open').selectOption('Other link...');
  await desk.getByLabel('Link (starts with').fill('  /user/refer  ');
  await button(desk, 'Upload banner').click();
  await reads(desk, 'Banner added.');

  const { page: shop } = await openTab(browser, world.url, second_retailer.app_token);
  await shop.goto('/#/user');
  await reads(shop, 'Closed on Sunday');
  assert.equal(await shop.getByRole('link', { name: 'Bring a friend' }).getAttribute('href'), '#/user/refer');

  await button(desk, 'Delete').click();
  await decide(desk, 'Delete this banner?', 'Delete', 'Banner deleted.');
  await reads(desk, 'No banner uploaded');
  assert.deepEqual(troubles, []);
});

test('an employee answers a query, and it no longer waits', async () => {
  await execute(`UPDATE staff_perms SET perms = '["support", "overview"]' WHERE user_id = ?`, [staff.id]);
  await world.call('support', 'raise', { complaint_type: 'Other', complaint_msg: 'Where is it?' }, retailer);
  const { page } = await openDesk('complaints', staff);
  await reads(page, '· 1 waiting');
  await page.getByLabel('Write reply').fill('Call 9876543210');
  await button(page, 'Send').click();
  await reads(page, 'Do not write links, phone numbers or UPI ids');
  await page.getByLabel('Write reply').fill('Under More.');
  await button(page, 'Send').click();
  await reads(page, 'No query is waiting.');
  await page.getByText('· 1 waiting').waitFor({ state: 'detached' });
  await page.getByRole('tab', { name: 'Answered' }).click();
  await reads(page, 'Reply: Under More.');
});

test('a test code shows the gateway that refused and the one that delivered', async () => {
  const { page, troubles } = await openDesk('messages');
  await world.next('sms', 'refused');
  await field(page, 'Mobile number').fill('984820000');
  assert.ok(await button(page, 'Send test OTP').isDisabled());
  await field(page, 'Mobile number').fill('9848200001');
  await button(page, 'Send test OTP').click();
  await reads(page, '2 channel(s) tried, delivered by PNS Chat SMS');
  await reads(page, /SMS API #1 .* · HTTP 200 · failed/);
  await page.getByRole('row', { name: 'SMS API #1' }).first().click();
  await reads(page, 'Request / response');
  assert.deepEqual(troubles, []);
});

test('a new order of the channels holds for the next real code', async () => {
  const { page, troubles } = await openDesk('settings');
  const card = page.getByRole('region', { name: 'SMS & OTP delivery' });
  const channel = (label: string) => card.getByRole('listitem').filter({ hasText: label });
  await field(channel('SMS API #1'), 'Use').uncheck();
  for (const _ of ['third', 'second']) await button(channel('PNS Chat WhatsApp'), 'Move up').click();
  await card.getByLabel('Auth key').fill('new-key-1357');
  await card.getByLabel('Your transaction PIN').fill(mainadmin.t_pin);
  await button(card, 'Save SMS settings').click();
  await reads(card, 'Saved.');
  assert.equal(await card.getByLabel('Auth key').inputValue(), '');
  await button(card, 'Check PNS balance / key').click();
  await reads(card, 'saved key ends with ...1357, 12 characters');
  const real = await as_request(() => send_template('OTP', '9848200002', { OTP: '573918' }));
  assert.deepEqual([real.via, troubles], ['PNS Chat WhatsApp', []]);
});
