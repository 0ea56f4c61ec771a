/*
 * Tests how request bodies share one limited store of 64 bytes. Bytes are added singly, so the
 * limit is crossed at an exact point.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { room_for_bodies } from './arriving.ts';

test('when many send at once, whoever takes the most memory is refused, and nobody else', () => {
  const begin = room_for_bodies(64);
  const send = (whose: string, size: number) => {
    const body = begin(() => ({ name: whose, is_member: whose !== 'stranger' }));
    for (const byte of Buffer.alloc(size, whose)) body.add(Buffer.of(byte));
    return body;
  };
  const hers = send('shop', 16);
  // The crowd holds 40 bytes in all, more than anyone else. With 16 and 16 beside it that makes
  // 72, so its first body of 12 has to go.
  const his = [8, 12, 12, 8].map((size) => send('crowd', size));
  const another = send('another', 16);
  assert.equal(String(hers.so_far()), 'shopshopshopshop');
  assert.deepEqual(
    [another, his[0]!, his[2]!, his[3]!].map((body) => body.so_far().length),
    [16, 8, 12, 8],
  );
  assert.throws(() => his[1]!.so_far(), /try again/);
  assert.throws(() => his[1]!.add(Buffer.alloc(1)), /try again/);
  for (const body of [hers, another, ...his]) body.end();

  const papers = send('shop', 60);
  // 60 and 5 exceed 64, and the stranger gives way to the member despite sending less.
  const trickle = send('stranger', 5);
  assert.throws(() => trickle.so_far(), /try again/);
  assert.equal(papers.so_far().length, 60);
  papers.end();
  assert.equal(send('crowd', 64).so_far().length, 64);
});
