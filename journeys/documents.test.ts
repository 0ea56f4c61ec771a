import assert from 'node:assert/strict';
import { readFile } from 'node:fs/promises';
import test from 'node:test';
import type { Locator, Page } from 'playwright-core';
import sharp from 'sharp';
import { start_world } from '../test/world.ts';
import { openTab } from './app.ts';
import { openBrowser } from './browser.ts';
import { button } from './hands.ts';
import { calls, shell } from './phone-shell.ts';

const world = await start_world();
const { retailer, second_retailer, mainadmin, apipartner } = world.accounts;
const browser = await openBrowser();

const paper = (page: Page, title: string) => page.getByRole('figure').filter({ hasText: title });

/**
 * The wait for the download starts together with the click, so a quick one cannot be missed.
 * `within` may be a figure or a list item, and has to hold a single button of that name.
 */
async function downloaded(within: Locator) {
  const [file] = await Promise.all([
    within.page().waitForEvent('download'),
    button(within, 'Download').click(),
  ]);
  return { name: file.suggestedFilename(), bytes: await readFile(await file.path()) };
}

/** Gathers every text that the page writes on a canvas. */
async function watchWriting(page: Page) {
  // Runs in each new document before the page's own scripts, so it must be set before `goto`. A
  // change of the part behind "#" loads no new document and keeps what was gathered.
  await page.addInitScript(() => {
    const written: string[] = [];
    const { fillText } = CanvasRenderingContext2D.prototype;
    // Notes the text and then draws it with the kept original, so the saved picture is the same as
    // without the watching.
    CanvasRenderingContext2D.prototype.fillText = function (text, x, y) {
      written.push(text);
      fillText.call(this, text, x, y);
    };
    Object.assign(globalThis, { written });
  });
  // `splice(0)` hands over the texts and empties the list, so a second call tells only what was
  // written since the first.
  return () => page.evaluate<string[]>('written.splice(0)');
}

/**
 * Gives one pixel as [red, green, blue], each from 0 to 255. Without `removeAlpha` a picture with
 * transparency would give a fourth number.
 */
async function colourAt(png: Buffer, left: number, top: number) {
  return [...(await sharp(png).extract({ left, top, width: 1, height: 1 }).removeAlpha().raw().toBuffer())];
}

/**
 * Belongs to `retailer`. The id that comes back is used in the addresses of the invoice, and the
 * order's name "BILL1" in the query to support.
 */
const bill = await world.sql.insert(
  `INSERT INTO recharges (order_id, user_id, number, operator_id, operator, operator_type, customername, amount,
     debit_amt, status, date_time, date, time)
   VALUES ('BILL1', ?, '170012345678', '1', 'City Power', 'ELECTRICITY', 'R K Sharma', 1250.5, 0, 'success',
     '05-Jan-2026 03:04:05 PM', '2026-01-05', NOW())`,
  [retailer.id],
);

test('a member downloads his certificate and both sides of his card, with his photo', async () => {
  await world.sql.execute("UPDATE loginusers SET date_time = '28-Sep-2024 03:04:05 PM' WHERE id = ?", [
    retailer.id,
  ]);
  const { page, troubles } = await openTab(browser, world.url, retailer.app_token);
  const written = await watchWriting(page);
  await page.goto('/#/user/profile');
  // Plain red, so that the photo can be recognised on the card by its colour.
  const face = sharp({ create: { width: 400, height: 300, channels: 3, background: '#ff0000' } });
  // As large as a new phone's: it is made smaller before it travels.
  const buffer = Buffer.concat([await face.jpeg().toBuffer(), Buffer.alloc(9_000_000)]);
  await page.getByLabel('Change photo').setInputFiles({ name: 'me.jpg', mimeType: 'image/jpeg', buffer });
  await page.getByText('Photo updated.').waitFor();

  await page.goto('/#/user/downloads');
  // Title on the page, beginning of the file's name, then width and height in pixels. `...size` in
  // the loop takes the last two together.
  const papers = [
    ['Certificate of registration', 'certificate', 1754, 1240],
    ['Front', 'id-card-front', 1011, 638],
    ['Back', 'id-card-back', 1011, 638],
  ] as const;
  for (const [title, file, ...size] of papers) {
    const { name, bytes } = await downloaded(paper(page, title));
    const { width, height } = await sharp(bytes).metadata();
    assert.deepEqual([name, width, height], [`${file}-${retailer.username}.png`, ...size]);
    await paper(page, title).getByText('Downloaded.').waitFor();
    // Index 1 is green. Red has next to none of it, and the limit of 30 leaves room for what JPEG
    // changes, while a white spot would give 255.
    if (title === 'Front') assert.ok((await colourAt(bytes, 190, 355))[1]! < 30, 'the photo is on the card');
  }
  // Asked once after the loop, because asking empties the list: the sentences below are spread
  // over several papers.
  const texts = await written();
  // The date set at the start comes back in a long and a short form. The digits of the
  // certificate's number equal the first eight of the stored date: 28, 2024 and 03.
  for (const text of [
    'is a duly registered Retailer of Kavro',
    '28 September 2024',
    `Certificate No. ${retailer.username}-28202403`,
    '28 Sep 2024',
    'KYC VERIFIED PARTNER',
    'Helpline  9820010001',
  ]) {
    assert.ok(texts.includes(text), `"${text}" is not among ${texts}`);
  }
  assert.equal(await page.getByText('Your KYC is not complete.').count(), 0);
  assert.deepEqual(troubles, []);
});

