/*
 * Reads multipart forms that FormData wrote, one written by hand in a looser style, broken ones
 * and some of about a million bytes. The helper flattens files, so that whole results can be
 * compared.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { form_parts } from './form-parts.ts';

const read = (raw: Buffer | string, type: string, most = 100) =>
  form_parts(Buffer.from(raw), `multipart/form-data; boundary=${type}`, most).map(([name, value]) =>
    typeof value === 'string' ? [name, value] : [name, value.name, value.bytes.toString('latin1')],
  );

test('a form is read as browsers and other programs write it', async () => {
  const form = new FormData();
  form.set('दुकान "1"', 'two\r\n--lines\r\n\r\n');
  form.set('empty', '');
  form.set('photo', new Blob([Buffer.from('\xff\xd8\r\n\r\n--', 'latin1')]), 'a "b".jpg');
  const sent = new Response(form);
  const boundary = sent.headers.get('content-type')!.split('boundary=')[1]!;
  assert.deepEqual(read(Buffer.from(await sent.arrayBuffer()), boundary), [
    ['दुकान "1"', 'two\r\n--lines\r\n\r\n'],
    ['empty', ''],
    ['photo', 'a "b".jpg', '\xff\xd8\r\n\r\n--'],
  ]);
  // The words before the first boundary are skipped, and a name is taken from the disposition line
  // only, so the "no" of Content-Type does not count.
  const other =
    'Hello\r\n--a b\r\nContent-Type: text/plain; name="no"\r\ncontent-disposition: form-data; name=id\r\n\r\n7\r\n--a b--\r\n';
  assert.deepEqual(read(other, '"a b"; charset=utf-8'), [['id', '7']]);
  // Without its last 20 characters the form ends inside "name=id", before the blank line that
  // closes a head.
  for (const broken of ['', '--x', other.slice(0, -20), other.replace('name=id', '')])
    assert.deepEqual(read(broken, '"a b"'), [], broken);
});

test('no form takes long to read, whatever stands in it', () => {
  const head = 'Content-Disposition: form-data; name="a"';
  // With the b in front these are 70 characters, the most that a boundary may have, and 7801, for
  // which the form is given up before any search.
  const [longest, longer] = [69, 7800].map((signs) => `b${'a'.repeat(signs)}`) as [string, string];
  const nearly = (boundary: string) => `\r\n--${boundary.slice(0, -9)}x`.repeat(8);
  const begun = performance.now();
  for (const [boundary, before, unit, after] of [
    [longer, `--${longer}\r\n${head}\r\n\r\n${nearly(longer)}`, 'a', `\r\n--${longer}--`],
    [longest, `--${longest}\r\n${head}\r\n\r\n${nearly(longest)}`, 'a', `\r\n--${longest}--`],
    ['x', `--x\r\n${head}`, ';a=', '\r\n\r\n1\r\n--x--'],
    ['x', `--x\r\n${head}\r\n`, 'a:b\r\n', '\r\n1\r\n--x--'],
    ['x', '', `--x\r\n${head}\r\n\r\n1\r\n`, '--x--'],
  ] as const)
    read(before + unit.repeat(1_000_000 / unit.length) + after, boundary);
  assert.ok(performance.now() - begun < 500);
});
