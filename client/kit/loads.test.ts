/*
 * Checks how loads that overlap, fail or outlast their session end up, both in a screen's state
 * and in the cache. A small harness plays the screen: it merges what the loader reports into a
 * local state and lets each test settle its loads in any order. The cache outlives a single test,
 * so the tests that keep results each use a key of their own.
 */
import assert from 'node:assert/strict';
import test from 'node:test';
import { clearCallCaches, screenDataCache } from '../frame/caches.ts';
import { firstState, type Loaded, loader } from './loads.ts';

function screen(key?: string) {
  let state = firstState<string>(key);
  const run = loader<string>((change: Partial<Loaded<string>>) => {
    // Merged, not replaced: the loader leaves `data` out of a change when what is shown should
    // stay.
    state = { ...state, ...change };
  });
  /** Starts a load whose answer comes when the test says so. */
  const start = (...inputs: unknown[]) => {
    const { promise, resolve, reject } = Promise.withResolvers<string>();
    // `run` takes its call number before it first waits, so loads are ranked by the order of
    // `start`, whichever is answered first.
    const done = run(() => promise, key, inputs);
    return {
      answer: (data: string) => {
        resolve(data);
        return done;
      },
      fail: (message: string) => {
        reject(new Error(message));
        return done;
      },
    };
  };
  return { start, state: () => ({ data: state.data, error: state.error, loading: state.loading }) };
}

test('an older answer never replaces a newer one, on the screen or in what is kept', async () => {
  const { start, state } = screen('ledger');
  const yesterday = start();
  const today = start();
  await today.answer('today');
  // This is the earlier call of the two, so neither the screen nor the key "ledger" may take its
  // answer any more.
  await yesterday.answer('yesterday');
  assert.deepEqual(state(), { data: 'today', error: '', loading: false });
  assert.equal(screenDataCache.get('ledger'), 'today');

  const slow = start();
  await start().answer('newest');
  await slow.fail('Network error');
  assert.deepEqual(state(), { data: 'newest', error: '', loading: false });
});

test('an answer that comes after sign-out is not kept for the next person', async () => {
  const late = screen('profile').start();
  clearCallCaches();
  await late.answer('Asha');
  assert.deepEqual(firstState('profile'), { data: null, error: '', loading: true });
});

test('a screen starts with what another one loaded, and keeps it when its own load fails', async () => {
  await screen('dashboard').start().answer('₹4,215.00');
  const { start, state } = screen('dashboard');
  const refresh = start();
  assert.deepEqual(state(), { data: '₹4,215.00', error: '', loading: false });
  await refresh.fail('Network error');
  assert.deepEqual(state(), { data: '₹4,215.00', error: 'Network error', loading: false });
});

test('a failed reload keeps what is shown, a failed load for other inputs does not', async () => {
  const { start, state } = screen();
  await start('today').answer('29 orders');
  await start('today').fail('Network error');
  assert.equal(state().data, '29 orders');
  // The rows were loaded for "today" and there is no key, so a failure for "yesterday" clears
  // them.
  await start('yesterday').fail('Network error');
  assert.deepEqual(state(), { data: null, error: 'Network error', loading: false });
});
