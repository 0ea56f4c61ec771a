/*
 * Follows a retailer's phone through payment by fingerprint, the app lock and a sign-out caused
 * elsewhere, and checks the outcome on the screen and in the database. The tests share one world,
 * one browser and its accounts, so each sale uses a mobile number of its own, by which orders can
 * count it. openPhone adds a virtual sensor that a test can switch between knowing and refusing
 * the owner. The order of the tests matters in one place: the sign-out test replaces the second
 * retailer's token, and the last test signs in with the new one.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import type { Page } from 'playwright-core';
import { at_sign_in } from '../test/sign-in.ts';
import { start_world } from '../test/world.ts';
import { openTab } from './app.ts';
import { openBrowser } from './browser.ts';
import { glimpses, settled, turn, typePin } from './hands.ts';

const world = await start_world();
const browser = await openBrowser();

const { retailer } = world.accounts;

/** The shop's phone, whose sensor knows its owner unless told otherwise. */
async function openPhone() {
  const { page } = await openTab(browser, world.url, retailer.app_token);
  const sensor = await page.context().newCDPSession(page);
  await sensor.send('WebAuthn.enable');
  // An authenticator built into the device that confirms presence by itself, so no test has to
  // touch anything. Only the outcome of the owner check is varied.
  const { authenticatorId } = await sensor.send('WebAuthn.addVirtualAuthenticator', {
    options: {
      protocol: 'ctap2',
      transport: 'internal',
      hasUserVerification: true,
      isUserVerified: true,
      automaticPresenceSimulation: true,
    },
  });
  // Changes the same authenticator instead of adding another, so what was registered on it stays
  // usable.
  const knowsOwner = (isUserVerified: boolean) =>
    sensor.send('WebAuthn.setUserVerified', { authenticatorId, isUserVerified });
  return { page, knowsOwner };
}

/**
 * Stops after the confirming press. Whether a PIN or the fingerprint follows is left to the
 * caller.
 */
async function startRecharge(page: Page, number: string) {
  await page.goto('/#/user');
  // Or the last result would never have left the screen.
  await page.getByText('Today at a glance').waitFor();
  await page.goto('/#/user/recharge');
  await page.getByLabel('Mobile number').fill(number);
  await page.getByLabel('Amount').fill('189');
  await page.getByRole('button', { name: 'Proceed' }).click();
  await page.getByRole('button', { name: /^Confirm & pay/ }).click();
}

const orders = (number: string) =>
  world.sql.fetch_value<number>('SELECT COUNT(*) FROM recharges WHERE number = ?', [number]);

test('after one payment by PIN the fingerprint pays, until another phone takes its place', async () => {
  const { page } = await openPhone();
  const done = page.getByRole('heading', { name: 'Recharge successful' });

  await startRecharge(page, '9876543210');
  await typePin(page, retailer.t_pin);
  await done.waitFor();
  // The next sale can go by fingerprint only once this entry is stored, so the test waits for it
  // after the first PIN.
  await page.waitForFunction((name) => localStorage[`kavro_paytoken_${name}`], retailer.username);

  // No PIN is typed for this sale, so reaching the heading means that the sensor paid.
  await startRecharge(page, '9876543211');
  await done.waitFor();
  assert.equal(await orders('9876543211'), 1);

  // Enabling the payment token outside this page stands for the other phone. The token kept here
  // is then refused, and no order may be written until the PIN is given.
  await world.call('user', 'pay_token_enable', { t_pin: retailer.t_pin }, retailer);
  await startRecharge(page, '9876543212');
  await page.getByText('Fingerprint payment expired. Please enter your PIN.').waitFor();
  assert.equal(await orders('9876543212'), 0);
  await typePin(page, retailer.t_pin);
  await done.waitFor();
});

