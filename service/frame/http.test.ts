import assert from 'node:assert/strict';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { type RequestListener, createServer as web_server } from 'node:http';
import { type AddressInfo, createServer, type Socket } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { after, test } from 'node:test';
import { choose_home } from './config.ts';
import { end_waiting_in, http_call, NO_TIME_LIMIT } from './http.ts';
import { public_address } from './public-address.ts';

const home = mkdtempSync(join(tmpdir(), 'kavro-http-'));
choose_home(home);
after(() => rmSync(home, { recursive: true }));

/**
 * Promises 100 bytes, so whoever sends fewer leaves the answer unfinished although its status was
 * 200.
 */
const HEAD = 'HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\n';

/** What a company can do instead of answering. */
const ANSWERS: Record<string, (socket: Socket) => void> = {
  'changes the protocol': (socket) =>
    socket.write('HTTP/1.1 101 Switching Protocols\r\nUpgrade: other\r\nConnection: Upgrade\r\n\r\n'),
  'says nothing': () => {},
  'begins and never ends': (socket) => {
    // At one byte in 200 ms the promised 100 would take 20 seconds, and the line is never silent
    // for long. Only a limit on the whole call ends it after 1 second.
    const more = setInterval(() => socket.write('.'), 200);
    socket.write(HEAD);
    socket.on('close', () => clearInterval(more));
  },
  'breaks off in the middle': (socket) => socket.write(HEAD, () => socket.resetAndDestroy()),
  'hangs up': (socket) => socket.destroy(),
};

for (const [what, answer] of Object.entries(ANSWERS))
  test(`a call ends in its time when the other side ${what}`, async () => {
    const server = createServer((socket) => {
      // A reset or broken connection raises an error event, which would end the test process if
      // nobody listened.
      socket.on('error', () => {});
      socket.once('data', () => answer(socket));
    });
    await once(server.listen(0, '127.0.0.1').unref(), 'listening');
    const { port } = server.address() as AddressInfo;
    // If the call hangs, the race gives "late", which does not match the expected object, so the
    // test fails instead of waiting for ever.
    const late = new Promise((done) => setTimeout(done, 20_000, 'late').unref());
    const result = await Promise.race([http_call('GET', `http://127.0.0.1:${port}/`, null, [], 1), late]);
    server.close();
    assert.partialDeepStrictEqual(result, { code: 0, body: '' });
  });

/** A company on this machine, and the headers of what it was asked. */
async function company(answer: RequestListener) {
  // In order of arrival, noted before the answer is given: asked[1] is the second request.
  const asked: Array<Record<string, unknown>> = [];
  const server = web_server((request, reply) => {
    asked.push(request.headers);
    answer(request, reply);
  });
  // Port 0 lets the system choose a free one. The tests leave these servers open, and unref keeps
  // them from holding up the end of the process.
  await once(server.listen(0, '127.0.0.1').unref(), 'listening');
  const { port } = server.address() as AddressInfo;
  return { url: `http://127.0.0.1:${port}`, port, asked, server };
}

const moved_to = (location: string) => company((_, reply) => reply.writeHead(302, { location }).end());

test('"never connected" is said only when nobody can have the request', async () => {
  const hangs_up = await company(({ socket }) => socket.destroy());
  const closed = 'http://127.0.0.1:1/';
  // With https the port is reached, but the TLS handshake fails before a request is sent, so this
  // still counts as not connected. In the last case the first server had the request before it
  // pointed to the closed port, so the failure there does not undo that.
  for (const [address, connected] of [
    [closed, false],
    ['ftp://127.0.0.1/', false],
    [hangs_up.url.replace('http', 'https'), false],
    [hangs_up.url, true],
    [(await moved_to(closed)).url, true],
  ] as const)
    assert.partialDeepStrictEqual(await http_call('GET', address), { code: 0, connected }, address);
});

test('an answer keeps its bytes, up to the size that the caller takes', async () => {
  // These bytes are not valid UTF-8, so a detour through text would change them.
  const bytes = Buffer.from([0x25, 0xff, 0x00, 0xc3]);
  const { url } = await company((_, reply) => reply.end(bytes));
  assert.deepEqual((await http_call('GET', url, null, [], 30, { largest: 4 })).bytes, bytes);
  assert.equal((await http_call('GET', url, null, [], 30, { largest: 3 })).error, 'The answer is too large');
});

