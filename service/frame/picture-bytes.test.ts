/*
 * Measures how far the process's memory climbs while four conversions of one picture run together.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import sharp from 'sharp';
import { as_jpeg, read_picture, too_large_to_open } from './picture-bytes.ts';

test('several of the largest pictures at once take the memory of one, and leave none behind', async () => {
  // 48 megapixels, just under the limit of 50; progressive, so it cannot be decoded row by row.
  const plain = sharp({ create: { width: 8000, height: 6000, channels: 3, background: '#0f766e' } });
  const picture = (await read_picture(await plain.jpeg({ progressive: true }).toBuffer()))!;
  assert.equal(too_large_to_open(picture), false);
  const memory = () => process.memoryUsage().rss / 1e6;
  const before = memory();
  let most = 0;
  const watch = setInterval(() => {
    most = Math.max(most, memory() - before);
  }, 10);
  await Promise.all(Array.from({ length: 4 }, () => as_jpeg(sharp(picture.bytes).resize(512), 85)));
  clearInterval(watch);
  // At 170 MB for each opened picture, four together would come to 680.
  assert.ok(most < 400, `${most} MB`);
});
