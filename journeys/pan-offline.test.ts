/*
 * Takes a PAN application from a retailer's phone through refusal, payment, hold and correction to
 * the office desk, and checks what an unfinished form leaves behind. Pictures and PDFs are made on
 * the spot, so their pixels are known and their bytes can be compared with what is stored. The
 * phone keeps unfinished work in sessionStorage, which draft reads. All tests share one world and
 * its accounts but open their own tabs. The first test reads paam_docs without a condition, so it
 * needs its own application to be the first one stored.
 */
import assert from 'node:assert/strict';
import { readFileSync } from 'node:fs';
import test from 'node:test';
import { PDFDocument } from '@cantoo/pdf-lib';
import type { Page } from 'playwright-core';
import sharp from 'sharp';
import { pan_offline } from '../test/pan-offline.ts';
import { start_world } from '../test/world.ts';
import { openTab } from './app.ts';
import { openBrowser } from './browser.ts';
import { awayForTwoMinutes, settled, tapPin } from './hands.ts';

const world = await start_world();
const { retailer, second_retailer, mainadmin, staff } = world.accounts;
const { apply } = pan_offline(world);
const browser = await openBrowser();

/**
 * Noise compresses badly, so a higher sigma makes a heavier JPEG at the same width and height.
 */
const picture = (width: number, height: number, sigma: number) =>
  sharp({
    create: { width, height, channels: 3, background: '#888', noise: { type: 'gaussian', mean: 128, sigma } },
  })
    .jpeg()
    .toBuffer();

/**
 * Makes a PDF of one page with one picture, 1400 by 1000 pixels by default and 3600 by 3200 when
 * longest is 3600. The picture is drawn at the same size on the page either way, so only its
 * pixels and bytes grow.
 */
async function scanned({ locked = false, longest = 1400 } = {}) {
  const pdf = await PDFDocument.create();
  pdf.addPage().drawImage(await pdf.embedJpg(new Uint8Array(await picture(longest, longest - 400, 20))), {
    width: 560,
    height: 400,
  });
  // The encryption is set before saving, and the file then cannot be opened without the password.
  if (locked) pdf.encrypt({ userPassword: 'secret' });
  return Buffer.from(await pdf.save());
}

/**
 * The name must match in full. Where several buttons bear it, the last in document order is taken.
 */
const button = (page: Page, name: string) => page.getByRole('button', { name, exact: true }).last();
/**
 * The input's name also serves as the file name and decides the type: documents_pdf is sent as a
 * PDF, anything else as a JPEG.
 */
const upload = (page: Page, name: string, buffer: Buffer) =>
  page
    .locator(`input[name=${name}]`)
    .setInputFiles({ name, buffer, mimeType: name === 'documents_pdf' ? 'application/pdf' : 'image/jpeg' });
const lastOne = (page: Page) => page.getByText('The last application is still in this form.');
const draft = (page: Page) => page.evaluate(() => sessionStorage.getItem('kavro_paam_draft'));

/**
 * Fits only tabs of the second retailer, whose PIN it enters. The dialog must first show the
 * number as 9830012300, although it was typed as '+91 98300 12300'.
 */
async function pay(page: Page, name: string) {
  await button(page, name).click();
  await page.getByRole('dialog').getByText('9830012300').waitFor();
  await tapPin(page, second_retailer.t_pin);
}

