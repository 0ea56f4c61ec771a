/*
 * Adds two trial addresses to the route table and calls them over HTTP, to see what the frame puts
 * around a handler. The table is changed before `start_world` runs, so that the service starts
 * with them. The last test needs no server: it calls `joined` directly.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { start_world } from '../test/world.ts';
import { other_addresses } from './endpoints.ts';
import { out } from './frame/answer.ts';
import { for_servers, joined } from './frame/endpoint.ts';
import { request } from './frame/request.ts';

other_addresses['/trial/:code(^[0-9a-f]{6,8}$)'] = () => out(true, request().query, request().path);
other_addresses['/trial/closed'] = for_servers(() => {
  throw new Error('A failure of the test’s own');
});
const world = await start_world();

test('an address outside /portal_api/ has the frame, and one for servers is closed to web pages', async () => {
  for (const method of ['GET', 'PUT']) {
    // The query comes back undecoded, with "%20" as it was sent, while the code in the path
    // arrives as a list of parameters.
    const open = await fetch(`${world.url}/trial/00ff00?a%20b`, { method });
    assert.deepEqual(await open.json(), { status: true, message: 'a%20b', results: ['00ff00'] });
    assert.equal(open.headers.get('access-control-allow-origin'), '*');
  }
  // The plain `Error` becomes a 500. Even then the frame's own header is there and no cross-origin
  // header is.
  const { status, headers } = await fetch(`${world.url}/trial/closed`);
  const cross_origin = [...headers.keys()].filter((name) => name.startsWith('access-control'));
  assert.deepEqual([status, headers.get('x-frame-options'), cross_origin], [500, 'DENY', []]);
});

test('two rooms cannot have the same action', () => {
  assert.throws(
    () => joined({ pan: { orders: 1 }, uti: { orders: 2 } }),
    /"orders" stands both in pan and in uti/,
  );
});
