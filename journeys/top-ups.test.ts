/*
 * Drives wallet top-ups in a real browser, from the chosen amount through the gateway to the new
 * balance. The tests run one after another on one world and one browser, mostly with the same
 * retailer's wallet, so those that check a total read the balance before the payment and compare
 * with a sum, not a fixed figure. `choose` and `begin` lead to the gateway, `arrives` checks the
 * end. In between, a test either presses a button on the gateway's page or has `world.control` pay
 * the order that `newest` finds.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import type { Page, Route } from 'playwright-core';
import { formatMoney } from '../client/kit/format.ts';
import { start_world } from '../test/world.ts';
import { openTab } from './app.ts';
import { openBrowser } from './browser.ts';
import { button } from './hands.ts';
import { calls, shell } from './phone-shell.ts';

const world = await start_world();
const { retailer, second_retailer } = world.accounts;
const browser = await openBrowser();

const ADD = '/#/user/wallet?tab=add';

const heading = (page: Page, name: string) => page.getByRole('heading', { name });
/**
 * Asks the service and not the page, so what the page shows is checked against a second source. It
 * is the retailer's wallet in each case, whoever is signed in to the tab.
 */
const balance = async () => Number((await world.call('wallet', 'balance', {}, retailer)).results.balance);

/**
 * Takes the highest id among the online payments of all users. It names the right order only after
 * the page has made it and before another top-up is begun.
 */
const newest = async () =>
  String(
    await world.sql.fetch_value(
      "SELECT orderid FROM paymentreq WHERE mode = 'ONLINE' ORDER BY id DESC LIMIT 1",
    ),
  );

/**
 * Stops at the confirmation, so that a test can read the fee there or fill in what a method still
 * asks. The second button carries the amount in its name, so pressing it also proves that the ₹500
 * was taken.
 */
async function choose(page: Page, method: string) {
  await button(page, '₹500').click();
  await page.getByRole('radio', { name: method }).check();
  await button(page, 'Continue · ₹500.00').click();
}

/**
 * Serves the methods that need nothing more after the amount. UPI QR Pay asks for a mobile number
 * and has a button of its own, so its tests call `choose` and go on by themselves.
 */
async function begin(page: Page, method: string) {
  await choose(page, method);
  await button(page, 'Pay ₹500.00 securely').click();
}

/**
 * `before` must be read ahead of the payment, and `credit` is what reaches the wallet, not what
 * was paid. With 1000 before and a credit of 490 it waits for a balance of 1490. Label and amount
 * are sought without a space, since they stand next to each other in the page's text.
 */
async function arrives(page: Page, before: number, credit = 500) {
  await heading(page, `${formatMoney(credit)} added to your wallet`).waitFor();
  await button(page, 'Done').click();
  await page.getByText(`Wallet balance${formatMoney(before + credit)}`).waitFor();
}

test('every method leads from the amount to the new balance', async () => {
  const { page, context, troubles } = await openTab(browser, world.url, retailer.app_token);
  await page.goto(ADD);

  let before = await balance();
  await choose(page, 'Razorpay');
  // 2 % of 500 is 10, so 490 is the credit that `arrives` gets below, though the button still asks
  // for the full ₹500.00.
  await page.getByText('Cards and net banking: 2 % fee, ₹490.00 arrives').waitFor();
  assert.equal(await page.getByText('No hidden charges').count(), 0);
  await button(page, 'Pay ₹500.00 securely').click();
  // The failed try and the one that succeeds share one `before`: had the failure moved money too,
  // the balance at the end would not match.
  await button(page, 'Fail').click();
  await page.getByText('The payment failed. You can try again.').waitFor();
  await button(page, 'Pay by card').click();
  await page.getByText('less its fee of ₹10.00').waitFor();
  await arrives(page, before, 490);

  // These leave the app, which starts anew when the gateway sends the member back.
  for (const method of ['Scan & Pay', 'PayU', 'Smart UPI', 'PhonePe, UPI, cards', 'UPI Apps']) {
    // Read anew in each round, since the payment before has raised it by 500.
    before = await balance();
    await begin(page, method);
    if (method === 'UPI Apps') await page.getByRole('link', { name: 'Google Pay' }).click();
    await button(page, 'Pay by UPI').click();
    await arrives(page, before);
  }

  before = await balance();
  await choose(page, 'UPI QR Pay');
  await page.getByLabel('Your mobile number').fill('9876543210');
  await button(page, 'Show QR for ₹500.00').click();
  await page.getByAltText('UPI QR code').waitFor();
  // There is no gateway page with a button here, so the order is paid from outside. The QR code
  // has to be on the page first, or `newest` could still name the order of the method before.
  await world.control('/pay', { order: await newest() });
  await arrives(page, before);

  await page.getByRole('tab', { name: 'Ledger' }).click();
  await page.getByRole('main').getByText('Received from Payment Gateway - UPI QR').waitFor();
  assert.deepEqual(troubles, []);
  await context.close();
});