test('keys and bodies follow a redirect within their origin only, and the caller may refuse any', async () => {
  const other = await company((_, reply) => reply.end('there'));
  // "/" leads to "/near" on the same origin, and from there to the other server, so one call meets
  // both kinds of redirect.
  const first = await company(({ url }, reply) =>
    reply.writeHead(307, { location: url === '/' ? '/near' : other.url }).end(),
  );
  const headers = ['x-api-key: hush', 'Secret: hush', 'Accept: image/*'];
  assert.equal((await http_call('GET', first.url, null, headers, 30, { basic: 'a:b' })).body, 'there');
  assert.partialDeepStrictEqual(first.asked[1], { 'x-api-key': 'hush', authorization: 'Basic YTpi' });
  assert.deepEqual(Object.keys(other.asked[0]!).sort(), ['accept', 'connection', 'host', 'user-agent']);

  const posted = await http_call('POST', first.url, 'key=hush', headers);
  // The body went along to "/near" but not to the other origin, so the caller gets that second 307
  // as the result.
  assert.partialDeepStrictEqual(posted, { code: 307, connected: true });
  assert.deepEqual([first.asked.length, other.asked.length], [2 + 2, 1]);

  // With false the call stops after one request. The function allows "/near" and refuses the other
  // origin, which makes two.
  for (const follow of [false, (next: URL) => next.origin === first.url])
    assert.equal((await http_call('GET', first.url, null, [], 30, { follow })).code, 307);
  assert.deepEqual([first.asked.length, other.asked.length], [2 + 2 + 1 + 2, 1]);
});

test('a call goes to the address that was judged, and every redirect is judged too', async () => {
  const inside = await company((_, reply) => reply.end());
  const { port, asked } = await moved_to(inside.url);
  const connect_to = async (host: string) =>
    host === 'shop.invalid' ? { ip: '127.0.0.1' } : public_address(host);
  const result = await http_call('GET', `http://shop.invalid:${port}/`, null, [], 30, { connect_to });
  assert.partialDeepStrictEqual(result, { code: 0, barred: 'internal address' });
  assert.deepEqual([asked[0]?.host, inside.asked], [`shop.invalid:${port}`, []]);
});

test('a host is public only when every address of it is, however it is written', async () => {
  const internal = `localhost a.localhost 0 127.1 0x7f000001 10.0.0.5 169.254.169.254 172.31.0.1 192.168.1.1
    100.64.0.1 240.0.0.1 [::] [::1] [::ffff:8.8.8.8] [::10.0.0.5] [64:ff9b::a00:5] [2002:a00:5::] [fd00::1] [fe80::1]`;
  for (const written of internal.split(/\s+/)) {
    // URL rewrites the short and hexadecimal forms first: 127.1 and 0x7f000001 both become
    // 127.0.0.1.
    const { hostname } = new URL(`http://${written}`);
    assert.deepEqual(await public_address(hostname), { barred: 'internal address' }, written);
  }
  const at = (...ips: string[]) => public_address('shop.example', async () => ips);
  // One internal address among several is enough to bar the host. When all are public, the first
  // is used.
  assert.deepEqual(await at('8.8.8.8', '10.0.0.5'), { barred: 'internal address' });
  assert.deepEqual(await at(), { barred: 'unknown host' });
  assert.deepEqual(await at('8.8.8.8', '1.1.1.1'), { ip: '8.8.8.8' });
  assert.deepEqual(await public_address('[2606:4700::1]'), { ip: '2606:4700::1' });
});

test('a call without a time limit waits until the service stops', async () => {
  const { url, server } = await company(() => {});
  const call = http_call('POST', url, '{}', [], NO_TIME_LIMIT);
  // Waits until the request has arrived. Stopping earlier could end the call before it was
  // connected, and the result would differ.
  await once(server, 'request');
  end_waiting_in(0);
  assert.partialDeepStrictEqual(await call, { code: 0, error: 'Timed out', connected: true });
});