test('who is signed out by another phone during a sale still reads how it ended', async () => {
  const { second_retailer } = world.accounts;
  const { page } = await openTab(browser, world.url, second_retailer.app_token);
  // Its provider takes three seconds.
  await startRecharge(page, '9876543297');
  await typePin(page, second_retailer.t_pin);
  await page.getByRole('heading', { name: 'Processing your recharge' }).waitFor();
  // Set up before the other sign-in, whose effect on this page is the 401 waited for further down.
  const refused = page.waitForResponse((answer) => answer.status() === 401);
  const { results } = await at_sign_in(world).enter(second_retailer);
  // The account object is shared, so it must carry the token that is valid from now on.
  second_retailer.app_token = results.app_token;
  await page.getByRole('heading', { name: 'Recharge successful' }).waitFor();
  // The refusal has arrived by now, yet the result still stands. Only the press on 'New recharge'
  // leads to the sign-in page.
  await refused;
  await page.getByRole('button', { name: 'New recharge' }).click();
  await page.getByRole('heading', { name: 'Welcome back' }).waitFor();
});

const lockOf = (page: Page) => page.getByRole('dialog', { name: 'App locked' });

/**
 * Callers install the page clock and set the sensor to refuse beforehand, because this ends by
 * waiting for the failed check. The 61 seconds pass on the page's clock and not in real time.
 */
async function leaveForAMinute(page: Page) {
  await turn(page, true);
  await page.clock.fastForward(61_000);
  await turn(page, false);
  await lockOf(page).getByText('Could not verify. Tap to try again.').waitFor();
}

test('who comes back from his UPI app unlocks over the open checkout and goes on paying', async () => {
  const { page, knowsOwner } = await openPhone();
  // Names must match in full, since '₹500' would otherwise also fit 'Continue · ₹500.00'.
  const click = (name: string) => page.getByRole('button', { name, exact: true }).click();
  await page.clock.install();
  await page.goto('/#/user/wallet?tab=add');
  await click('₹500');
  await page.getByRole('radio', { name: 'Razorpay' }).check();
  await click('Continue · ₹500.00');
  await click('Pay ₹500.00 securely');
  await page.getByRole('button', { name: 'Pay by UPI' }).waitFor();

  await page.evaluate(() => localStorage.setItem('kavro_lock', '1'));
  await knowsOwner(false);
  await leaveForAMinute(page);
  // Escape must close neither the lock nor the checkout beneath it: both are still used in the
  // next steps.
  await page.keyboard.press('Escape');
  await knowsOwner(true);
  await click('Unlock');
  await click('Pay by UPI');
  await page.getByRole('heading', { name: '₹500.00 added to your wallet' }).waitFor();
});

test('the lock asks for the owner, and a payment under it still reaches its end', async () => {
  const { page, knowsOwner } = await openPhone();
  const lock = lockOf(page);
  // An init script runs before the page's own scripts on each load, so the lock is also set after
  // the reloads below.
  await page.addInitScript(() => localStorage.setItem('kavro_lock', '1'));
  await page.clock.install();

  await knowsOwner(false);
  await page.goto('/#/user');
  await lock.getByText('Could not verify. Tap to try again.').waitFor();
  // The name must be absent from the document, not merely covered by the lock.
  assert.equal(await page.getByText(`@${retailer.username}`).count(), 0);
  await knowsOwner(true);
  await lock.getByRole('button', { name: 'Unlock' }).click();
  await lock.waitFor({ state: 'detached' });

  // The answer to this payment waits until the phone is locked.
  const { promise: locked, resolve: answer } = Promise.withResolvers<void>();
  await page.route('**/recharge.php', async (route) => {
    // Only the submitting call is held back; other calls to the same address go straight on.
    if (route.request().postDataJSON().action === 'submit') await locked;
    await route.continue();
  });
  await startRecharge(page, '9876543213');
  await typePin(page, retailer.t_pin);
  await page.getByRole('heading', { name: 'Processing your recharge' }).waitFor();

  await knowsOwner(false);
  await leaveForAMinute(page);
  await page.keyboard.press('Escape');
  answer();

  // Queries by role skip hidden elements unless told otherwise. The result has to be in the
  // document, but out of sight behind the lock.
  const result = page.getByRole('heading', { name: 'Recharge successful', includeHidden: true });
  await result.waitFor({ state: 'attached' });
  assert.ok(!(await result.isVisible()));
  // What arrives now would have come and gone before he can read it.
  await world.sql.execute(
    "INSERT INTO app_notif (user_id, title, body, created_at) VALUES (?, 'Happy Holi', '', NOW())",
    [retailer.id],
  );
  // The page clock moves on 13 seconds a round, 39 in all, which gives a message time to be
  // fetched, shown and withdrawn if the lock did not hold it back.
  for (const _ of ['asked', 'shown', 'gone']) {
    await page.clock.fastForward(13_000);
    await world.call('notify', 'poll', {}, retailer);
    await settled(page);
  }
  await knowsOwner(true);
  // The unlocking is handed over as a callback, so that a message seen only briefly afterwards is
  // still noticed.
  await glimpses(page, /Happy Holi/, () => lock.getByRole('button', { name: 'Unlock' }).click());
  await result.waitFor();
  // The payment that was held up and locked over was booked once.
  assert.equal(await orders('9876543213'), 1);

  await knowsOwner(false);
  await leaveForAMinute(page);
  assert.equal(await result.count(), 1);
  // Whoever found the phone tries to get past the lock.
  await page.reload();
  await lock.getByText('Could not verify. Tap to try again.').waitFor();
  await knowsOwner(true);
  await lock.getByRole('button', { name: 'Unlock' }).click();
  await lock.waitFor({ state: 'detached' });
  // Or the phone itself has thrown the hidden page away.
  await knowsOwner(false);
  await turn(page, true);
  await page.clock.fastForward(61_000);
  await page.reload();
  const signedOut = page.waitForResponse((answer) => answer.request().postDataJSON()?.action === 'logout');
  await lock.getByRole('button', { name: 'Sign in with password' }).click();
  await page.getByRole('heading', { name: 'Welcome back' }).waitFor();
  await signedOut;
  // The old token is refused by the service too, so signing out did more than clear the phone.
  assert.equal((await world.call('auth', 'session', {}, retailer)).http, 401);
});

