import assert from 'node:assert/strict';
import test from 'node:test';
import type { Page } from 'playwright-core';
import { openApp, person } from './app.ts';
import { heading, settled } from './hands.ts';
import { openSite } from './site.ts';

const site = await openSite();

/** The person has to sign in again and reads why, once. */
async function signedOut(page: Page, reason: string) {
  await page.waitForURL('**/#/login');
  await page.getByText(reason).waitFor();
  await settled(page);
  const kept = await page.evaluate(() => ['kavro_token', 'kavro_expired'].map((key) => sessionStorage[key]));
  assert.deepEqual(kept, [undefined, undefined]);
}

const ENDED = 'Your session has ended. Please sign in again.';

const minutes = (count: number) => count * 60_000;

test('who leaves the app alone for 15 minutes is signed out, even by a device that slept', async () => {
  const { page, asked } = await openApp(site, person('retailer'));
  await page.clock.install();
  await page.goto('/#/user/wallet');
  await page.getByRole('heading', { name: 'Wallet' }).waitFor();

  await page.clock.runFor(minutes(14));
  await page.mouse.move(50, 50);
  await page.clock.runFor(minutes(14));
  assert.equal(asked.filter(({ call }) => call === 'auth.logout').length, 0);

  // The clock moves, but no timer of the sleeping page runs until it is touched.
  const told = page.waitForRequest((request) => request.postDataJSON()?.action === 'logout');
  await page.clock.setSystemTime(Date.now() + minutes(200));
  await page.mouse.move(60, 60);
  await signedOut(page, 'You were signed out after a period of inactivity');
  assert.match((await told).headers().authorization!, /^Bearer a{40}$/);
});

test('a page that the phone threw away counts as left alone when it is loaded anew', async () => {
  const { page } = await openApp(site, person('retailer'));
  await page.clock.install();
  const wallet = page.getByRole('heading', { name: 'Wallet' });
  await page.goto('/#/user/wallet');
  await wallet.waitFor();
  const comeBackAfter = async (away: number) => {
    await settled(page);
    const now = await page.evaluate(() => Date.now());
    await page.clock.setSystemTime(now + away);
    await page.reload();
  };
  await comeBackAfter(minutes(14));
  await wallet.waitFor();
  await comeBackAfter(minutes(16));
  await signedOut(page, 'You were signed out after a period of inactivity');
});

test('who signs in again after his session ended while he was away stays signed in', async () => {
  let ended = false;
  const { page } = await openApp(site, person('retailer'), {
    'auth.session': () =>
      ended ? { http: 401, status: false, code: 'AUTH' } : { results: { user: person('retailer') } },
    'auth.login': () => ({ results: { otp_token: 'c'.repeat(40), mobile: '90XXXXXX07', sms_sent: true } }),
    'auth.verify_otp': () => ({ results: { app_token: 'b'.repeat(40), user: person('retailer') } }),
  });
  await page.clock.install();
  await page.goto('/#/user/wallet');
  await page.getByRole('heading', { name: 'Wallet' }).waitFor();
  ended = true;
  await page.clock.setSystemTime(Date.now() + minutes(60));
  await page.reload();
  await page.getByLabel('Username or mobile number').fill('RT0007');
  await page.getByLabel('Password', { exact: true }).fill('secret');
  await page.keyboard.press('Enter');
  await page.getByLabel('OTP digit 1').click();
  await page.keyboard.type('1234');
  await page.getByRole('heading', { name: 'Asha Verma' }).waitFor();
  await page.clock.runFor(1_000);
  assert.equal(new URL(page.url()).hash, '#/user');
});

test('a refused token leads to sign-in at the first call', async () => {
  let refuse = false;
  const { page } = await openApp(
    site,
    person('retailer'),
    {
      'notify.poll': () =>
        refuse
          ? { http: 401, status: false, code: 'AUTH', message: 'Session expired.' }
          : { results: { items: [], unread: 7, latest_id: 1 } },
    },
    { width: 1280 },
  );
  await page.clock.install();
  await page.goto('/#/user/wallet');
  // While the first poll is under way no second one begins.
  await page.getByRole('link', { name: /Notifications.*7/ }).waitFor();
  refuse = true;
  await page.clock.runFor(30_000);
  await signedOut(page, ENDED);
});

test('a token that is refused at the start costs one question, and the person hears why', async () => {
  const { page, asked } = await openApp(site, person('retailer'), {
    'auth.session': () => ({ http: 401, status: false, code: 'AUTH', message: 'Session expired.' }),
  });
  await page.goto('/#/user?returned=1');
  await signedOut(page, ENDED);
  assert.equal(asked.filter(({ call }) => call === 'auth.session').length, 1);
  await page.reload();
  await heading(page, 'Welcome back');
  assert.equal(await page.getByText('Were you in the').count(), 0);
});

test('while nobody says who is signed in the launch screen goes after nine seconds, and the answer still counts', async () => {
  const { page, asked } = await openApp(site, person('retailer'));
  const answered = Promise.withResolvers<void>();
  await page.route('**/auth.php', async (route) => {
    await answered.promise;
    await route.fallback();
  });
  await page.clock.install({ time: 0 });
  // Far enough ahead that the clock cannot have come there by itself.
  await page.clock.pauseAt(minutes(10));
  const started = page.waitForRequest('**/auth.php');
  await page.goto('/#/user');
  await started;
  await page.clock.runFor(8_900);
  assert.equal(await page.locator('#boot.out').count(), 0);
  await page.clock.runFor(1_000);
  await page.getByRole('status').getByText('Loading').waitFor();
  answered.resolve();
  await page.getByRole('heading', { name: 'Asha Verma' }).waitFor();
  assert.equal(asked.filter(({ call }) => call === 'auth.session').length, 1);
});