test('a minor’s application goes from the phone through hold, correction and the desk to its PAN', async () => {
  const shop = await openTab(browser, world.url, second_retailer.app_token);
  const { page } = shop;
  await page.goto('/#/user/pan-apply');
  // Counted from the current year, so the applicant stays a minor whenever the test runs: in 2026
  // this gives 2016-03-05.
  await page.getByLabel('Date of birth', { exact: true }).fill(`${new Date().getFullYear() - 10}-03-05`);
  // The keys are the names of the inputs. The first names of applicant and guardian are left out;
  // the form accepts that, and the hold and the desk's correction further down rest on it.
  const typed = {
    last_name: 'sen',
    aadhaar_number: '2345 6789 0123',
    aadhaar_name: 'mira sen',
    mobile: '+91 98300 12300',
    email: 'sen@example.in',
    father_last_name: 'sen',
    mother_last_name: 'sen',
    address1: '12 a',
    address2: 'lake road',
    address3: 'kalighat',
    address4: 'kolkata',
    district: 'kolkata',
    area_code: 'wbg',
    ao_type: 'w',
    range_code: '146',
    ao_no: '1',
    ra_last_name: 'sen',
  };
  for (const [name, value] of Object.entries(typed)) await page.locator(`[name=${name}]`).fill(value);
  // Takes the second option of each list, so the test does not depend on how the options are
  // worded.
  for (const name of 'gender state identity_proof address_proof dob_proof income_source ra_identity_proof ra_address_proof'.split(
    ' ',
  ))
    await page.locator(`[name=${name}]`).selectOption({ index: 1 });
  await button(page, 'Fill from applicant').click();
  await page.getByLabel("Same as applicant's address").check();
  await button(page, 'Continue').click();
  await page.getByText('5 fields are missing').waitFor();
  await button(page, 'PIN code (6 digits)').click();
  // Types into whatever has the focus, which shows that pressing the missing field's name led to
  // its input.
  await page.locator('input:focus').pressSequentially('700026');

  await upload(page, 'documents_pdf', await scanned({ locked: true }));
  await page.getByRole('dialog').getByText('it may be password-protected').waitFor();
  await button(page, 'OK').click();
  const [photo, documents] = [await picture(4000, 3000, 25), await scanned()];
  // The file chooser is opened, the app is left for two minutes, and only then is the photo handed
  // over. The form must still accept it after such an absence.
  const chooser = page.waitForEvent('filechooser');
  await page.locator('label', { has: page.locator('input[name=photo]') }).click();
  await awayForTwoMinutes(page);
  await (await chooser).setFiles({ name: 'photo.jpg', buffer: photo, mimeType: 'image/jpeg' });
  await upload(page, 'signature', await picture(300, 100, 5));
  await upload(page, 'documents_pdf', documents);
  // Somebody has to read them, so scans that fit stay as they are.
  const [, size] = /(\d+) KB/.exec((await page.getByText(/^PDF ready/).textContent())!)!;
  // The 2 percent allow for rounding to whole KB. A file of 300,000 bytes shown as 292 KB gives
  // 299,008, which is above the limit of 294,000.
  assert.ok(Number(size) * 1024 > documents.length * 0.98, `${size} KB of ${documents.length} bytes`);
  const large = await scanned({ longest: 3600 });
  await upload(page, 'documents_pdf', large);
  // Once the old size is gone, the larger PDF has taken the place of the first.
  await page.getByText(`PDF ready, ${size} KB`).waitFor({ state: 'detached' });
  await page.getByText('Everything is ready').waitFor();
  assert.equal(await lastOne(page).count(), 0);
  // Makes the next submission fail. The form must then keep its contents, even through a reload,
  // so that the second payment needs no new typing.
  await world.next('paam/new', 'refused');
  await pay(page, 'Continue');
  await page.getByRole('dialog').getByText('The name does not match').waitFor();
  await button(page, 'OK').click();
  await lastOne(page).waitFor();
  await settled(page);
  await page.reload();
  await page.getByText('Everything is ready').waitFor();
  // The preview shows that the picture itself came back after the reload, and not only the typed
  // fields.
  await button(page, 'Preview Photo').click();
  await page.getByAltText('Photo preview').waitFor();
  await button(page, 'Close').click();
  await pay(page, 'Continue');
  await page.getByText('Application submitted').waitFor();
  assert.equal(await draft(page), null);
  const stored = (await world.sql.fetch_one<Record<string, string>>(
    'SELECT photo, documents FROM paam_docs',
  ))!;
  // The photo was 4000 pixels wide when it was picked and is stored at 800.
  assert.equal((await sharp(Buffer.from(stored.photo!, 'base64')).metadata()).width, 800);
  const sent = Buffer.from(stored.documents!, 'base64');
  // The first half checks the test's own file: it must be well over the limit, or fitting into
  // 1,000,000 bytes would prove nothing.
  assert.ok(large.length > 1_500_000 && sent.length <= 1_000_000, `${large.length} became ${sent.length}`);
  // Latin1 turns each byte into one character, so the picture's width can be read straight from
  // the PDF. From 3600 pixels at least 1400 must remain.
  const [, width] = /\/Width (\d+)/.exec(sent.toString('latin1'))!;
  assert.ok(Number(width) >= 1400, `${width} pixels are left`);
  await button(page, 'Open History').click();
  const [download] = await Promise.all([
    page.waitForEvent('download'),
    button(page, 'Acknowledgement').click(),
  ]);
  assert.match(download.suggestedFilename(), /^PAN-ack-\d{15}\.pdf$/);
  assert.equal(readFileSync(await download.path(), 'latin1').slice(0, 4), '%PDF');

  const office = await openTab(browser, world.url, mainadmin.app_token, { width: 1280 });
  const desk = office.page;
  // The form is a download in this browser, and a page in others.
  await desk.route('**/paam/forms/*', (route) =>
    route.fulfill({ contentType: 'text/html', body: '<link rel="icon" href="data:,">The form' }),
  );
  const confirm = async () => {
    await desk.getByLabel('Your transaction PIN').fill(mainadmin.t_pin);
    await desk.keyboard.press('Enter');
  };
  // Closes the dialog after reading it, so that the next step finds the desk uncovered.
  const told = async (words: string) => {
    await desk.getByRole('dialog').getByText(words).waitFor();
    await button(desk, 'Close').click();
  };
  await desk.goto('/#/admin/pan-apps');
  await button(desk, 'Hold').click();
  await desk.getByLabel('Reason for the hold').fill('The first name is missing');
  await desk.keyboard.press('Enter');
  await told('Put on hold.');

  // Where the message about it leads.
  await page.goto('/#/user/reports?tab=paampan');
  await page.getByText('The first name is missing').waitFor();
  await button(page, 'Acknowledgement').waitFor();
  await page.getByRole('link', { name: 'Correct now' }).click();
  await button(page, 'Correct now').waitFor();
  await button(page, 'Correct now').click();
  await page.getByText('Photo (already uploaded)').waitFor();
  // Another customer comes between, and must not be sold this one's application.
  await page.getByRole('tab', { name: 'New PAN' }).click();
  await page.getByText('Photo (already uploaded)').waitFor({ state: 'detached' });
  // Neither the typed name nor the note about a kept form may show here.
  assert.equal(await page.locator('[name=last_name]').inputValue(), '');
  assert.equal(await lastOne(page).count(), 0);
  await page.getByRole('tab', { name: 'History' }).click();
  await button(page, 'Correct now').click();
  await page.getByText('Photo (already uploaded)').waitFor();
  // Only the missing name is added; the photo already sent serves again.
  await page.locator('[name=first_name]').fill('mira');
  await pay(page, 'Send correction');
  await page.getByText('Correction sent').waitFor();

  // The desk was opened before the correction, so it has to load its list anew.
  await desk.reload();
  await button(desk, 'Review files').click();
  await upload(desk, 'photo', await picture(200, 260, 30));
  await button(desk, 'Save photo').waitFor();
  await button(desk, 'Save photo').click();
  await confirm();
  await told('Saved. Now press Process.');
  await button(desk, 'View documents').click();
  await desk.getByRole('link', { name: 'Open in a new tab' }).waitFor();
  await button(desk, 'Close').click();
  await button(desk, 'Fix PDF format').click();
  await desk.getByText('saved again in the plain style').waitFor();
  await button(desk, 'Review application').click();
  await button(desk, 'Correct fields').waitFor();
  await button(desk, 'Correct fields').click();
  await desk.getByLabel('Guardian first name').fill('anita');
  await confirm();
  await told('Saved: guardian first name.');
  await button(desk, 'Process').click();
  await confirm();
  // Processing leads away to the form's own address, which is why the desk is opened again
  // afterwards.
  await desk.waitForURL(/\/paam\/forms\/\d{15}\.pdf$/);
  await desk.goto('/#/admin/pan-apps?f=done');
  // Typed in small letters with a hyphen, the number reaches the retailer as ABCPS1234E.
  await desk.getByLabel('PAN number').fill('abcps-1234e');
  await button(desk, 'PAN ready').click();
  await confirm();
  await told('The application is complete.');
  await desk.getByRole('tab', { name: 'PAN ready' }).click();
  await desk.getByRole('link', { name: 'PAAM answers' }).click();
  // The guardian's name was entered at the desk as 'anita' and appears in capitals in the recorded
  // answers.
  await desk.getByText('"ra_first_name": "ANITA"').waitFor();

  await button(page, 'Open History').click();
  await page.getByText('PAN ready: ABCPS1234E').waitFor();
  assert.deepEqual([...shop.troubles, ...office.troubles], []);
});

