import assert from 'node:assert/strict';
import test from 'node:test';
import type { Page } from 'playwright-core';
import { newcomer } from '../test/newcomer.ts';
import { start_world, until } from '../test/world.ts';
import { openApp, openTab, person } from './app.ts';
import { openBrowser } from './browser.ts';
import { awayForTwoMinutes, field, heading, settled, tap, typePin } from './hands.ts';

const world = await start_world();
const { retailer, mainadmin } = world.accounts;
const browser = await openBrowser();

async function decide(page: Page, action: string, told: string) {
  const dialog = page.getByRole('dialog');
  await dialog.getByLabel(/PIN/).fill(mainadmin.t_pin);
  await tap(dialog, action);
  await dialog.getByText(told).waitFor();
  await page.keyboard.press('Escape');
  await dialog.waitFor({ state: 'detached' });
}

test('a newcomer pays his fee from the sheet, and is shown the way to his KYC', async () => {
  const { page } = await openTab(browser, world.url, (await newcomer()).app_token);
  await page.goto('/#/user');
  await tap(page, /Your account is not activated yet/);
  await page.getByRole('dialog').getByText('₹99.00').waitFor();
  await tap(page, 'Pay activation fee');
  await tap(page.getByRole('dialog', { name: 'Razorpay' }), 'Close');
  await tap(page, 'I have paid, check status');
  await page.getByText('Payment is not confirmed yet.').waitFor();
  await tap(page, 'Pay activation fee');
  await tap(page, 'Pay by UPI');
  await heading(page, 'Account activated');
  await page.getByText('Your account is not activated yet').waitFor({ state: 'detached' });
  await awayForTwoMinutes(page);
  await settled(page);
  await page.getByRole('link', { name: 'Complete KYC' }).click();
  await page.waitForURL('**/#/user/kyc');
});

test('a newcomer who has paid his fee but got no answer is not asked for it again', async () => {
  const { page } = await openTab(browser, world.url, (await newcomer()).app_token);
  await page.goto('/#/user');
  await tap(page, /Your account is not activated yet/);
  await tap(page, 'Pay activation fee');
  await page.route('**/auth.php', (route) =>
    route.request().postDataJSON().action === 'activation_verify' ? route.abort() : route.continue(),
  );
  await tap(page, 'Pay by UPI');
  await page.getByText('Payment received. Activation is in progress').waitFor();
  await page.unroute('**/auth.php');
  await tap(page, 'Pay activation fee');
  await heading(page, 'Account activated');
});

test('a newcomer who is not signed in pays, loses the page, and asks again', async () => {
  const { username, password } = await newcomer();
  const { page } = await openTab(browser, world.url);
  await page.goto('/#/activate');
  await page.getByLabel('User ID').fill(username);
  await page.getByLabel('Password (from SMS)').fill(password);
  await tap(page, 'Pay activation fee (Razorpay)');
  await page.getByRole('dialog', { name: 'Razorpay' }).waitFor();
  await world.control('/pay', {
    order: await page.evaluate(() => sessionStorage.kavro_act_txn_),
    report: '0',
  });
  await page.reload();
  await tap(page, 'I have paid – check status');
  await heading(page, 'Account activated');
});

async function typeCode(page: Page, number: string) {
  await page
    .getByLabel(/number/i)
    .first()
    .fill(number);
  await page
    .getByLabel(/amount/i)
    .first()
    .fill('200');
}

async function toCheckout(page: Page, number: string) {
  await typeCode(page, number);
  await page.getByRole('radio', { name: /Razorpay/ }).check();
  await tap(page, 'Pay ₹200.00');
}

async function leaveCheckout(page: Page, number: string) {
  await toCheckout(page, number);
  await tap(page.getByRole('dialog', { name: 'Razorpay' }), 'Close');
  await heading(page, 'Waiting for payment confirmation');
}

