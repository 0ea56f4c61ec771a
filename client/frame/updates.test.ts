/*
 * Checks the two judgements behind an automatic reload: whether a failure means that a file of the
 * app did not load, and whether the last reload was under 30 seconds ago.
 */
import assert from 'node:assert/strict';
import { test } from 'node:test';
import { isPageLoadError, reloadedLately } from './updates.ts';

test('a page that could not be fetched is told from one that failed', () => {
  for (const failure of [
    new TypeError('Failed to fetch dynamically imported module: /assets-spa/a.js'),
    new TypeError('Importing a module script failed.'),
    new Error('Unable to preload CSS for /assets-spa/a.css'),
    { message: 'error loading dynamically imported module' },
    'Loading chunk 7 failed',
    'Loading CSS chunk 7 failed',
  ]) {
    assert.equal(isPageLoadError(failure), true, String(failure));
  }
  // The empty message falls back to the error itself, which reads 'Error' and matches nothing.
  for (const failure of [new TypeError('Failed to fetch'), new Error(''), null, undefined, {}]) {
    assert.equal(isPageLoadError(failure), false, String(failure));
  }
});

test('a reload is remembered by the tab, and by the address where the tab keeps nothing', () => {
  const now = 1_800_000_000_000;
  assert.equal(reloadedLately(null, '', now), false);
  assert.equal(reloadedLately(String(now - 29_000), '', now), true);
  // 31 seconds is past the limit, and 12 lies far from now, so neither mark counts.
  assert.equal(reloadedLately(String(now - 31_000), '?r=12', now), false);
  assert.equal(reloadedLately(null, `?tab=add&r=${now - 29_000}`, now), true);
});
