import assert from 'node:assert/strict';
import test from 'node:test';
import { setTimeout as pause } from 'node:timers/promises';
import type { Locator, Page } from 'playwright-core';
import { aadhaar_ending, VALID_PAN } from '../simulators/kyc.ts';
import { told_to } from '../test/kyc.ts';
import { at_sign_in } from '../test/sign-in.ts';
import { start_world, until } from '../test/world.ts';
import { openTab } from './app.ts';
import { openBrowser } from './browser.ts';
import { settled } from './hands.ts';

const world = await start_world();
const browser = await openBrowser();

const MOBILE = '9876501234';

/** What the newest text message to the new member says. Some leave after the page has its answer. */
async function told(words: RegExp, mobile = MOBILE): Promise<string> {
  for (let tries = 0; tries < 1_800; tries += 1) {
    const [newest] = await world.messages(mobile);
    const said = words.exec(newest?.text ?? '')?.[1];
    if (said) return said;
    await pause(50);
  }
  assert.fail(`No message says ${words}`);
}

const code = (mobile?: string) => told(/^(\d+) is/, mobile);

/** Goes there as somebody without a mouse does. */
async function tabTo(page: Page, control: Locator) {
  await control.waitFor();
  for (let presses = 0; presses < 90; presses += 1) {
    if (await control.evaluate((element) => element === document.activeElement)) return;
    await page.keyboard.press('Tab');
  }
  assert.fail(`The Tab key does not reach ${control}`);
}

async function typeInto(page: Page, label: string, text: string) {
  await tabTo(page, page.getByLabel(label, { exact: true }));
  await page.keyboard.type(text);
}

const press = async (page: Page, button: string) => {
  await tabTo(page, page.getByRole('button', { name: button, exact: true }));
  await page.keyboard.press('Enter');
};

