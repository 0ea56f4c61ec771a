/*
 * Checks what is fetched for an acknowledgement and what is left of a logged answer. The first
 * test runs a real server on the loopback address and reaches it through a made-up public host
 * name. The second works on plain values and needs no network.
 */
import assert from 'node:assert/strict';
import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import test from 'node:test';
import { choose_home } from '../../../frame/config.ts';
import { public_address } from '../../../frame/public-address.ts';
import { paam_ack_data, paam_ack_keep } from './acknowledgement.ts';
import { paam_log_view, without_echo } from './views.ts';

choose_home(join(tmpdir(), 'kavro-no-such-home'));

test('a link to an acknowledgement leads into our network neither at once nor by a redirect', async (t) => {
  const site = createServer(({ url }, response) => {
    // `port` is declared further down, but this runs only when a request comes, and by then it is
    // set.
    if (url === '/inside') response.writeHead(302, { location: `http://127.0.0.1:${port}/ack.pdf` });
    response.end(url === '/ack.pdf' ? '%PDF-1.4' : '<html>');
  }).listen(0, '127.0.0.1');
  await once(site, 'listening');
  t.after(() => site.close());
  const { port } = site.address() as AddressInfo;
  // Only the made-up host is let through to the local server. Every other host, the target of the
  // redirect too, meets the real rule.
  const judge = async (host: string) =>
    host === 'files.example' ? { ip: '127.0.0.1' } : public_address(host);
  const fetched = (host: string, path: string) => paam_ack_data(`http://${host}:${port}${path}`, '', judge);

  assert.equal(
    (await fetched('files.example', '/ack.pdf')).file,
    `data:application/pdf;base64,${btoa('%PDF-1.4')}`,
  );
  assert.equal(
    (await fetched('files.example', '/page')).reason,
    'link on files.example answered HTTP 200, not a PDF',
  );
  assert.equal((await fetched('files.example', '/inside')).reason, 'link host not reachable (127.0.0.1)');
  assert.equal((await fetched('localhost', '/ack.pdf')).reason, 'link host not reachable (localhost)');
  // Keeping is stricter than fetching: a plain http link is dropped here, though the fetches above
  // use one.
  assert.equal(paam_ack_keep('http://files.example/ack.pdf'), '');
  assert.equal(
    (await paam_ack_data('', '{"data":{"status":"x","paam":{"a":1,"b":2}}}')).reason,
    'no link saved; PAAM answer has: status, paam{a,b}',
  );
});

test('a log keeps what can be read, and neither files nor what PAAM quotes of the request', () => {
  // 330 times 9 characters make 2970, under the limit of 4000 for text with blanks. Twice that,
  // 5940, is shortened, and so are 3000 letters without a blank.
  const words = 'an error '.repeat(330);
  assert.deepEqual(paam_log_view({ words, files: ['A'.repeat(3000)], long: words + words, code: 7 }), {
    words,
    files: [`[3000 characters: ${'A'.repeat(30)}...]`],
    long: `[5940 characters: ${words.slice(0, 30)}...]`,
    code: 7,
  });
  // The number in `uid` comes back as masked text. The null guardian number turns into "null", too
  // short to be hidden, so that word survives in `ra`.
  const answer = {
    message: 'Key the-secret-key may not send 234567890123',
    data: { uid: 234567890123, ra: 'null' },
  };
  assert.deepEqual(
    without_echo(answer, 'the-secret-key', { aadhaar_number: '234567890123', ra_aadhaar: null }),
    {
      message: 'Key *** may not send XXXXXXXX0123',
      data: { uid: 'XXXXXXXX0123', ra: 'null' },
    },
  );
});
