/*
 * Runs the real prepare.mjs in a temporary folder made to look like a broken installation, with an
 * npm that fails at once. What is then left in node_modules shows what was cleared before npm was
 * called.
 */
import assert from 'node:assert/strict';
import { spawnSync } from 'node:child_process';
import { existsSync, mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import test from 'node:test';

test('after an installation that broke off, the next one finds nothing in its way', (t) => {
  const folder = mkdtempSync(join(tmpdir(), 'kavro-prepare-'));
  t.after(() => rmSync(folder, { recursive: true }));
  const moved_aside = [
    '.qrcode-a1B2c3D4',
    '@node-rs/.bcrypt-su6CNXgs',
    'vite/node_modules/.rolldown-x9Y8z7W6',
  ];
  // The last one ends like a leftover, in a dash and eight letters, but lies inside a package and
  // not directly in a node_modules folder.
  const kept = ['qrcode', '@node-rs/bcrypt', 'vite/.settings-examples'];
  for (const path of [...moved_aside, ...kept, '.bin'])
    mkdirSync(join(folder, 'node_modules', path), { recursive: true });
  writeFileSync(join(folder, 'package-lock.json'), '{}');
  writeFileSync(join(folder, 'node_modules/.installed'), 'another release');
  // The script puts node_modules/.bin first in PATH, so this stands in for npm and nothing is
  // fetched.
  writeFileSync(join(folder, 'node_modules/.bin/npm'), '#!/bin/sh\nexit 1\n', { mode: 0o755 });

  const { status } = spawnSync(process.execPath, [join(import.meta.dirname, 'prepare.mjs')], { cwd: folder });
  assert.equal(status, 1);
  const there = (path: string) => existsSync(join(folder, 'node_modules', path));
  // The .installed mark must be gone too, or a failed run could pass for a finished one.
  assert.deepEqual([...moved_aside, ...kept, '.installed'].filter(there), kept);
});