test('a form that was left half way says so, and is emptied for the next customer', async () => {
  const { page } = await openTab(browser, world.url, retailer.app_token);
  const missing = page.getByText('fields are missing');
  await page.goto('/#/user/pan-apply');
  await page.getByLabel('Aadhaar number').fill('234567890123');
  // A slow phone, on which a file takes longer than a look at the history.
  await page.evaluate(() => {
    const read = createImageBitmap;
    // The picture is decoded at once but handed over only when the page gets a 'prepared' event.
    // One event releases all pictures waiting at that moment.
    globalThis.createImageBitmap = async (file: ImageBitmapSource) => {
      const bitmap = await read(file);
      await new Promise((done) => addEventListener('prepared', done, { once: true }));
      return bitmap;
    };
  });
  const photo = await picture(200, 260, 30);
  // Leaves the form while the file is still being prepared and comes back, so the work has to
  // outlast the change of tab.
  const pickAndLeave = async (name: string) => {
    await upload(page, name, photo);
    await page.getByText('Preparing…').waitFor();
    await page.getByRole('tab', { name: 'History' }).click();
    await page.getByRole('tab', { name: 'New PAN' }).click();
  };
  const prepared = () => page.evaluate(() => dispatchEvent(new Event('prepared')));
  await pickAndLeave('photo');
  await prepared();
  await page.getByText('Photo added').waitFor();
  await button(page, 'Continue').click();
  await missing.waitFor();
  // This signature is still waiting when the form is emptied. It is released only afterwards, and
  // must not bring the draft back.
  await pickAndLeave('signature');
  await button(page, 'Empty it for another customer').click();
  // Emptying asks first, and declining must leave the photo in place.
  await button(page, 'Keep it').click();
  await page.getByText('Photo added').waitFor();
  await button(page, 'Empty it for another customer').click();
  await button(page, 'Empty the form').click();
  await lastOne(page).waitFor({ state: 'detached' });
  await missing.waitFor({ state: 'detached' });
  assert.equal(await page.getByLabel('Aadhaar number').inputValue(), '');
  await prepared();
  // Gives a late write the time to happen, since looking at once could miss it.
  await settled(page);
  assert.equal(await draft(page), null);
});

