import assert from 'node:assert/strict';
import test from 'node:test';
import sharp from 'sharp';
import { read_picture } from './picture-bytes.ts';

test('a PNG is opened without what may unfold to gigabytes, and still stands upright', async () => {
  const sent = await sharp({ create: { width: 8, height: 4, channels: 3, background: '#0f766e' } })
    .withMetadata({ orientation: 6, icc: 'p3' })
    .png()
    .toBuffer();
  assert.ok(sent.includes('iCCP'));
  const picture = (await read_picture(sent))!;
  assert.equal(picture.bytes.includes('iCCP'), false);
  const { info } = await sharp(picture.bytes).rotate().toBuffer({ resolveWithObject: true });
  assert.deepEqual([picture.width, picture.height, info.width, info.height], [8, 4, 4, 8]);
});
