import assert from 'node:assert/strict';
import { randomBytes } from 'node:crypto';
import test from 'node:test';
import type { Page } from 'playwright-core';
import sharp from 'sharp';
import { yearsAgo } from '../client/kit/dates.ts';
import { local_config } from '../service/frame/config.ts';
import { aadhaar_ending, VALID_PAN } from '../simulators/kyc.ts';
import { JPEG, papers_of, told_to } from '../test/kyc.ts';
import { newcomer } from '../test/newcomer.ts';
import { start_world } from '../test/world.ts';
import { openTab } from './app.ts';
import { openBrowser } from './browser.ts';
import { awayForTwoMinutes, tap } from './hands.ts';

const world = await start_world();
const { mainadmin, staff } = world.accounts;
const browser = await openBrowser();

/** Far over 2 MB, and lying on its side with a note that says so. */
const CAMERA_PHOTO = await sharp(randomBytes(3000 * 2000), {
  raw: { width: 3000, height: 2000, channels: 1 },
})
  .withMetadata({ orientation: 6 })
  .jpeg({ quality: 95 })
  .toBuffer();

/** The next step reaches the service, and its answer never comes back. */
const loseAnswer = (page: Page) =>
  page.route('**/kyc.php', (route) => route.fetch().then(() => route.abort()), { times: 1 });

const heading = (page: Page, name: string) => page.getByRole('heading', { name }).waitFor();

async function typeNumbers(page: Page, aadhaar: string) {
  await page.getByLabel('Aadhaar number').fill(aadhaar);
  await page.getByLabel('PAN number').fill(VALID_PAN.toLowerCase());
}

async function beginRecharge(page: Page) {
  await page.goto('/#/user/recharge');
  await page.getByLabel('Mobile number').fill('9876543210');
}

test('a newcomer is stopped at his first payment, passes captcha and code, and is let through', async () => {
  const { app_token } = await newcomer({ status: 'approved' });
  const { page } = await openTab(browser, world.url, app_token);
  const aadhaar = aadhaar_ending('00');
  await beginRecharge(page);
  await page.getByRole('link', { name: 'Complete KYC' }).click();

  await typeNumbers(page, aadhaar_ending('01'));
  await tap(page, 'Continue');
  await page.getByAltText('Captcha').waitFor();
  // The first number's captcha would sign him out.
  await typeNumbers(page, aadhaar);
  await tap(page, 'Continue');
  await page.getByLabel('Type the letters you see').fill('wrong');
  await page.getByRole('checkbox').check();
  await tap(page, 'Send OTP');
  await page.getByText('Invalid Captcha Code').waitFor();
  await page.getByLabel('Type the letters you see').fill(await told_to(world, aadhaar));
  await tap(page, 'Send OTP');
  await page.getByText('OTP sent to your Aadhaar-linked mobile.').waitFor();
  // The phone drops the page while he reads the message; what it kept holds no identity number.
  const kept = await page.evaluate(() => JSON.stringify({ ...sessionStorage, ...localStorage }));
  assert.ok(!kept.includes(aadhaar));
  await page.reload();
  const otp = page.getByLabel('OTP', { exact: true });
  await otp.fill('000000');
  await tap(page, 'Verify & complete KYC');
  await page.getByText('Invalid OTP').waitFor();
  await otp.click();
  await page.keyboard.type(await told_to(world, aadhaar));
  await loseAnswer(page);
  await tap(page, 'Verify & complete KYC');
  await heading(page, 'KYC verified');
  await page.getByText('15 Aug 1990').waitFor();
  await page.getByText(`••••••••${aadhaar.slice(-4)}`).waitFor();

  await beginRecharge(page);
  await page.getByText('Jio').first().waitFor();
  await page.getByLabel('Amount').fill('189');
  assert.equal(await page.getByRole('dialog').count(), 0);
  assert.notEqual((await world.call('recharge', 'quote', {}, app_token)).code, 'KYC_REQUIRED');
});

