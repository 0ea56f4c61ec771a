/*
 * Holds the documents to the code by searching both as plain text. One test collects the paths
 * that the pages link to or name and looks for them on the disk; the other collects the
 * configuration keys that the service reads and looks for them in the table of docs/production.md.
 */
import assert from 'node:assert/strict';
import { existsSync, globSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import test from 'node:test';

const ROOT = join(import.meta.dirname, '..');
const read = (file: string) => readFileSync(join(ROOT, file), 'utf8');
/**
 * Gives the first group of each match, so every pattern passed in needs exactly the wanted part in
 * its first parentheses.
 */
const found = (text: string, pattern: RegExp) => [...text.matchAll(pattern)].map(([, name = '']) => name);

/** A number in the code, or what the name of one stands for. */
const number_in = (code: string, text: string) =>
  /^\d/.test(text) ? text : found(code, new RegExp(`const ${text} = (\\d+);`, 'g'))[0];

test('every file that the documents link to or name is there', () => {
  const missing = globSync(['README.md', 'docs/**/*.md'], { cwd: ROOT }).flatMap((page) => {
    // Links count from the page's own folder, names in backticks from the root. A link to a bare
    // #heading does not match, and one behind a path is cut off.
    const linked = found(read(page), /(?:\]\(|src=")(?!https?:)([^#)"]+)/g).map((file) =>
      join(dirname(page), file),
    );
    const named = found(read(page), /`((?:bench|client|contract|scripts|service|simulators)\/[\w./-]+)`/g);
    return [...linked, ...named]
      .filter((file) => !existsSync(join(ROOT, file)))
      .map((file) => `${page}: ${file}`);
  });
  assert.deepEqual(missing, []);
});

test('every key that the service reads from its configuration stands in the table of keys', () => {
  const sources = globSync('service/**/*.ts', { cwd: ROOT }).filter((file) => !file.endsWith('.test.ts'));
  // With "const ROW = 7;" in the same file, api_credentials(ROW) becomes services.7.
  const keys = sources
    .map(read)
    .flatMap((code) => [
      ...found(code, /\boutside\('(\w+)'/g).map((company) => `addresses.${company}`),
      ...found(code, /\bapi_credentials\((\w+)\)/g).map((row) => `services.${number_in(code, row)}`),
      ...found(code, /\blocal_config\(\)(?:\.|, ')(?!addresses)(\w+)/g),
      ...(code.includes("secrets.ts'") ? found(code, /\bsecret\('(\w+)'/g) : []),
    ]);
  // Without that heading the table is empty and every key is reported.
  const [, table = ''] = read('docs/production.md').split('## Every key');
  // Proves that the patterns still find something; no keys at all would pass below.
  assert.ok(keys.includes('kyc_token'));
  // The backticks keep a key from passing as a piece of a longer one.
  assert.deepEqual(
    keys.filter((key) => !table.includes(`\`${key}\``)),
    [],
  );
});
