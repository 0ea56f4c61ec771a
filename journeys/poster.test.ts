import assert from 'node:assert/strict';
import test from 'node:test';
import { create } from 'qrcode';
import sharp from 'sharp';
import { build, type Rolldown } from 'vite';
import { openSite } from './site.ts';

const site = await openSite();

test('the poster’s QR code holds the whole link', async () => {
  const [{ output }] = (await build({
    configFile: false,
    logLevel: 'error',
    build: { write: false, lib: { entry: 'client/documents/drawing/poster.ts', formats: ['es'] } },
  })) as [Rolldown.RolldownOutput];
  for (const file of output) {
    if (file.type === 'chunk')
      site.answers.set(`/${file.fileName}`, () => ({ type: 'text/javascript', body: file.code }));
  }
  const page = await site.browser.newPage();
  await page.goto(`${site.url}/#/about`);
  const link = 'https://kavro.example/#/register?refer_id=RT1000001';
  const picture = await page.evaluate(
    async ([file, link]) => {
      const { drawReferPoster } = await import(`/${file}`);
      const poster = await drawReferPoster({ name: 'Asha Verma', code: 'RT1000001', link, rate: 12.5 });
      return poster.toDataURL().split(',')[1];
    },
    [output[0].fileName, link],
  );

  const { data, info } = await sharp(Buffer.from(picture, 'base64'))
    .extractChannel('green')
    .raw()
    .toBuffer({ resolveWithObject: true });
  assert.deepEqual([info.width, info.height], [1080, 1350]);
  const { size, data: wanted } = create(link, { errorCorrectionLevel: 'M' }).modules;
  const middleOf = (module: number) => Math.floor(((module + 1.5) * 360) / (size + 2));
  const seen = wanted.map((_, at) => {
    const [x, y] = [360 + middleOf(at % size), 626 + middleOf(Math.floor(at / size))];
    return data[y * info.width + x]! < 128 ? 1 : 0;
  });
  assert.deepEqual(seen, wanted);
});
