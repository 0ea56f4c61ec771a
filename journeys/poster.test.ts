/*
 * Tests the picture a member sends to invite others, once in a browser that downloads it and once
 * in the phone app that shares it. Both tests build on the same referral link, which carries the
 * member's id. The first reads the QR code back out of the pixels, and the second looks at what
 * the fake shell was asked to share.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { create } from 'qrcode';
import sharp from 'sharp';
import { start_world } from '../test/world.ts';
import { openTab } from './app.ts';
import { openBrowser } from './browser.ts';
import { calls, shell } from './phone-shell.ts';

const world = await start_world();
const { retailer } = world.accounts;
const browser = await openBrowser();
const link = `${world.url}/#/register?refer_id=${retailer.id}`;

test('a browser that cannot share saves the poster, whose QR code holds the whole link', async () => {
  const { page } = await openTab(browser, world.url, retailer.app_token);
  await page.goto('/#/user/refer');
  const [file] = await Promise.all([
    page.waitForEvent('download'),
    page.getByRole('button', { name: 'Share picture' }).click(),
  ]);
  await page.getByText('Picture saved. Send it with your link.').waitFor();
  assert.equal(file.suggestedFilename(), 'kavro-refer.png');

  // One channel in raw form gives one byte per pixel, so a pixel lies at y * width + x.
  const { data, info } = await sharp(await file.path())
    .extractChannel('green')
    .raw()
    .toBuffer({ resolveWithObject: true });
  assert.deepEqual([info.width, info.height], [1080, 1350]);
  const { size, data: wanted } = create(link, { errorCorrectionLevel: 'M' }).modules;
  // The code fills 360 pixels with a margin of one module on each side, hence size + 2; the 1.5 is
  // that margin plus half a module. With 33 modules a side, module 0 is read at 1.5 * 360 / 35,
  // rounded down to 15.
  const middleOf = (module: number) => Math.floor(((module + 1.5) * 360) / (size + 2));
  // The modules lie row by row, so with 33 a side, number 34 is column 1 of row 1. The code's
  // corner is at 360, 626 in the picture.
  const seen = wanted.map((_, at) => {
    const [x, y] = [360 + middleOf(at % size), 626 + middleOf(Math.floor(at / size))];
    return data[y * info.width + x]! < 128 ? 1 : 0;
  });
  assert.deepEqual(seen, wanted);
});

test('the phone app offers the poster with the invitation, and says nothing when that is given up', async () => {
  const { page } = await openTab(browser, world.url, retailer.app_token);
  // Takes effect at the next page load, so it has to stand before goto.
  await page.addInitScript(shell);
  await page.goto('/#/user/refer');
  await page.getByRole('button', { name: 'Share picture' }).click();
  await page.waitForFunction(() => shellCalls.some(([name]) => name === 'Share.share'));
  // The fake shell rejects the share, and the button is no longer busy once the page has dealt
  // with that. Looking at the status sooner would prove nothing.
  await page.getByRole('button', { name: 'Share picture' }).and(page.locator(':not([aria-busy])')).waitFor();
  const shared = (await calls(page)).filter(([name]) => name === 'Share.share');
  assert.deepEqual(
    shared.map(([, options]) => (options as { text: string }).text),
    [`Join me on KAVRO for recharge, bills, PAN card and more. Register with my link: ${link}`],
  );
  // A share given up by the member is no error, so the status line stays empty.
  assert.equal(await page.getByRole('main').getByRole('status').textContent(), '');
});
