/*
 * Drives the overlay store through its exported functions under a mocked clock and reads the
 * outcome from `currentOverlay`. The count of calls and the timers live in the imported module and
 * pass from one test to the next. So a test must end as many busy calls as it began, or the next
 * one starts with a call still running.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import {
  currentOverlay,
  endBusyOverlay,
  hideGoOverlay,
  showBusyOverlay,
  showGoOverlay,
  withGoOverlay,
} from './overlays.ts';

let ownLeavingLayer = false;
// The store only asks whether an element is there, so an empty object is enough for a yes.
Object.assign(globalThis, { document: { querySelector: () => (ownLeavingLayer ? {} : null) } });

const busy = () => currentOverlay().busy;

test('a quick call covers nothing, a slow one for at least 600 ms', ({ mock }) => {
  mock.timers.enable({ apis: ['setTimeout', 'Date'] });
  showBusyOverlay('Processing', 250);
  mock.timers.tick(249);
  endBusyOverlay();
  mock.timers.tick(5_000);
  assert.equal(busy(), null);

  showBusyOverlay('Processing', 250);
  mock.timers.tick(250);
  // The layer came at 250 and the call ends at 300, so 250 + 600 - 300 = 550 ms remain.
  mock.timers.tick(50);
  assert.equal(busy(), 'Processing');
  endBusyOverlay();
  mock.timers.tick(549);
  assert.equal(busy(), 'Processing');
  mock.timers.tick(1);
  assert.equal(busy(), null);
});

test('calls that overlap share one layer, with the words of the latest', ({ mock }) => {
  mock.timers.enable({ apis: ['setTimeout', 'Date'] });
  showBusyOverlay('Loading', 1_500);
  mock.timers.tick(100);
  showBusyOverlay('Processing your recharge', 250);
  // The second call starts no timer of its own: the first one's 1,500 ms go on, and the words are
  // read when they are over.
  mock.timers.tick(1_399);
  assert.equal(busy(), null);
  mock.timers.tick(1);
  assert.equal(busy(), 'Processing your recharge');

  endBusyOverlay();
  mock.timers.tick(5_000);
  assert.equal(busy(), 'Processing your recharge');
  endBusyOverlay();
  // It is about to go when the next call begins.
  showBusyOverlay('Please wait', 250);
  mock.timers.tick(5_000);
  assert.equal(busy(), 'Please wait');
  endBusyOverlay();
  mock.timers.tick(0);
  assert.equal(busy(), null);
});

test('the go layer replaces the busy one and yields to a screen that draws its own', async ({ mock }) => {
  mock.timers.enable({ apis: ['setTimeout', 'Date'] });
  showBusyOverlay('Processing', 250);
  mock.timers.tick(250);
  showGoOverlay('Opening the bank', 'One moment');
  showGoOverlay('Opening the shop', 'Another moment');
  // The title is the latest one, but the subtitle that already stands is kept.
  assert.deepEqual(currentOverlay(), {
    busy: null,
    go: { title: 'Opening the shop', subtitle: 'One moment' },
  });
  endBusyOverlay();
  hideGoOverlay();

  await assert.rejects(
    withGoOverlay('Opening', () => Promise.reject(new Error('no'))),
    /no/,
  );
  assert.equal(currentOverlay().go, null);

  ownLeavingLayer = true;
  showGoOverlay();
  showBusyOverlay('Processing', 250);
  // The timer does run out here, but it finds the screen's own layer and shows nothing.
  mock.timers.tick(250);
  assert.deepEqual(currentOverlay(), { busy: null, go: null });
  endBusyOverlay();
});
