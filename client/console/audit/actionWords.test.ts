/*
 * Collects the literal action names that service sources pass to `admin_log`, adds the logged
 * reads with their 'v:' prefix, and expects words for each.
 */
import assert from 'node:assert/strict';
import { globSync, readFileSync } from 'node:fs';
import test from 'node:test';
import { STAFF_LOGGED_READS } from '../../../service/frame/staff-rights.ts';
import { WORDS } from './actionWords.ts';

test('what the service writes into the log has words', () => {
  const named = globSync(`${import.meta.dirname}/../../../service/**/*.ts`)
    .flatMap((file) => [...readFileSync(file, 'utf8').matchAll(/admin_log\(\s*[^,:]+,\s*'([a-z_]+)'/g)])
    .map(([, action]) => action!);
  // Without this, a path or pattern that finds nothing would leave the scanned part empty and
  // unnoticed.
  assert.ok(named.includes('wallet_adjust'));
  const logged = [...named, ...[...STAFF_LOGGED_READS].map((action) => `v:${action}`)];
  assert.deepEqual(
    logged.filter((action) => !WORDS[action]),
    [],
  );
});
