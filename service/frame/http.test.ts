import assert from 'node:assert/strict';
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { type AddressInfo, createServer, type Socket } from 'node:net';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { after, test } from 'node:test';
import { http_call } from './http.ts';

const home = mkdtempSync(join(tmpdir(), 'kavro-http-'));
process.env.KAVRO_HOME = home;
after(() => rmSync(home, { recursive: true }));

const HEAD = 'HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\n';

/** What a company can do instead of answering. */
const ANSWERS: Record<string, (socket: Socket) => void> = {
  'changes the protocol': (socket) =>
    socket.write('HTTP/1.1 101 Switching Protocols\r\nUpgrade: other\r\nConnection: Upgrade\r\n\r\n'),
  'says nothing': () => {},
  'begins and never ends': (socket) => {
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
      socket.on('error', () => {});
      socket.once('data', () => answer(socket));
    });
    await once(server.listen(0, '127.0.0.1'), 'listening');
    const { port } = server.address() as AddressInfo;
    const late = new Promise((done) => setTimeout(done, 20_000, 'late').unref());
    const result = await Promise.race([http_call('GET', `http://127.0.0.1:${port}/`, null, [], 1), late]);
    server.close();
    assert.partialDeepStrictEqual(result, { code: 0, body: '' });
  });
