import assert from 'node:assert/strict';
import test from 'node:test';
import sharp from 'sharp';
import { type Picture, read_picture, too_large_to_open } from './picture-bytes.ts';

const plain = (width: number, height: number) =>
  sharp({ create: { width, height, channels: 3, background: '#0f766e' } });

test('a PNG is opened without what may unfold to gigabytes, and still stands upright', async () => {
  const sent = await plain(8, 4).withMetadata({ orientation: 6, icc: 'p3' }).png().toBuffer();
  assert.ok(sent.includes('iCCP'));
  const picture = (await read_picture(sent))!;
  assert.equal(picture.bytes.includes('iCCP'), false);
  const { info } = await sharp(picture.bytes).rotate().toBuffer({ resolveWithObject: true });
  assert.deepEqual([picture.width, picture.height, info.width, info.height], [8, 4, 4, 8]);
});

test('a JPEG that is written in thousands of scans is none', async () => {
  const jpeg = await plain(8, 8).jpeg({ progressive: true }).toBuffer();
  const last = jpeg.lastIndexOf(Buffer.from('ffda', 'hex'));
  const with_scans = (more: number) =>
    Buffer.concat([
      jpeg.subarray(0, last),
      ...Array(more).fill(jpeg.subarray(last, -2)),
      jpeg.subarray(last),
    ]);
  assert.ok(await read_picture(with_scans(10)));
  assert.equal(await read_picture(with_scans(1000)), null);
});

test('a phone’s photo may be opened, and nothing that takes much more memory', () => {
  for (const [width, height, interlaced, too_large] of [
    [4608, 3456, false, false],
    [13_000, 1000, false, false],
    [20_000, 1000, false, true],
    [4608, 3456, true, true],
  ] as const) {
    const picture = { format: 'jpeg', width, height, interlaced } as Picture;
    assert.equal(too_large_to_open(picture), too_large, `${width} x ${height}`);
  }
});