test('a new person registers, comes back without a code and passes the KYC, all by keyboard', async () => {
  const { page, troubles } = await openTab(browser, world.url);
  await page.goto('/#/register?refer_id=5');
  await page.getByLabel('Mobile number').waitFor();
  // The installed app shares the browser's storage, and knows nothing of the tab that the invitation opened.
  await page.evaluate(() => sessionStorage.clear());
  await page.goto('/#/register');
  await page.reload();

  await page.getByLabel('Mobile number').and(page.locator(':focus')).waitFor();
  // As the phone's keyboard offers it: with the country before it.
  await page.keyboard.insertText(`+91 ${MOBILE}`);
  await page.keyboard.press('Enter');
  await page.getByLabel('Enter the 4-digit code').and(page.locator(':focus')).waitFor();
  const right = await code();
  await page.keyboard.type(right === '0000' ? '1111' : '0000');
  await page.getByText('Wrong code').waitFor();
  await page.waitForFunction(() =>
    document.activeElement?.matches('input[value=""]:not([aria-disabled=true])'),
  );
  await page.keyboard.type(right);
  await page.getByText('Mobile verified').waitFor();
  await press(page, 'Continue');

  await typeInto(page, 'Full name', 'Meena Das');
  await typeInto(page, 'Shop / business name', 'Meena Stores');
  await typeInto(page, 'Email address', 'meena@example.com');
  await page.keyboard.press('Enter');

  await typeInto(page, 'PIN code', '700001');
  await page.getByText('State and district filled in for you').waitFor();
  await settled(page);
  await page.reload();
  await typeInto(page, 'PAN number', 'abcde1234f');
  const aadhaar = aadhaar_ending('00');
  await typeInto(page, 'Aadhaar number', aadhaar);
  await typeInto(page, 'Address', '12 Lake Road');
  await press(page, 'Create account');
  const said = (await page.getByText('Terms not accepted').boundingBox())!;
  const box = (await page.getByRole('checkbox').boundingBox())!;
  assert.ok(Math.abs(said.y - box.y) < 150, 'the refusal stands at the box that must be ticked');
  await press(page, 'Terms & Conditions');
  await page.getByRole('dialog').getByRole('heading', { name: 'On this page' }).waitFor();
  // PAN and Aadhaar are kept nowhere, so one tap on a link would lose them.
  assert.equal(await page.locator('[role=dialog] a[href^="#/"]').count(), 0);
  await press(page, 'I agree');
  // The sheet hands the focus back when it has gone.
  await page.getByRole('dialog', { includeHidden: true }).waitFor({ state: 'detached' });
  await settled(page);
  await press(page, 'Create account');
  await page.getByRole('heading', { name: "You're in!" }).waitFor();

  const username = await told(/user ID is (\w+)/);
  const password = await told(/password (\w+)/);
  const { state, refer_id } = (await world.sql.fetch_one<{ state: string; refer_id: string }>(
    'SELECT state, refer_id FROM loginusers WHERE username = ?',
    [username],
  ))!;
  assert.deepEqual([state, String(refer_id)], ['32', '5']);

  await press(page, 'Sign in');
  await page.getByLabel('Password', { exact: true }).and(page.locator(':focus')).waitFor();
  await page.keyboard.type(password);
  await tabTo(page, page.getByRole('checkbox', { name: 'Trust this device' }));
  await page.keyboard.press('Space');
  await press(page, 'Continue');
  const firstBox = page.getByLabel('OTP digit 1').and(page.locator(':focus'));
  await firstBox.waitFor();
  await page.reload();
  await firstBox.waitFor();
  await page.keyboard.type(await code());
  await page.waitForURL('**/#/user');

  const token = await page.evaluate(() => localStorage.kavro_token);
  assert.ok((await at_sign_in(world).choose_pin('4821', { password }, token)).status);
  // Only the first sign-in on a device always leads home.
  await page.waitForFunction((name) => localStorage[`kv_seen_${name}`], username);
  await page.goto('/#/user/more');
  await press(page, 'Logout');
  await page.getByLabel('Username or mobile number').and(page.locator(':focus')).waitFor();
  await page.keyboard.type(username);
  await typeInto(page, 'Password', password);
  const before = (await world.messages(MOBILE)).length;
  await page.keyboard.press('Enter');
  await page.waitForURL('**/#/user/more');
  assert.equal((await world.messages(MOBILE)).length, before);
  assert.deepEqual(troubles, []);

  await page.goto('/#/user/recharge');
  await page.getByLabel('Mobile number').fill('9876543210');
  await page.getByRole('dialog', { name: 'Activate your account' }).waitFor();
  await page.getByRole('link', { name: 'Complete KYC' }).click();
  await page.getByRole('dialog').waitFor({ state: 'detached' });
  // From his registration, whose PAN can be nobody's.
  assert.equal(await page.getByLabel('Aadhaar number').inputValue(), aadhaar);
  await typeInto(page, 'PAN number', VALID_PAN);
  await tabTo(page, page.getByRole('checkbox'));
  await page.keyboard.press('Space');
  await press(page, 'Continue');
  for (const label of ['Type the letters you see', 'OTP']) {
    await page.getByLabel(label, { exact: true }).and(page.locator(':focus')).waitFor();
    await page.keyboard.type(await told_to(world, aadhaar));
    await page.keyboard.press('Enter');
  }
  await page.getByRole('heading', { name: 'KYC verified' }).waitFor();
});

test('who has forgotten his password sets a new one, even after the first code is dead', async () => {
  const { username, mobile_no } = world.accounts.retailer;
  const { page } = await openTab(browser, world.url);
  const button = (name: string) => page.getByRole('button', { name });
  const messages = async () => (await world.messages(mobile_no)).length;
  const askForCode = async () => {
    const before = await messages();
    await button('Send code').click();
    await page.getByLabel('OTP digit 1').and(page.locator(':focus')).waitFor();
    await until(async () => (await messages()) > before || undefined);
  };
  await page.clock.install({ time: Date.now() - 600_000 });
  await page.goto('/#/login');
  await page.getByLabel('Username or mobile number').fill(username);
  await page.getByRole('link', { name: 'Forgot password?' }).click();
  await askForCode();
  // The phone has dropped the page while he read the message.
  await page.reload();
  await page.getByLabel('OTP digit 1').and(page.locator(':focus')).waitFor();
  // Nobody waits for the code of a mistyped name.
  await button('Check the name and ask again').click();
  // And the right one's may come late.
  await button('I have a code').click();
  await button('check the name and ask again').click();
  await askForCode();
  await world.sql.execute('UPDATE api_otp SET attempts = 5');
  const choose = async () => {
    await page.keyboard.type(await code(mobile_no));
    await page.getByLabel('New password', { exact: true }).fill('a new secret');
    await page.getByLabel('Confirm new password').fill('a new secret');
    await button('Change password').click();
  };
  await choose();
  await button('Ask for a new code').click();
  await askForCode();
  // After three seconds the last page would lead on by itself.
  await page.clock.pauseAt(Date.now());
  await choose();
  await page.getByRole('heading', { name: 'Password changed' }).waitFor();
  await button('Sign in').click();
  await page.clock.resume();
  assert.equal(await page.getByLabel('Username or mobile number').inputValue(), username);
  await page.getByLabel('Password', { exact: true }).fill('a new secret');
  await button('Continue').click();
  await page.getByLabel('OTP digit 1').waitFor();
});

