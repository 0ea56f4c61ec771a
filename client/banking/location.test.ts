/*
 * Checks that currentLocation gives up by itself when the browser never calls back.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { currentLocation } from './location.ts';

test('a question about the location that nobody answers has an end', async ({ mock }) => {
  mock.timers.enable({ apis: ['setTimeout'] });
  Object.assign(navigator, { geolocation: { getCurrentPosition() {} } });
  const refused = assert.rejects(currentLocation(), /allow the location permission/);
  // The mocked clock jumps past the 45 seconds of the last timer, so it fires without a real wait.
  mock.timers.tick(60_000);
  await refused;
});