test('a service that is switched off gives way to a card, at once and by its own key only', async () => {
  const { page } = await openApp(site, person('retailer'), {
    'user.services': () => ({ results: { bills: false, mobile: false } }),
    'bbps.categories': () => ({ results: [] }),
    'tokens.psa_status': () => ({ results: { status: '', activation_fee: '0.00', missing_profile: [] } }),
  });
  const card = page.getByRole('heading', { name: 'Not available right now' });
  for (const [route, off] of [
    ['/user/bills', true],
    ['/user/recharge', false],
    ['/user/mk-bills', true],
    ['/user/tokens', false],
  ] as const) {
    await page.goto(`/#${route}`);
    await (off ? card : page.getByText(/PAN coupons for your PSA agents|Customer ID/)).waitFor();
    assert.equal(await card.isVisible(), off, route);
  }
});

test('where the browser keeps nothing, who signs in can work, and signing out waits for no answer', async () => {
  const { page } = await openApp(site, null, {
    'auth.login': () => ({
      results: { app_token: 'b'.repeat(40), user: person('retailer'), device_token: null },
    }),
    'auth.session': () => ({ results: { user: person('retailer') } }),
    'auth.logout': () => ({ wait: minutes(10) }),
  });
  await page.addInitScript(() => {
    const refuse = {
      get: () => {
        throw new DOMException('Refused', 'SecurityError');
      },
    };
    Object.defineProperties(window, { localStorage: refuse, sessionStorage: refuse });
  });
  const firstPoll = page.waitForRequest('**/notify.php');
  await page.goto('/#/login');
  await page.getByLabel('Username or mobile number').fill('RT0007');
  await page.getByLabel('Password', { exact: true }).fill('secret');
  await page.keyboard.press('Enter');
  await page.getByRole('heading', { name: 'Asha Verma' }).waitFor();
  await page.getByRole('link', { name: 'More' }).click();
  assert.equal((await firstPoll).headers().authorization, `Bearer ${'b'.repeat(40)}`);
  await page.getByRole('button', { name: 'Logout' }).click();
  await page.getByRole('heading', { name: 'Welcome back' }).waitFor();
});

test('an owner on a site that is not his reads where he signs in, and is not paused for it', async () => {
  const message = 'Your password is right, but you can sign in on your own site only: pay.example.in';
  const { page, asked } = await openApp(site, null, {
    'auth.login': () => ({
      status: false,
      code: 'BAD_LOGIN',
      message,
      results: { site: 'https://pay.example.in' },
    }),
  });
  await page.goto('/#/login');
  await page.getByLabel('Username or mobile number').fill('WL0007');
  await page.getByLabel('Password', { exact: true }).fill('secret');
  // Five wrong ones would pause the sign-in.
  for (let tries = 1; tries <= 6; tries++) {
    const answered = page.waitForResponse('**/auth.php');
    await page.getByRole('button', { name: 'Continue' }).click();
    await answered;
    await page.getByText(message).waitFor();
    assert.equal(asked.filter(({ call }) => call === 'auth.login').length, tries);
  }
  await page.getByRole('button', { name: 'Go to your site' }).waitFor();
  assert.equal(await page.getByText("doesn't match").count(), 0);
});

test('a weak line neither pauses the sign-in nor takes away the code that somebody has typed', async () => {
  const lost = { http: 500, status: false, code: 'SERVER_ERROR' };
  let tries = 0;
  const { page } = await openApp(site, null, {
    'auth.login': () =>
      ++tries < 6 ? lost : { results: { otp_token: 'c'.repeat(40), mobile: '90XXXXXX07', sms_sent: true } },
    'auth.verify_otp': () => lost,
  });
  await page.goto('/#/login');
  await page.getByLabel('Username or mobile number').fill('RT0007');
  await page.getByLabel('Password', { exact: true }).fill('secret');
  for (let tapped = 1; tapped <= 6; tapped++) {
    const answered = page.waitForResponse('**/auth.php');
    await page.getByRole('button', { name: 'Continue' }).click();
    await answered;
  }
  await page.getByLabel('OTP digit 1').fill('4711');
  await page.getByText('Service temporarily unavailable').waitFor();
  assert.equal(await page.getByLabel('OTP digit 4').inputValue(), '1');
});

test('a password that was copied from a message can be looked at, and brings no blanks along', async () => {
  const { page } = await openApp(site, null);
  await page.goto('/#/login');
  const name = page.getByLabel('Username or mobile number');
  await name.fill(' b2c4d6e8f0 ');
  await name.press('Control+A');
  await name.press('Control+X');
  await name.fill('RT0007');
  await page.getByLabel('Password', { exact: true }).press('Control+V');
  await page.getByRole('button', { name: 'Show password' }).click();
  const sent = page.waitForRequest('**/auth.php');
  await page.getByRole('button', { name: 'Continue' }).click();
  assert.equal((await sent).postDataJSON().password, 'b2c4d6e8f0');
});
