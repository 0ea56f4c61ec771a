/*
 * Runs `public/sw.js` in a context of its own and plays the browser to it: it collects the
 * listeners, sends one navigation and reads the text of the answer. Each case pairs an outcome of
 * the network with one of the preloaded response.
 */
import assert from 'node:assert/strict';
import { readFileSync } from 'node:fs';
import { join } from 'node:path';
import { test } from 'node:test';
import { runInNewContext } from 'node:vm';

type Listener = (event: object) => void;

/** What the worker answers when the browser opens a page; `fetch` and `preloadResponse` are the network's two ways. */
async function opened(fetch: () => Promise<Response>, preloadResponse: Promise<Response | undefined>) {
  const listeners: Record<string, Listener> = {};
  // Whatever key is asked for, the cache gives this page, so the text tells where an answer came
  // from.
  const kept = { match: async () => new Response('offline page') };
  runInNewContext(readFileSync(join(import.meta.dirname, '../public/sw.js'), 'utf8'), {
    self: {
      addEventListener: (name: string, listener: Listener) => Object.assign(listeners, { [name]: listener }),
    },
    caches: { open: async () => kept },
    URL,
    Response,
    fetch,
  });
  // `respondWith` settles this promise. A worker that never called it would leave the test
  // waiting.
  const { promise, resolve } = Promise.withResolvers<Response>();
  const request = { mode: 'navigate', url: 'https://pay.example.in/' };
  listeners.fetch!({ request, preloadResponse, respondWith: resolve });
  return (await promise).text();
}

test('a page asked for ahead that failed, in whichever way, is asked for again, and else the offline page stands there', async () => {
  const works = async () => new Response('app');
  const fails = () => Promise.reject(new TypeError('no network'));
  // Two failures that do not throw: an error response and no response at all. The rejected one
  // follows below.
  for (const failed of [async () => Response.error(), async () => undefined])
    assert.deepEqual([await opened(works, failed()), await opened(fails, failed())], ['app', 'offline page']);
  assert.equal(await opened(fails, fails()), 'offline page');
  assert.equal(await opened(fails, works()), 'app');
});