test('a distributor and his shop share a computer, and each needs a code there only once', async () => {
  const { distributor, second_retailer: shop } = world.accounts;
  const { page } = await openTab(browser, world.url);
  await page.goto('/#/login');
  const signIn = async (name: string, password: string) => {
    await page.getByLabel('Username or mobile number').fill(name);
    await page.getByLabel('Password', { exact: true }).fill(password);
    await page.getByRole('button', { name: 'Continue' }).click();
  };
  const signOut = async () => {
    await page.waitForURL(/#\/user/);
    await page.goto('/#/user/more');
    await page.getByRole('button', { name: 'Logout' }).click();
  };
  for (const { username, password, mobile_no } of [distributor, shop]) {
    await page.getByRole('checkbox', { name: 'Trust this device' }).check();
    await signIn(username, password);
    const firstBox = page.getByLabel('OTP digit 1').and(page.locator(':focus'));
    await firstBox.waitFor();
    // He was too slow, or wrong too often.
    const dead = await code(mobile_no);
    await world.sql.execute('UPDATE api_otp SET attempts = 5');
    await page.keyboard.type(dead);
    await page.getByRole('button', { name: 'Send a new code' }).click();
    await page.getByText('Only the newest code works now.').waitFor();
    await firstBox.waitFor();
    await page.keyboard.type(
      await until(async () => ((await code(mobile_no)) === dead ? undefined : code(mobile_no))),
    );
    await signOut();
  }
  await signIn(distributor.username.toLowerCase(), distributor.password);
  await signOut();
  await signIn(shop.mobile_no, shop.password);
  await page.waitForURL(/#\/user/);
  await page.goto('/#/user/profile');
  await page.getByRole('button', { name: /^Trusted devices/ }).click();
  await page.getByText('This phone').waitFor();
  await page.getByText('Yes', { exact: true }).waitFor();
});

test('a newcomer whose registration was answered into the void is sent to the sign-in, not for another code', async () => {
  const { page } = await openTab(browser, world.url);
  const tap = (name: string) => page.getByRole('button', { name, exact: true }).click();
  const fill = async (fields: Record<string, string>) => {
    for (const [label, text] of Object.entries(fields))
      await page.getByLabel(label, { exact: true }).fill(text);
  };
  const mobile = '9876501235';
  await page.goto('/#/register');
  await fill({ 'Mobile number': mobile });
  await tap('Send OTP');
  await page.getByLabel('Enter the 4-digit code').and(page.locator(':focus')).waitFor();
  await page.keyboard.type(await code(mobile));
  await page.getByText('Mobile verified').waitFor();
  await tap('Continue');
  await fill({ 'Full name': 'Uma Rao', 'Shop / business name': 'Rao', 'Email address': 'uma@example.com' });
  await tap('Continue');
  await fill({ 'PIN code': '700001' });
  await page.getByText('State and district filled in for you').waitFor();
  await fill({ 'PAN number': 'ABCDE1235F', 'Aadhaar number': aadhaar_ending('01'), Address: '14 Lake Road' });
  await page.getByRole('checkbox').check();
  await page.route('**/auth.php', async (route) => {
    await route.fetch();
    await route.abort();
  });
  await tap('Create account');
  await page.getByText('No connection to the server').waitFor();
  await page.unroute('**/auth.php');
  await tap('Create account');
  await page.getByText('Not your account? Contact support.').waitFor();
});