test('a gateway leads back through the service worker too', async () => {
  // `as const` keeps the type at the literal 'allow'; a plain string would be too wide for an
  // option that takes only certain words.
  const look = { serviceWorkers: 'allow' } as const;
  const { page, context, troubles } = await openTab(browser, world.url, retailer.app_token, look);
  await page.goto(ADD);
  // A page is not under its service worker from the first moment. Without this wait the way back
  // could pass the worker by, and the test would prove nothing about it.
  await page.waitForFunction(() => navigator.serviceWorker.controller !== null);
  // One posts a form to us, the other only follows a link.
  for (const method of ['PayU', 'Scan & Pay']) {
    const before = await balance();
    await begin(page, method);
    await button(page, 'Pay by UPI').click();
    await arrives(page, before);
    assert.doesNotMatch(page.url(), /returned/);
  }
  assert.deepEqual(troubles, []);
  await context.close();
});

test('a payment is followed after a reload, rests after 15 minutes, and may fail before it succeeds', async () => {
  const { page, context } = await openTab(browser, world.url, retailer.app_token);
  // Has to come before the page is opened, so that the app's timers run by this clock and can be
  // sent forward below.
  await page.clock.install();
  await page.goto(ADD);
  await begin(page, 'Razorpay');
  await page.getByRole('dialog', { name: 'Razorpay' }).getByRole('button', { name: 'Close' }).click();
  await button(page, 'Change amount or method').click();
  await heading(page, 'Pending payments').waitFor();
  assert.equal(await heading(page, 'Waiting for payment confirmation').count(), 0);

  await page.reload();
  await heading(page, 'Waiting for payment confirmation').waitFor();
  // Two steps of 8 minutes make 16, just past the 15, and the key before each keeps the time
  // without a touch at 8.
  for (const _ of ['first', 'second']) {
    // Somebody is there, or the app would sign him out.
    await page.keyboard.press('Shift');
    await page.clock.fastForward('08:00');
  }
  await heading(page, 'Still waiting for the bank').waitFor();
  // The last question by the clock must have its answer, or it would find the payment by itself.
  await button(page, 'Check again').click({ trial: true });
  const before = await balance();
  await world.control('/pay', { order: await newest(), report: '0' });
  await button(page, 'Check again').click();
  await arrives(page, before);

  await begin(page, 'Smart UPI');
  await button(page, 'Fail').click();
  const failed = page.getByText('Payment failed. No money was added to your wallet.');
  await failed.waitFor();
  // The next attempt may be made in another window, or on the same page, and then the app starts anew.
  await page.reload();
  await failed.waitFor();
  // Stands for coming back to the window: the event is sent inside the page, where the app listens
  // for it.
  const comeBack = () => page.evaluate(() => dispatchEvent(new Event('focus')));
  // He pays, and comes back once more, while the answer from before it is still on its way.
  const payMeanwhile = async (route: Route) => {
    const response = await route.fetch();
    await world.control('/pay', { order: await newest(), report: '0' });
    await page.clock.fastForward(1_000);
    await comeBack();
    await route.fulfill({ response });
  };
  // Only the first question is held up; the one from the second return goes straight to the
  // service.
  await page.route('**/addmoney.php', payMeanwhile, { times: 1 });
  await comeBack();
  // `before` dates from ahead of the first payment, whose 500 is in the wallet by now. With this
  // one the balance must be `before` + 1000.
  await arrives(page, before + 500);
  await context.close();
});

test('who has paid is told so while the line is cut, and reads of no fault once the money is there', async () => {
  const { page, context } = await openTab(browser, world.url, retailer.app_token);
  await page.goto(ADD);
  const before = await balance();
  await begin(page, 'Razorpay');
  await page.getByRole('dialog', { name: 'Razorpay' }).waitFor();
  // Cut only when the checkout is open, so the payment begins as usual and just the questions
  // about it fail.
  await page.route('**/addmoney.php', (route) => route.abort());
  await button(page, 'Pay by UPI').click();
  await page.getByText('You have paid ₹500.00.').waitFor();
  await page.unroute('**/addmoney.php');
  await button(page, 'Check now').click();
  await heading(page, '₹500.00 added to your wallet').waitFor();
  // `count` does not wait, so it is asked after the heading has come; sooner, a zero would say
  // little.
  assert.equal(await page.getByText('Network error').count(), 0);
  await arrives(page, before);
  await context.close();
});