test('a shop pays a recharge at the gateway, also when it closes the checkout and reloads', async () => {
  const { page } = await openTab(browser, world.url, retailer.app_token);
  await page.goto('/#/user/recharge?t=GOOGLEPLAY');
  await leaveCheckout(page, '9811100001');
  await page.reload();
  await page.getByText(/Time left to pay 1[45]:\d\d/).waitFor();
  // Whoever hides it and begins anew is led back to it.
  await tap(page, 'Hide');
  await toCheckout(page, '9811100001');
  await tap(page, 'Back to the payment');
  await tap(page, 'Pay by UPI');
  await heading(page, 'Recharge successful');

  await page.goto('/#/user/recharge?t=MOBILE');
  await page.getByLabel('Mobile number').fill('9876543210');
  await page
    .getByRole('button', { name: /₹\s?299/ })
    .first()
    .click();
  await page.getByRole('radio', { name: /Razorpay/ }).check();
  await page.getByText('leaves too little for this recharge').waitFor();
  await tap(page, 'Pay ₹299.00');
  await tap(page, 'Pay by card');
  await heading(page, 'Recharge not done');
  await page.getByText('The money was added to your wallet').first().waitFor();
  await tap(page, 'OK');
  assert.equal(
    await page.evaluate((name) => localStorage[`kv_rch_intent_${name}`], retailer.username),
    undefined,
  );
});

test('a recharge whose payment comes while the next customer pays waits for its turn', async () => {
  const { page } = await openTab(browser, world.url, retailer.app_token);
  const answer = (known: (results: Record<string, unknown>) => unknown) =>
    page.waitForResponse(
      async (response) =>
        response.url().endsWith('/recharge.php') && Boolean(known((await response.json()).results ?? {})),
    );
  await page.goto('/#/user/recharge?t=GOOGLEPLAY');
  const made = answer(({ checkout }) => checkout);
  await leaveCheckout(page, '9811100002');
  const { order_id } = (await (await made).json()).results.checkout;

  await page.route('**/recharge.php', (route) =>
    route.request().postDataJSON().action === 'pay_cancel' ? route.abort() : route.continue(),
  );
  await tap(page, 'Cancel payment');
  await tap(page, 'Cancel the recharge');
  await page.getByRole('dialog').getByText('Network error.').waitFor();
  await tap(page, 'Keep the recharge');

  await typeCode(page, '9811100003');
  await page.getByRole('radio', { name: /Wallet/ }).check();
  await tap(page, 'Recharge ₹200.00');
  await page.getByRole('dialog', { name: 'Transaction PIN' }).waitFor();
  const done = answer(({ state }) => state === 'done');
  await world.control('/pay', { order: order_id });
  await done;
  await settled(page);
  await typePin(page, retailer.t_pin);
  for (const number of ['9811100003', '9811100002']) {
    await heading(page, 'Recharge successful');
    await page.getByRole('main').getByText(number).waitFor();
    await tap(page, 'New recharge');
  }
});

test('two tabs both tell how a payment at the gateway ended, and neither forgets the other’s', async () => {
  const { page, context } = await openTab(browser, world.url, retailer.app_token);
  await page.goto('/#/user/recharge?t=GOOGLEPLAY');
  const opened = context.waitForEvent('page');
  await leaveCheckout(page, '9811100004');
  await page.evaluate(() => void open(location.href));
  const second = await opened;
  await heading(second, 'Waiting for payment confirmation');
  await tap(page, 'Back to the payment');
  await tap(page, 'Pay by UPI');
  for (const tab of [second, page]) {
    await tab.bringToFront();
    await heading(tab, 'Recharge successful');
    await tap(tab, 'New recharge');
  }

  await leaveCheckout(page, '9811100005');
  await second.bringToFront();
  await toCheckout(second, '9811100006');
  await second.getByRole('dialog', { name: 'Razorpay' }).waitFor();
  await page.bringToFront();
  await tap(page, 'Back to the payment');
  await tap(page, 'Pay by UPI');
  await heading(page, 'Recharge started');
  await tap(page, 'OK');
  await page.getByRole('main').getByText('9811100005').waitFor();
  await second.bringToFront();
  await tap(second.getByRole('dialog', { name: 'Razorpay' }), 'Close');
  await heading(second, 'Waiting for payment confirmation');
});