test('the phone app is locked from the start, asks through the phone itself, and then opens a tapped message', async () => {
  // Read inside the test, because an earlier one puts a new token into this account.
  const { app_token } = world.accounts.second_retailer;
  const { page } = await openTab(browser, world.url, app_token);
  await page.addInitScript(() => {
    const prompts: object[] = [];
    // This phone reports no biometry but a screen lock. Each prompt is recorded and stays open
    // until the page's global touch is called, which resolves it.
    const sensor = {
      checkBiometry: async () => ({ isAvailable: false, deviceIsSecure: true }),
      internalAuthenticate: (prompt: object) =>
        new Promise<void>((touch) => {
          prompts.push(prompt);
          Object.assign(globalThis, { touch });
        }),
    };
    const Notifications = Object.assign(new EventTarget(), { requestPermission: () => {} });
    const Plugins = { BiometricAuthNative: sensor, OneSignal: { login: () => {}, Notifications } };
    const tapMessage = (path: string) =>
      Notifications.dispatchEvent(
        Object.assign(new Event('click'), { notification: { additionalData: { path } } }),
      );
    Object.assign(globalThis, { prompts, tapMessage, Capacitor: { isNativePlatform: () => true, Plugins } });
  });
  // Waits until a prompt is open, answers it and removes the function, so that the next call waits
  // for a new prompt and cannot answer an old one.
  const touch = async () => {
    await page.waitForFunction(() => 'touch' in globalThis);
    await page.evaluate('touch(); delete globalThis.touch');
  };
  await page.clock.install();
  await page.goto('/#/user');
  const lock = lockOf(page);
  // While the phone's own prompt is open, the button is there but disabled.
  await lock.getByRole('button', { name: 'Unlock', disabled: true }).waitFor();
  await touch();
  await lock.waitFor({ state: 'detached' });
  // One prompt and no more was raised, and it allows the device credential, which a phone without
  // biometry depends on.
  assert.deepEqual(await page.evaluate('prompts'), [
    {
      reason: 'Unlock Kavro',
      cancelTitle: 'Cancel',
      allowDeviceCredential: true,
      androidTitle: 'Kavro',
      androidSubtitle: 'Unlock Kavro',
      androidConfirmationRequired: false,
    },
  ]);

  await page.getByText('Today at a glance').waitFor();
  await settled(page);
  // The phone tells of the tapped message that led back here only when the app is locked.
  await turn(page, true);
  await page.clock.fastForward(61_000);
  await turn(page, false);
  await lock.waitFor();
  // The tap arrives while the app is locked; the page it names is reached after the touch.
  await page.evaluate('tapMessage("/user/notifications")');
  await touch();
  await page.waitForURL('**/#/user/notifications');
});
