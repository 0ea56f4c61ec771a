/*
 * Leaves for a gateway as a browser page would, with a bare document and location, and moves a
 * mocked clock to see when the cover goes.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { currentOverlay, hideGoOverlay } from './overlays.ts';
import { leaveForPaymentPage } from './payment-page.ts';

test('the app stays covered until the gateway has taken over, or 12 seconds', async ({ mock }) => {
  mock.timers.enable({ apis: ['setTimeout'] });
  const visited: string[] = [];
  Object.assign(globalThis, {
    document: { querySelector: () => null },
    location: { assign: (address: string) => visited.push(address) },
  });
  await leaveForPaymentPage('https://pay.example/1', 'Opening the gateway');
  assert.deepEqual(visited, ['https://pay.example/1']);
  assert.equal(currentOverlay().go?.title, 'Opening the gateway');

  // He came back and leaves again: the first clock must not uncover the second journey.
  mock.timers.tick(8_000);
  hideGoOverlay();
  await leaveForPaymentPage('https://pay.example/2');
  // The first clock ran out 4,000 ms into this wait. It found another `go` object than the one it
  // remembered, so it left the cover alone.
  mock.timers.tick(11_999);
  assert.equal(currentOverlay().go?.title, 'Taking you to the secure page');
  mock.timers.tick(1);
  assert.equal(currentOverlay().go, null);
});