test('nothing is drawn without the profile; a card does without the office and a foreign photo', async () => {
  // A status of "Submitted" is not yet verified, and the papers must say "KYC pending" for it.
  await world.sql.execute("UPDATE loginusers SET kyc_status = 'Submitted' WHERE id = ?", [
    second_retailer.id,
  ]);
  const { page } = await openTab(browser, world.url, second_retailer.app_token);
  const written = await watchWriting(page);
  const foreign: string[] = [];
  page.on('request', (request) => request.url().includes('photos.example') && foreign.push(request.url()));
  // The route below reads this at each call, so setting it to false lets the next attempt through
  // without a new route.
  let away = true;
  await page.route('**/portal_api/*.php', async (route) => {
    const { action } = route.request().postDataJSON();
    // The office's details fail throughout, the profile only while `away` is true. Other actions
    // reach the service untouched.
    if (action === 'contact' || (action === 'profile' && away)) return route.abort();
    if (action !== 'profile') return route.continue();
    const json = await (await route.fetch()).json();
    json.results.photo_url = 'https://photos.example/me.jpg';
    await route.fulfill({ json });
  });
  await page.goto('/#/user/certificate');
  await page.getByText('This could not be loaded').waitFor();
  // The error is on the screen by now, so an empty list means that no half-filled certificate was
  // drawn.
  assert.deepEqual(await written(), []);

  away = false;
  await button(page, 'Try again').click();
  await page.getByText('The certificate shows “KYC pending”').waitFor();
  await page.getByRole('main').getByRole('link', { name: 'Downloads' }).click();
  await page.getByText('Your documents show “KYC pending”').waitFor();
  await downloaded(paper(page, 'Front'));
  const texts = await written();
  // "KAVRO Services" is what the card writes when the call for the office's details has failed.
  assert.ok(texts.includes('KYC PENDING') && texts.includes('KAVRO Services'), String(texts));
  // The profile names a photo on that server, yet the browser must not have sent it a single
  // request.
  assert.deepEqual(foreign, []);
});

test('a published file of our own is saved, one of another server is opened without being fetched', async () => {
  const { page, troubles } = await openTab(browser, world.url, retailer.app_token);
  const asked: string[] = [];
  // Keeps the kind of each request to the other server, in the order they are made.
  page.on(
    'request',
    (request) => request.url().startsWith(world.simulators) && asked.push(request.resourceType()),
  );
  await page.goto('/#/user/downloads');
  await page.getByRole('tab', { name: 'Forms & files (2)' }).click();
  const row = (title: string) => page.getByRole('listitem').filter({ hasText: title });
  const { name, bytes } = await downloaded(row('Shop details form'));
  // The name is the title with the file's ending, and the first five bytes show that a real PDF
  // was saved and not an error page.
  assert.deepEqual([name, bytes.subarray(0, 5).toString()], ['Shop details form.pdf', '%PDF-']);
  assert.deepEqual(troubles, []);

  await button(row('another server'), 'Download').click();
  await page.waitForURL(`${world.simulators}/`);
  // "document" is the browser going there itself. Had the app tried to fetch the file first,
  // "fetch" or "xhr" would stand here.
  assert.equal(asked[0], 'document');
});

test('a paper is shared as a picture, or saved where the browser cannot share one', async () => {
  for (const able of [true, false]) {
    const { page } = await openTab(browser, world.url, retailer.app_token);
    // `able` travels into the page as `canShare`, since a function that runs there cannot see the
    // test's variables. The replaced `share` notes the type of each file and opens nothing.
    await page.addInitScript((canShare) => {
      const shared: string[] = [];
      Object.assign(globalThis, { shared });
      Object.assign(navigator, {
        canShare: () => canShare,
        share: async ({ files }: ShareData) => shared.push(...(files ?? []).map(({ type }) => type)),
      });
    }, able);
    await page.goto('/#/user/certificate');
    const share = button(page, 'Share Certificate of registration');
    if (able) {
      await share.click();
      // A list turned into a string joins its entries with commas, so this is true for exactly one
      // picture: two would give "image/png,image/png".
      await page.waitForFunction(
        () => String((globalThis as never as { shared: string[] }).shared) === 'image/png',
      );
    } else {
      await Promise.all([page.waitForEvent('download'), share.click()]);
      await page.getByText('Downloaded.').waitFor();
    }
  }
});

