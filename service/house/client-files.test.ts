/*
 * Puts a picture and an app package into the home of a test portal and asks for a list of
 * addresses. Pages, built files and public files must come with the right type and caching,
 * everything else must be a 404. The built client has to lie in dist/client beforehand, as the
 * script's name is read from there.
 */
import assert from 'node:assert/strict';
import { mkdirSync, readdirSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { test } from 'node:test';
import { start_world } from '../../test/world.ts';

const world = await start_world();
/**
 * Asking for brotli makes the app page come compressed; fetch unpacks it by itself.
 */
const get = (path: string) => fetch(world.url + path, { headers: { 'accept-encoding': 'br' } });

test('each address answers with its own kind of file, kept as long as it may be', async () => {
  const [script] = readdirSync('dist/client/assets-spa').filter((name) => name.endsWith('.js'));
  writeFileSync(join(world.home, 'media', 'shop.png'), 'picture');
  mkdirSync(join(world.home, 'download'));
  writeFileSync(join(world.home, 'download', 'kavro.apk'), 'package');
  const page = ['text/html; charset=utf-8', 'no-store'];
  const missing = 404;
  // A number stands for the expected status, a pair for type and caching. fetch resolves `/../`
  // and `/%2e%2e/` before sending, so those two ask for /private/pin.key and /local.json. Only
  // `..%2f` reaches the server as written.
  const cases: Record<string, number | (string | null)[]> = {
    '/': page,
    '/index.html': page,
    '/user/wallet': page,
    '/private/': page,
    '//index.html': missing,
    '/%2findex.html': missing,
    [`/assets-spa/${script}`]: [
      'application/javascript; charset=utf-8',
      'public, max-age=31536000, immutable',
    ],
    '/version.json': ['application/json; charset=utf-8', 'no-store'],
    '/sw.js': ['application/javascript; charset=utf-8', 'no-store'],
    '/media/shop.png': ['image/png', 'public, max-age=0'],
    '/portal_api/media/shop.png': ['image/png', 'public, max-age=0'],
    '/download/kavro.apk': ['application/vnd.android.package-archive', 'public, max-age=0'],
    '/assets-spa/gone.js': missing,
    '/media/gone.png': missing,
    '/local.json': missing,
    '/private/pin.key': missing,
    '/media/../private/pin.key': missing,
    '/media/%2e%2e/local.json': missing,
    '/media/..%2flocal.json': missing,
    '/service/main.ts': missing,
    '/package.json': missing,
  };
  for (const [path, expected] of Object.entries(cases)) {
    const { status, headers } = await get(path);
    const answer = status === 200 ? [headers.get('content-type'), headers.get('cache-control')] : status;
    assert.deepEqual(answer, expected, path);
    // This compares by identity: just the entries that share the `page` array must forbid framing,
    // and the files and the 404s must carry no such header.
    assert.equal(headers.get('x-frame-options'), expected === page ? 'DENY' : null, path);
  }
});