test('a draft is its member’s alone, and goes at sign-out from any page', async () => {
  const { page } = await openTab(browser, world.url, retailer.app_token, { width: 1280 });
  const aadhaar = page.getByLabel('Aadhaar number');
  // Swaps the token within the same tab, so the former member's draft is still in its storage. A
  // new address that differs only after the # loads nothing, hence the reload.
  const become = async (token: string, path: string) => {
    await page.evaluate((given) => sessionStorage.setItem('kavro_token', given), token);
    await page.goto(path);
    await page.reload();
  };
  await page.goto('/#/user/pan-apply');
  await aadhaar.fill('234567890123');
  await become(second_retailer.app_token, '/#/user/pan-apply');
  assert.equal(await aadhaar.inputValue(), '');
  await aadhaar.fill('345678901234');
  await become(second_retailer.app_token, '/#/user');
  // Going to another page does not remove the draft; only the sign-out that follows may do that.
  assert.match((await draft(page))!, /345678901234/);
  await page
    .getByRole('button', { name: /Sign out|Log ?out/i })
    .first()
    .click();
  // Waits for the token to go, because the draft is looked at only after signing out has taken
  // effect.
  await page.waitForFunction(() => !sessionStorage.getItem('kavro_token'));
  assert.equal(await draft(page), null);
});

test('staff see the buttons of their rights; the administrator refunds and sets prices', async () => {
  await apply();
  // A second application with its own mobile number, of the kind csf and for a PAN that already
  // exists.
  await apply({ mobile: '9830012394', kind: 'csf', pan_number: 'ABCPD1234E' });
  await world.sql.execute(`UPDATE staff_perms SET perms = '["nsdl_desk","nsdl_review"]'`);
  const clerk = await openTab(browser, world.url, staff.app_token);
  await clerk.page.goto('/#/admin/pan-apps');
  await button(clerk.page, 'Hold').waitFor();
  // The whole list is compared, so one button too many fails the test as surely as one too few.
  assert.deepEqual(
    await clerk.page.getByRole('region', { name: /^PN/ }).first().getByRole('button').allInnerTexts(),
    ['Review application', 'Hold'],
  );
  await clerk.page.goto('/#/admin/pan-apps?f=pending');
  await button(clerk.page, 'Hold').waitFor({ state: 'hidden' });
  // The absence of the next button means something only once the pending application is on the
  // screen.
  await button(clerk.page, 'Review application').waitFor();
  assert.equal(await button(clerk.page, 'Check with PAAM').count(), 0);

  const { page, troubles } = await openTab(browser, world.url, mainadmin.app_token);
  const confirm = async (words: string) => {
    await page.getByLabel('Your transaction PIN').fill(mainadmin.t_pin);
    await page.keyboard.press('Enter');
    await page.getByText(words).waitFor();
    await button(page, 'Close').click();
  };
  await page.goto('/#/admin/pan-apps?f=pending');
  await button(page, 'Check with PAAM').click();
  await page.getByText('still pending').waitFor();
  await button(page, 'Failed + refund').click();
  await confirm('Marked failed and refunded.');
  await page.getByRole('tab', { name: 'Settings' }).click();
  // Several fields bear this label. The last one is the price for csf, as the retailer's status
  // shows below.
  await page.getByLabel('Retailer').last().fill('110.50');
  await button(page, 'Save prices').click();
  await confirm('Saved.');
  await button(page, 'Test connection').click();
  await page.getByText('PAAM answers: 4 identity').waitFor();
  // Asked as the retailer, so the new price is checked where it is used and not only on the
  // office's screen.
  assert.equal((await world.call('paampan', 'status', {}, retailer)).results.price_csf, '110.50');
  assert.deepEqual([...clerk.troubles, ...troubles], []);
});