test('a payment from before leaves the one that is being made as it is', async () => {
  const { page, context } = await openTab(browser, world.url, retailer.app_token);
  await page.goto(ADD);
  await begin(page, 'Scan & Pay');
  await page.getByText('Go back without paying').click();
  await page.getByText('If you have not, start again below.').waitFor();
  // Must be read before the QR payment is begun, from when on `newest` names that one.
  const earlier = await newest();
  await choose(page, 'UPI QR Pay');
  await page.getByLabel('Your mobile number').fill('+91 98765 43210');
  assert.equal(await page.getByLabel('Your mobile number').inputValue(), '9876543210');
  await button(page, 'Show QR for ₹500.00').click();
  await page.getByAltText('UPI QR code').waitFor();
  // Where a phone short of memory has dropped the page, it begins with the newest.
  const anew = await context.newPage();
  // A new page has a session storage of its own, so the token is put there before the app's
  // scripts run.
  await anew.addInitScript((token) => sessionStorage?.setItem('kavro_token', token), retailer.app_token);
  await anew.goto(ADD);
  await anew.getByText(`Order ${await newest()}`).waitFor();
  await anew.close();
  await world.control('/pay', { order: earlier });
  await button(page, 'Done').click();
  // `isVisible` below does not wait either, so the message must be gone before the QR code is
  // looked for.
  await heading(page, 'added to your wallet').waitFor({ state: 'detached' });
  assert.ok(await page.getByAltText('UPI QR code').isVisible());
  await context.close();
});

test('a phone app without a checkout of its own has the browser pay', async () => {
  const { page, context } = await openTab(browser, world.url, retailer.app_token);
  await page.addInitScript(shell);
  await page.goto(ADD);
  const before = await balance();
  await begin(page, 'Razorpay');
  await heading(page, 'Waiting for payment confirmation').waitFor();
  await page.waitForFunction(() => shellCalls.some(([name]) => name === 'Browser.open'));
  const [, opened] = (await calls(page)).find(([name]) => name === 'Browser.open')!;
  // Makes the app take itself for hidden while the browser is in front. The property belongs to
  // this document, so the reload below does away with it.
  await page.evaluate(() => Object.defineProperty(document, 'hidden', { value: true }));
  // A page opened from the browser itself gets a context of its own and shares no storage with the
  // app, like the phone's real browser.
  const outside = await browser.newPage();
  await outside.goto((opened as { url: string }).url);
  await button(outside, 'Pay by UPI').click();
  await outside.getByText('Were you in the Kavro app? Close this page').waitFor();
  await heading(page, '₹500.00 added to your wallet').waitFor();
  // The phone has thrown away the app that nobody sees.
  await page.reload();
  await arrives(page, before);
  await Promise.all([outside.close(), context.close()]);
});

test('who pays in the phone app’s own checkout is told so by an app that has begun anew meanwhile', async () => {
  const { page, context } = await openTab(browser, world.url, retailer.app_token);
  await page.addInitScript(shell);
  await page.addInitScript(() => {
    // The promise is never settled, so the app hears nothing from the checkout. After the reload
    // only the service can tell it that the order was paid.
    const RzpNative = { open: () => new Promise(() => shellCalls.push(['RzpNative.open'])) };
    Object.assign(Reflect.get(globalThis, 'Capacitor').Plugins, { RzpNative });
  });
  await page.goto(ADD);
  const before = await balance();
  await begin(page, 'Razorpay');
  await page.waitForFunction(() => shellCalls.some(([name]) => name === 'RzpNative.open'));
  await world.control('/pay', { order: await newest() });
  await page.reload();
  await arrives(page, before);
  await context.close();
});

test('who has no KYC is shown the way to it', async () => {
  // Nothing sets this back: the test after this one signs in to the same account with its KYC
  // pending.
  await world.sql.execute("UPDATE loginusers SET kyc_status = 'Pending' WHERE id = ?", [second_retailer.id]);
  const { page, context } = await openTab(browser, world.url, second_retailer.app_token);
  await page.goto(ADD);
  const panel = page.locator('[role=tabpanel]');
  await panel.getByText('KYC verification required.').waitFor();
  assert.equal(await panel.locator('a').getAttribute('href'), '#/user/kyc');
  await context.close();
});

test('a shop’s own QR is drawn, saved, and there again the next time, but for nobody else', async () => {
  const { page, context } = await openTab(browser, world.url, retailer.app_token);
  await page.goto('/#/user/upi-qr');
  await page.getByLabel('Your UPI ID').fill('shop@okaxis');
  // The wait begins before the click, or a quick download could be missed.
  const [file] = await Promise.all([page.waitForEvent('download'), button(page, 'Download').click()]);
  assert.equal(file.suggestedFilename(), 'my-upi-qr.png');
  await page.reload();
  await page.getByAltText("Your shop's UPI QR code").waitFor();
  // Printed with the next shop's name, it would collect that shop's money.
  await page.evaluate((token) => sessionStorage.setItem('kavro_token', token), second_retailer.app_token);
  await page.reload();
  assert.equal(await page.getByLabel('Your UPI ID').inputValue(), '');
  await context.close();
});
