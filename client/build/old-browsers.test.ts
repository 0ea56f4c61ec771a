import assert from 'node:assert/strict';
import { existsSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { test } from 'node:test';

const ROOT = join(import.meta.dirname, '../..');

/**
 * Phones without updates keep Chrome 106 or Safari 15.6 for ever, and the build lowers syntax only. What these lack is
 * written in another way in the members' pages; the office has newer browsers. Older ones read that they are too old.
 */
const YOUNGER: Record<string, RegExp> = {
  'Array.with (Chrome 110, Safari 16)': /\.with\(/,
  'toSorted and its sisters (Chrome 110, Safari 16)': /\.to(Sorted|Reversed|Spliced)\(/,
  'Object.groupBy, Map.groupBy (Chrome 117, Safari 17.4)': /\b(Object|Map)\.groupBy\(/,
  'Promise.withResolvers (Chrome 119, Safari 17.4)': /\bwithResolvers\b/,
  'URL.parse, URL.canParse (Chrome 120, Safari 17)': /\bURL\.(parse|canParse)\b/,
  'AbortSignal.timeout, AbortSignal.any (Safari 16)': /\bAbortSignal\.(timeout|any)\(/,
  'roundRect (Safari 16)': /\.roundRect\(/,
  'toWellFormed (Chrome 111, Safari 16.4)': /\.(is|to)WellFormed\(/,
  'a look behind in a pattern (Safari 16.4)': /\(\?<[=!]/,
  'RegExp.escape, Array.fromAsync (Chrome 121)': /\b(RegExp\.escape|Array\.fromAsync)\b/,
  'union of sets and its sisters (Chrome 122, Safari 17)':
    /\.(union|intersection|difference|symmetricDifference|isSubsetOf|isSupersetOf|isDisjointFrom)\(/,
  'map and its sisters of what is no array yet (Chrome 122, Safari 18.4)':
    /\.(keys|values|entries)\(\)\s*\.\w|\bIterator\.\w/,
};

/** The files that the members' pages are made of. */
function filesFrom(...starts: string[]): Set<string> {
  const files = new Set(starts);
  // A set's loop also visits what is added on the way.
  for (const file of files)
    for (const [, path] of readFileSync(join(ROOT, file), 'utf8').matchAll(
      /(?:from |import\(?\s*)'(\.[^']+)'/g,
    )) {
      const imported = join(dirname(file), path!);
      const isCode = /\.tsx?$/.test(imported) && existsSync(join(ROOT, imported));
      if (isCode && !/AdminRoutes|gallery/.test(imported)) files.add(imported);
    }
  return files;
}

test('the members’ pages ask nothing of a phone that its last browser cannot do', () => {
  const files = filesFrom(
    'client/index.html',
    'client/public/offline.html',
    'client/public/sw.js',
    'client/main.tsx',
  );
  assert.ok(files.size > 300, 'The pages were not found');
  const found = [...files].flatMap((file) => {
    const code = readFileSync(join(ROOT, file), 'utf8');
    return Object.entries(YOUNGER).flatMap(([what, pattern]) =>
      pattern.test(code) ? `${file}: ${what}` : [],
    );
  });
  assert.deepEqual(found, []);
});