test('the office settles a top-up, prints its invoice, reads its webhook and pays a payout', async () => {
  const { order_id } = (await world.call('addmoney', 'razorpay_create', { amount: 777 }, retailer)).results;
  const { page, troubles } = await openTab(browser, world.url, mainadmin.app_token, { width: 1280 });
  await page.goto('/#/admin/wallet-pending');
  await tap(page.getByRole('row', { name: /777/ }), 'Success');
  await page.getByText('Gateway says: No payment was attempted').waitFor();
  await decide(page, 'Success', 'Credited Rs.777.00');

  // A colleague credits the next one while it stands here.
  await world.call('addmoney', 'razorpay_create', { amount: 888 }, retailer);
  await page.reload();
  const row = page.getByRole('row', { name: /888/ });
  await row.waitFor();
  const [{ id }] = (await world.call('admin', 'wallet_pending', {}, mainadmin)).results;
  const { t_pin } = mainadmin;
  await world.call('admin', 'wallet_settle', { id, do: 'success', t_pin }, mainadmin);
  await tap(row, 'Success');
  await page.getByText('The order was already credited. Nothing was done.').waitFor();
  assert.equal(await page.getByRole('dialog').count(), 0);

  await world.control('/pay', { order: order_id });

  await page.goto('/#/admin/ledger?mode=ONLINE');
  await tap(page, /^Razorpay.*payments/);
  await field(page, 'Min Rs').fill('₹777.00');
  await page.keyboard.press('Enter');
  await tap(page.getByRole('listitem').filter({ hasText: order_id }), 'Invoice');
  await page.getByRole('row', { name: 'Amount added ₹777.00' }).waitFor();
  await page.emulateMedia({ media: 'print' });
  assert.equal(await page.getByRole('button').count(), 0);
  assert.equal((await page.pdf()).toString('latin1').match(/\/Type \/Page\b/g)?.length, 1);
  await page.emulateMedia({ media: 'screen' });

  // A shop calls: it has paid, and the money is not there.
  const late = (await world.call('addmoney', 'razorpay_create', { amount: 999 }, retailer)).results;
  await world.control('/pay', { order: late.order_id, report: '0' });
  await page.goto(`/#/admin/users?open=${retailer.username}`);
  await page.getByRole('link', { name: 'Wallet', exact: true }).click();
  await tap(page.getByRole('listitem').filter({ hasText: late.order_id }), 'Check');
  await page.getByText('Credited Rs.999.00').waitFor();

  await until(() =>
    world.sql.fetch_one('SELECT 1 FROM api_hook_log WHERE order_id = ? AND ok = 1', [order_id]),
  );
  await page.goto(`/#/admin/webhook-log?q=${order_id}`);
  await page.getByText('Nothing open for this order').first().click();
  await page.getByText(`"order_id": "${order_id}"`).waitFor();
  await page.goto('/#/admin/webhook-log?failed=1');
  await page.getByText('No webhook call yet.').waitFor();

  await world.call('wallet', 'payout_request', { amount: 1000, t_pin: retailer.t_pin }, retailer);
  await page.goto('/#/admin/payouts');
  await page.getByRole('row', { name: /Send ₹1,000\.00/ }).waitFor();
  await tap(page, 'Paid');
  await page.getByLabel('UTR number').fill('SBIN123456');
  await decide(page, 'Paid', 'Marked paid.');
  await page.getByRole('tab', { name: 'Paid' }).click();
  await page.getByRole('row', { name: /SBIN123456/ }).waitFor();

  // What a colleague pays while the bank's page is open must not be sent again.
  await world.call('wallet', 'payout_request', { amount: 1100, t_pin: retailer.t_pin }, retailer);
  await page.getByRole('tab', { name: 'Waiting' }).click();
  await page.getByRole('row', { name: /Send ₹1,100\.00/ }).waitFor();
  const [payout] = (await world.call('admin', 'payout_list', {}, mainadmin)).results;
  const paid = { id: payout.id, decision: 'approve', utr: 'SBIN123457', t_pin };
  assert.equal((await world.call('admin', 'payout_decide', paid, mainadmin)).status, true);
  await page.evaluate(() => document.dispatchEvent(new Event('visibilitychange')));
  await page.getByText('No payouts here.').waitFor();
  assert.deepEqual(troubles, []);
});

test('a gateway’s share is one of all money added, also where only the largest are listed', async () => {
  const { results: report } = await world.call('admin', 'ledger_report', {}, mainadmin);
  const counts = { n: 1, users: 1, ok_n: 1, pending_n: 0, pending_amt: '0.00', failed_n: 0 };
  report.by_gateway = ['A', 'B', 'C', 'D', 'E', 'F'].map((gateway) => ({
    gateway,
    ...counts,
    ok_amt: '100.00',
  }));
  const { page } = await openApp({ browser, url: world.url }, person('mainadmin'), {
    'admin.ledger_report': () => ({ results: report }),
  });
  await page.goto('/#/admin/ledger');
  await page.getByText('1 payment · 17%').first().waitFor();
});