test('four pictures outlive the app lock, are rejected by the staff, sent again and approved', async () => {
  const member = await newcomer({ status: 'approved' });
  const { page } = await openTab(browser, world.url, member.app_token);
  const aadhaar = aadhaar_ending('02');
  async function fillForm(byCode = true) {
    await typeNumbers(page, aadhaar);
    if (byCode) await page.getByRole('tab', { name: 'Upload documents' }).click();
    await page.getByLabel('Gender').selectOption('Female');
    // Today is the first day on which she may.
    await page.getByLabel('Date of birth').fill(yearsAgo(18));
    await page.getByRole('checkbox').check();
    await tap(page, 'Submit for review');
    await page.getByText('Please choose all four pictures.').waitFor();
    for (const label of ['Aadhaar front', 'Aadhaar back', 'PAN card', 'Selfie'])
      await page.getByLabel(label).setInputFiles({ name: 'photo.jpg', mimeType: 'image/jpeg', buffer: JPEG });
  }
  async function submit() {
    await loseAnswer(page);
    await tap(page, 'Submit for review');
    await heading(page, 'KYC under review');
  }
  await page.goto('/#/user/kyc');
  await fillForm();
  await awayForTwoMinutes(page);
  await submit();
  await beginRecharge(page);
  await page.getByRole('dialog').getByText('Under review').waitFor();
  await tap(page, 'Not now, keep looking');
  await tap(page, 'Airtel');
  await page.getByRole('tabpanel').getByText('KYC verification required.').waitFor();

  const { page: desk, troubles } = await openTab(browser, world.url, staff.app_token, {
    width: 1280,
  });
  await desk.goto('/#/admin/kyc');
  await desk.getByText(`PAN XXXXXX234E · Aadhaar XXXXXXXX${aadhaar.slice(-4)}`).waitFor();
  // A picture that could not be had is no reason to delete it.
  const refused = { status: false, message: 'No more for now.', code: 'RATE_LIMIT', results: null };
  await desk.route('**/admin.php', (route) =>
    route.request().postData()?.includes('selfie_image')
      ? route.fulfill({ json: refused })
      : route.continue(),
  );
  await tap(desk, 'View KYC');
  await desk.locator('figure img').nth(2).waitFor();
  await desk.getByText('No more for now.').waitFor();
  for (const decision of ['Reject', 'Approve'])
    assert.equal(
      await desk.getByRole('button', { name: decision, exact: true }).isDisabled(),
      true,
      decision,
    );
  await desk.unroute('**/admin.php');
  await tap(desk, 'Try again');
  await desk.locator('figure img').nth(3).waitFor();
  assert.ok(!(await desk.content()).includes(aadhaar));
  await tap(desk, 'Reject');
  await tap(desk, 'Reject and delete');
  await desk.getByText('No records.').waitFor();
  assert.deepEqual(papers_of(member), []);

  await page.goto('/#/user/kyc');
  await heading(page, 'Verify your KYC again');
  await fillForm();
  await submit();
  await desk.reload();
  await tap(desk, 'View KYC');
  await desk.locator('figure img').nth(3).waitFor();

  // While this dialog stands open, a colleague rejects and the member sends a third time.
  await world.call('admin', 'kyc_decide', { id: member.id, decision: 'reject' }, mainadmin);
  // The Aadhaar provider's contract has ended, and papers are the only way.
  local_config().kyc_token = '';
  await page.reload();
  await fillForm(false);
  assert.equal(await page.getByRole('tab').count(), 0);
  await page
    .getByLabel('Selfie')
    .setInputFiles({ name: 'me.jpg', mimeType: 'image/jpeg', buffer: CAMERA_PHOTO });
  await submit();
  await tap(desk, 'Approve');
  await desk.getByText('New documents were sent meanwhile.').waitFor();
  await desk.waitForFunction(() => {
    const selfie = document.querySelector<HTMLImageElement>('img[alt=Selfie]');
    return selfie?.naturalWidth === 1333 && selfie.naturalHeight === 2000;
  });
  await tap(desk, 'Approve');
  await desk.getByText('No records.').waitFor();
  // With the message about it.
  await page.evaluate(() => window.dispatchEvent(new Event('focus')));
  await heading(page, 'KYC verified');
  assert.deepEqual(troubles, []);
});