test('in the phone app a paper goes to Documents, a cancelled share says nothing, and nothing prints', async () => {
  const { page } = await openTab(browser, world.url, retailer.app_token);
  // Must come before `goto`, so that the app finds the phone's shell when it starts.
  await page.addInitScript(shell);
  await page.goto('/#/user/certificate');
  await button(page, 'Download').click();
  const path = `Kavro/certificate-${retailer.username}.png`;
  await page.getByText(`Saved in Documents/${path}`).waitFor();
  // Compares just the fields named here; the call may carry others, such as the picture's data.
  assert.partialDeepStrictEqual(await calls(page), [
    ['Filesystem.writeFile', { path, directory: 'DOCUMENTS' }],
  ]);

  await button(page, 'Share Certificate of registration').click();
  await page.waitForFunction(() => shellCalls.some(([call]) => call === 'Share.share'));
  // A trial click waits until the button could be clicked but does not click. So the share is over
  // before the next line looks for messages.
  await button(page, 'Share Certificate of registration').click({ trial: true });
  assert.equal(await page.getByRole('figure').locator('[role=status], [role=alert]').count(), 0);

  await page.goto(`/#/user/invoice/${bill}`);
  // The count below does not wait, so the invoice's buttons must be there before a missing "Print"
  // says anything.
  await button(page, '← Back').waitFor();
  assert.equal(await button(page, 'Print').count(), 0);
});

test('a member asks once however he taps, and finds the reply', async () => {
  const { page, troubles } = await openTab(browser, world.url, second_retailer.app_token);
  await page.goto('/#/user/support');
  await page.getByText('You have not raised any query yet.').waitFor();
  assert.equal(
    await page.getByRole('link', { name: 'WhatsApp' }).getAttribute('href'),
    'https://wa.me/919820010001',
  );

  const [message, send] = [page.getByLabel('Your message'), button(page, 'Send query')];
  // The limit counts bytes, not letters: this letter takes three in UTF-8, so 334 of them make
  // 1002. Blanks alone are no message either.
  for (const refused of ['   ', 'क'.repeat(334)]) {
    await message.fill(refused);
    assert.ok(await send.isDisabled());
  }
  await page.getByText('1002/1000').waitFor();
  // 333 × 3 + 1 = 1000 bytes, exactly what is allowed.
  const longest = `${'क'.repeat(333)}?`;
  await message.fill(longest);
  await page.getByText('Bill payment', { exact: true }).last().click();
  // He looks for the order's number.
  await page.goto('/#/user/reports');
  await page.getByRole('heading', { name: 'Your history' }).waitFor();
  // The text and the chosen subject must survive the way to the history and back. The stored row
  // below shows both.
  await page.goBack();
  await page.getByLabel('Transaction / order ID').fill('BILL1');
  // Both clicks happen in one go, before the page can redraw the button as disabled. The table
  // must still hold a single row.
  await send.evaluate((tapped: HTMLElement) => [tapped.click(), tapped.click()]);
  await page.getByText('Your query was sent. We will reply here.').waitFor();
  await page.getByText('1 open').waitFor();
  assert.equal(await message.inputValue(), '');
  const raised = await world.sql.fetch_all(
    'SELECT complaint_type, complaint_msg, tran_id FROM complaint WHERE user_id = ?',
    [second_retailer.id],
  );
  assert.deepEqual(
    [...raised],
    [{ complaint_type: 'Bill Payment', complaint_msg: longest, tran_id: 'BILL1' }],
  );

  const { page: desk } = await openTab(browser, world.url, mainadmin.app_token);
  await desk.goto('/#/admin/complaints');
  const query = desk.getByRole('listitem').filter({ hasText: 'BILL1' });
  await query.getByLabel('Write reply').fill('It is paid.');
  await button(query, 'Send').click();
  await desk.getByText('Reply sent.').waitFor();
  await page.reload();
  await page.getByText('all answered').waitFor();
  // The text of neighbouring elements is joined without a blank, hence "supportIt".
  await page
    .getByRole('listitem')
    .filter({ hasText: /Answered.*Reply from supportIt is paid\./ })
    .waitFor();
  assert.deepEqual(troubles, []);
});

test('each site shows its own numbers and bank accounts', async () => {
  await world.sql.execute("UPDATE loginusers SET web_url = 'shop.localhost' WHERE id = ?", [
    second_retailer.id,
  ]);
  // Address, token, phone number and banks of each site. `shop.` in front of the host leads to the
  // site of the member whose `web_url` was set above.
  const sites = [
    [world.url, apipartner.app_token, '9820010001', ['HDFC Bank', 'State Bank of India']],
    [world.url.replace('//', '//shop.'), second_retailer.app_token, '9820010002', ['Bank of Baroda']],
  ] as const;
  for (const [url, token, phone, banks] of sites) {
    const { page } = await openTab(browser, url, token);
    await page.goto('/#/user/company');
    assert.equal(await page.getByRole('link', { name: 'Call us' }).getAttribute('href'), `tel:+91${phone}`);
    assert.deepEqual(await page.locator('main li > p:first-child').allTextContents(), banks);
  }
});

test('“Update app” tells what it found, and loads a newer build without signing out', async () => {
  const { page } = await openTab(browser, world.url, retailer.app_token);
  await page.goto('/#/user/company');
  await button(page, 'Update app').click();
  await page.getByText('You are using the latest version.').waitFor();

  // From here on the check gets no answer at all, which must read differently from "nothing
  // newer".
  await page.route('**/version.json*', (route) => route.abort());
  await button(page, 'Check again').click();
  await page.getByText('Could not check. Please try again.').waitFor();

  // Only the check that this tap makes finds it: the app's own would offer the update first.
  await button(page, 'Update app').evaluate((tapped: HTMLElement) => {
    const ask = fetch;
    // Answers the check with another build's id and passes other calls on. The replacement is gone
    // as soon as the page loads anew.
    globalThis.fetch = async (...call) =>
      `${call[0]}`.includes('version.json') ? Response.json({ id: '2' }) : ask(...call);
    tapped.click();
  });
  // The mark `?r=` stands before the "#", so the address counts as a new one while the route stays
  // the same.
  await page.waitForURL(/\?r=\d+#\/user\/company/);
  await page.getByText('Get the newest version of the app.').waitFor();
});

test('a recharge and a bill print as invoices, on one white page and for their owner only', async () => {
  const sale = { number: '9876501234', operator: '1', amount: 199, t_pin: retailer.t_pin };
  const sold = await world.call('recharge', 'submit', sale, retailer);
  assert.equal(sold.status, true, sold.message);
  const { page, troubles } = await openTab(browser, world.url, mainadmin.app_token, {
    width: 1280,
    theme: 'dark',
  });
  await page.goto('/#/admin/recharges');
  await page.getByText(sale.number).first().click();
  await page.getByRole('link', { name: 'Invoice' }).click();
  // The test does not depend on the operator's name, only on there being one made of letters.
  await page.getByRole('row', { name: /^Service MOBILE - [A-Za-z]+$/ }).waitFor();
  await page.getByRole('article').getByText(retailer.mobile_no).waitFor();
  await button(page, '← Back').click();
  await page.waitForURL(/#\/admin\/recharges/);

  await page.goto(`/#/user/invoice/${bill}`);
  await button(page, 'Print').waitFor();
  // Cells of a row are separated by tabs. The last row is left out of the comparison.
  assert.deepEqual((await page.getByRole('row').allInnerTexts()).slice(0, -1), [
    'Service\tELECTRICITY - City Power',
    'Number / account\t170012345678',
    'Customer\tR K Sharma',
    'Reference\t-',
    'Status\tSuccess',
    'Amount\t₹1,250.50',
  ]);
  // Checked before the connection is cut, as calls that fail from then on are intended.
  assert.deepEqual(troubles, []);
  await page.context().setOffline(true);
  await page.getByText('No internet.').waitFor();
  await page.emulateMedia({ media: 'print' });
  // The notice about the lost connection is on the screen, but on paper the article must be all
  // there is.
  assert.equal(await page.locator('body').innerText(), await page.getByRole('article').innerText());
  // The theme is dark, so a white pixel far to the right of the invoice shows that the sheet is
  // white outside it too.
  assert.deepEqual(await colourAt(await page.screenshot(), 1270, 735), [255, 255, 255]);
  const pdf = (await page.pdf({ preferCSSPageSize: true })).toString('latin1');
  // `latin1` turned each byte into one character, so the file can be searched as text. `\b` keeps
  // the list of pages, `/Pages`, from being counted.
  assert.equal(pdf.match(/\/Type \/Page\b/g)?.length, 1);
  // A4 is about 595 by 842 points; the pattern allows for rounding down.
  assert.match(pdf, /MediaBox \[0 0 59[45][.\d]* 84[12]/);

  const other = await openTab(browser, world.url, second_retailer.app_token);
  await other.page.goto(`/#/user/invoice/${bill}`);
  await other.page.getByText('Transaction not found.').waitFor();
});
